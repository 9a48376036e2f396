#pragma once
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/Menus/Navigation.h"
#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/animation/SVGSubAnimationPlayer.h"
#include "Kiv/SVG/scene/SVGNode.h"

namespace pugi {
class xml_node;
}

class Camera;
class MenuListResource;
class MenuOption;
class MenuPage;
class MenuScrollPanel;
class Menus;
class SVGHitBox;
class SVGImage;
class SVGResource;
class SVGText;

enum eMenuAction { eAction_Select, eAction_Cancel };

// One layer of a page: a vector scene with its buttons and scrolling lists. Every screen of the game derives from it.
//
// It plays the sequence "In" when its page is entered, then loops "Idle", and plays "Out" when the page is left. While
// the layer has the focus, a touch that begins on a button gives that button the focus; the button itself detects
// whether it was pressed.
//
// A derived layer looks up its entities in Instance, fills them in EnterPage and acts on its menu events in Process.
class MenuLayer : public SVGNode {
 public:
  enum AnimState {
    eAnim_NotStarted,
    eAnim_Sequence,
    eAnim_Idle,
    eAnim_Out,
    eAnim_Finished,
    eAnim_Custom,  // for derived layers
    eAnim_Custom2,
    eAnim_Custom3
  };

  MenuLayer();
  ~MenuLayer() override;
  using SVGNode::Bind;

  // ---- the life of a layer ----
  bool Initialize() override;
  void Process() override;
  bool Animate() override;
  void Render(float delta) override;
  virtual void SetExtraData(const pugi::xml_node& element);  // the layer's own attributes in the menu list
  virtual void EnterPage();
  // Starts the exit animation. It is polled every frame until all layers of the page return true.
  virtual bool ExitPage(eMenuAction action);
  virtual void SetFragmentActive(bool active);  // an inactive layer is neither processed nor drawn
  virtual void SetFocus(bool hasFocus) { m_HasFocus = hasFocus; }
  virtual void RefreshAssets();
  bool HasFocus() const { return m_HasFocus; }  // takes touches

  // ---- animation ----
  const SVGAnimation* FindSequence(std::string_view name);  // null when there is none
  const SVGAnimation* GetSequence(std::string_view name);   // the same, but a missing one is reported
  // Given a sub-player's index, the sequence plays there and the layer's own animation continues.
  void PlayLayerSequence(const SVGAnimation* sequence, bool looping, bool returnToIdle, bool idleToOut,
                         bool invisibleOnFinish, int subAnimationPlayerID = -1);
  void SetInAnimation(std::string name);  // "" for none
  void SetIdleAnimation(std::string name);
  void SetOutAnimation(std::string name);
  AnimState GetAnimState() const { return m_eAnimState; }
  void CreateSubAnimationPlayer();
  SVGSubAnimationPlayer* GetSubAnimationPlayer(int index);  // null when the index is out of range

  // ---- buttons and scrolling lists ----
  // From the menu list, of the class that the element names. `svg` is the layer's scene and may be null.
  MenuOption& AddOption(SVGResource* svg, const pugi::xml_node& element);
  MenuOption& AddOption(std::unique_ptr<MenuOption> option);
  // Makes an entity a button that runs an action.
  MenuOption& AddOption(SVGEntity* entity, const std::string& action);
  MenuScrollPanel& AddScrollPanel(SVGResource* svg, const pugi::xml_node& element);
  MenuScrollPanel& AddScrollPanel(std::unique_ptr<MenuScrollPanel> panel);
  MenuOption* FindOption(std::string_view name) const;
  MenuScrollPanel* FindScrollPanel(std::string_view name) const;
  int GetNumOptions() const { return int(m_MenuOptions.size()); }
  MenuOption* GetOption(int index) const;
  bool HasAMenuOptionGotFocus() const;
  void SetNextOption(MenuOption* next) { m_NextOption = next; }

  // ---- the tutorial's whitelist ----
  // While the list is not empty, HandleMenuEvent discards every code that is not on it. It outlasts page changes.
  void WhitelistMenuAction(int code) { m_MenuActionWhitelist.push_back(code); }
  void ClearMenuActionWhitelist() { m_MenuActionWhitelist.clear(); }
  bool HasMenuActionWhitelist() const { return !m_MenuActionWhitelist.empty(); }
  bool IsMenuActionAllowed(int code) const;

  // ---- coordinates ----
  // A scene fills the screen's height and is centred; y grows down. Screen points here go from 0 at the upper left to 1
  // at the lower right.
  Vector2 ScreenSpaceToSVGSpace(Vector2 point) const;
  Vector2 GetSVGPos(int touch = 0) const;  // the position of a touch
  Vector2 GetSVGFlick() const;             // the speed with which the first finger lifts, in scene units per second
  Vector2 GetPointerSVGPos() const;        // the mouse position, whether or not a button is down
  Vector2 WorldSpaceToSVGSpace(Vector3 worldPosition, const Camera& camera) const;
  // The result goes from 0 at the lower left to 1 at the upper right, clamped to the screen.
  Vector2 SVGSpaceToScreenSpace(Vector2 point) const;
  // Converts pixels of a camera's render target to screen pixels.
  static Vector2 CameraPosToScreenPos(Vector2 pixel, const Camera& camera);
  static bool PointInBounds(Vector2 point, const SVGEntity::Bounds& bounds);  // a point on an edge counts as outside
  // Moves what is named "Left:...", "Right:...", "Top:..." or "Bot:..." to that edge of the screen.
  void CheckAlignment(SVGEntity* entity);
  void AlignToScreen();  // recomputes the screen edges and aligns the whole scene
  // The edges of the screen in scene units.
  static float GetLeftX() { return m_LeftX; }
  static float GetRightX() { return m_RightX; }
  static float GetTopY() { return m_TopY; }
  static float GetBotY() { return m_BotY; }

  Menus* GetMenus() const { return m_Menus; }
  void SetMenus(Menus* menus) { m_Menus = menus; }
  MenuPage* GetCurrentPage() const { return m_CurrentPage; }  // where it was shown last
  void SetCurrentPage(MenuPage* page) { m_CurrentPage = page; }
  MenuListResource* GetMenuListResource() const { return m_MenuListResource; }
  void SetMenuListResource(MenuListResource* resource) { m_MenuListResource = resource; }
  // Flushes queued text before the layer is drawn, so that the layer covers it.
  void SetShouldFlushText(bool flush) { m_ShouldFlushText = flush; }

 protected:
  SVGEntity* Find(std::string_view name) const;                      // in the scene; null without one
  bool HasInAnimation() { return FindSequence(m_InAnimationName); }  // can be called in Instance

  // Looks up required entities, in Instance: Bind(m_Title, "Title") or Bind(m_Stars, "Star#", 1).
  SceneBinder Scene() const;
  template <class Field, class... First>
  void Bind(Field& field, std::string_view name, First... first) const {
    Scene().Bind(field, name, first...);
  }
  // On a tablet-shaped screen, shrinks the named groups so that they fit side by side.
  void ScaleOnTablet(std::initializer_list<std::string_view> groups) const;
  void ScaleOnTablet(std::initializer_list<std::string_view> groups, float scale) const;

  // While the layer has the focus, passes the code in the mailbox to OnMenuEvent and clears it if that returns true.
  // A layer calls this from its Process.
  void HandleMenuEvent();
  virtual bool OnMenuEvent(int /*code*/) { return false; }  // false leaves the code for other layers
  // Whether the button with this code may spend or discard something. Repeated clicks do not press it.
  virtual bool IsCostly(int /*code*/) const { return false; }

  static inline float m_LeftX = 0, m_RightX = 0, m_TopY = 0, m_BotY = 0;
  std::vector<std::unique_ptr<MenuOption>> m_MenuOptions;
  std::vector<std::unique_ptr<MenuScrollPanel>> m_MenuScrollPanels;

  std::string m_InAnimationName = "In", m_IdleAnimationName = "Idle", m_OutAnimationName = "Out";
  // Set by Initialize.
  const SVGAnimation *m_InAnimation = nullptr, *m_IdleAnimation = nullptr, *m_OutAnimation = nullptr;
  AnimState m_eAnimState = eAnim_NotStarted;
  bool m_PlayOnEnter = true;             // otherwise it is entered hidden
  bool m_AllowInvisibleOnFinish = true;  // hides when a sequence has ended
  bool m_UseIdleAnim = true;

  // Options read from the menu list, for use by derived layers.
  bool m_RemoveOrphanedMessageBox = false, m_ForceRebind = false;
  float m_zdepth = 0;

 private:
  void HideWhenFinished();
  bool IgnoresStrayClick() const;
  void FindTouchedOption();
  void MoveFocus();
  void DropFocus();

  std::deque<SVGSubAnimationPlayer> m_SubAnimationPlayer;
  bool m_ReturnToIdle = false;       // "Idle" follows
  bool m_IdleToOut = false;          // "Out" follows "Idle"
  bool m_InvisibleOnFinish = false;  // hides when the current sequence has ended

  MenuPage* m_CurrentPage = nullptr;
  Menus* m_Menus = nullptr;
  MenuListResource* m_MenuListResource = nullptr;
  bool m_HasFocus = false;
  // Whether one button always has the focus. Otherwise a button has it only while it is touched.
  bool m_SetDefaultFocus = true, m_ShowHighlight = false;
  MenuOption *m_NextOption = nullptr, *m_CurrOption = nullptr;
  bool m_ShouldFlushText = false;
  std::vector<int> m_MenuActionWhitelist;
};
