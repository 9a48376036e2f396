#pragma once
#include <array>
#include <memory>
#include <optional>

#include "core/framework/input/InputUtils.h"
#include "engine/objects/SceneObject.h"
#include "presentation/camera/CameraUtils.h"

class AICharacter;
class Building;
class Camera;
class RenderTarget;

// Controls the world camera. It turns touches and the mouse wheel into camera motion and taps into picks, and scrolls
// automatically to what the game wants to show.
//
// It belongs on the world camera's object, which has a child "AudioListener". One finger pans; two rotate and zoom.
// Pitch follows the field of view: the closer, the flatter. The height comes from the scene and is only changed
// temporarily. Screen positions are pixels from the bottom left.
//
// The implementation is in CameraController.cpp (update and gestures), CameraPicking.cpp (taps and press-and-hold) and
// CameraFocus.cpp (automatic motion).
class CameraController : public Component {
 public:
  static void Describe(ComponentFields<CameraController>& fields);
  static CameraController* GetInstance();  // null when no world is shown

  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;
  void OnLateStep() override;
  int GetStepOrder() const override { return eOrderCamera; }
  int GetLateStepOrder() const override { return eLateOrderCamera; }

  // ---- the view ----
  Camera* GetCamera() const { return m_Camera.Get(); }
  const std::shared_ptr<RenderTarget>& GetRenderTarget() const { return m_RT; }
  void CreateRenderTarget();  // recreates it with LODManager's settings
  // A camera that shares this one's pose and projection from now on.
  void AddSlaveCamera(Camera* camera);
  float GetZoomRatio() const { return m_ZoomRatio; }  // 0: close, 1: far
  float GetViewBearing() const;                       // degrees from north, -180 to 180
  float GetCurrentRotaion() const { return m_ForwardYRot; }
  float SetCurrentRotaion(float rot) { return m_ForwardYRot = rot; }  // takes effect at the next zoom or rotation
  void ResetCameraBearing() { m_ResetCameraBearing = true; }          // turns back to north
  Ray ScreenPointToRay(Vector2 screenPos) const { return ScreenPointToRay(screenPos, *m_Camera); }
  Vector3 TouchPlaneRayCast(Vector2 touchPos) const {
    return CameraUtils::GroundBelow(*m_Camera, m_TouchPlane, touchPos);
  }
  // Convert between window pixels and the pixels of a camera's render target, which may be smaller.
  static Vector2 ScreenPosToRTPos(Vector2 screenPos, const Camera& camera);
  static Vector2 RTPosToScreenPos(Vector2 rtPos, const Camera& camera);
  static Ray ScreenPointToRay(Vector2 screenPos, const Camera& camera);

  // ---- touches ----
  using Touches = std::array<TouchData, 4>;
  const Touches& GetTouchData();
  int GetNumTouches();
  void ResetTouchData();
  bool IsDragging() const { return m_Dragging; }
  bool IsZooming() const { return m_Zooming; }
  bool IsDraggingOrZooming() const { return m_Dragging || m_Zooming; }
  // A menu layer calls this in every frame in which it owns the touch. The camera then ignores input until all fingers
  // are lifted.
  void SetMenusHasTouch() { m_MenusHaveTouch = true; }
  // No gesture may begin between these two x while `restrictCamera`.
  void SetOpenMenuArea(float left, float right, bool restrictCamera);
  void OnLoseFocus();

  // ---- picking ----
  // Returns the building under a screen position. Jetties and reward crates are activated directly.
  Building* RayCastPick(Vector2 screenPos);
  // Opens the building if the first finger is on it, and not on a menu in front of it. The island does not see the
  // touch that closes a message, so this is for messages that ask for a tap on a building.
  void OpenTouchedBuilding(const Ref<Building>& building);
  // The progress, 0 to 1, of the press-and-hold that starts dragging a building.
  float GetDragSelectionRatio() const { return m_DragSelectionRatio; }
  // The screen offset from the finger to the ground position of the dragged building.
  Vector3 GetBuildingScreenSpaceDragOffset() const { return m_BuildingDragScreenOffset; }

  // ---- automatic motion ----
  void SuppressAutoScroll(bool suppress) { m_SuppressAutoScroll = suppress; }
  // Scrolls to a position. With `autoRelease`, input is blocked until it is reached; without, the view stays locked
  // there until SetFocusOnLocation(false).
  void SetFocusOnLocation(bool focus, Vector3 worldPos, bool autoRelease);
  void SetFocusOnLocation(bool shouldFocus) { m_ShouldFocusOnLocation = shouldFocus; }
  void SetFocusOnCharacter(AICharacter* character);  // null: nobody
  bool FocusOnCharacterReached() const { return m_FocusOnCharacter && m_FocusOnCharacterReached; }
  // Scrolls once to where an object is now. Touches are blocked until the view arrives, so it does not follow an object
  // that moves on. Null cancels.
  void CameraTrackTransform(const SceneObject* target);
  // Scrolls one frame's step towards a point, and returns true on arrival. Near enough counts as arrival unless
  // `requireCentreLock` is set.
  bool ScrollTowardsWorldPoint(Vector3 wp, bool requireCentreLock) {
    return ScrollTowardsWorldPoint(wp, Vector3(0), requireCentreLock);
  }
  bool ScrollTowardsWorldPoint(Vector3 wp, Vector3 screenOffset, bool requireCentreLock);
  // The screen offset that keeps a point in view beside a panel on the right.
  static Vector3 GetOffsetBesidePanel();
  void ZoomToDefaultRatio(float delta, float speed);  // one step
  void RotateTowardsNorth(float delta, float speed);  // one step
  void TriggerCameraShake(float duration, float maxOffset, bool allowWhenDragging);
  // While an override is set, other code moves the camera. The blend-out then returns from that pose to normal play
  // within two seconds.
  void SetCreditsOverride(bool enable) { m_CreditsOverride = enable; }
  bool GetCreditsOverride() const { return m_CreditsOverride; }
  void SetTutorialOverride(bool enable) { m_TutorialOverride = enable; }
  bool GetTutorialOverride() const { return m_TutorialOverride; }
  void TriggerBlendIntoNormalMode();

 private:
  // ---- the frame's steps ----
  static bool IsWorldLoading();
  void UpdateRenderTarget();
  void SnapResetZoom();
  void SetAudioListenerHeight();
  void DiscardTouchesWhileLoading();
  void ProcessNormalMode();
  bool CanGestureContinue() const;
  void ProcessOneFinger();
  void ProcessTwoFingers();
  void EndGestures();
  float TakeWheel();
  void ProcessRightButton();
  void ProcessWheel();
  void ProcessBuildingDrag();
  void ProcessOverZoomReset();
  CameraUtils::ZoomRange GetZoomRange() const { return {m_minFOV, m_maxFOV, m_MinPitch, m_MaxPitch}; }
  float Zoom(Vector2 focalPoint, float change);  // also applies a changed yaw; returns the zoom ratio
  void ApplyRotation(Vector2 focalPoint);        // after a change of the yaw
  void Drag(Vector2 to, Vector2 from);           // as a finger does

  bool IsSecondClick(const TouchData& touch) const;
  void RecordSelection();
  void ProcessTouchDown(const TouchData& touch);
  void ProcessHold(const TouchData& touch);
  void MarkSelectionToCancel();
  void ProcessTap();

  void ProcessAutoScroll();
  void ScrollToSelectedBuilding(const Building& building);
  void ProcessCameraShake();
  void ProcessBlend();

  // ---- the view: degrees, units of ground ----
  float m_NorthYRot = 10;
  float m_minFOV = 8, m_maxFOV = 60;
  float m_MinPitch = 30, m_MaxPitch = 60;                    // at the minimum and maximum field of view
  float m_PreOverZoomMinFOV = 10, m_PreOverZoomMaxFOV = 55;  // beyond these it springs back
  float m_OverZoomFOVResetSpeed = 35;                        // degrees per second at the end of the range
  float m_DefaultFOV = 40;
  float m_MinViewX = -55, m_MaxViewX = 58, m_MinViewZ = -60, m_MaxViewZ = 38;  // limits of the view's centre
  float m_DefaultCameraHeight = 30;                                            // as the scene has it
  Plane m_TouchPlane;                                                          // on which all motion is measured
  Ref<Camera> m_Camera;
  std::vector<Ref<Camera>> m_SlaveCameras;
  std::shared_ptr<RenderTarget> m_RT;
  Ref<SceneObject> m_AudioListenerObject;
  float m_ZoomRatio = 1, m_ForwardYRot = 0;
  bool m_ResetCameraBearing = false;
  bool m_IsFullyInitalised = false;  // the loaded world's initial view has been set

  // ---- touches ----
  float m_MinDragPx = 50;
  float m_TouchRotationSpeed = .9f;   // degrees of yaw per degree of twist
  float m_PinchZoomSpeed = .065f;     // degrees per pixel
  bool m_EnableCameraInertia = true;  // smooths the drag
  Touches m_TouchData;
  int m_NumTouches = 0;
  bool m_TouchPolledThisFrame = false;
  int m_LoadingTouchBugFrameDelay = 0;
  bool m_InputBlocked = false, m_MenusHaveTouch = false;
  bool m_RestrictInputForOpenMenu = false;
  float m_OpenMenuBoundsL = 0, m_OpenMenuBoundsR = 0;
  float m_PendingWheel = 0;  // notches
  bool m_MenusHaveRightButton = false;
  std::optional<float> m_RightDragX;  // where the mouse was in the last frame of a turn, as a share of the screen

  // ---- gestures ----
  // These outlive the frame in which the last finger lifts, so that a tap can be told from a gesture.
  bool m_Dragging = false, m_TwoFingerMode = false, m_Zooming = false, m_PinchRotating = false;
  using Fingers = std::array<int, 2>;
  static constexpr Fingers kNoFingers{-1, -1};
  Fingers m_GestureFingers = kNoFingers;     // in the last frame; a change restarts the gesture
  Vector2 m_TouchStartPos{0};                // of the finger, or the middle between two, in the last frame
  Vector2 m_CameraDragTouchPosLastFrame{0};  // smoothed
  float m_PinchZoomStartAngle = 0, m_PinchZoomDist = 0;
  Vector3 m_DragMomentum{0};  // world units per frame
  float m_MomentumReductionRateDragging = 9, m_MomentumReductionRate = 3, m_MomentumAccumulationRate = .2f;

  // ---- picking ----
  static constexpr float TOUCH_TIME_TO_ENTER_DRAG_MODE = 1;  // seconds
  Ref<Building> m_TouchDownBuilding;                         // on which the finger came down
  float m_TimeTouchDownWithoutDrag = 0;
  float m_DragSelectionRatio = 0;
  Vector3 m_BuildingDragScreenOffset{0};
  bool m_TouchDownShouldCancelSelection = false;
  Ref<Building> m_LastSelectedBuilding;  // at the end of the last frame
  Vector2 m_SelectionTouchPos{0};        // of the click that selected it
  float m_TimeSinceSelection = 0;        // seconds without a touch
  bool m_IsSecondClick = false;          // of a double click on a building or a button

  // ---- automatic motion ----
  bool m_SuppressAutoScroll = false, m_AutoScrollUsedThisFrame = false;
  bool m_ShouldFocusOnLocation = false, m_ShouldFocusOnLocationAutoRelease = false;
  Vector3 m_FocusOnLocation{0};
  Ref<AICharacter> m_FocusOnCharacter;
  bool m_FocusOnCharacterReached = false;
  std::optional<Vector3> m_ScrollTarget;
  float m_CameraShakeMaxOffset = 2, m_CameraShakeTimeLeft = 0;
  Vector3 m_PreCameraShakePosition{0};
  bool m_CreditsOverride = false, m_TutorialOverride = false;
  bool m_BlendingOutCamera = false;
  float m_BlendOutInterp = 0, m_BlendOutFOV = 50;
  Vector3 m_BlendOutPosition{0};
  Quaternion m_BlendOutRotation = identityRotation();
};
