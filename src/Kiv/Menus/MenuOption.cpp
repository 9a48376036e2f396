/*
 * Implements a button of a menu layer, set up from a menu list or by code from an entity and an
 * action text. GotFocus and LoseFocus run the focus actions, switch tint, scale and up or down
 * image, and start an animation sequence that Animate then plays. Process turns a touch into a
 * press when IsTriggered and then IsDue agree, and RunAction starts the action stored for that
 * input. The menu list owns the actions and the button keeps plain pointers, so the list has to
 * outlive the button's use of them.
 */
#include "Kiv/Menus/MenuOption.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/Menus.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "core/framework/input/InputManager.h"
#include "engine/files/Xml.h"

namespace {

// About 115 days, so a button without repeat times in the list does not repeat while a finger
// stays down.
constexpr float kNever = 10'000'000;  // seconds

MenuOption::eInput inputOf(std::string_view type) {
  static constexpr struct {
    std::string_view type;
    MenuOption::eInput input;
  } kInputs[] = {{"up", MenuOption::eInputUp},
                 {"down", MenuOption::eInputDown},
                 {"left", MenuOption::eInputLeft},
                 {"right", MenuOption::eInputRight},
                 {"start", MenuOption::eInputStart},
                 {"select", MenuOption::eInputSelect},
                 {"cancel", MenuOption::eInputCancel},
                 {"select_x", MenuOption::eInputSelect_x},
                 {"select_y", MenuOption::eInputSelect_y},
                 {"secondary2", MenuOption::eInputSelect_y},
                 {"ltrigger", MenuOption::eInputLTrigger},
                 {"rtrigger", MenuOption::eInputRTrigger},
                 {"lbumper", MenuOption::eInputLBumper},
                 {"rbumper", MenuOption::eInputRBumper}};
  // Two of the names lead to eInputSelect_y. ReadInput skips an element whose type ends up as
  // eInputNone.
  for (const auto& one : kInputs)
    if (isSameWord(one.type, type)) return one.input;
  return MenuOption::eInputNone;
}

// The entity that an attribute names, anywhere in the scene.
SVGEntity* findInScene(SVGResource* svg, const pugi::xml_node& element, const char* attribute) {
  const char* name = element.attribute(attribute).value();
  return svg && *name ? svg->Find(name) : nullptr;
}

// The colour after a press. Tint and opacity are restored separately, since other code may have changed one of them.
Colour released(const Colour& now, const Colour& pressed, const Colour& rest) {
  // With rest (1, 1, 1, 1), pressed (.5, .5, .5, 1) and now (.5, .5, .5, .3), the tint returns to
  // white while the changed opacity of .3 stays. Exact comparison works because ShowReleased
  // repeats the multiplication of ShowPressed.
  const Colour& tint = now.r == pressed.r && now.g == pressed.g && now.b == pressed.b ? rest : now;
  return {tint.r, tint.g, tint.b, now.a == pressed.a ? rest.a : now.a};
}

}  // namespace

MenuOption::~MenuOption() = default;

// ---- set-up ----

void MenuOption::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  SetName(element.attribute("name").value());
  // Bind comes before the rest: FindPart searches inside the entity it sets, and ReadLook and
  // ReadInput use its layer.
  Bind(layer, svg ? svg->Find(GetName()) : nullptr);
  // From here on, parts are looked up inside the subentity. If it is named but not found, the
  // entity becomes null and the button takes no touches.
  if (element.attribute("subentity")) m_SVGEntity = FindPart(element, "subentity");
  m_HitBox = FindPart(element, "hitbox");
  m_clipBox = findInScene(svg, element, "clipbox");
  ReadBehaviour(element);
  ReadLook(svg, element);
  for (const pugi::xml_node& child : element.children()) ReadInput(child);
}

void MenuOption::SetMenuData(MenuLayer& layer, SVGEntity* entity, const std::string& onSelectAction) {
  Bind(layer, entity);
  m_CanBeFocused = m_PerformFocusScale = m_PerformFocusTint = true;
  m_FocusScaleTarget = m_FocusTintTarget = entity;
  if (entity) m_DefaultTint = entity->GetColour();
  MenuListResource* list = layer.GetMenuListResource();
  // The list takes over the action, so without a list it is discarded and the button has none for
  // select. It is initialized here because InitializeActions may already have run.
  if (auto action = MenuAction::CreateMenuAction(onSelectAction, &layer); action && list) {
    action->Initialize();
    m_Input[eInputSelect] = &list->AddMenuAction(std::move(action));
  }
}

void MenuOption::Bind(MenuLayer& layer, SVGEntity* entity) {
  m_MenuLayer = &layer;
  m_SVGEntity = entity;
  m_ButtonTouchDownSFX = m_DefaultButtonTouchDownSFX;
  m_ButtonPressSFX = m_DefaultButtonPressSFX;
}

// The entity that an attribute names, within the button's own.
SVGEntity* MenuOption::FindPart(const pugi::xml_node& element, const char* attribute) const {
  const char* name = element.attribute(attribute).value();
  return m_SVGEntity && *name ? m_SVGEntity->Find(name) : nullptr;
}

void MenuOption::ReadBehaviour(const pugi::xml_node& element) {
  m_MenuButton = beginsWithOneOf("tTyY", element, "menubutton");
  // Sound is on unless the value begins with f, n or 0.
  m_SendSoundEvent = !beginsWithOneOf("fFnN0", element, "audio");
  // A value that begins with d makes the button react while the finger is down; otherwise it
  // reacts when the finger lifts. The repeat times below matter in the first case alone.
  m_InputOnEdgeDown = beginsWithOneOf("dD", element, "touch");
  m_AutoRepeatFirst = xmlFloat(element, "autorepeatfirst", kNever);
  m_AutoRepeat = xmlFloat(element, "autorepeat", kNever);
  m_BlockInputWhenSelected = beginsWithOneOf("tTyY1", element, "blockOnSelect");
  // A button without this attribute can have the focus.
  m_CanBeFocused = !element.attribute("canHaveFocus") || beginsWithOneOf("tT1", element, "canHaveFocus");

  m_BannerText = element.attribute("bannertext").value();
  m_UserTag = element.attribute("usertag").value();
  m_GroupNum = xmlInt(element, "group");
  m_QuadrantAction = beginsWithOneOf("tTyY", element, "quadrantaction");
  m_Default = beginsWithOneOf("tTyY1", element, "default");
}

void MenuOption::ReadLook(SVGResource* svg, const pugi::xml_node& element) {
  const auto text = [&](const char* name) { return element.attribute(name).value(); };
  if (element.attribute("FocusScaleTint")) {
    m_PerformFocusScale = m_PerformFocusTint = beginsWithOneOf("tT1", element, "FocusScaleTint");
    // A named target that is not in the scene gives null rather than the button's own entity, and
    // then neither tint nor scale changes.
    m_FocusScaleTarget = m_FocusTintTarget =
        *text("FocusScaleTintTarget") ? findInScene(svg, element, "FocusScaleTintTarget") : m_SVGEntity;
    if (m_FocusTintTarget) m_DefaultTint = m_FocusTintTarget->GetColour();
  }
  if (beginsWithOneOf("tT1", element, "NodeSwap")) {
    m_DownImage = FindPart(element, "DownNode");
    m_UpImage = FindPart(element, "UpNode");
  }
  // These names and the focus target above have to be set before SetAnimationResource, which looks
  // up the sequences and the animated group by them. A missing attribute leaves the name as it
  // was.
  if (element.attribute("select")) m_SelectAnim = text("select");
  if (element.attribute("deselect")) m_DeselectAnim = text("deselect");
  if (MenuListResource* list = m_MenuLayer->GetMenuListResource(); list && *text("animation"))
    SetAnimationResource(text("animationRoot"), list->GetAnimation(text("animation")));
}

void MenuOption::ReadInput(const pugi::xml_node& element) {
  const std::string_view kind = element.name();
  const bool isInput = isSameWord(kind, "input");
  const eInput input = isInput ? inputOf(element.attribute("type").value()) : eInputNone;
  // Leaves before ReadAction, so an unknown input adds no action to the list.
  if (isInput && input == eInputNone) return;
  if (!isInput && !isSameWord(kind, "gotfocus") && !isSameWord(kind, "losefocus")) return;

  // A later element for the same input replaces the earlier action, while focus actions add up and
  // run in the order of the list.
  MenuAction* action = ReadAction(element);
  if (!action) return;
  if (isInput)
    m_Input[size_t(input)] = action;
  else if (isSameWord(kind, "gotfocus"))
    m_GotFocusActions.push_back(action);
  else
    m_LoseFocusActions.push_back(action);
}

MenuAction* MenuOption::ReadAction(const pugi::xml_node& element) {
  MenuListResource* list = m_MenuLayer->GetMenuListResource();
  if (!list) return nullptr;
  // An action text wins over actionlist. The latter finds just those actions that are in the list
  // by now, so they have to come earlier.
  if (const char* text = element.attribute("action").value(); *text) {
    auto action = MenuAction::CreateMenuAction(text, m_MenuLayer);
    return action ? &list->AddMenuAction(std::move(action)) : nullptr;
  }
  const char* name = element.attribute("actionlist").value();
  return *name ? list->FindMenuAction(name) : nullptr;
}

void MenuOption::SetAnimationResource(const std::string& rootNode,
                                      const std::shared_ptr<SVGAnimationResource>& animation) {
  // Buttons that name the same file share this resource, so its remaps are cleared for all of
  // them.
  animation->ClearRemaps();
  m_animation = animation;
  m_AnimationPlayer = std::make_unique<SVGAnimationPlayer>();
  m_AnimationPlayer->SetAnimationResource(animation.get());
  // The order has to match the values of MENUOPTION_ANIM_SELECT and MENUOPTION_ANIM_DESELECT,
  // which index this array.
  m_Sequence = {animation->FindSequence(m_SelectAnim), animation->FindSequence(m_DeselectAnim)};
  if (!m_SVGEntity) return;
  auto* root = dynamic_cast<SVGGroup*>(m_FocusScaleTarget ? m_FocusScaleTarget : m_SVGEntity);
  if (!rootNode.empty())
    if (auto* inner = dynamic_cast<SVGGroup*>(m_SVGEntity->FindNextChildByNameRecursive(rootNode, nullptr)))
      root = inner;
  // The player moves the first group inside the root, not the root itself, whose scale ShowPressed
  // may set.
  if (SVGGroup* moved = root ? root->GetGroup(0) : nullptr) m_AnimationPlayer->BindToGroup(moved, false);
}

// ---- appearance ----

void MenuOption::EnterPage() {
  // A menu button counts as focused all the time, so it keeps its pressed look.
  m_HasFocus = m_MenuButton;
  if (m_AnimationPlayer) PlayFocusSequence(MENUOPTION_ANIM_DESELECT);
  if (m_SVGEntity) m_SVGEntity->SetVisible(SVGVisibility_Inherit);
  RefreshScaleAndTint();
  // Brings back the colour from set-up, even if other code has changed it. A focused button is
  // left out, since this would wipe its pressed tint.
  if (m_PerformFocusTint && m_FocusTintTarget && !m_HasFocus) m_FocusTintTarget->SetColour(m_DefaultTint);
  RefreshTouchUpDown();
  m_AutoRepeatTimer = 0;
}

// Needs a player; the callers test for one.
void MenuOption::PlayFocusSequence(Sequence sequence) {
  m_AnimationPlayer->Reset();
  m_AnimationPlayer->PlaySequence(m_Sequence[sequence]);
  m_AnimationPlayer->Looping(false);
}

void MenuOption::RefreshScaleAndTint() {
  // Acts on a change alone. A second ShowPressed would take the tinted colour for the rest colour:
  // with a tint of .5, white would become .5 and then .25, and a release would restore .5.
  if (m_HasFocus == m_looksPressed) return;
  m_looksPressed = m_HasFocus;
  if (m_HasFocus)
    ShowPressed();
  else
    ShowReleased();
}

void MenuOption::ShowPressed() {
  if (m_PerformFocusTint && m_FocusTintTarget) {
    m_restTint = m_FocusTintTarget->GetColour();
    m_FocusTintTarget->SetColour(m_FocusTint * m_restTint);
  }
  if (m_PerformFocusScale && m_FocusScaleTarget) {
    m_DefaultScale = m_FocusScaleTarget->GetScale();
    m_FocusScaleTarget->SetScale(m_DefaultScale * m_FocusScale);
  }
}

// Keeps a colour or a scale that other code has set since the press.
void MenuOption::ShowReleased() {
  if (m_PerformFocusTint && m_FocusTintTarget)
    m_FocusTintTarget->SetColour(released(m_FocusTintTarget->GetColour(), m_FocusTint * m_restTint, m_restTint));
  // If the scale is no longer the pressed one, other code owns it now.
  if (m_PerformFocusScale && m_FocusScaleTarget && m_FocusScaleTarget->GetScale() == m_DefaultScale * m_FocusScale)
    m_FocusScaleTarget->SetScale(m_DefaultScale);
}

void MenuOption::RefreshTouchUpDown() {
  if (m_UpImage) m_UpImage->SetVisible(!m_HasFocus);
  if (m_DownImage) m_DownImage->SetVisible(m_HasFocus);
}

bool MenuOption::Animate() {
  KIVNode::Animate();
  float blend = 0;
  if (m_AnimationPlayer) {
    m_AnimationPlayer->SetDirty();  // the layer's own player may have moved the same entities
    m_AnimationPlayer->Animate(g_PollRate);
    m_AnimationPlayer->UpdateHierarchy();
    const float length = m_AnimationPlayer->GetSequenceLength();
    // Guards against a sequence of length 0, and against none at all.
    const float progress = length > 0 ? m_AnimationPlayer->GetSequenceTime() / length : 0;
    const bool isLeaving = m_Sequence[MENUOPTION_ANIM_DESELECT] &&
                           m_AnimationPlayer->GetCurrentSequence() == m_Sequence[MENUOPTION_ANIM_DESELECT];
    // The blend is 1 at full focus. A deselect sequence runs it backwards: a quarter of the way
    // through, it is .75.
    blend = isLeaving ? 1 - progress : progress;
  }
  // Texts are touched when the blend changes, not in each frame.
  if (blend != m_LastInterp) TintTexts(blend);
  m_LastInterp = blend;
  return true;
}

// In scenes from SVG files, the texts of a button turn white when it gets the focus.
void MenuOption::TintTexts(float blend) {
  const bool hasAction = std::any_of(m_Input.begin(), m_Input.end(), [](auto* action) { return action != nullptr; });
  // The exact type is needed, so classes derived from SVGGroup are left out; it also makes the
  // static_cast below valid.
  if (!hasAction || !m_SVGEntity || typeid(*m_SVGEntity) != typeid(SVGGroup)) return;
  if (!m_MenuLayer->GetSVGResource() || m_MenuLayer->GetSVGResource()->IsUIT()) return;
  const auto& group = static_cast<const SVGGroup&>(*m_SVGEntity);
  for (int i = 0; i < group.TextCount(); i++) {
    // Halfway, at a blend of .5, red is .875 and green .975.
    group.GetText(i)->SetFillColour(lerp(Colour{.75f, .95f, 1, 1}, Colour(), blend));
    group.GetText(i)->Touch();
  }
}

// ---- the focus ----

void MenuOption::GotFocus(bool visibleSelector) {
  // Notes that the touch began on this button. The focus cannot tell that, because a menu button
  // has it without a touch.
  m_TouchInitInBounds = m_HasFocus = true;
  // With the timer at 0, IsDue fires in its first call; the count of 0 then selects the longer
  // wait before the first repeat.
  m_AutoRepeatTimer = 0;
  m_RepeatCount = 0;
  if (visibleSelector && m_AnimationPlayer) PlayFocusSequence(MENUOPTION_ANIM_SELECT);
  for (MenuAction* action : m_GotFocusActions) action->RunAction(0, 0);
  RefreshScaleAndTint();
  RefreshTouchUpDown();
  if (m_SendSoundEvent) MenuHost::Get().playSound(m_ButtonTouchDownSFX);
}

void MenuOption::LoseFocus(bool visibleSelector) {
  // Keeps the lose-focus actions from running for a button that was not focused.
  if (!m_HasFocus) return;
  m_TouchInitInBounds = false;
  m_HasFocus = m_MenuButton;
  if (visibleSelector && m_AnimationPlayer) PlayFocusSequence(MENUOPTION_ANIM_DESELECT);
  for (MenuAction* action : m_LoseFocusActions) action->RunAction(0, 0);
  RefreshScaleAndTint();
  RefreshTouchUpDown();
}

// ---- being pressed ----

std::optional<SVGEntity::Bounds> MenuOption::GetBounds() const {
  SVGEntity* entity = m_HitBox ? m_HitBox : m_SVGEntity;
  // A hidden hit box switches the button's area off; it does not fall back to the entity.
  if (!entity || (m_HitBox && !m_HitBox->IsShown())) return std::nullopt;
  return entity->GetBounds();
}

bool MenuOption::ClipBoxOK(Vector2 position) const {
  // The children are left out, so content that sticks out of the clip box does not enlarge the
  // area that takes touches.
  return !m_clipBox || MenuLayer::PointInBounds(position, m_clipBox->GetBoundsExlcudeChildren());
}

bool MenuOption::IsUnder(Vector2 position) const {
  if (!m_SVGEntity || !m_SVGEntity->IsShown()) return false;
  const auto bounds = GetBounds();
  return bounds && ClipBoxOK(position) && MenuLayer::PointInBounds(position, *bounds);
}

bool MenuOption::TakesTouches() const { return IsActive() && CanBeFocused() && m_SVGEntity && m_SVGEntity->IsShown(); }

bool MenuOption::TakesTouchAt(Vector2 position) const { return TakesTouches() && IsUnder(position); }

bool MenuOption::IsTriggered() const {
  // The layer needs the focus as well as the button, which matters for menu buttons, as they never
  // give theirs up.
  if (!m_MenuLayer || !m_MenuLayer->HasFocus() || !m_HasFocus || MenuControllers::IsMenuInputBlocked()) return false;
  const TouchData& touch = MenuControllers::GetTouchData(0);
  // touchDown is the state that lets a held finger repeat; a release counts in its own frame.
  const bool isDue = m_InputOnEdgeDown ? touch.touchDown : touch.releaseThisFrame;
  return isDue && IsUnder(m_MenuLayer->GetSVGPos());
}

// Whether the touch presses the button in this frame: once when the finger lifts, or repeatedly while it is down.
bool MenuOption::IsDue() {
  // Process calls this after IsTriggered has agreed, so the timer stands still while the finger is
  // off the button.
  if (m_AutoRepeatTimer >= 0) m_AutoRepeatTimer -= g_PollRate;
  if (!m_InputOnEdgeDown) return m_TouchInitInBounds;
  if (m_AutoRepeatTimer >= 0) return false;
  // The timer has to fall below zero before the next press. With a poll rate of .25, a first wait
  // of .5 and a repeat of .25, presses come in calls 1, 4, 6 and 8.
  m_AutoRepeatTimer = m_RepeatCount++ == 0 ? m_AutoRepeatFirst : m_AutoRepeat;
  return true;
}

void MenuOption::Process() {
  KIVNode::Process();
  if (!IsTriggered() || !IsDue()) return;
  // A touch that is used up cannot press a second time when the finger lifts; GotFocus sets the
  // flag again.
  m_TouchInitInBounds = false;
  if (m_SendSoundEvent) MenuHost::Get().playSound(m_ButtonPressSFX);
  s_LastMenuOptionPressedName = GetName();
  MenuControllers::RecordPress();
  // Consumed before the action runs, so that the action already finds the touch taken.
  InputManager::Instance().ConsumeInput();
  RunAction(0, eInputSelect);
}

void MenuOption::RunAction(int playerNum, eInput input) {
  int pad = 0;
  // The player is recorded even if no action follows. Without menus the pad stays 0.
  if (Menus* menus = m_MenuLayer->GetMenus()) {
    pad = menus->GetControllerForPlayer(playerNum);
    menus->SetLastInputPlayer(playerNum);
  }
  // The range test comes before the lookup, so an input outside the array gives no action instead
  // of a bad index.
  MenuAction* action = input >= eInputFirst && input < eMaxInputs ? m_Input[size_t(input)] : nullptr;
  // The flag is shared by all buttons. Once a button with blockOnSelect has set it, this test
  // stops further actions, and RunAction cannot clear it itself.
  if (s_ActionsConsumed || !action) return;
  // Set before the action runs, so a value that the action gives the flag is not overwritten
  // afterwards.
  s_ActionsConsumed = m_BlockInputWhenSelected;
  action->RunAction(playerNum, pad);
}
