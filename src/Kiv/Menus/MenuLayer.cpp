/*
 * Runs one layer of a menu page: its animations, its touches and its conversions between pixels
 * and scene units. SetExtraData reads the sequence names that Initialize looks up, so it must run
 * before it. EnterPage starts the entrance, Animate then leads from one sequence to the next
 * through m_eAnimState, and ExitPage, polled, ends the visit. Process puts a touched button into
 * m_NextOption, and MoveFocus makes it m_CurrOption. The screen edges are static: all layers share
 * them, and they hold the values of the layer aligned last.
 */
#include "Kiv/Menus/MenuLayer.h"

#include <algorithm>

#include "Kiv/Menus/FindByName.h"
#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Log.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/files/Xml.h"
#include "engine/input/Input.h"

namespace {

constexpr int kMaxSubAnimationPlayers = 64;

Vector2 screenSize() { return {float(Drawing::GetWidth()), float(Drawing::GetHeight())}; }

// Creates an instance of the class that the element names, or a plain Node when it names none.
template <class Node>
std::unique_ptr<Node> makeNode(const pugi::xml_node& element) {
  // A name that is unknown, or that belongs to a class of another kind, is logged and gives a
  // plain Node, so callers get an object in every case.
  const std::string className = element.attribute("class").value();
  if (className.empty()) return std::make_unique<Node>();
  auto node = MenuClasses::Make<Node>(className);
  if (node) return node;
  logError("There is no menu class " + className);
  return std::make_unique<Node>();
}

}  // namespace

MenuLayer::MenuLayer() { SetAutoPlay(false); }
// Defined here because the header only declares MenuOption and MenuScrollPanel, and unique_ptr
// needs the complete types to delete them.
MenuLayer::~MenuLayer() = default;

// ---- set-up ----

void MenuLayer::SetExtraData(const pugi::xml_node& element) {
  // A missing attribute keeps the current value, so a derived layer can set its own defaults
  // beforehand. An empty one does replace the name.
  const auto readText = [&](const char* name, std::string& value) {
    if (const auto attribute = element.attribute(name)) value = attribute.value();
  };
  // Anything but exactly "false" counts as true, even "0" or an empty value.
  const auto readFlag = [&](const char* name, bool& value) {
    if (const auto attribute = element.attribute(name)) value = attribute.value() != std::string_view("false");
  };
  readText("inanim", m_InAnimationName);
  readText("idleanim", m_IdleAnimationName);
  readText("outanim", m_OutAnimationName);
  readFlag("playonenter", m_PlayOnEnter);
  readFlag("allowinvisibleonfinish", m_AllowInvisibleOnFinish);
  readFlag("setdefaultfocus", m_SetDefaultFocus);
  readFlag("showhighlight", m_ShowHighlight);
  readFlag("removeiforphaned", m_RemoveOrphanedMessageBox);
  readFlag("forceRebind", m_ForceRebind);
  m_zdepth = xmlFloat(element, "zdepth", m_zdepth);
  // A count of 100 gives 64 players; a negative one gives none, since the loop does not run.
  const int players = std::min(xmlInt(element, "subanimationcount"), kMaxSubAnimationPlayers);
  for (int i = 0; i < players; i++) CreateSubAnimationPlayer();
  // Stricter than readFlag: here only "true" switches the flag on.
  if (const auto flush = element.attribute("flushText")) m_ShouldFlushText = flush.value() == std::string_view("true");
}

bool MenuLayer::Initialize() {
  SetFragmentActive(false);
  m_InAnimation = FindSequence(m_InAnimationName);
  m_IdleAnimation = FindSequence(m_IdleAnimationName);
  m_OutAnimation = FindSequence(m_OutAnimationName);
  // Without a highlight no button has the focus by default. As m_ShowHighlight starts as false,
  // the default focus needs "showhighlight" in the menu list.
  if (!m_ShowHighlight) m_SetDefaultFocus = false;
  AlignToScreen();
  return true;
}

void MenuLayer::AlignToScreen() {
  if (!GetSVGResource() || GetSVGResource()->GetWidth() <= 0) return;
  const Vector2 upperLeft = ScreenSpaceToSVGSpace({0, 0}), lowerRight = ScreenSpaceToSVGSpace({1, 1});
  m_LeftX = upperLeft.x, m_TopY = upperLeft.y;
  m_RightX = lowerRight.x, m_BotY = lowerRight.y;
  CheckAlignment(GetHierarchy());
}

// Searches from the entity downwards. The text may stand anywhere in a name, and the first match
// in the order left, right, top, bottom decides. The search stops at an aligned entity, so a
// "Top:" inside a "Left:" is not aligned itself. The coordinate is replaced, not shifted, so
// aligning again does not add up.
void MenuLayer::CheckAlignment(SVGEntity* entity) {
  const auto isCalled = [&](std::string_view part) { return entity->GetName().find(part) != std::string::npos; };
  if (isCalled("Left:"))
    entity->SetPositionX(m_LeftX);
  else if (isCalled("Right:"))
    entity->SetPositionX(m_RightX);
  else if (isCalled("Top:"))
    entity->SetPositionY(m_TopY);
  else if (isCalled("Bot:"))
    entity->SetPositionY(m_BotY);
  else
    for (SVGEntity* child = entity->FirstChild(); child; child = child->NextSibling()) CheckAlignment(child);
}

SceneBinder MenuLayer::Scene() const { return SceneBinder(GetHierarchy()); }

SVGEntity* MenuLayer::Find(std::string_view name) const {
  return GetSVGResource() ? GetSVGResource()->Find(name) : nullptr;
}

void MenuLayer::ScaleOnTablet(std::initializer_list<std::string_view> groups) const {
  ScaleOnTablet(groups, GameConfig::IPAD_ASPECT_SCALE);
}

void MenuLayer::ScaleOnTablet(std::initializer_list<std::string_view> groups, float scale) const {
  if (!MenuRoot::Instance() || !MenuRoot::Instance()->IsIPadAspect()) return;
  for (const std::string_view name : groups) Scene().Get(name).SetScale(scale);
}

void MenuLayer::RefreshAssets() {
  if (SVGHierarchy* scene = GetHierarchy()) scene->RefreshAssets();
}

void MenuLayer::SetFragmentActive(bool active) {
  SetActive(active);
  SetVisible(active);
}

// ---- entering and leaving ----

void MenuLayer::EnterPage() {
  RefreshAssets();
  m_NextOption = m_CurrOption = nullptr;
  for (SVGSubAnimationPlayer& player : m_SubAnimationPlayer) player.Stop();
  m_IdleToOut = false;
  m_eAnimState = eAnim_NotStarted;
  if (m_PlayOnEnter) {
    m_ReturnToIdle = true;
    m_eAnimState = eAnim_Sequence;
    PlaySequence(m_InAnimation, false);
  }
  // A layer that does not play on entering stays hidden until PlayLayerSequence shows it.
  SetVisible(m_PlayOnEnter);
  // Clears what the last ExitPage set; otherwise HideWhenFinished could hide the layer again
  // during the new visit.
  if (m_ReturnToIdle) m_InvisibleOnFinish = false;

  for (auto& option : m_MenuOptions) option->EnterPage();
  // Only notes the first button, or null if there are none; MoveFocus gives it the focus once the
  // layer has its own.
  if (m_SetDefaultFocus) m_NextOption = GetOption(0);
  for (auto& panel : m_MenuScrollPanels) panel->EnterPage();
}

// The first poll finds "In" or "Idle" playing and starts "Out"; later polls find "Out" and wait
// until it is complete. Without an "Out" sequence the layer is done at once. If some other
// sequence is playing, "Out" is not started and the layer waits for that one instead.
bool MenuLayer::ExitPage(eMenuAction /*action*/) {
  const SVGAnimation* current = GetAnimationPlayer().GetCurrentSequence();
  bool isDone = false;
  if (current == m_InAnimation || current == m_IdleAnimation) {
    m_eAnimState = eAnim_Out;
    isDone = !m_OutAnimation;
    if (m_OutAnimation) {
      // If "In" and "Out" name the same sequence, this branch is taken on every poll. Without the
      // test, the sequence would restart each frame and never end.
      if (current != m_OutAnimation) PlaySequence(m_OutAnimation, false);
      m_InvisibleOnFinish = true;
    }
  }
  isDone = isDone || GetAnimationPlayer().IsComplete();
  if (isDone) m_eAnimState = eAnim_Finished;
  HideWhenFinished();
  return isDone;
}

void MenuLayer::HideWhenFinished() {
  if (!GetAnimationPlayer().IsPlaying() && m_InvisibleOnFinish && m_AllowInvisibleOnFinish) SetVisible(false);
}

// ---- animation ----

const SVGAnimation* MenuLayer::FindSequence(std::string_view name) {
  const SVGAnimationResource* animation = GetAnimationPlayer().GetAnimationResource();
  return animation ? animation->FindSequence(name) : nullptr;
}

const SVGAnimation* MenuLayer::GetSequence(std::string_view name) {
  const SVGAnimation* sequence = FindSequence(name);
  Kiv::Debug::Assert(sequence, "There is no sequence ", name, " in ", GetName());
  return sequence;
}

// A null sequence is ignored, so the result of FindSequence can be passed on unchecked. With a
// sub-player's index, the layer's state, flags and visibility stay as they are, even if no such
// player exists.
void MenuLayer::PlayLayerSequence(const SVGAnimation* sequence, bool looping, bool returnToIdle, bool idleToOut,
                                  bool invisibleOnFinish, int subAnimationPlayerID) {
  if (!sequence) return;
  if (subAnimationPlayerID >= 0) {
    if (SVGSubAnimationPlayer* player = GetSubAnimationPlayer(subAnimationPlayerID))
      player->PlaySequence(sequence, looping ? -1 : 0, 1, false, 0);
    return;
  }
  SetVisible(true);
  m_eAnimState = eAnim_Sequence;
  PlaySequence(sequence, looping);
  m_ReturnToIdle = returnToIdle;
  m_IdleToOut = idleToOut;
  // Without a return to "Idle" the layer hides after the sequence, whatever the caller passed.
  // With all three flags true, the sequence plays, "Idle" follows until it has looped, then "Out",
  // and only then does the layer hide.
  m_InvisibleOnFinish = !returnToIdle || invisibleOnFinish;
}

// Keeps the name as well, because Initialize looks the sequence up again. A sequence that is
// already playing is not affected.
void MenuLayer::SetInAnimation(std::string name) {
  m_InAnimationName = std::move(name);
  m_InAnimation = FindSequence(m_InAnimationName);
}
void MenuLayer::SetIdleAnimation(std::string name) {
  m_IdleAnimationName = std::move(name);
  m_IdleAnimation = FindSequence(m_IdleAnimationName);
}
void MenuLayer::SetOutAnimation(std::string name) {
  m_OutAnimationName = std::move(name);
  m_OutAnimation = FindSequence(m_OutAnimationName);
}

// The player gets the animation resource and the scene as they are now, so both must be set
// before. The deque leaves existing players in place when it grows, so pointers from
// GetSubAnimationPlayer stay valid.
void MenuLayer::CreateSubAnimationPlayer() {
  m_SubAnimationPlayer.emplace_back(GetSVGAnimationResource().get(), GetHierarchy());
}

SVGSubAnimationPlayer* MenuLayer::GetSubAnimationPlayer(int index) {
  return index >= 0 && index < int(m_SubAnimationPlayer.size()) ? &m_SubAnimationPlayer[size_t(index)] : nullptr;
}

bool MenuLayer::Animate() {
  const SVGAnimationPlayer& player = GetAnimationPlayer();
  // Must come before HideWhenFinished, which would otherwise see that nothing plays and could hide
  // the layer between "In" and "Idle". The custom states of derived layers match neither
  // condition, so such layers control their own sequences.
  if (m_UseIdleAnim && m_eAnimState == eAnim_Sequence && m_ReturnToIdle && !player.IsPlaying()) {
    m_eAnimState = eAnim_Idle;
    PlaySequence(m_IdleAnimation, true);
  }
  if (m_eAnimState == eAnim_Idle && m_IdleToOut && (!player.IsPlaying() || player.Looped())) {
    m_eAnimState = eAnim_Out;
    PlaySequence(m_OutAnimation, false);
  }
  HideWhenFinished();
  SVGNode::Animate();
  // Sub-players follow the layer's own step, in order of index. Where two of them move the same
  // entity, the higher index writes last.
  for (SVGSubAnimationPlayer& sub : m_SubAnimationPlayer) {
    sub.Animate(g_PollRate);
    sub.UpdateHierarchy();
  }
  return true;
}

void MenuLayer::Render(float delta) {
  if (MenuRoot* root = MenuRoot::Instance()) {
    // Set anew for each layer, because scenes differ in their origin: ScreenSpaceToSVGSpace puts
    // it at the centre for a scene with IsUIT, and at the upper left for others.
    root->SetSVGCameraOffset(GetSVGResource() && !GetSVGResource()->IsUIT());
    if (m_ShouldFlushText && root->GetSpriteRenderer()) root->GetSpriteRenderer()->FlushQueuedSprites();
  }
  SVGNode::Render(delta);
}

// ---- touches ----

void MenuLayer::Process() {
  SVGNode::Process();
  if (!m_HasFocus || MenuHost::Get().isVideoPlaying()) {
    DropFocus();
    return;
  }
  const TouchData& touch = MenuControllers::GetTouchData(0);
  if (touch.touchThisFrame) FindTouchedOption();
  MoveFocus();
  // Comes after MoveFocus, so the focus outlasts the touch: in the first frame without a touch
  // only m_NextOption is cleared, and in the next one MoveFocus takes the focus away. The button
  // thus still has it in the frame after the release.
  if (!touch.touchThisFrame && !touch.touchDown && !touch.releaseThisFrame) m_NextOption = nullptr;
}

// A stray click must not choose between buttons. A single one takes it, so that the player can quickly close several
// messages with "OK".
bool MenuLayer::IgnoresStrayClick() const {
  return MenuControllers::IsStrayClick() &&
         std::ranges::count_if(m_MenuOptions, [](auto& option) { return option->TakesTouches(); }) > 1;
}

// Where buttons overlap, the one added first gets the touch. A touch that hits nothing leaves
// m_NextOption alone, so a default button keeps the focus.
void MenuLayer::FindTouchedOption() {
  if (IgnoresStrayClick()) return;
  const Vector2 position = GetSVGPos();
  const auto hit = std::ranges::find_if(m_MenuOptions, [&](auto& option) { return option->TakesTouchAt(position); });
  if (hit == m_MenuOptions.end()) return;
  if (MenuControllers::IsRepeatedClick() && IsCostly((*hit)->GetMenuEvent())) return;
  m_NextOption = hit->get();
}

void MenuLayer::MoveFocus() {
  if (m_NextOption == m_CurrOption || (!m_NextOption && m_SetDefaultFocus)) return;
  // The old button loses the focus before the new one gets it, so the two never hold it together.
  if (m_CurrOption) m_CurrOption->LoseFocus(true);
  m_CurrOption = m_NextOption;
  if (m_CurrOption) m_CurrOption->GotFocus(true);
}

// Also forgets the touched button, which would otherwise get the focus again together with the layer.
void MenuLayer::DropFocus() {
  if (m_CurrOption) m_CurrOption->LoseFocus(true);
  m_CurrOption = nullptr;
  // A default button stays noted and gets the focus back together with the layer.
  if (!m_SetDefaultFocus) m_NextOption = nullptr;
}

// ---- buttons and scrolling lists ----

MenuOption& MenuLayer::AddOption(SVGResource* svg, const pugi::xml_node& element) {
  auto option = makeNode<MenuOption>(element);
  option->SetMenuData(*this, svg, element);
  return AddOption(std::move(option));
}

// The layer owns the button from here on. The reference stays valid when the vector grows, since
// only the pointers move. The order of adding counts: it decides overlapping touches, and the
// first button is the default one.
MenuOption& MenuLayer::AddOption(std::unique_ptr<MenuOption> option) {
  AttachNode(*option);
  return *m_MenuOptions.emplace_back(std::move(option));
}

MenuOption& MenuLayer::AddOption(SVGEntity* entity, const std::string& action) {
  auto option = std::make_unique<MenuOption>();
  option->SetMenuData(*this, entity, action);
  return AddOption(std::move(option));
}

MenuScrollPanel& MenuLayer::AddScrollPanel(SVGResource* svg, const pugi::xml_node& element) {
  auto panel = makeNode<MenuScrollPanel>(element);
  panel->SetMenuData(*this, svg, element);
  return AddScrollPanel(std::move(panel));
}

MenuScrollPanel& MenuLayer::AddScrollPanel(std::unique_ptr<MenuScrollPanel> panel) {
  AttachNode(*panel);
  return *m_MenuScrollPanels.emplace_back(std::move(panel));
}

MenuOption* MenuLayer::FindOption(std::string_view name) const { return findByName(m_MenuOptions, name); }
MenuScrollPanel* MenuLayer::FindScrollPanel(std::string_view name) const {
  return findByName(m_MenuScrollPanels, name);
}

MenuOption* MenuLayer::GetOption(int index) const {
  return index >= 0 && index < GetNumOptions() ? m_MenuOptions[size_t(index)].get() : nullptr;
}

bool MenuLayer::HasAMenuOptionGotFocus() const {
  return std::any_of(m_MenuOptions.begin(), m_MenuOptions.end(), [](auto& option) { return option->HasFocus(); });
}

// ---- menu events ----

bool MenuLayer::IsMenuActionAllowed(int code) const {
  return !HasMenuActionWhitelist() || std::ranges::count(m_MenuActionWhitelist, code) > 0;
}

void MenuLayer::HandleMenuEvent() {
  const int code = peekMenuEvent();
  if (!m_HasFocus || code == 0) return;
  // With only code 5 on the whitelist, code 7 is cleared without asking OnMenuEvent, so it reaches
  // no later layer either. Code 5 is cleared only if OnMenuEvent returns true.
  if (!IsMenuActionAllowed(code) || OnMenuEvent(code)) clearMenuEvent();
}

// ---- coordinates ----

Vector2 MenuLayer::ScreenSpaceToSVGSpace(Vector2 point) const {
  const SVGResource* scene = GetSVGResource();
  if (!scene || scene->GetWidth() <= 0) return Vector2(0);
  const Vector2 size(scene->GetWidth(), scene->GetHeight()), screen = screenSize();
  // A scene of 1000x600 on a screen of 1200x600 gives a width of 1200, so the left edge is at
  // (1000 - 1200) / 2 = -100 and the right one at 1100. With IsUIT they become -600 and 600, times
  // the camera's scaling.
  const float width = size.y / screen.y * screen.x;  // of the screen, in scene units
  const Vector2 position(width * point.x + (size.x - width) / 2, size.y * point.y);
  if (!scene->IsUIT()) return position;
  const MenuRoot* root = MenuRoot::Instance();
  return (position - size / 2.f) * (root ? root->GetCameraInputScaling() : 1);
}

Vector2 MenuLayer::GetSVGPos(int touch) const {
  const Vector2 position = Vector2(MenuControllers::GetTouchData(touch).position) / screenSize();
  // Touches count y upwards from the bottom, scenes downwards. On a 1280x720 screen, the pixel
  // (320, 540) becomes (0.25, 0.25).
  return ScreenSpaceToSVGSpace({position.x, 1 - position.y});
}

Vector2 MenuLayer::GetSVGFlick() const {
  const Vector2 flick = MenuControllers::GetTouchData(0).flick / screenSize();
  // A flick is a direction, not a point: subtracting the converted zero removes the offset that
  // centres the scene, and y is only negated. In the scene of 1000x600 on 1200x600, 120 pixels to
  // the right give 20 - (-100) = 120 units.
  return ScreenSpaceToSVGSpace({flick.x, -flick.y}) - ScreenSpaceToSVGSpace(Vector2(0));
}

Vector2 MenuLayer::GetPointerSVGPos() const {
  const Vector2 position = Input::GetMousePosition() / screenSize();
  return ScreenSpaceToSVGSpace({position.x, 1 - position.y});
}

Vector2 MenuLayer::CameraPosToScreenPos(Vector2 pixel, const Camera& camera) {
  // The render target may differ in size from the screen: the pixel (320, 180) of a 640x360 target
  // becomes (640, 360) at 1280x720.
  return pixel / Vector2(float(camera.GetPixelWidth()), float(camera.GetPixelHeight())) * screenSize();
}

Vector2 MenuLayer::WorldSpaceToSVGSpace(Vector3 worldPosition, const Camera& camera) const {
  const Vector2 position = CameraPosToScreenPos(Vector2(camera.WorldToScreen(worldPosition)), camera) / screenSize();
  return ScreenSpaceToSVGSpace({position.x, 1 - position.y});
}

Vector2 MenuLayer::SVGSpaceToScreenSpace(Vector2 point) const {
  // Inverts ScreenSpaceToSVGSpace by means of the two converted corners, so it holds for either
  // origin. With a left edge of -100 and a size of 1200x600, the point (200, 150) gives (0.25,
  // 0.75). Without a scene both corners are zero, and the test below prevents a division by zero.
  const Vector2 from = ScreenSpaceToSVGSpace({0, 0}), size = ScreenSpaceToSVGSpace({1, 1}) - from;
  if (size.x == 0 || size.y == 0) return Vector2(0);
  const Vector2 position = (point - from) / size;
  return {clamp01(position.x), 1 - clamp01(position.y)};
}

bool MenuLayer::PointInBounds(Vector2 point, const SVGEntity::Bounds& bounds) {
  // Bounds without width or height contain no point.
  return point.x > bounds.tl.x && point.x < bounds.br.x && point.y > bounds.tl.y && point.y < bounds.br.y;
}
