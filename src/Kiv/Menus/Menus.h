#pragma once
#include <array>
#include <string>
#include <string_view>

#include "Kiv/Menus/MenuListResource.h"

// The root of the interface tree: all layers and pages of all menu lists. One page is current. The next one waits until
// every layer of the current one has left.
class Menus : public KIVNode {
 public:
  enum eMenuState { eState_Idle, eState_Changing, eState_Terminating };
  static constexpr int eMaxControllers = 4;

  // ---- what there is ----
  MenuListResource& GetMenuList() { return m_MenuList; }
  const std::vector<std::unique_ptr<MenuLayer>>& GetMenuLayers() const { return m_MenuList.GetMenuLayers(); }
  MenuPage* FindMenu(std::string_view name) const { return m_MenuList.FindMenu(name); }
  MenuLayer* FindMenuLayer(std::string_view name) const { return m_MenuList.FindMenuLayer(name); }
  MenuPage* GetStartPage() const;
  void AttatchChildern();       // takes in what was read since
  void InitializeNewContent();  // lets all actions look up what they name

  // ---- pages ----
  // Null leaves no page at all. A later request replaces one that is still waiting.
  void StartMenu(MenuPage* page, eMenuAction action, bool forceReEnter);
  // By name; "" and "null" mean no page. False, and nothing changes, for any other name that no page has.
  bool StartMenu(std::string_view name, eMenuAction action, bool forceReEnter);
  MenuPage* GetCurrentMenu() const { return m_CurrentMenu; }
  MenuPage* GetNextMenu() const { return m_NextMenu; }
  MenuPage* GetLastMenu() const { return m_LastMenu; }
  const std::string& GetPreviousMenu() const { return m_PreviousMenu; }  // current when the last change was requested
  bool IsChangingMenu() const { return m_NextMenu && m_NextMenu != m_CurrentMenu; }
  bool PageExiting() const { return m_State == eState_Changing; }
  bool IsIdle() const { return m_State == eState_Idle; }
  bool MenuFinished() const { return !m_CurrentMenu && !m_NextMenu && IsIdle(); }
  void ResetIdleTimer() { m_IdleTimer = 0; }
  void SetTerminateDelay(float seconds) { m_TerminateDelay = seconds; }
  void TerminateSceneWhenFinished() { m_TerminateSceneWhenFinished = true; }

  // ---- players and their controllers ----
  int GetControllerForPlayer(int playerNum) const { return m_ControllerID[size_t(playerNum)]; }
  void SetControllerForPlayer(int playerNum, int controllerID) { m_ControllerID[size_t(playerNum)] = controllerID; }
  int GetLastInputPlayer() const { return m_LastInputPlayer; }
  void SetLastInputPlayer(int playerNum) { m_LastInputPlayer = playerNum; }

  bool Instance() override;
  bool Initialize() override;
  void Process() override;

 private:
  void ChangePage();

  MenuListResource m_MenuList;
  eMenuState m_State = eState_Idle;
  std::array<int, eMaxControllers> m_ControllerID{0, 1, 2, 3};
  int m_LastInputPlayer = 0;
  MenuPage *m_CurrentMenu = nullptr, *m_LastMenu = nullptr, *m_NextMenu = nullptr;
  std::string m_PreviousMenu;
  eMenuAction m_ExitAction = eAction_Select;
  bool m_TerminateSceneWhenFinished = false;
  float m_IdleTimer = 0, m_TerminateTimer = 0, m_TerminateDelay = 0;  // seconds
};
