#pragma once
#include "Kiv/Menus/MenuAction.h"
#include "engine/objects/Ref.h"

class MenuLayerMessageBox;

// SetIntProperty(name, number): sets a property of MenuVars, usually MenuEvent.
class MenuActionSetIntProperty final : public MenuAction {
 public:
  void Initialize() override;
  void RunAction(int playerID, int padID) override;
  int GetMenuEvent() const override { return m_Name == "MenuEvent" ? m_Value : 0; }

 private:
  std::string m_Name;
  int m_Value = 0;
};

// NewMenu(page): starts a page. With any second parameter, a page that is already current is entered again.
class MenuActionNewMenu final : public MenuAction {
 public:
  void RunAction(int playerID, int padID) override;
};

// DisplayMessageBox(popup, select action, cancel action): shows a popup whose buttons run these actions.
class MenuActionDisplayMessageBox final : public MenuAction {
 public:
  void Initialize() override;
  void RunAction(int playerID, int padID) override;

 private:
  MenuLayerMessageBox* m_MessageBox = nullptr;
  std::unique_ptr<MenuAction> m_Action1, m_Action2;
};

// RemoveMessageBox(popup, select|cancel): closes the popup that owns the button and runs the select or cancel action of
// the named popup. With any third parameter, it closes without its exit animation.
class MenuActionRemoveMessageBox final : public MenuAction {
 public:
  void RunAction(int playerID, int padID) override;
};

// PlaySubAnimation(player, sequence): plays a sequence once on a sub-animation player of the layer.
class MenuActionPlaySubAnimation final : public MenuAction {
 public:
  void Initialize() override { m_AnimationPlayerID = GetIntParam(0); }
  void RunAction(int playerID, int padID) override;

 private:
  int m_AnimationPlayerID = 0;
};

// List(action, action, ...): runs several actions in order.
class MenuActionList final : public MenuAction {
 public:
  void Initialize() override;
  void RunAction(int playerID, int padID) override;
  int GetMenuEvent() const override;

 private:
  std::vector<std::unique_ptr<MenuAction>> m_MenuAction;
};

// QuitGame(): does nothing, since a phone's operating system closes programs itself.
class MenuActionQuitGame final : public MenuAction {};
