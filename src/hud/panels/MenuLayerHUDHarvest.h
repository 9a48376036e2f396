#pragma once
#include <array>
#include <string>

#include "hud/MenuLayerSlideOutMenu.h"

class BoatHouse;
class HarvestableBuilding;
class HarvestAction;
class ResourceBundle;
class SVGPanel;

// The panel that sends villagers to work. For a field, forest or stream the player chooses a crew of one to five for
// the action picked in the context menu. For the boat house ("coloniser mode") the five choices are expeditions, each
// with a crew size and a duration from the settings.
class MenuLayerHUDHarvest : public MenuLayerSlideOutMenu {
 public:
  enum MenuAction { eExit = 601, eHarvest, eOne, eTwo, eThree, eFour, eFive, eEquip, eConsumable };
  static constexpr int c_RequiredNumberOfTools = 1;

  int GetPeopleSelected() const { return m_PeopleSelected; }                 // 0 until the player has chosen
  const HarvestAction* GetHarvestAction() const { return m_HarvestAction; }  // null for an expedition

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  static constexpr size_t kChoices = 5;

  // The card of the tool, the consumable or the reward.
  struct HarvestItem {
    void Bind(const SceneBinder& scene, const std::string& name);
    void SetVisible(bool isVisible) { m_Root->SetVisible(isVisible); }
    void SetResource(const std::string& resourceId);  // its icon and name
    const std::string& GetName() const;               // the resource id
    void SetQuantity(const std::string& amount);      // "" hides the count and its background

    SVGEntity *m_Root = nullptr, *m_QuantityBG = nullptr;
    SVGText *m_Title = nullptr, *m_Quantity = nullptr, *m_ResourceName = nullptr;
    SVGImage* m_Icon = nullptr;
  };

  // One of the five choices.
  struct PersonItem {
    void Bind(const SceneBinder& scene, const std::string& name);
    void Show(int people, int seconds);
    void SetActive(bool isActive);
    void SetChosen(bool isChosen);

    SVGImage *m_Image = nullptr, *m_Button = nullptr;
    SVGText *m_Time = nullptr, *m_Amount = nullptr;
    int m_People = 0, m_Seconds = 0;
    bool m_IsActive = true, m_IsChosen = false;
  };

  // One row of an expedition's cost.
  struct ExpeditionRequirement {
    void Bind(const SceneBinder& scene, const std::string& name);
    void Set(const std::string& resource, int have, int amount);
    void SetVisible(bool isVisible);

    SVGImage* m_Icon = nullptr;
    SVGText *m_Name = nullptr, *m_Amount = nullptr;
    SVGEntity* m_Frame = nullptr;
  };

  void EnterHarvestMode();
  void EnterExpeditionMode();
  int CountAvailablePeople() const;

  void UpdateItems();
  void UpdateItemsHarvest();
  void UpdateItemsColonizer();
  void UpdateExpeditionCost();
  void UpdateConsumable();
  void SetPeopleSelected(int amount);
  void UpdateReward();
  void UpdateStartButton();

  bool OnMenuEvent(int code) override;
  void Start();
  ResourceBundle GetHarvestCost() const;
  void StartHarvest();
  void StartExpedition(const PersonItem& choice);
  static void PaidForHarvestCallback(const Ref<HarvestableBuilding>& target, int people);
  static void PaidForExpeditionCallback(const Ref<BoatHouse>& boatHouse, int people, int seconds);

  SVGEntity *m_Colonizer_NULL = nullptr, *m_Requires_NULL = nullptr;  // each is shown in one mode only
  std::array<ExpeditionRequirement, 4> m_ExpeditionRequirements;
  HarvestItem m_Reward, m_Equip, m_Consumable;
  float m_EquipRestX = 0;
  std::array<PersonItem, kChoices> m_People;
  SVGPanel* m_ButtonBG = nullptr;
  SVGText *m_ButtonText = nullptr, *m_Title = nullptr;
  SVGEntity* m_ExitButton = nullptr;

  bool m_ColoniserMode = false;
  Ref<BoatHouse> m_BoatHouse;
  Ref<HarvestableBuilding> m_HarvestTarget;
  const HarvestAction* m_HarvestAction = nullptr;
  int m_AvailablePeople = 0, m_PeopleSelected = 0;
};
