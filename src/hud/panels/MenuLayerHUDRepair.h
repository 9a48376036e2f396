#pragma once
#include <string>

#include "Kiv/Menus/MenuLayerQXMenu.h"

class Building;

// Offers to repair one damaged or destroyed building, and says how long that takes and what the damage costs meanwhile.
// It closes by itself once the building is whole.
class MenuLayerHUDRepair : public MenuLayerQXMenu {
 public:
  enum MenuAction { eExit = 901, eStartRepair = 902 };

  ~MenuLayerHUDRepair() override;

  // Confirming leads back to the building's panel if that is open now, and to the HUD otherwise. Dismissing leads to
  // the page `menuOnDismiss`, or to where confirming leads when that is "".
  static void ShowMenu(const Ref<Building>& building, const std::string& menuOnDismiss);
  void Close();

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  void Refresh();
  void ShowPenalty();
  bool OnMenuEvent(int code) override;

  static Ref<Building> s_Building;
  static inline std::string m_PreviousMenu, s_menuOnDismiss;

  SVGEntity* m_RepairButton = nullptr;
  SVGText *m_Label = nullptr, *m_TimeCost = nullptr, *m_PeopleCount = nullptr;
  SVGText *m_DamagedTaskPenalty = nullptr, *m_RepairDescription = nullptr;
  bool m_EnoughPeople = false;
  int m_PenaltyPercent = -1;  // what m_DamagedTaskPenalty says; -1 before it is first written
};
