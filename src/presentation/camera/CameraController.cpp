/*
 * Steers the world camera by fingers, mouse and automatic scrolls and holds its view within
 * limits. OnStep polls the touches, then either scrolls for a dragged building or runs the
 * gestures, and last brings zoom and position back into range. OnLateStep deals with taps,
 * selection and blends, and only then copies the camera to its slaves. The gestures share state
 * that lasts from frame to frame: m_GestureFingers tells which fingers the stored positions belong
 * to, and flags such as m_Dragging and m_Zooming tell what has begun. Touches are polled once a
 * frame, until OnLateStep allows the next poll.
 */
#include "presentation/camera/CameraController.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "core/framework/MathUtils.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/input/InputManager.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/input/Input.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/camera/LODManager.h"
#include "quests/QuestManager.h"
#include "villagers/characters/AICharacter.h"
#include "world/Building.h"

static constexpr int kFramesAfterLoadScreen = 4;  // touches are ignored for this long

static Ref<CameraController> s_CameraController;

static Vector2 screenCentre() { return Drawing::GetSize() * .5f; }

// Moves a coordinate outside a range by one frame's step towards it.
static float stepIntoRange(float value, float low, float high) {
  // A value 3 units outside moves at 12 units a second, one 0.2 outside at 1 instead of 0.8.
  // Without the lowest speed the last bit would take ever longer. A value inside the range stays
  // as it is.
  constexpr float kRate = 4, kSlowest = 1;  // part of the way in a second; units in a second
  const float inside = std::clamp(value, low, high);
  return moveTowards(value, inside, Clock::GetDelta() * std::max(std::abs(value - inside) * kRate, kSlowest));
}

void CameraController::Describe(ComponentFields<CameraController>& fields) {
  fields.Add("m_NorthYRot", &CameraController::m_NorthYRot)
      .Add("m_minFOV", &CameraController::m_minFOV)
      .Add("m_maxFOV", &CameraController::m_maxFOV)
      .Add("m_PreOverZoomMinFOV", &CameraController::m_PreOverZoomMinFOV)
      .Add("m_PreOverZoomMaxFOV", &CameraController::m_PreOverZoomMaxFOV)
      .Add("m_OverZoomFOVResetSpeed", &CameraController::m_OverZoomFOVResetSpeed)
      .Add("m_DefaultFOV", &CameraController::m_DefaultFOV)
      .Add("m_MinPitch", &CameraController::m_MinPitch)
      .Add("m_MaxPitch", &CameraController::m_MaxPitch)
      .Add("m_MinViewX", &CameraController::m_MinViewX)
      .Add("m_MaxViewX", &CameraController::m_MaxViewX)
      .Add("m_MinViewZ", &CameraController::m_MinViewZ)
      .Add("m_MaxViewZ", &CameraController::m_MaxViewZ)
      .Add("m_MomentumReductionRateDragging", &CameraController::m_MomentumReductionRateDragging)
      .Add("m_MomentumReductionRate", &CameraController::m_MomentumReductionRate)
      .Add("m_MomentumAccumulationRate", &CameraController::m_MomentumAccumulationRate)
      .Add("m_EnableCameraInertia", &CameraController::m_EnableCameraInertia);
}

CameraController* CameraController::GetInstance() { return s_CameraController.Get(); }

void CameraController::OnCreate() {
  // Only a controller with a camera becomes the instance; the others switch themselves off, so the
  // steps can use m_Camera without asking.
  m_Camera = GetObject().GetComponent<Camera>();
  if (m_Camera) {
    s_CameraController = this;
  } else {
    logError(GetObject().GetPath() + " has a CameraController, but no Camera");
    SetEnabled(false);
  }
}

void CameraController::OnStart() {
  if (!m_Camera) return;
  m_DefaultCameraHeight = GetObject().GetPosition().y;
  CreateRenderTarget();
  // Has to come before SnapResetZoom, whose zoom passes the yaw on to the camera.
  m_ForwardYRot = m_NorthYRot;
  SnapResetZoom();
  m_AudioListenerObject = GetObject().FindChild("AudioListener");
  SetAudioListenerHeight();
}

// ---- the frame ----

bool CameraController::IsWorldLoading() {
  const GameWorld* world = GameWorld::GetInstance();
  return world && world->ShouldShowLoading();
}

void CameraController::OnStep() {
  UpdateRenderTarget();
  // While credits or a tutorial hold the camera, it is left alone, but its render target has
  // already been brought up to date.
  if (m_CreditsOverride || m_TutorialOverride) return;
  ProcessCameraShake();
  if (IsWorldLoading()) return;
  // The first step after loading frames the view once more, as the camp fire may not have been
  // there in OnStart.
  if (!m_IsFullyInitalised) SnapResetZoom();
  m_IsFullyInitalised = true;
  // After UpdateRenderTarget, which sets the target again whenever it makes a new one.
  if (!LODManager::Instance().GetPostEnabled()) m_Camera->m_Target = nullptr;

  // Taken before anything moves the view this frame, as the limits at the end are measured from
  // it.
  const Vector3 centreBefore = TouchPlaneRayCast(screenCentre());
  m_InputBlocked = QuestManager::Instance().IsNonInteractiveMode();
  GetTouchData();
  // After the poll, so that the touches just read are thrown away as well; it may also add to
  // m_InputBlocked, which was set afresh above.
  DiscardTouchesWhileLoading();
  const GameWorld* world = GameWorld::GetInstance();
  if (world && world->GetDraggingBuilding()) {
    ProcessBuildingDrag();
  } else {
    ProcessNormalMode();
    if (m_ResetCameraBearing) {
      RotateTowardsNorth(Clock::GetDelta(), 15);
      m_ResetCameraBearing = std::abs(GetViewBearing()) >= .5f;
    }
  }
  ProcessOverZoomReset();
  if (m_AutoScrollUsedThisFrame) return;
  // An automatic scroll may have left the limits. The view then returns smoothly and never moves further out.
  const float x = stepIntoRange(centreBefore.x, m_MinViewX, m_MaxViewX);
  const float z = stepIntoRange(centreBefore.z, m_MinViewZ, m_MaxViewZ);
  // With a maximum of 50 and a centre at 53, a frame of 0.02 seconds gives x = 52.76, and that is
  // this frame's upper limit. The next frame starts from there, until the real limit holds again.
  // Inside the limits x and z change nothing.
  CameraUtils::ClampCameraViewByCentre(*m_Camera, m_TouchPlane, std::min(m_MinViewX, x), std::max(m_MaxViewX, x),
                                       std::min(m_MinViewZ, z), std::max(m_MaxViewZ, z));
}

void CameraController::OnLateStep() {
  // Cleared first, so that a scroll marked from here on still counts in the next OnStep.
  m_AutoScrollUsedThisFrame = false;
  if (!m_CreditsOverride) {
    if (IsWorldLoading()) return;
    ProcessTap();
    RecordSelection();
    ProcessBlend();
  }
  // Slave cameras that no longer exist leave empty references, which must go before the loop uses
  // them. In the credits the slaves still follow, but the touch state below is left alone.
  std::erase(m_SlaveCameras, nullptr);
  for (const Ref<Camera>& slave : m_SlaveCameras) CameraUtils::CloneCameraProperties(*m_Camera, *slave);
  if (m_CreditsOverride) return;
  m_TouchPolledThisFrame = false;
  InputManager::Instance().UnConsumeInput();
  // Once a menu has taken a touch it keeps it until all fingers are up, so a finger sliding off
  // the menu does not move the view.
  if (m_NumTouches == 0) m_MenusHaveTouch = false;
}

// ---- the view ----

void CameraController::CreateRenderTarget() {
  const LODManager& quality = LODManager::Instance();
  m_RT = RenderTarget::Create(quality.GetRenderBufferWidth(), quality.GetRenderBufferHeight(), true,
                              quality.GetRenderTargetAntiAliasing());
  m_Camera->m_Target = m_RT;
}

void CameraController::UpdateRenderTarget() {
  const LODManager& quality = LODManager::Instance();
  // Relies on OnStart having made m_RT. Size and samples are compared each frame, so a changed
  // setting takes effect without a call.
  if (m_RT->GetSamples() != quality.GetRenderTargetAntiAliasing() ||
      m_RT->GetWidth() != quality.GetRenderBufferWidth() || m_RT->GetHeight() != quality.GetRenderBufferHeight())
    CreateRenderTarget();
}

void CameraController::AddSlaveCamera(Camera* camera) { m_SlaveCameras.push_back(camera); }

float CameraController::GetViewBearing() const { return angleDifference(m_ForwardYRot, m_NorthYRot); }

// Screen and render target may differ in size: on a screen 1920 wide with a target of 960, x = 600
// becomes 300. RTPosToScreenPos goes the other way.
Vector2 CameraController::ScreenPosToRTPos(Vector2 screenPos, const Camera& camera) {
  return screenPos / Drawing::GetSize() * Vector2(camera.GetPixelWidth(), camera.GetPixelHeight());
}

Vector2 CameraController::RTPosToScreenPos(Vector2 rtPos, const Camera& camera) {
  return rtPos / Vector2(camera.GetPixelWidth(), camera.GetPixelHeight()) * Drawing::GetSize();
}

Ray CameraController::ScreenPointToRay(Vector2 screenPos, const Camera& camera) {
  return camera.ScreenToRay(ScreenPosToRTPos(screenPos, camera));
}

// The camp fire is where a visit to the island begins.
void CameraController::SnapResetZoom() {
  // Without a world or a camp fire the view stays where it is, and only the zoom is reset.
  const GameWorld* world = GameWorld::GetInstance();
  if (const Building* campFire = world ? world->FindBuildingByID("CampFire") : nullptr)
    SetFocusOnLocation(true, campFire->GetPosition(), true);
  m_Camera->m_FieldOfView = m_DefaultFOV;
  // A change of 0 still runs the zoom, which brings the pitch into line with the field of view
  // just set.
  Zoom(screenCentre(), 0);
}

// The audio listener moves closer to the ground as the camera zooms in.
void CameraController::SetAudioListenerHeight() {
  const float ahead =
      MathUtils::QuickLerp(GameConfig::AUDIO_LISTENER_HEIGHT_MAX, GameConfig::AUDIO_LISTENER_HEIGHT_MIN, m_ZoomRatio);
  if (m_AudioListenerObject) m_AudioListenerObject->SetLocalPosition({0, 0, ahead});
}

// ---- touches ----

const CameraController::Touches& CameraController::GetTouchData() {
  // Callers may ask as often as they like: the first call in a frame polls, and the others get the
  // same data.
  if (!m_TouchPolledThisFrame) m_NumTouches = InputUtils::PollTouchData(m_TouchData);
  m_TouchPolledThisFrame = true;
  return m_TouchData;
}

int CameraController::GetNumTouches() {
  GetTouchData();
  return m_NumTouches;
}

void CameraController::ResetTouchData() {
  MenuControllers::ResetTouchData();
  m_TouchData = {};
  // Marks the emptied data as this frame's poll; otherwise the next GetTouchData would bring the
  // touches straight back.
  m_TouchPolledThisFrame = true;
  m_NumTouches = 0;
}

void CameraController::SetOpenMenuArea(float left, float right, bool restrictCamera) {
  m_OpenMenuBoundsL = left;
  m_OpenMenuBoundsR = right;
  m_RestrictInputForOpenMenu = restrictCamera;
}

void CameraController::OnLoseFocus() {
  m_Dragging = m_Zooming = false;
  ResetTouchData();
}

void CameraController::DiscardTouchesWhileLoading() {
  const MenuLayerLoadScreen* loadScreen = MenuLayerLoadScreen::GetInstance();
  const bool isLoadScreenVisible = loadScreen && !loadScreen->IsFullyHidden();
  if (!isLoadScreenVisible && m_LoadingTouchBugFrameDelay == 0) return;
  // While the load screen shows, the count is held at 4. Once it is hidden, four more frames lose
  // their touches, as the count goes 3, 2, 1, 0. Input itself is blocked only while the screen
  // shows.
  m_LoadingTouchBugFrameDelay = isLoadScreenVisible ? kFramesAfterLoadScreen : m_LoadingTouchBugFrameDelay - 1;
  m_InputBlocked |= isLoadScreenVisible;
  OnLoseFocus();
}

// ---- gestures ----

float CameraController::Zoom(Vector2 focalPoint, float change) {
  return CameraUtils::ZoomPerspectiveCamera(*m_Camera, m_TouchPlane, focalPoint, change, GetZoomRange(), m_ForwardYRot);
}

void CameraController::ApplyRotation(Vector2 focalPoint) {
  CameraUtils::ApplyCameraRotation(*m_Camera, m_TouchPlane, focalPoint, GetZoomRange(), m_ForwardYRot);
}

void CameraController::Drag(Vector2 to, Vector2 from) {
  CameraUtils::DragCamera(*m_Camera, m_TouchPlane, to, from, m_DragMomentum, m_MomentumReductionRateDragging,
                          m_MomentumAccumulationRate);
}

void CameraController::ProcessNormalMode() {
  if (!m_SuppressAutoScroll) ProcessAutoScroll();
  // The view glides on only when no finger is down; a finger that rests on the screen brakes it in
  // ProcessOneFinger.
  if (m_NumTouches == 0 && m_DragMomentum != Vector3(0))
    CameraUtils::ApplyMomentum(*m_Camera, m_DragMomentum, m_MomentumReductionRate);

  // Fingers that may not begin a gesture count as none, so they end up in EndGestures.
  const int fingers = CanGestureContinue() ? m_NumTouches : 0;
  if (InputManager::Instance().IsInputConsumed() || m_InputBlocked || m_MenusHaveTouch) {
    m_DragSelectionRatio = 0;
    // Forgets the fingers, so that when control comes back a finger still down starts anew and the
    // view does not jump from an old position.
    m_GestureFingers = kNoFingers;
  } else if (fingers == 0) {
    EndGestures();
  } else if (fingers == 1) {
    ProcessOneFinger();
  } else if (fingers == 2) {
    ProcessTwoFingers();
  } else {
    m_GestureFingers = kNoFingers;  // three or more fingers do nothing
  }
  MarkSelectionToCancel();
  ProcessRightButton();
  ProcessWheel();
  // After ProcessWheel, which sets the m_ZoomRatio that the height is taken from.
  SetAudioListenerHeight();
}

// A gesture that has begun may cross a menu, but none begins there.
bool CameraController::CanGestureContinue() const {
  // Asked first, so that the tests for menus below apply only to the beginning of a gesture.
  if (m_Dragging || m_Zooming || m_PinchRotating || m_TwoFingerMode) return true;
  if (m_MenusHaveTouch) return false;
  return !m_RestrictInputForOpenMenu || std::none_of(m_TouchData.begin(), m_TouchData.end(), [&](const TouchData& t) {
    return t.touchDown && t.position.x >= m_OpenMenuBoundsL && t.position.x <= m_OpenMenuBoundsR;
  });
}

void CameraController::EndGestures() {
  m_GestureFingers = kNoFingers;
  const auto isLifting = [](const TouchData& touch) { return touch.releaseThisFrame; };
  // In the frame of the release the flags stay, so the later steps of that frame can still tell a
  // drag from a tap. They are cleared at the next call without a lifting touch.
  if (std::any_of(m_TouchData.begin(), m_TouchData.end(), isLifting)) return;
  m_Zooming = m_TwoFingerMode = m_Dragging = m_PinchRotating = false;
  m_DragSelectionRatio = 0;
  m_BuildingDragScreenOffset = Vector3(0);
  m_TouchDownBuilding = nullptr;
}

void CameraController::ProcessOneFinger() {
  // Counts on m_NumTouches being the number of entries with touchDown set; with none, there would
  // be nothing to refer to.
  const TouchData& touch = *std::find_if(m_TouchData.begin(), m_TouchData.end(), [](auto& t) { return t.touchDown; });
  const Vector2 finger(touch.position);
  ProcessTouchDown(touch);
  ProcessHold(touch);
  // The second place is -1, so one finger is not taken for the pair it was part of. When one of
  // two fingers lifts, the other starts again from its own position instead of from their middle.
  const Fingers fingers{touch.fingerId, -1};
  if (touch.touchThisFrame || m_GestureFingers != fingers) {
    m_Dragging = false;
    m_GestureFingers = fingers;
    m_TouchStartPos = finger;
    m_TimeTouchDownWithoutDrag = 0;
  } else if (m_Dragging) {
    // With inertia the view covers half the remaining way each frame: for a finger 40 pixels
    // ahead, 20, then 10, then 5.
    const Vector2 to = lerp(m_CameraDragTouchPosLastFrame, finger, m_EnableCameraInertia ? .5f : 1);
    Drag(to, m_CameraDragTouchPosLastFrame);
    m_CameraDragTouchPosLastFrame = to;
    m_TouchDownBuilding = nullptr;
  } else if (distance(m_TouchStartPos, finger) > m_MinDragPx) {
    m_Dragging = true;
    // The drag starts from here and not from m_TouchStartPos, so the distance needed to begin it
    // does not show as a jump.
    m_CameraDragTouchPosLastFrame = finger;
  } else {
    Drag(finger, finger);  // stops the inertia
  }
  m_TwoFingerMode = m_Zooming = m_PinchRotating = false;
}

void CameraController::ProcessTwoFingers() {
  constexpr float kTwistBegins = 7;   // degrees
  constexpr float kPinchBegins = 10;  // degrees of field of view
  const TouchData* fingers[2] = {};
  // There is room for two, so exactly two entries must have touchDown set when this is called.
  for (int found = 0; const TouchData& touch : m_TouchData)
    if (touch.touchDown) fingers[found++] = &touch;
  const Vector2 a(fingers[0]->position), b(fingers[1]->position), middle = (a + b) * .5f;
  const float angle = MathUtils::GetBearing(Vector3(b - a, 0)) / kDegrees;
  // Scaled to degrees of field of view, so it can be compared with kPinchBegins and handed to Zoom
  // as it is.
  const float spread = distance(a, b) * m_PinchZoomSpeed;

  const Fingers pair{fingers[0]->fingerId, fingers[1]->fingerId};
  const bool isSamePair = m_GestureFingers == pair;
  m_GestureFingers = pair;
  if (!isSamePair) {
    // New fingers begin at their own angle; otherwise changing a finger would turn the view at
    // once. A zoom under way gets a new spread for the same reason.
    m_PinchZoomStartAngle = angle;
    if (m_Zooming) m_PinchZoomDist = spread;
  }
  m_DragSelectionRatio = 0;
  m_TouchDownBuilding = nullptr;

  const float turned = angleDifference(m_PinchZoomStartAngle, angle);
  if (m_PinchRotating) {
    m_ForwardYRot += turned * m_TouchRotationSpeed;
    ApplyRotation(middle);
    m_PinchZoomStartAngle = angle;
  } else if (std::abs(turned) > kTwistBegins) {
    // A twist by hand ends the automatic return to north. From a start at 10 degrees, an angle of
    // 18 begins the turn and becomes the new start, so the first 8 degrees are not applied; 20 in
    // the next frame then counts as 2.
    m_ResetCameraBearing = false;
    m_PinchRotating = true;
    m_PinchZoomStartAngle = angle;
  }

  if (m_Zooming) {
    // Spreading the fingers makes the change negative: from 30 to 33 it is -3 degrees.
    Zoom(middle, m_PinchZoomDist - spread);
    m_PinchZoomDist = spread;
  } else if (std::abs(m_PinchZoomDist - spread) > kPinchBegins) {
    m_Zooming = true;
    m_PinchZoomDist = spread;
  }

  // Only for the same pair, since m_TouchStartPos may still belong to other fingers. Turning,
  // zooming and dragging can all happen in one frame.
  if (isSamePair) Drag(middle, m_TouchStartPos);
  m_TwoFingerMode = true;
  m_TouchStartPos = middle;
}

// A sideways drag with the right mouse button stands in for the twist of two fingers.
void CameraController::ProcessRightButton() {
  constexpr float kDegreesPerScreen = 270;
  const float x = Input::GetMousePosition().x / float(Drawing::GetWidth());
  // A menu that holds the press keeps the whole drag.
  m_MenusHaveRightButton = Input::IsMouseDown(1) && (m_MenusHaveRightButton || m_MenusHaveTouch);
  const bool isTurning = Input::IsMouseDown(1) && m_NumTouches == 0 && !m_InputBlocked && !m_MenusHaveRightButton;
  // In the first frame of a press m_RightDragX is empty, so the press itself turns nothing. Half
  // the screen's width turns the view by 135 degrees, whatever the resolution.
  if (isTurning && m_RightDragX && x != *m_RightDragX) {
    m_ForwardYRot += (x - *m_RightDragX) * kDegreesPerScreen;
    m_ResetCameraBearing = false;
    ApplyRotation(screenCentre());
  }
  m_RightDragX = isTurning ? std::optional(x) : std::nullopt;
}

// Returns this frame's part of the wheel movement; each notch is smoothed over several frames.
float CameraController::TakeWheel() {
  constexpr float kSmoothing = .25f, kSmallest = .01f;
  m_PendingWheel += Input::GetWheel();
  // One notch comes out as 0.25, 0.1875, 0.1406 and so on. A rest below 0.01 is given out whole,
  // so the parts add up to the full notch.
  const float notches = std::abs(m_PendingWheel) < kSmallest ? m_PendingWheel : m_PendingWheel * kSmoothing;
  m_PendingWheel -= notches;
  return notches;
}

// Runs even when the wheel is idle, to update the pitch after other steps changed the field of view or the yaw.
void CameraController::ProcessWheel() {
  constexpr float kDegreesPerUnit = -15, kUnitsPerNotch = .2f;  // 15 notches from end to end
  // Drops what is left of the wheel, so that scrolling in a menu does not zoom the world
  // afterwards.
  if (m_MenusHaveTouch)
    m_PendingWheel = 0;
  else
    m_ZoomRatio = Zoom(Input::GetMousePosition(), TakeWheel() * kUnitsPerNotch * kDegreesPerUnit);
}

// Scrolls the view while a building is dragged near the screen's edge.
void CameraController::ProcessBuildingDrag() {
  constexpr float kBorder = .15f, kSpeed = .3f;  // fraction of the screen; screens per second
  if (m_NumTouches == 0) return;
  CameraUtils::ScreenEdgeDrag(*m_Camera, m_TouchPlane, Vector2(m_TouchData[0].position), kBorder, kSpeed);
  // Ends all gestures and the return to north, so that a finger still down after the building is
  // let go begins afresh and the view does not glide away.
  m_Zooming = m_TwoFingerMode = m_Dragging = m_PinchRotating = m_ResetCameraBearing = false;
  m_GestureFingers = kNoFingers;
  m_DragMomentum = Vector3(0);
}

void CameraController::ProcessOverZoomReset() {
  // Two fingers may hold the view past the inner limits; it springs back only after they let go.
  if (m_TwoFingerMode) return;
  float& view = m_Camera->m_FieldOfView;
  const float nearest = std::clamp(view, m_PreOverZoomMinFOV, m_PreOverZoomMaxFOV);
  if (view == nearest) return;
  const float end = view < nearest ? m_minFOV : m_maxFOV;
  // How far the view is into the outer zone, from 0 to 1. With an inner limit of 20, an outer one
  // of 15 and a view of 17 it is 0.6, so the view returns at 60 percent of the speed. The lowest
  // value lets it arrive instead of creeping.
  const float depth = std::max((view - nearest) / (end - nearest), .01f);
  view = moveTowards(view, nearest, m_OverZoomFOVResetSpeed * Clock::GetDelta() * depth);
}
