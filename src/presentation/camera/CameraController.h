#pragma once
#include <array>
#include <memory>
#include <optional>

#include "core/framework/input/InputUtils.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/camera/CameraUtils.h"

class AICharacter;
class Building;
class Camera;
class RenderTarget;

// The eye over the island. It turns fingers and the wheel into motion, taps into picks, and moves by itself to what the
// game wants to show.
//
// It stands on the world camera's object, with a child "AudioListener". One finger drags the land, two turn and pinch
// it. Pitch follows from the field of view: the closer, the flatter. Its height is the scene's; nothing here changes it
// for good. Screen positions are pixels from the bottom left.
//
// The bodies stand in three files: CameraController.cpp (the frame and its motions), CameraPicking.cpp (taps and
// press-and-hold), CameraFocus.cpp (motion without fingers).
class CameraController : public Component {
 public:
  static void Describe(ComponentFields<CameraController>& fields);
  static CameraController* GetInstance();  // null where there is no world to see

  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;
  void OnLateStep() override;
  int GetStepTurn() const override { return eTurnCamera; }
  int GetLateStepTurn() const override { return eLateTurnCamera; }

  // ---- the picture ----
  Camera* GetCamera() const { return m_Camera.Get(); }
  const std::shared_ptr<RenderTarget>& GetRenderTarget() const { return m_RT; }
  void CreateRenderTarget();  // anew, as fine as LODManager says
  // A camera that shares this one's pose and projection from now on.
  void AddSlaveCamera(Camera* camera);
  float GetZoomRatio() const { return m_ZoomRatio; }  // 0: close, 1: far
  float GetViewBearing() const;                       // degrees from north, -180 to 180
  float GetCurrentRotaion() const { return m_ForwardYRot; }
  float SetCurrentRotaion(float rot) { return m_ForwardYRot = rot; }  // shows with the next zoom or turn
  void ResetCameraBearing() { m_ResetCameraBearing = true; }          // turns back to north
  Ray ScreenPointToRay(Vector2 screenPos) const { return ScreenPointToRay(screenPos, *m_Camera); }
  Vector3 TouchPlaneRayCast(Vector2 touchPos) const {
    return CameraUtils::GroundBelow(*m_Camera, m_TouchPlane, touchPos);
  }
  // Between pixels of the window and those of a camera's own picture, which may be smaller.
  static Vector2 ScreenPosToRTPos(Vector2 screenPos, const Camera& camera);
  static Vector2 RTPosToScreenPos(Vector2 rtPos, const Camera& camera);
  static Ray ScreenPointToRay(Vector2 screenPos, const Camera& camera);

  // ---- fingers ----
  using Touches = std::array<TouchData, 4>;
  const Touches& GetTouchData();
  int GetNumTouches();
  void ResetTouchData();
  bool IsDragging() const { return m_Dragging; }
  bool IsZooming() const { return m_Zooming; }
  bool IsDraggingOrZooming() const { return m_Dragging || m_Zooming; }
  // For layers that hold the touch, in each frame in which they do: the camera then waits until all fingers are lifted.
  void SetMenusHasTouch() { m_MenusHaveTouch = true; }
  // No gesture may begin between these two x while `restrictCamera`.
  void SetOpenMenuArea(float left, float right, bool restrictCamera);
  void OnLoseFocus();

  // ---- what a finger points at ----
  // The building below; jetties and reward crates react at once.
  Building* RayCastPick(Vector2 screenPos);
  // How much of the second has passed after which a held building comes loose, 0 to 1.
  float GetDragSelectionRatio() const { return m_DragSelectionRatio; }
  // From the finger to the ground point of the building that hangs on it.
  Vector3 GetBuildingScreenSpaceDragOffset() const { return m_BuildingDragScreenOffset; }

  // ---- motion without fingers ----
  void SuppressAutoScroll(bool suppress) { m_SuppressAutoScroll = suppress; }
  // Goes to a place. With `autoRelease` the player waits until it is reached; without, the view stays there until
  // SetFocusOnLocation(false).
  void SetFocusOnLocation(bool focus, Vector3 worldPos, bool autoRelease);
  void SetFocusOnLocation(bool shouldFocus) { m_ShouldFocusOnLocation = shouldFocus; }
  void SetFocusOnCharacter(AICharacter* character);  // null: nobody
  bool FocusOnCharacterReached() const { return m_FocusOnCharacter && m_FocusOnCharacterReached; }
  void CameraTrackTransform(SceneObject* target);  // goes to an object, once; null: to none
  // One frame's step towards a point, for those who steer themselves. True once it is there; small distances don't
  // matter, unless `requireCentreLock`.
  bool ScrollTowardsWorldPoint(Vector3 wp, bool requireCentreLock) {
    return ScrollTowardsWorldPoint(wp, Vector3(0), requireCentreLock);
  }
  bool ScrollTowardsWorldPoint(Vector3 wp, Vector3 screenOffset, bool requireCentreLock);
  void ZoomToDefaultRatio(float delta, float speed);  // one step
  void RotateTowardsNorth(float delta, float speed);  // one step
  void TriggerCameraShake(float duration, float maxOffset, bool allowWhenDragging);
  // While an override is set, somebody else moves the camera. From the pose that it is left in, the blend leads back to
  // normal play within two seconds.
  void SetCreditsOverride(bool enable) { m_CreditsOverride = enable; }
  bool GetCreditsOverride() const { return m_CreditsOverride; }
  void SetTutorialOverride(bool enable) { m_TutorialOverride = enable; }
  bool GetTutorialOverride() const { return m_TutorialOverride; }
  void TriggerBlendIntoNormalMode();

 private:
  // ---- the frame's steps ----
  static bool IsWorldLoading();
  void KeepRenderTarget();
  void SnapResetZoom();
  void SetAudioListenerHeight();
  void ThrowAwayTouchesOfLoading();
  void ProcessNormalMode();
  bool MayGestureGoOn() const;
  void ProcessOneFinger();
  void ProcessTwoFingers();
  void EndGestures();
  float TakeWheel();
  void ProcessRightButton();
  void ProcessWheel();
  void ProcessBuildingDrag();
  void ProcessOverZoomReset();
  float Zoom(Vector2 focalPoint, float change);  // also shows a new yaw; returns the zoom ratio
  void Drag(Vector2 to, Vector2 from);           // as a finger does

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
  float m_MinPitch = 30, m_MaxPitch = 60;                    // at these two
  float m_PreOverZoomMinFOV = 10, m_PreOverZoomMaxFOV = 55;  // beyond these it springs back
  float m_OverZoomFOVResetSpeed = 35;                        // a second, at the end of the range
  float m_DefaultFOV = 40;
  float m_MinViewX = -55, m_MaxViewX = 58, m_MinViewZ = -60, m_MaxViewZ = 38;  // of its middle
  float m_DefaultCameraHeight = 30;                                            // as the scene has it
  Plane m_TouchPlane;                                                          // on which all motion is measured
  Ref<Camera> m_Camera;
  std::vector<Ref<Camera>> m_SlaveCameras;
  std::shared_ptr<RenderTarget> m_RT;
  Ref<SceneObject> m_AudioListenerObject;
  float m_ZoomRatio = 1, m_ForwardYRot = 0;
  bool m_ResetCameraBearing = false;
  bool m_IsFullyInitalised = false;  // the first view of the loaded world is set

  // ---- fingers ----
  float m_MinDragPx = 50;
  float m_TouchRotationSpeed = .9f;   // degrees a degree
  float m_PinchZoomSpeed = .065f;     // degrees a pixel
  bool m_EnableCameraInertia = true;  // a drag follows the finger softly
  Touches m_TouchData;
  int m_NumTouches = 0;
  bool m_TouchPolledThisFrame = false;
  int m_LoadingTouchBugFrameDelay = 0;
  bool m_InputBlocked = false, m_MenusHaveTouch = false;
  bool m_RestrictInputForOpenMenu = false;
  float m_OpenMenuBoundsL = 0, m_OpenMenuBoundsR = 0;
  float m_WheelToCome = 0;            // notches
  std::optional<float> m_RightDragX;  // where the mouse was in the last frame of a turn, as a share of the screen

  // ---- gestures ----
  // These outlive the frame in which the last finger lifts, so that a tap can be told from a gesture.
  bool m_Dragging = false, m_TwoFingerMode = false, m_Zooming = false, m_PinchRotating = false;
  using Fingers = std::array<int, 2>;
  static constexpr Fingers kNobody{-1, -1};
  Fingers m_GestureFingers = kNobody;        // that moved the land in the last frame; others begin anew
  Vector2 m_TouchStartPos{0};                // of the finger, or the middle between two, in the last frame
  Vector2 m_CameraDragTouchPosLastFrame{0};  // softened
  float m_PinchZoomStartAngle = 0, m_PinchZoomDist = 0;
  Vector3 m_DragMomentum{0};  // ground, the way of one frame
  float m_MomentumReductionRateDragging = 9, m_MomentumReductionRate = 3, m_MomentumAccumulationRate = .2f;

  // ---- picking ----
  static constexpr float TOUCH_TIME_TO_ENTER_DRAG_MODE = 1;  // seconds
  Ref<Building> m_TouchDownBuilding;                         // on which the finger came down
  float m_TimeTouchDownWithoutDrag = 0;
  float m_DragSelectionRatio = 0;
  Vector3 m_BuildingDragScreenOffset{0};
  bool m_TouchDownShouldCancelSelection = false;

  // ---- motion without fingers ----
  bool m_SuppressAutoScroll = false, m_AutoScrollUsedThisFrame = false;
  bool m_ShouldFocusOnLocation = false, m_ShouldFocusOnLocationAutoRelease = false;
  Vector3 m_FocusOnLocation{0};
  Ref<AICharacter> m_FocusOnCharacter;
  bool m_FocusOnCharacterReached = false;
  Ref<SceneObject> m_FollowTargetTransform;
  float m_CameraShakeMaxOffset = 2, m_CameraShakeTimeLeft = 0;
  Vector3 m_PreCameraShakePosition{0};
  bool m_CreditsOverride = false, m_TutorialOverride = false;
  bool m_BlendingOutCamera = false;
  float m_BlendOutInterp = 0, m_BlendOutFOV = 50;
  Vector3 m_BlendOutPosition{0};
  Quaternion m_BlendOutRotation = identityRotation();
};
