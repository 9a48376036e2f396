#include "Kiv/Menus/MenuOption.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/Menus.h"
#include "Kiv/SVG/XmlValues.h"
#include "core/framework/InputManager.h"

namespace {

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
  for (const auto& one : kInputs)
    if (isSameWord(one.type, type)) return one.input;
  return MenuOption::eInputNone;
}

}  // namespace

MenuOption::~MenuOption() = default;

// ---- set-up ----

void MenuOption::SetMenuData(MenuLayer& layer, const pugi::xml_node& element) {
  m_MenuLayer = &layer;
  const auto text = [&](const char* name) { return element.attribute(name).value(); };
  const auto inScene = [&](const char* name) -> SVGEntity* {
    return *name && layer.GetSVGResource() ? layer.GetSVGResource()->Find(name) : nullptr;
  };
  const auto inEntity = [&](const char* name) -> SVGEntity* {
    return *name && m_SVGEntity ? m_SVGEntity->Find(name) : nullptr;
  };

  SetName(text("name"));
  m_SVGEntity = inScene(text("name"));
  if (element.attribute("subentity")) m_SVGEntity = inEntity(text("subentity"));
  m_HitBox = inEntity(text("hitbox"));
  m_clipBox = inScene(text("clipbox"));

  m_MenuButton = beginsWithOneOf("tTyY", element, "menubutton");
  m_SendSoundEvent = !beginsWithOneOf("fFnN0", element, "audio");
  m_InputOnEdgeDown = beginsWithOneOf("dD", element, "touch");
  m_AutoRepeatFirst = numberOf(element, "autorepeatfirst").value_or(kNever);
  m_AutoRepeat = numberOf(element, "autorepeat").value_or(kNever);
  m_BlockInputWhenSelected = beginsWithOneOf("tTyY1", element, "blockOnSelect");
  if (element.attribute("canHaveFocus")) m_CanBeFocused = beginsWithOneOf("tT1", element, "canHaveFocus");

  if (beginsWithOneOf("tT1", element, "FocusScaleTint")) {
    const char* target = text("FocusScaleTintTarget");
    m_FocusScaleTarget = m_FocusTintTarget = *target ? inScene(target) : m_SVGEntity;
  }
  if (beginsWithOneOf("tT1", element, "NodeSwap")) {
    m_DownImage = inEntity(text("DownNode"));
    m_UpImage = inEntity(text("UpNode"));
  }
  if (const char* select = text("select"); *select) m_SelectAnim = select;
  if (const char* deselect = text("deselect"); *deselect) m_DeselectAnim = deselect;
  if (const char* animation = text("animation"); *animation && layer.GetMenuListResource())
    SetAnimationResource(text("animationRoot"), layer.GetMenuListResource()->GetAnimation(animation));

  for (const pugi::xml_node& child : element.children()) ReadInput(child);
  if (m_FocusTintTarget) m_DefaultTint = m_FocusTintTarget->GetColour();
}

void MenuOption::SetMenuData(MenuLayer& layer, SVGEntity* entity, const std::string& onSelectAction) {
  m_MenuLayer = &layer;
  m_SVGEntity = m_FocusScaleTarget = m_FocusTintTarget = entity;
  if (entity) m_DefaultTint = entity->GetColour();
  if (auto action = MenuAction::CreateMenuAction(onSelectAction, &layer)) {
    action->Initialize();
    m_Input[eInputSelect] = &layer.GetMenuListResource()->AddMenuAction(std::move(action));
  }
}

void MenuOption::ReadInput(const pugi::xml_node& element) {
  const std::string_view kind = element.name();
  const bool isInput = isSameWord(kind, "input");
  const eInput input = isInput ? inputOf(element.attribute("type").value()) : eInputNone;
  if (isInput && input == eInputNone) return;
  if (!isInput && !isSameWord(kind, "gotfocus") && !isSameWord(kind, "losefocus")) return;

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
  if (const char* text = element.attribute("action").value(); *text) {
    auto action = MenuAction::CreateMenuAction(text, m_MenuLayer);
    return action ? &list->AddMenuAction(std::move(action)) : nullptr;
  }
  const char* name = element.attribute("actionlist").value();
  return *name ? list->FindMenuAction(name) : nullptr;
}

void MenuOption::SetAnimationResource(const std::string& rootNode,
                                      const std::shared_ptr<SVGAnimationResource>& animation) {
  animation->ClearRemaps();
  m_animation = animation;
  m_AnimationPlayer = std::make_unique<SVGAnimationPlayer>();
  m_AnimationPlayer->SetAnimationResource(animation.get());
  m_Sequence = {animation->FindSequence(m_SelectAnim), animation->FindSequence(m_DeselectAnim)};
  if (!m_SVGEntity) return;
  auto* root = dynamic_cast<SVGGroup*>(m_FocusScaleTarget ? m_FocusScaleTarget : m_SVGEntity);
  if (!rootNode.empty())
    if (auto* inner = dynamic_cast<SVGGroup*>(m_SVGEntity->FindNextChildByNameRecursive(rootNode, nullptr)))
      root = inner;
  if (SVGGroup* moved = root ? root->GetGroup(0) : nullptr) m_AnimationPlayer->BindToGroup(moved, false);
}

// ---- the look ----

void MenuOption::EnterPage() {
  m_HasFocus = m_MenuButton;
  if (m_AnimationPlayer) PlayFocusSequence(MENUOPTION_ANIM_DESELECT);
  if (m_SVGEntity) m_SVGEntity->SetVisible(SVGVisibility_Inherit);
  RefreshScaleAndTint();
  if (m_FocusTintTarget && !m_HasFocus) m_FocusTintTarget->SetColour(m_DefaultTint);
  RefreshTouchUpDown();
  m_AutoRepeatTimer = 0;
}

void MenuOption::PlayFocusSequence(Sequence sequence) {
  m_AnimationPlayer->Reset();
  m_AnimationPlayer->PlaySequence(m_Sequence[sequence]);
  m_AnimationPlayer->Looping(false);
}

// Gives way under the finger and comes back. What something else has changed meanwhile stays so.
void MenuOption::RefreshScaleAndTint() {
  if (m_HasFocus == m_looksPressed) return;
  m_looksPressed = m_HasFocus;
  if (m_HasFocus) {
    if (m_FocusTintTarget) m_restTint = m_FocusTintTarget->GetColour();
    if (m_FocusScaleTarget) m_DefaultScale = m_FocusScaleTarget->GetScale();
  }
  const Colour pressedTint = m_FocusTint * m_restTint;
  const Vector4 pressedScale = m_DefaultScale * m_FocusScale;
  if (m_FocusTintTarget && (m_HasFocus || m_FocusTintTarget->GetColour() == pressedTint))
    m_FocusTintTarget->SetColour(m_HasFocus ? pressedTint : m_restTint);
  if (m_FocusScaleTarget && (m_HasFocus || m_FocusScaleTarget->GetScale() == pressedScale))
    m_FocusScaleTarget->SetScale(m_HasFocus ? pressedScale : m_DefaultScale);
}

void MenuOption::RefreshTouchUpDown() {
  if (m_UpImage) m_UpImage->SetVisible(!m_HasFocus);
  if (m_DownImage) m_DownImage->SetVisible(m_HasFocus);
}

bool MenuOption::Animate() {
  KIVNode::Animate();
  float blend = 0;
  if (m_AnimationPlayer) {
    m_AnimationPlayer->Animate(g_PollRate);
    m_AnimationPlayer->UpdateHierarchy();
    const float length = m_AnimationPlayer->GetSequenceLength();
    const float share = length > 0 ? m_AnimationPlayer->GetSequenceTime() / length : 0;
    const bool isLeaving = m_Sequence[MENUOPTION_ANIM_DESELECT] &&
                           m_AnimationPlayer->GetCurrentSequence() == m_Sequence[MENUOPTION_ANIM_DESELECT];
    blend = isLeaving ? 1 - share : share;
  }
  if (blend != m_LastInterp) TintTexts(blend);
  m_LastInterp = blend;
  return true;
}

// Only in scenes from SVG files: there the words of a button turn white with the focus.
void MenuOption::TintTexts(float blend) {
  const bool hasAction = std::any_of(m_Input.begin(), m_Input.end(), [](auto* action) { return action != nullptr; });
  if (!hasAction || !m_SVGEntity || typeid(*m_SVGEntity) != typeid(SVGGroup)) return;
  if (!m_MenuLayer->GetSVGResource() || m_MenuLayer->GetSVGResource()->IsUIT()) return;
  const auto& group = static_cast<const SVGGroup&>(*m_SVGEntity);
  for (int i = 0; i < group.TextCount(); i++) {
    group.GetText(i)->SetFillColour(lerp(Colour{.75f, .95f, 1, 1}, Colour(), blend));
    group.GetText(i)->Touch();
  }
}

// ---- the focus ----

void MenuOption::GotFocus(bool visibleSelector) {
  m_TouchInitInBounds = m_HasFocus = true;
  m_AutoRepeatTimer = 0;
  m_RepeatCount = 0;
  if (visibleSelector && m_AnimationPlayer) PlayFocusSequence(MENUOPTION_ANIM_SELECT);
  for (MenuAction* action : m_GotFocusActions) action->RunAction(0, 0);
  RefreshScaleAndTint();
  RefreshTouchUpDown();
  if (m_SendSoundEvent) MenuHost::Get().playSound(m_ButtonTouchDownSFX);
}

void MenuOption::LoseFocus(bool visibleSelector) {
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
  if (!entity || (m_HitBox && !m_HitBox->IsVisible())) return std::nullopt;
  return entity->GetBounds();
}

bool MenuOption::ClipBoxOK(Vector2 position) const {
  return !m_clipBox || MenuLayer::PointInBounds(position, m_clipBox->GetBoundsExlcudeChildren());
}

bool MenuOption::IsTriggered() const {
  if (!m_MenuLayer || !m_MenuLayer->HasFocus() || !m_HasFocus || MenuControllers::IsMenuInputBlocked()) return false;
  const TouchData& touch = MenuControllers::GetTouchData(0);
  if (!(m_InputOnEdgeDown ? touch.touchDown : touch.releaseThisFrame)) return false;
  const auto bounds = GetBounds();
  const Vector2 place = m_MenuLayer->GetSVGPos();
  return bounds && m_SVGEntity && m_SVGEntity->IsVisible() && MenuLayer::PointInBounds(place, *bounds) &&
         ClipBoxOK(place);
}

// Whether the touch fires in this frame: once when the finger lifts, or again and again while it is down.
bool MenuOption::IsDue() {
  if (m_AutoRepeatTimer >= 0) m_AutoRepeatTimer -= g_PollRate;
  if (!m_InputOnEdgeDown) return m_TouchInitInBounds;
  if (m_AutoRepeatTimer >= 0) return false;
  m_AutoRepeatTimer = m_RepeatCount++ == 0 ? m_AutoRepeatFirst : m_AutoRepeat;
  return true;
}

void MenuOption::Process() {
  KIVNode::Process();
  if (!IsTriggered() || !IsDue()) return;
  m_TouchInitInBounds = false;
  if (m_SendSoundEvent) MenuHost::Get().playSound(m_ButtonPressSFX);
  s_LastMenuOptionPressedName = GetName();
  InputManager::Instance().ConsumeInput();
  RunAction(0, eInputSelect);
}

void MenuOption::RunAction(int playerNum, eInput input) {
  int pad = 0;
  if (Menus* menus = m_MenuLayer->GetMenus()) {
    pad = menus->GetControllerForPlayer(playerNum);
    menus->SetLastInputPlayer(playerNum);
  }
  MenuAction* action = m_Input[size_t(input)];
  if (s_ActionsConsumed || !action) return;
  s_ActionsConsumed = m_BlockInputWhenSelected;
  action->RunAction(playerNum, pad);
}
