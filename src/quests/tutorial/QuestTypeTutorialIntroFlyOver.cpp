/*
 * Flies the camera along three key frames during the opening and then gives it back to normal play
 * at the camp. ProcessCamera() holds it at the first frame up to and including eMoveAIToRocks;
 * after that it flies once BringToRocks() has enabled the path. EndFlight() sets m_FollowEnable,
 * which stops the steering. It is called at the last key frame, or by HandOverCamera() if the
 * opening is over first.
 */
#include "quests/tutorial/QuestTypeTutorialIntroFlyOver.h"

#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/input/Input.h"
#include "presentation/camera/CameraController.h"
#include "presentation/land/FogOfWar.h"
#include "villagers/characters/AICharacter.h"

namespace {

constexpr QuestTypeTutorialIntroFlyOver::CameraKeyFrame kKeyFrames[] = {
    {{-65.75854f, 35, -78.07384f}, {59.985f, 38.669f, 0}},
    {{-41.47881f, 25, -28.44798f}, {41.152f, 38.937f, 0}},
    {{17.27858f, 29.99998f, 25.29004f}, {50.81f, 180, -.132f}},
};
constexpr int kLastKeyFrame = int(std::size(kKeyFrames)) - 1;

CameraController& flyOverCamera() { return *CameraController::GetInstance(); }

void hideFog(bool hidden) { FogOfWar::s_TutorialHideFog = hidden; }

// However the flight ends, the camera blends back into normal play and returns to the camp site.
void takeOverCamera(bool taken) {
  // flyOverCamera() dereferences the instance without a check, so a missing controller has to be
  // caught first.
  if (!CameraController::GetInstance()) return;
  flyOverCamera().SetTutorialOverride(taken);
  if (taken) return;
  flyOverCamera().TriggerBlendIntoNormalMode();
  flyOverCamera().SetFocusOnLocation(true, QuestTypeTutorial::kCampSite, true);
}

}  // namespace

void QuestTypeTutorialIntroFlyOver::ProcessCamera() {
  Lesson::BlockWorldTouches();
  m_Lesson.Set(hideFog, true);
  // After the flight the camera must not be taken again, or the next frame would undo what
  // EndFlight() has just released.
  if (!m_FollowEnable) {
    m_Lesson.Set(takeOverCamera, true);
    HandleDeveloperKeys();
    if (m_Phase <= eMoveAIToRocks)
      ResetCamera();
    else if (m_CameraPathEnabled)
      ProcessCameraFlyOver();
    // A developer who has paused the path at the last key frame keeps the camera there, so the
    // path has to be enabled as well.
    if (m_KeyFrame == kLastKeyFrame && m_CameraPathEnabled) EndFlight();
  }
  if (m_Phase >= eMoveAIToRocks) flyOverCamera().SetCurrentRotaion(180);
  if (m_Phase == eTrackAIToRocks || m_Phase == eTrackAIToCamp) m_Lesson.FollowCharacter(m_CharacterToFollow.Get());
}

void QuestTypeTutorialIntroFlyOver::PlaceVillagers() {
  // Only the second group is moved: with 7 villagers, indices 4 to 6, while 0 to 3 stay where they
  // are.
  for (size_t i = m_AllAI.size() / 2 + 1; i < m_AllAI.size(); i++)
    m_AllAI[i]->TeleportToLocation(GetFuzzyPoint({-28, 5, 10}, .15f));
}

void QuestTypeTutorialIntroFlyOver::BringToRocks(AICharacter& villager, Vector3 position) {
  villager.TeleportToLocation(position);
  m_CameraPathEnabled = true;
}

// A player who skips the story is done before the flight ends. The next lesson counts every camera movement as the
// player's, so the camera has to be at the camp before the opening ends.
bool QuestTypeTutorialIntroFlyOver::HandOverCamera() {
  constexpr float kBlendTime = 2, kLongestHandOver = 8;  // seconds
  constexpr float kNear = 3;                             // units
  // Entered once, if the flight is still on. EndFlight() sets m_FollowEnable, so later calls only
  // count the 8 seconds down.
  if (!m_FollowEnable) {
    EndFlight();
    m_HandOverTimer = kLongestHandOver;
  }
  m_HandOverTimer -= Clock::GetDelta();
  const Vector2 centre = Drawing::GetSize() / 2.f;
  // Measured from the point in the middle of the screen, because the camera itself stands well
  // away from what it looks at.
  const float remaining =
      horizontalDistance(flyOverCamera().TouchPlaneRayCast(centre), m_CharacterToFollow->GetPosition());
  // The blend gets 2 seconds before the distance counts, so the timer has to fall from 8 to below
  // 6. After that, less than 3 units is near enough. At 0 the camera is handed over wherever it
  // is, so the opening cannot hang.
  const bool isThere = m_HandOverTimer < kLongestHandOver - kBlendTime && remaining < kNear;
  return isThere || m_HandOverTimer <= 0;
}

// ---- the flight ----

void QuestTypeTutorialIntroFlyOver::ResetCamera() {
  m_KeyFrame = 0;
  flyOverCamera().GetObject().SetRotation(fromEuler(kKeyFrames[0].m_Rotation));
  flyOverCamera().GetObject().SetPosition(kKeyFrames[0].m_Position);
}

void QuestTypeTutorialIntroFlyOver::HandleDeveloperKeys() {
  if (!MenuRoot::Instance()->DevelopmentMenusEnabled()) return;
  if (Input::WasKeyReleased("Up")) m_KeyFrame = std::min(m_KeyFrame + 1, kLastKeyFrame);
  if (Input::WasKeyReleased("Down")) m_KeyFrame = std::max(m_KeyFrame - 1, 0);
  if (Input::WasKeyReleased("Return")) m_CameraPathEnabled = !m_CameraPathEnabled;
}

// The camera steers towards the next key frame at a limited rate, which rounds off the corner of its path.
void QuestTypeTutorialIntroFlyOver::ProcessCameraFlyOver() {
  // There is no further key frame to steer towards, and m_KeyFrame + 1 would lie past the end of
  // the array.
  if (m_KeyFrame == kLastKeyFrame) return;
  const float delta = Clock::GetDelta();
  SceneObject& cameraObject = flyOverCamera().GetObject();
  const CameraKeyFrame& next = kKeyFrames[m_KeyFrame + 1];
  flyOverCamera().GetCamera()->m_FieldOfView = 55;

  const float travelled = glm::distance(cameraObject.GetPosition(), kKeyFrames[m_KeyFrame].m_Position);
  // The turn starts gently at each key frame: .5 units behind it the rate is .15 + .01 = .16, and
  // from about .67 units on it stays at .21.
  const float turnRate = std::min(.2f, .3f * travelled) + .01f;
  cameraObject.SetRotation(slerp(cameraObject.GetRotation(), fromEuler(next.m_Rotation), turnRate * delta));

  const Vector3 toNext = next.m_Position - cameraObject.GetPosition();
  // The speed aimed at is .4 of the remaining distance, kept between 3.5 and 8: 15 units give 6,
  // 30 give 8 and 5 give 3.5. m_CameraSpeed approaches it gradually, so a new key frame causes no
  // jerk.
  m_CameraSpeed = lerp(m_CameraSpeed, std::clamp(.4f * glm::length(toNext), 3.5f, 8.f), clamp01(delta));
  // Less than one step is left. Landing exactly on the key frame avoids flying past it, and the
  // distance travelled starts at 0 for the next one.
  if (glm::length(toNext) < m_CameraSpeed * delta) {
    cameraObject.SetPosition(next.m_Position);
    m_KeyFrame++;
    return;
  }
  const Vector3 wanted = normalised(toNext);
  // At 60 frames per second a component changes by at most about .013 per frame. Normalising
  // afterwards keeps the length at 1, so a bend does not slow the camera down.
  for (int axis = 0; axis < 3; axis++)
    m_CameraMovementDirection[axis] = moveTowards(m_CameraMovementDirection[axis], wanted[axis], .8f * delta);
  m_CameraMovementDirection = normalised(m_CameraMovementDirection);
  cameraObject.SetPosition(cameraObject.GetPosition() + m_CameraMovementDirection * m_CameraSpeed * delta);
}

void QuestTypeTutorialIntroFlyOver::EndFlight() {
  m_FollowEnable = true;
  m_CameraPathEnabled = false;
  // Releasing the override also starts the blend and sends the camera to the camp site, as
  // takeOverCamera() does both when it gets false.
  m_Lesson.Set(takeOverCamera, false);
}
