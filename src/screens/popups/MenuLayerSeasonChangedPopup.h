#pragma once
#include "Kiv/Menus/MenuLayerMessageBox.h"

// Tells the player that a new season has begun, and what it brings.
class MenuLayerSeasonChangedPopup : public MenuLayerMessageBox {
 public:
  enum MenuAction { eExit = 10000 };

  static void Dismiss();

  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  bool OnMenuEvent(int code) override;

  SVGText *m_Message = nullptr, *m_Perk = nullptr;
  SVGImage* m_Icon = nullptr;
};
