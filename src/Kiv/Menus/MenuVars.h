#pragma once
#include <string_view>

// Values that buttons can set by name. The important one is the mailbox: a button puts a code into MenuEvent, the
// screen that owns the code finds it there in its next step, acts and writes 0. It holds one code; a later one replaces
// it.
class MenuVars {
 public:
  int MenuEvent() const { return m_MenuEvent; }
  void SetMenuEvent(int event) { m_MenuEvent = event; }
  int HUDMenuEvent() const { return m_HUDMenuEvent; }
  void SetHUDMenuEvent(int event) { m_HUDMenuEvent = event; }
  int StoreSubMenu() const { return m_StoreSubMenu; }
  void SetStoreSubMenu(int subMenu) { m_StoreSubMenu = subMenu; }
  int CoalitionBadge() const { return 0; }
  void SetCoalitionBadge(int) {}
  bool Paused() const { return m_Paused; }
  void SetPaused(bool paused) { m_Paused = paused; }
  bool BackButton() const { return m_BackButton; }
  void SetBackButton(bool pressed) { m_BackButton = pressed; }

  // False when there is no whole number of that name.
  bool SetIntProperty(std::string_view name, int value);

 private:
  int m_HUDMenuEvent = 0, m_MenuEvent = 0;
  bool m_Paused = false, m_BackButton = false;
  int m_StoreSubMenu = 0;
};
