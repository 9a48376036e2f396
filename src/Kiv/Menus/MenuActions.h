#pragma once
#include "Kiv/Menus/MenuAction.h"
#include "engine/objects/Ref.h"

class MenuLayerMessageBox;

// SetIntProperty(property, number): a value of MenuVars, as a rule a code for the mailbox.
class MenuActionSetIntProperty final : public MenuAction {
 public:
  void Initialize() override;
  void RunAction(int playerID, int padID) override;
  int GetMenuEvent() const override { return m_Name == "MenuEvent" ? m_Value : 0; }

 private:
  std::string m_Name;
  int m_Value = 0;
};

// NewMenu(page): starts a page. Any second parameter enters it anew when it is the current one already.
class MenuActionNewMenu final : public MenuAction {
 public:
  void RunAction(int playerID, int padID) override;
};

// DisplayMessageBox(popup, action, action): shows a popup that will run one of the actions, for yes and for no.
class MenuActionDisplayMessageBox final : public MenuAction {
 public:
  void Initialize() override;
  void RunAction(int playerID, int padID) override;

 private:
  MenuLayerMessageBox* m_MessageBox = nullptr;
  std::unique_ptr<MenuAction> m_Action1, m_Action2;
};

// RemoveMessageBox(popup, select|cancel): closes the popup of the button and runs one of the named popup's actions. Any
// third parameter closes it at once.
class MenuActionRemoveMessageBox final : public MenuAction {
 public:
  void RunAction(int playerID, int padID) override;
};

// PlaySubAnimation(player, sequence): plays a sequence once beside the layer's own animation.
class MenuActionPlaySubAnimation final : public MenuAction {
 public:
  void Initialize() override { m_AnimationPlayerID = GetIntParam(0); }
  void RunAction(int playerID, int padID) override;

 private:
  int m_AnimationPlayerID = 0;
};

// List(action, action, ...): runs one after the other.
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
