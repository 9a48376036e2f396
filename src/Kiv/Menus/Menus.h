#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "Kiv/Menus/MenuListResource.h"

// The root of the interface tree: all layers and pages of all menu lists. One page is current. The next one waits until
// every layer of the current one has left.
class Menus : public KIVNode {
 public:
  enum eMenuState { eState_Idle, eState_Changing, eState_Terminating };
  enum ControllerCount { eMaxControllers = 4 };
  Menus() { s_newest = this; }
  ~Menus() override;

  // ---- content ----
  // Starts a new collection of menu lists with this list. The collection is destroyed with the tree.
  static void SetMenusList(const std::string& fileName);
  // Adds another menu list. The first list is always read at once.
  static MenuListResource& AddToMenuList(const std::string& fileName, bool spreadOverFrames);
  static MenuListResource* GetMenuList() { return m_MenuList.get(); }     // null before the first list
  static const std::vector<std::unique_ptr<MenuLayer>>& GetMenuLayers();  // empty before the first list
  static MenuPage* FindMenu(std::string_view name) { return m_MenuList ? m_MenuList->FindMenu(name) : nullptr; }
  static MenuLayer* FindMenuLayer(std::string_view name) {
    return m_MenuList ? m_MenuList->FindMenuLayer(name) : nullptr;
  }
  // Attaches newly loaded content; layers are attached only once there is a page. Returns false before the first list.
  bool AttatchChildern();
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
  bool PageChanging() const { return IsChangingMenu(); }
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
  void EnableInput(bool enable) { m_InputEnabled = enable; }  // every page request also calls this
  void SetTouchControl(bool hasTouchControl) { m_HasTouchControl = hasTouchControl; }
  bool HasTouchControl() const { return m_HasTouchControl; }

  bool Instance() override { return AttatchChildern(); }
  bool Initialize() override;
  void Process() override;

  // ---- for a derived tree ----
  virtual MenuPage* GetStartPage() const;
  virtual void EnterPage(bool /*beforeMenuPage*/) {}  // before a page enters, and after
  virtual bool ExitPage() { return true; }            // the page has left; false keeps the next one waiting
  virtual void SceneWillTerminate() {}

 protected:
  bool m_InputEnabled = false;
  float m_IdleTimer = 0, m_TerminateTimer = 0;  // seconds

 private:
  void ChangePage();

  // Like the scene objects, it is not destroyed at exit, because its textures would outlive the renderer.
  static inline std::unique_ptr<MenuListResource>& m_MenuList = *new std::unique_ptr<MenuListResource>;
  static inline const Menus* s_newest = nullptr;  // the tree that owns the menu list
  eMenuState m_State = eState_Idle;
  std::array<int, eMaxControllers> m_ControllerID{0, 1, 2, 3};
  int m_LastInputPlayer = 0;
  MenuPage *m_CurrentMenu = nullptr, *m_LastMenu = nullptr, *m_NextMenu = nullptr;
  std::string m_PreviousMenu;
  eMenuAction m_ExitAction = eAction_Select;
  bool m_TerminateSceneWhenFinished = false, m_HasTouchControl = false;
  float m_TerminateDelay = 0;  // seconds
};
