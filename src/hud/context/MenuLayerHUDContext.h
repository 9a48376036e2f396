#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "hud/MenuLayerHUDBase.h"
#include "hud/context/ContextButton.h"

class Building;
class SVGImage;
class SVGPanel;

// The row of up to five round buttons over the selected building, with the building's name below. The building provides
// its actions in every frame, and receives the one that the player taps.
class MenuLayerHUDContext : public MenuLayerHUDBase {
 public:
  enum MenuAction {
    eOption0 = 301,
    eOption1 = 302,
    eOption2 = 303,
    eOption3 = 304,
    eOption4 = 305,
    eOnlyOption = 310  // the name plate, which runs the action when there is only one
  };

  // The first option with that label tag; null when there is none.
  SVGEntity* FindContextButton(std::string_view title) const;
  bool IsFullyOpen() const { return m_Open && m_Player->Finished(); }
  // The building whose name it shows, also while it opens and closes; null when it shows none.
  const Building* GetNamedBuilding() const;
  void AddCoveredAreas(Areas& areas) const override;

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;
  void LateProcess() override;

 private:
  // One of the five options. The setters do no work when nothing changes.
  struct SVGContextButton {
    void SetIcon(std::string_view icon);  // "" hides the option
    void SetEnabled(bool enabled);
    void SetLabel(std::string_view tag);

    SVGImage *m_Root = nullptr, *m_Icon = nullptr;
    SVGText* m_Label = nullptr;
    std::string m_CurrentIcon;
  };

  bool IsTouchCovered() override;
  void OnLanguageSelect() { m_LastRefreshedBuilding = nullptr; }

  void ProcessSelection(const Ref<Building>& selected);
  void Open(const Ref<Building>& building);
  void Close();
  void HandleMenuActions();
  void RefreshName();
  void SetContextButtons(std::vector<ContextButton> buttons);
  void SetOptionsXOffset();
  void FadeForPopups();
  void HideCoveredName();
  bool CanPerform(const ContextButton& button) const;

  SVGEntity *m_MenuRoot = nullptr, *m_OptionsOffsetNull = nullptr, *m_NamePlate = nullptr;
  SVGText* m_BuildingName = nullptr;
  SVGPanel* m_BuildingNameBG = nullptr;
  Areas m_PanelAreas;  // in this frame
  std::array<SVGContextButton, 5> m_SvgContextButtons;
  SVGSubAnimationPlayer* m_Player = nullptr;  // opens and closes the menu

  bool m_Open = false;
  Ref<Building> m_SelectedBuilding;
  Ref<Building> m_LastAutoContextBuilding;  // whose only action may not run automatically again in this selection
  std::vector<ContextButton> m_ContextButtons;

  // The building, level and state whose name is shown. The menu also follows this building while it closes.
  Ref<Building> m_LastRefreshedBuilding;
  int m_LastRefreshedAtLevel = -1, m_LastBuildState = -1;
};
