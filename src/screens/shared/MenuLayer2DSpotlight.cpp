/*
 * Darkens the screen around a spot that points at a menu entity or a place in the world, and draws
 * the letterbox bars. The Show and Hide calls set a desired position, size and state, and a
 * teleport applies position and size at once. LateProcess then refreshes a moving target, brings
 * the current values closer to it, and fades the darkness, the bars and the tap icon. Render fills
 * the area outside the scaled inner image. The nodes bound in Instance must be there before
 * Initialize measures them.
 */
#include "screens/shared/MenuLayer2DSpotlight.h"

#include <algorithm>
#include <cmath>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/Navigation.h"
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "core/framework/MathUtils.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/input/Input.h"
#include "hud/widgets/Sequences.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "world/Building.h"
#include "world/CampFire.h"

namespace {

constexpr float kSpotFadePerSecond = 2;
constexpr float kTapDelaySeconds = 1;
constexpr float kLetterBoxShare = .15f;  // of the screen's height, for each bar
constexpr Vector2 kFillExtent{2000, 1200};

Vector2 centreOf(const SVGEntity::Bounds& bounds) { return (bounds.tl + bounds.br) / 2.f; }
Vector2 sizeOf(const SVGEntity::Bounds& bounds) { return glm::abs(bounds.br - bounds.tl); }

}  // namespace

MenuLayer2DSpotlight::~MenuLayer2DSpotlight() {
  // Another layer may have taken over s_Instance since, so only its present owner clears it.
  if (s_Instance == this) s_Instance = nullptr;
}

bool MenuLayer2DSpotlight::Instance() {
  const bool isInstanced = MenuLayer::Instance();
  Bind(m_SpotLightNull, "SpotLightNull");
  Bind(m_InnerNull, "InnerNull");
  Bind(m_TapIconNull, "TapIconNull");
  // A hidden spot grows to 1.2 times the drawing size while the darkness fades.
  SPOT_SIZE_HIDDEN = 1.2f * Drawing::GetSize();

  const TexturePageLoader* pages = MenuRoot::Instance()->GetTexturePages();
  if (const auto fill = pages ? pages->GetTextureMapping("Fill_32") : nullptr) {
    const Vector4 uv = fill->m_UVRange;
    m_Fill.SetMaterial(fill->m_TexturePageRef->m_Material);
    // The range holds a corner and an extent, while SetTextureUV takes two corners: an x of 0.25
    // with a z of 0.5 ends at 0.75.
    m_Fill.SetTextureUV({uv.x, uv.y}, {uv.x + uv.z, uv.y + uv.w});
  }
  return isInstanced;
}

bool MenuLayer2DSpotlight::Initialize() {
  if (!MenuLayer::Initialize()) return false;
  s_Instance = this;
  m_RenderGroupWithoutLetterBox = GetRenderGroupName();
  // At least 1 on each axis, because LateProcess divides by this size.
  m_SpotSourceSize = glm::max(sizeOf(m_InnerNull->GetBounds()), Vector2(1));
  HideSpot(true, true);
  // The opacity set in the scene is the upper limit for FadeDarkness, so it must be read before
  // the next line sets it to 0.
  m_DefaultOpacity = m_SpotLightNull->GetOpacity();
  m_SpotLightNull->SetOpacity(0);  // the first page must not begin dark
  return true;
}

void MenuLayer2DSpotlight::SetRenderGroup(const char* name) {
  if (!s_Instance) return;
  // Remembered even while the letterbox overrides it, so that ApplyRenderGroup can go back to it
  // when the bars are switched off.
  s_Instance->m_RenderGroupWithoutLetterBox = name;
  s_Instance->ApplyRenderGroup();
}

void MenuLayer2DSpotlight::ApplyRenderGroup() {
  SetRenderGroupName(ShouldShowLetterBox() ? kBehindMessages : m_RenderGroupWithoutLetterBox);
}

// ---- aiming ----

void MenuLayer2DSpotlight::ShowSpot2D(SVGEntity* target, bool teleport) {
  if (!target) return Kiv::Debug::LogError("Cant show spot on null entity");
  if (!m_SpotLightNull->GetRoot()) return Kiv::Debug::LogError("m_SpotLightNull Should not be null");
  const SVGEntity::Bounds bounds = target->GetBounds();
  ShowSpot2D(centreOf(bounds), sizeOf(bounds).x, sizeOf(bounds).y, teleport);
}

void MenuLayer2DSpotlight::ShowSpot2D(Vector2 svgPos, float width, float height, bool teleport) {
  m_In3DMode = false;
  m_DesiredSpotPosition = svgPos;
  m_DesiredSpotSize = {width, height};
  // IsFadedOut has to be asked before the spot is enabled, since an enabled spot does not count as
  // faded out. From a faded state the spot starts on its target instead of travelling from its old
  // place.
  StartMove(teleport || IsFadedOut());
  m_DesiredSpotEnabled = true;
}

void MenuLayer2DSpotlight::ShowSpot3D(Vector3 worldPos, float worldRadius, bool teleport) {
  m_In3DMode = true;
  m_3DTargetPos = worldPos;
  m_3DRadius = worldRadius;
  m_3DTargetReached = teleport || IsFadedOut();
  StartMove(m_3DTargetReached);
  // This must follow StartMove, which snaps to the old desired values. The projection then
  // replaces them with the real target and snaps again.
  if (m_3DTargetReached) Translate3DTo2D();
  m_DesiredSpotEnabled = true;
}

void MenuLayer2DSpotlight::HideSpot(bool teleport, bool hideTapIcon) {
  m_DesiredSpotEnabled = m_In3DMode = false;
  m_DesiredSpotSize = SPOT_SIZE_HIDDEN;
  StartMove(teleport);
  if (hideTapIcon) m_ShowTapIcon = false;
}

// Call this after ShowSpot2D, because StartMove drops the followed entity.
void MenuLayer2DSpotlight::FollowEntity(SVGEntity& entity, Anchor anchor) {
  m_FollowedEntity = &entity;
  m_FollowedAnchor = anchor;
}

bool MenuLayer2DSpotlight::IsFadedOut() const {
  return !m_DesiredSpotEnabled && m_SpotLightNull->GetOpacity() <= .001f;
}

void MenuLayer2DSpotlight::StartMove(bool teleport) {
  m_FollowedEntity = nullptr;
  // The move starts from the current values, so one that is interrupted halfway goes on from where
  // the spot is now.
  m_StartSpotSize = m_CurrentSpotSize;
  m_StartSpotPosition = m_CurrentSpotPosition;
  m_SpotLerp = 0;
  if (teleport) SnapToDesired();
}

void MenuLayer2DSpotlight::SnapToDesired() {
  m_CurrentSpotSize = m_DesiredSpotSize;
  m_CurrentSpotPosition = m_DesiredSpotPosition;
  m_SpotLerp = 1;
}

bool MenuLayer2DSpotlight::IsInPosition() const {
  constexpr float kTolerance = 2;
  const Vector2 sizeError = glm::abs(m_CurrentSpotSize - m_DesiredSpotSize);
  return glm::distance(m_CurrentSpotPosition, m_DesiredSpotPosition) < kTolerance && sizeError.x < kTolerance &&
         sizeError.y < kTolerance;
}

bool MenuLayer2DSpotlight::SetLetterBox(bool enabled) {
  m_IsLetterBoxOn = enabled;
  ApplyRenderGroup();
  QuestManager::Instance().SetNonInteractiveMode(enabled);
  // True once the bars have fully arrived or gone. The exact comparison works because LateProcess
  // clamps the value onto 0 or 1.
  return m_LetterBoxInterp == (enabled ? 1 : 0);
}

bool MenuLayer2DSpotlight::ShouldShowLetterBox() const { return m_IsLetterBoxOn && !isOnOrOpeningPage(Page::LevelUp); }

// ---- the frame ----

void MenuLayer2DSpotlight::Process() {
  MenuLayer::Process();
  // Digits typed into an open text field must not move the spot.
  if (MenuRoot::Instance()->DevelopmentMenusEnabled() && !Input::GetTextEntry().isOpen) HandleDeveloperKeys();
}

void MenuLayer2DSpotlight::HandleDeveloperKeys() {
  const auto pointAt = [this](Vector2 position, float diameter) {
    SetLayerInfrontOfMenus();
    ShowTapIcon(true);
    ShowSpot2D(position, diameter, false);
  };
  if (Input::IsKeyHeld("0")) {
    HideSpot(false, true);
  } else if (Input::IsKeyHeld("9")) {
    pointAt({-400, 0}, 400);
  } else if (Input::IsKeyHeld("8")) {
    pointAt({600, 300}, 100);
  } else if (Input::IsKeyHeld("7")) {
    ShowTapIcon(true);
    SetLayerBehindMenus();
    const GameWorld* world = GameWorld::GetInstance();
    if (!world) return;
    const Building* target =
        world->GetSelectedBuilding() ? world->GetSelectedBuilding().Get() : CampFire::GetInstance();
    if (target) ShowSpot3D(target->GetPosition(), target->GetGridSize().x, false);
  } else if (Input::WasKeyPressed("6")) {
    // Reacts to the press and not to holding the key, which would flip the bars every frame.
    SetLetterBox(!m_IsLetterBoxOn);
  }
}

void MenuLayer2DSpotlight::LateProcess() {
  MenuLayer::LateProcess();
  // The camera or the followed entity may have moved, so the target is refreshed before the
  // animation step that heads for it.
  if (m_In3DMode) Translate3DTo2D();
  if (m_FollowedEntity)
    m_DesiredSpotPosition = m_FollowedAnchor == eCentre ? centreOf(m_FollowedEntity->GetBounds())
                                                        : Vector2(m_FollowedEntity->GetWorldPosition());
  AnimateSpotPositon();
  // The scale is relative to the measured size: a current width of 300 over a source width of 150
  // gives 2.
  m_SpotLightNull->SetScale(Vector4(m_CurrentSpotSize / m_SpotSourceSize, 1, 1));
  m_SpotLightNull->SetPosition(Vector4(m_CurrentSpotPosition, 0, 0));
  m_TapIconNull->SetPosition(Vector4(m_CurrentSpotPosition, 0, 0));

  ApplyRenderGroup();
  const float step = m_LetterBoxSpeed * g_PollRate, target = ShouldShowLetterBox() ? 1 : 0;
  // Limiting the target to one step either side of the current value approaches it without
  // overshooting. With a step of 0.1 and a target of 1, 0.5 becomes 0.6 and 0.95 becomes 1.
  m_LetterBoxInterp = std::clamp(target, m_LetterBoxInterp - step, m_LetterBoxInterp + step);
  FadeDarkness();
  UpdateTapIcon();
}

void MenuLayer2DSpotlight::Translate3DTo2D() {
  const CameraController* controller = CameraController::GetInstance();
  const Camera* camera = controller ? controller->GetCamera() : nullptr;
  if (!camera) return;
  m_DesiredSpotPosition = WorldSpaceToSVGSpace(m_3DTargetPos, *camera);
  // A second point, offset by the radius along the world's x axis, is projected as well. Its
  // distance on screen from the first gives both width and height, so the spot follows the
  // camera's zoom.
  const Vector2 rim = WorldSpaceToSVGSpace(m_3DTargetPos + Vector3(m_3DRadius, 0, 0), *camera);
  m_DesiredSpotSize = Vector2(glm::distance(m_DesiredSpotPosition, rim));
  // After arrival the spot sticks to the projected target instead of easing after it.
  if (m_3DTargetReached) SnapToDesired();
}

bool MenuLayer2DSpotlight::AnimateSpotPositon() {
  const Vector2 path = m_DesiredSpotPosition - m_StartSpotPosition;
  // Longer paths run faster, within limits: up to 400 units the speed is 1 and the move takes a
  // second, 600 units give 1.5, and from 800 units on the speed is 2 and the move takes half a
  // second.
  m_SpotLerpSpeed = std::clamp(glm::length(path) * .0025f, 1.f, 2.f);
  m_SpotLerp += m_SpotLerpSpeed * g_PollRate;
  // SnapToDesired leaves m_SpotLerp at 1, so later frames pass this test again and a followed
  // target is tracked without lag.
  if (m_SpotLerp > 1) {
    SnapToDesired();
    if (m_In3DMode) m_3DTargetReached = true;
    return true;
  }
  // Only the longer axis is eased, which bends the path.
  const float eased = MathUtils::Easing::EaseInOut(m_SpotLerp, MathUtils::EasingType::Quadratic);
  const bool isSteep = std::abs(path.x) < std::abs(path.y);
  m_CurrentSpotPosition =
      m_StartSpotPosition + path * (isSteep ? Vector2(m_SpotLerp, eased) : Vector2(eased, m_SpotLerp));
  m_CurrentSpotSize = glm::mix(m_StartSpotSize, m_DesiredSpotSize, m_SpotLerp);
  return m_SpotLerp >= 1;
}

void MenuLayer2DSpotlight::FadeDarkness() {
  const float change = (m_DesiredSpotEnabled ? kSpotFadePerSecond : -kSpotFadePerSecond) * g_PollRate;
  // A default opacity of 0.7 is reached from 0 in 0.35 seconds, at 2 per second.
  const float opacity = std::clamp(m_SpotLightNull->GetOpacity() + change, 0.f, m_DefaultOpacity);
  m_SpotLightNull->SetOpacity(opacity);
  m_SpotLightNull->SetVisible(opacity > 0);
}

void MenuLayer2DSpotlight::UpdateTapIcon() {
  SVGSubAnimationPlayer* player = GetSubAnimationPlayer(0);
  if (!player) return;
  if (!m_ShowTapIcon) {
    if (!player->Finished()) player->Stop();
    m_TapIconNull->SetOpacity(0);
    // Refilled while the icon is off, so that the next reveal waits the full delay again.
    m_TapDelay = kTapDelaySeconds;
    return;
  }
  // The icon holds back until the darkness has passed 80 percent of its full value, and the delay
  // starts to run only then. With a default opacity of 0.7 that is above 0.56.
  if (m_SpotLightNull->GetOpacity() <= .8f * m_DefaultOpacity) return;
  if (m_TapDelay > 0) {
    m_TapDelay -= g_PollRate;
  } else if (player->Finished()) {
    // Started only when the player has finished, so that a running reveal or loop is not restarted
    // by the next frame.
    playOnce(*player, "TapReveal");
    queueLooping(*player, "TapLoop");
  }
}

// ---- drawing ----

void MenuLayer2DSpotlight::Render(float delta) {
  TRWSpriteRenderer* renderer = MenuRoot::Instance()->GetSpriteRenderer();
  const Vector2 screenMin = ScreenSpaceToSVGSpace({0, 0}), screenMax = ScreenSpaceToSVGSpace({1, 1});
  if (renderer && m_SpotLightNull->IsVisible()) {
    const auto [tl, br] = m_InnerNull->GetBounds();
    const Vector2 extent = glm::max(kFillExtent, screenMax);
    const float opacity = m_SpotLightNull->GetOpacity();
    // Four rectangles surround the inner image. Left and right take the full height, and the other
    // two only the width between them, so no area is darkened twice at partial opacity.
    DrawFill(*renderer, -extent, {tl.x, extent.y}, opacity);
    DrawFill(*renderer, {br.x, -extent.y}, extent, opacity);
    DrawFill(*renderer, {tl.x, -extent.y}, {br.x, tl.y}, opacity);
    DrawFill(*renderer, {tl.x, br.y}, {br.x, extent.y}, opacity);
  }
  if (renderer && m_LetterBoxInterp > 0) {
    // The bars grow in from the edges: on a height of 1000 units, half way through, each is 75
    // units high.
    const float height = (screenMax.y - screenMin.y) * kLetterBoxShare * m_LetterBoxInterp;
    DrawFill(*renderer, screenMin, {screenMax.x, screenMin.y + height}, 1);
    DrawFill(*renderer, {screenMin.x, screenMax.y - height}, screenMax, 1);
  }
  // The layer's own scene is drawn last, over the fills.
  MenuLayer::Render(delta);
}

void MenuLayer2DSpotlight::DrawFill(TRWSpriteRenderer& renderer, Vector2 topLeft, Vector2 bottomRight, float opacity) {
  // A spot that reaches past the fill leaves a strip of no or negative size. With a right edge at
  // 2100 and an extent of 2000, the right strip is skipped.
  if (bottomRight.x <= topLeft.x || bottomRight.y <= topLeft.y) return;
  renderer.FlushQueuedSprites();  // so that texts of lower layers are darkened too
  m_Fill.m_verts = {topLeft, {bottomRight.x, topLeft.y}, {topLeft.x, bottomRight.y}, bottomRight};
  m_Fill.SetColor({0, 0, 0, opacity});
  renderer.SubmitSprite(m_Fill);
}
