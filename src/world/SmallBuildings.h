#pragma once
#include "world/Building.h"

class Texture;

// Buildings that differ from the others in a button, a panel or a saved value.

// Where the villagers sleep; opens the list of people.
class SleepingShelter : public Building {
 public:
  static SleepingShelter* GetInstance();  // the last one made, or null
  void OnStart() override;
  void OnDestroy() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void ShowWhenSelected() override;

 private:
  static Ref<SleepingShelter> s_Instance;
};

// Opens the tools.
class ToolShed : public Building {
 public:
  void ShowWhenSelected() override;
};

// Something pretty that can be sold back.
class Decoration : public Building {
 public:
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  bool ShouldReOpenBuildMenuOnPurchase() const override { return true; }
  Vector3 GetPlotMarkerLocalOffset() const override { return {0, 0.002f, 0}; }
  void ConfirmSale();
  void OnConfirmSale(const MenuLayerGenericPopup::PopupData& data);
};

// Draws a text onto its own board.
class TavrinSign : public Component {
 public:
  static void Describe(ComponentFields<TavrinSign>& fields);
  void OnCreate() override;
  void OnStep() override;

  std::string m_DesiredText = "TAVRIN";
  bool m_StretchHeight = true;
  Colour m_Colour{0.5f, 0.5f, 0.5f, 1};

 private:
  Ref<class Renderer> m_Renderer;
  std::string m_CurrentText;
  std::shared_ptr<Texture> m_Texture;
};

// Carries the camp's name, which the player chooses.
class VillageSign : public Building {
 public:
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void OnAssetsReloaded() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

  const std::string& Name() const { return m_Name; }
  void SetName(const std::string& name);

 private:
  Ref<TavrinSign> m_Sign;
  std::string m_Name = "TAVRIN";
};

// The prize wheel: one free spin a day when none is left.
class Casino : public Building {
 public:
  void OnStep() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  bool HasHarvestAction() const override;
  void SetHarvestItem(MenuLayerHUDProgressIndicators::HarvestItem& item) override;
  bool Harvest() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

 private:
  int m_GameDayLastUpdate = -1;
};
