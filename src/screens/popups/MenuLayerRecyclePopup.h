/*
 * Holds the state of one showing, a resource id given by the caller and an amount of at least 1,
 * which the button codes step, confirm or abandon.
 */
#pragma once
#include <string>

#include "Kiv/Menus/MenuLayerMessageBox.h"

// Discards a chosen amount of one stored resource.
class MenuLayerRecyclePopup : public MenuLayerMessageBox {
 public:
  enum MenuAction { eExit = 10000, ePlus = 10001, eMinus = 10002, eRecycle = 10003 };

  void SetInventoryResource(std::string resourceId) { m_ResourceId = std::move(resourceId); }  // before every showing

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  void SetAmount(int amount);
  void UpdateText();
  bool OnMenuEvent(int code) override;

  // ExitPage empties this, and EnterPage asserts that it is set.
  std::string m_ResourceId;
  int m_AmountToRecycle = 1;
  SVGText *m_Title = nullptr, *m_Quantity = nullptr;
};
