#pragma once
#include <string_view>
#include <vector>

#include "Kiv/Menus/MenuLayer.h"

// A set of layers shown together, front layer first, with any popups in front of them. Only the newest popup takes
// touches; without a popup, all layers do.
class MenuPage : public KIVNode {
 public:
  enum eMessageBoxStatus { eNone, eShowing, eRemoving };

  void AddLayer(MenuLayer* layer) { m_MenuLayer.push_back(layer); }
  void AddLayerFront(MenuLayer* layer) { m_MenuLayer.insert(m_MenuLayer.begin(), layer); }
  void RemoveLayer() { m_MenuLayer.pop_back(); }
  void RemoveLayerFront(int index) { m_MenuLayer.erase(m_MenuLayer.begin() + index); }
  int GetNumMenuLayers() const { return int(m_MenuLayer.size()); }
  MenuLayer* GetMenuLayer(int index) const { return m_MenuLayer[size_t(index)]; }
  bool HasMenuLayer(const MenuLayer* layer) const;

  // ---- popups ----
  // Nothing changes when it is shown already or while another one is just leaving.
  void AddLayerMessageBox(MenuLayer* layer);
  // The front popup plays its exit animation unless `immediate` is set; others are removed at once. A layer that is not
  // a popup is ignored.
  void RemoveLayerMessageBox(MenuLayer* layer, bool immediate);
  bool HasLayerMessageBox() const { return !m_MessageBox.empty(); }
  bool HasLayerMessageBoxWithName(std::string_view name) const;
  std::string GetLastMessageBoxName() const;  // of the newest; "" when there is none
  bool IsMessageBoxRemoving() const { return m_MessageBoxStatus == eRemoving; }

  // ---- called by the menu tree ----
  void Process() override;
  void CheckForMessageBoxRemoval();  // removes a closing popup once its exit animation has ended
  void EnterPage();
  bool ExitPage(eMenuAction action);  // polled until it returns true
  void SetPageActive(bool active);
  void SetFocus(bool hasFocus);
  void SetMenuManager(Menus* menuManager) { m_MenuManager = menuManager; }

  bool IsDefault() const { return m_IsDefault; }  // the program starts with it
  void SetDefault(bool isDefault) { m_IsDefault = isDefault; }
  bool AttractModeStart() const { return m_AttractModeStart; }  // marks the page for an attract mode
  void SetAttractModeStart(bool start) { m_AttractModeStart = start; }

 private:
  bool IsPopup(const MenuLayer* layer) const;
  void Drop(MenuLayer* popup);
  void GiveFocusBack();

  bool m_IsDefault = false, m_AttractModeStart = false;
  Menus* m_MenuManager = nullptr;
  eMessageBoxStatus m_MessageBoxStatus = eNone;
  std::vector<MenuLayer*> m_MessageBox;  // the oldest first
  std::vector<MenuLayer*> m_MenuLayer;   // the front one first, popups included
};
