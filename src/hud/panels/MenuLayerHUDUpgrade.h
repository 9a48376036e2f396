#pragma once
#include <array>

#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/widgets/ResourceSlot.h"

class EconomyLevelData;
class SVGPanel;

// Shows what the next level of a building costs and gives, and starts the upgrade when the player confirms.
class MenuLayerHUDUpgrade : public MenuLayerSlideOutMenu {
 public:
  using UpgradeResource = ResourceSlot;
  enum MenuAction {
    eExit = 501,
    eUpgrade = 502,
    eDummy = 503,  // raised by no button: a whitelist that holds only this blocks them all
    eIngredient0 = 510,
    eIngredient1 = 511,
    eIngredient2 = 512,
    eIngredient3 = 513
  };

  void SetBuilding(const Ref<Building>& toUpgrade) { m_Building = toUpgrade; }  // before every start of the page
  bool IsOpen() { return GetAnimationPlayer().IsComplete(); }                   // it has finished sliding in

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  const EconomyLevelData* GetNextLevel() const;  // null without a building, or at its last level
  void RefreshItems();
  void ShowBenefit(const EconomyLevelData& next);
  void ShowHealth(const EconomyLevelData& current, const EconomyLevelData& next);
  void ShowCosts(const EconomyLevelData& next);
  void UpdateOwned(const EconomyLevelData& next);
  void CreateItemIfRequired(int cost, const std::string& id, size_t& index);
  void ShowPrerequisites(const EconomyLevelData& next);

  bool OnMenuEvent(int code) override;
  void Purchase();
  static void OnPurchaseUpgrade(const Ref<Building>& building);

  Ref<Building> m_Building;
  SVGImage* m_FutureRender = nullptr;
  SVGText *m_UpgradeToLevel = nullptr, *m_Title = nullptr, *m_TimeCost = nullptr, *m_CoinCost = nullptr;
  UpgradeResource m_ResourcePeople, m_ResourceUpgrade;
  SVGEntity *m_Upgrade = nullptr, *m_PreReq = nullptr;  // the confirm button, or the reason why there is none
  SVGText *m_PreReqExplanation = nullptr, *m_HealthIncreaseText = nullptr;
  SVGPanel *m_HealthCurrent = nullptr, *m_HealthNext = nullptr;
  SVGEntity* m_HealthNull = nullptr;
  std::array<UpgradeResource, 4> m_Items;
};
