#pragma once
#include <string_view>
#include <vector>

#include "Kiv/Menus/MenuLayer.h"

// What is on screen together: some layers, the front one first, and popups before them. Only the newest popup takes
// touches, or all layers when there is none.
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
  // The front one leaves with its animation unless `immediate` is set; others go at once. What is no popup stays.
  void RemoveLayerMessageBox(MenuLayer* layer, bool immediate);
  bool HasLayerMessageBox() const { return !m_MessageBox.empty(); }
  bool HasLayerMessageBoxWithName(std::string_view name) const;
  std::string GetLastMessageBoxName() const;  // of the newest; "" when there is none
  bool IsMessageBoxRemoving() const { return m_MessageBoxStatus == eRemoving; }

  // ---- called by the menu tree ----
  void Process() override;
  void CheckForMessageBoxRemoval();  // drops the popup that leaves once it has left
  void EnterPage();
  bool ExitPage(eMenuAction action);  // asked again until it answers true
  void SetPageActive(bool active);
  void SetFocus(bool hasFocus);
  void SetMenuManager(Menus* menuManager) { m_MenuManager = menuManager; }

  bool IsDefault() const { return m_IsDefault; }  // the program starts with it
  void SetDefault(bool isDefault) { m_IsDefault = isDefault; }
  bool AttractModeStart() const { return m_AttractModeStart; }  // a mark for whoever shows pages by itself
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
