#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/Menus/MenuAction.h"
#include "Kiv/SVG/animation/SVGAnimationPlayer.h"
#include "Kiv/SVG/scene/SVGEntity.h"
#include "core/framework/KIVNode.h"

namespace pugi {
class xml_node;
}

class MenuLayer;
class SVGAnimation;
class SVGResource;

// A button: an entity of its layer's scene that can be pressed. The touch must begin and end on it, but the finger may
// leave it in between. Rows of scrolling lists derive from it and show their data in Refresh.
class MenuOption : public KIVNode {
 public:
  enum eInput {
    eInputNone = -1,
    eInputFirst = 0,
    eInputUp = 0,
    eInputDown,
    eInputLeft,
    eInputRight,
    eInputStart,
    eInputSelect,  // pressed
    eInputCancel,
    eInputSelect_x,
    eInputSelect_y,
    eInputLTrigger,
    eInputRTrigger,
    eInputLBumper,
    eInputRBumper,
    eMaxInputs
  };

  ~MenuOption() override;

  // From the menu list; `svg` is the layer's scene and may be null. A derived class runs this first.
  virtual void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element);
  // A button made by code: it shrinks and darkens under the finger.
  void SetMenuData(MenuLayer& layer, SVGEntity* entity, const std::string& onSelectAction);
  virtual void EnterPage();
  virtual void Refresh(int /*index*/) {}  // a scrolling list calls this with the index of its data

  // ---- called by the layer ----
  void GotFocus(bool visibleSelector);
  void LoseFocus(bool visibleSelector);
  bool HasFocus() const { return m_HasFocus; }
  bool CanBeFocused() const { return m_CanBeFocused; }
  void Process() override;
  bool Animate() override;
  void Render(float) override {}  // the layer draws the scene

  void RunAction(int playerNum, eInput input);
  // The menu event that a press raises; 0 for none.
  int GetMenuEvent() const { return m_Input[eInputSelect] ? m_Input[eInputSelect]->GetMenuEvent() : 0; }

  SVGEntity* GetEntity() const { return m_SVGEntity; }
  MenuLayer* GetMenuLayer() const { return m_MenuLayer; }
  // The area that can be pressed, in scene units. None without an entity, or while the hit box is hidden.
  std::optional<SVGEntity::Bounds> GetBounds() const;
  bool ClipBoxOK(Vector2 position) const;     // not clipped at this point
  bool TakesTouches() const;                  // can be pressed now
  bool TakesTouchAt(Vector2 position) const;  // a touch that begins there would give it the focus

  static inline bool s_ActionsConsumed = false;  // no more actions in this frame
  static inline std::string s_LastMenuOptionPressedName;
  static inline std::string m_DefaultButtonTouchDownSFX = "SFX_ButtonTouchDown";
  static inline std::string m_DefaultButtonPressSFX = "SFX_ButtonPress";

 protected:
  SVGEntity* m_SVGEntity = nullptr;
  MenuLayer* m_MenuLayer = nullptr;
  std::string m_ButtonTouchDownSFX = m_DefaultButtonTouchDownSFX, m_ButtonPressSFX = m_DefaultButtonPressSFX;
  bool m_CanBeFocused = true;
  bool m_HasFocus = false;
  SVGEntity *m_clipBox = nullptr, *m_HitBox = nullptr;

  // The pressed look.
  bool m_PerformFocusScale = false, m_PerformFocusTint = false;
  SVGEntity *m_FocusScaleTarget = nullptr, *m_FocusTintTarget = nullptr;
  Colour m_FocusTint{.9f, .9f, .9f, .8f};
  Colour m_DefaultTint;  // restored when the page is entered
  float m_FocusScale = .9f;
  Vector4 m_DefaultScale{1};  // before it was pressed
  SVGEntity *m_UpImage = nullptr, *m_DownImage = nullptr;

  // Attributes of the menu list, for use by derived classes.
  std::string m_BannerText, m_UserTag;
  int m_GroupNum = 0;
  bool m_QuadrantAction = false, m_Default = false;

 private:
  enum Sequence { MENUOPTION_ANIM_SELECT, MENUOPTION_ANIM_DESELECT, MENUOPTION_ANIM_TOTAL };

  void Bind(MenuLayer& layer, SVGEntity* entity);
  SVGEntity* FindPart(const pugi::xml_node& element, const char* attribute) const;
  void ReadBehaviour(const pugi::xml_node& element);
  void ReadLook(SVGResource* svg, const pugi::xml_node& element);
  void ReadInput(const pugi::xml_node& element);
  MenuAction* ReadAction(const pugi::xml_node& element);
  void SetAnimationResource(const std::string& rootNode, const std::shared_ptr<SVGAnimationResource>& animation);
  void PlayFocusSequence(Sequence sequence);
  bool IsUnder(Vector2 position) const;  // shown there, and not clipped
  bool IsTriggered() const;
  bool IsDue();
  void RefreshScaleAndTint();
  void ShowPressed();
  void ShowReleased();
  void RefreshTouchUpDown();
  void TintTexts(float blend);

  std::unique_ptr<SVGAnimationPlayer> m_AnimationPlayer;
  std::shared_ptr<SVGAnimationResource> m_animation;
  std::array<const SVGAnimation*, MENUOPTION_ANIM_TOTAL> m_Sequence{};
  std::string m_SelectAnim = "Item_Select", m_DeselectAnim = "Item_Deselect";

  bool m_InputOnEdgeDown = false;    // fires while the finger is down, with auto-repeat
  bool m_TouchInitInBounds = false;  // the touch that gave it the focus has not fired yet
  bool m_SendSoundEvent = true;
  bool m_MenuButton = false;  // always shows its focused look
  bool m_BlockInputWhenSelected = false;
  float m_AutoRepeatFirst = 0, m_AutoRepeat = 0, m_AutoRepeatTimer = 0;  // seconds
  int m_RepeatCount = 0;
  std::vector<MenuAction*> m_GotFocusActions, m_LoseFocusActions;
  std::array<MenuAction*, eMaxInputs> m_Input{};

  bool m_looksPressed = false;
  Colour m_restTint;  // before it was pressed
  float m_LastInterp = -1;
};
