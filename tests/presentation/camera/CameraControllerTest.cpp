#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "presentation/camera/CameraController.h"

namespace {

// A camera above the ground plane, moved by touches.
class CameraControllerTest : public testing::Test {
 protected:
  static constexpr float kHeight = 30;

  void SetUp() override {
    Drawing::SetSize(1280, 720);
    Input::SetScreen(1280, 720);
    SceneObject& object = Scenes::CreateObject("camera");
    object.SetPosition({0, kHeight, -26});
    m_camera = &object.AddComponent<Camera>();
    m_controller = &object.AddComponent<CameraController>();
    Frames(2);
  }
  void TearDown() override { Scenes::Clear(); }

  void Frames(int count) {
    for (; count > 0; count--) Frame();
  }
  static void Frame(int framesLeft = 1) {
    Clock::BeginStep(Clock::kStep);
    Input::BeginFrame(framesLeft);
    Scenes::Step();
    Scenes::EndFrame();
  }
  void Press(int finger, Vector2 at) { Input::Touch(finger, FingerTouch::eBegan, m_fingers[finger] = at); }
  void Lift(int finger) { Input::Touch(finger, FingerTouch::eEnded, m_fingers[finger]); }
  // Moves the first finger, or both, within this many frames.
  void Slide(std::vector<Vector2> to, int frames) {
    for (int left = frames; left > 0; left--) {
      for (size_t i = 0; i < to.size(); i++) {
        m_fingers[i] += (to[i] - m_fingers[i]) / float(left);
        Input::Touch(int64_t(i), FingerTouch::eMoved, m_fingers[i]);
      }
      Frames(1);
    }
  }
  Vector3 GetPosition() const { return m_camera->GetObject().GetPosition(); }
  Vector3 GroundAt(Vector2 pixel) const { return m_controller->TouchPlaneRayCast(pixel); }
  Vector3 GetCentre() const { return GroundAt({640, 360}); }

  Camera* m_camera = nullptr;
  CameraController* m_controller = nullptr;
  Vector2 m_fingers[2];
};

TEST_F(CameraControllerTest, ADragMovesTheGroundWithTheFingerAndHasInertia) {
  const Vector3 before = GetPosition();
  Press(0, {640, 360});
  Frames(1);
  Slide({{680, 385}}, 10);
  EXPECT_EQ(GetPosition(), before) << "a tap may move a little";
  Slide({{720, 360}}, 10);
  EXPECT_TRUE(m_controller->IsDragging());
  Frames(20);
  const Vector3 held = GroundAt(m_fingers[0]);
  Slide({{400, 500}}, 20);
  Frames(30);
  EXPECT_LT(distance(GroundAt(m_fingers[0]), held), .01f) << "the ground stays under the finger";

  Slide({{700, 500}}, 8);
  Lift(0);
  Frames(1);
  const Vector3 lifted = GetPosition();
  EXPECT_TRUE(m_controller->IsDragging()) << "otherwise this would be a tap";
  Frames(1);
  EXPECT_FALSE(m_controller->IsDragging());
  float last = distance(GetPosition(), lifted);
  for (int i = 0; i < 10; i++) {
    const Vector3 from = GetPosition();
    Frames(1);
    EXPECT_GT(distance(GetPosition(), from), 0);
    EXPECT_LT(distance(GetPosition(), from), last) << "it slows down evenly";
    last = distance(GetPosition(), from);
  }
  EXPECT_LT(GetPosition().x, lifted.x - 1) << "in the direction of the drag";
  Frames(200);
  const Vector3 rest = GetPosition();
  Frames(10);
  EXPECT_EQ(GetPosition(), rest);
}

// Draws only after several frames, so that the events of all of them arrive together.
TEST_F(CameraControllerTest, ADragMovesTheGroundAsFarOnASlowComputer) {
  constexpr int kMoves = 12, kFrames = 64;
  const auto drag = [&](int framesPerDrawing, int rest) {
    const Vector3 before = GetPosition();
    for (int frame = 0; frame < kFrames; frame++) {
      if (frame == 0) Press(0, {400, 360});
      if (frame > 0 && frame <= kMoves)
        Input::Touch(0, FingerTouch::eMoved, m_fingers[0] = {400 + 300 * frame / kMoves, 360});
      if (frame == kMoves + rest) Lift(0);
      if ((frame + 1) % framesPerDrawing != 0) continue;
      for (int left = framesPerDrawing; left > 0; left--) Frame(left);
    }
    const float moved = distance(GetPosition(), before);
    Frames(200);
    m_camera->GetObject().SetPosition(before);
    return moved;
  };
  for (const int rest : {1, 12}) {
    const float expected = drag(1, rest);
    for (const int framesPerDrawing : {2, 4, 8})
      EXPECT_NEAR(drag(framesPerDrawing, rest), expected, expected / 5) << framesPerDrawing << ", rest " << rest;
  }
}

TEST_F(CameraControllerTest, TwoFingersZoomAndRotateAroundTheirCentre) {
  Press(0, {540, 360});
  Press(1, {740, 360});
  Frames(2);
  const Vector3 between = GetCentre();
  Slide({{400, 360}, {880, 360}}, 20);
  EXPECT_LT(m_camera->m_FieldOfView, 30) << "spreading fingers zoom in";
  EXPECT_LT(distance(GetCentre(), between), .05f);
  EXPECT_EQ(m_controller->GetViewBearing(), 0) << "without rotation";

  Slide({{640, 120}, {640, 600}}, 30);
  EXPECT_NEAR(std::abs(m_controller->GetViewBearing()), (90 - 7) * .9f, 4);
  EXPECT_LT(distance(GetCentre(), between), .1f);

  const Vector3 before = GetPosition();
  Lift(0);
  Frames(3);
  EXPECT_LT(distance(GetPosition(), before), .01f) << "lifting one finger does not move the view";
  m_fingers[1] = {900, 300};
  Input::Touch(1, FingerTouch::eMoved, m_fingers[1]);
  Frames(2);
  EXPECT_TRUE(m_controller->IsDragging()) << "the other finger can drag";
  Lift(1);
  Frames(2);

  m_controller->ResetCameraBearing();
  Frames(60);
  EXPECT_LT(std::abs(m_controller->GetViewBearing()), .5f);
}

TEST_F(CameraControllerTest, ANewPairOfFingersDoesNotMoveTheView) {
  const Vector3 before = GetPosition();
  for (const Vector2 at : {Vector2(300, 200), Vector2(900, 500)}) {
    Press(0, at);
    Press(1, at + Vector2(100, 0));
    Frames(3);
    Lift(0);
    Lift(1);
    Frames(3);
  }
  EXPECT_LT(distance(GetPosition(), before), .001f) << "it jumped by the distance to the previous pair";
}

TEST_F(CameraControllerTest, GesturesCannotBeginOnAMenuButMayCrossIt) {
  const auto drags = [&](Vector2 from, Vector2 to, bool isHeldByMenu) {
    Press(0, from);
    if (isHeldByMenu) m_controller->SetMenusHasTouch();  // one call lasts until the finger is lifted
    Frames(1);
    Slide({to}, 10);
    const bool isDragging = m_controller->IsDragging();
    Lift(0);
    Frames(2);
    return isDragging;
  };
  EXPECT_FALSE(drags({300, 300}, {600, 300}, true));
  m_controller->SetOpenMenuArea(900, 1280, true);
  EXPECT_FALSE(drags({1000, 100}, {1000, 600}, false));
  EXPECT_TRUE(drags({600, 300}, {1100, 300}, false));
}

TEST_F(CameraControllerTest, FiveWheelNotchesZoomByAThirdAroundTheMouse) {
  const Vector2 mouse(1000, 200);
  const Vector3 below = GroundAt(mouse);
  Input::MoveMouse(mouse);
  Input::TurnWheel(5);
  Frames(30);
  EXPECT_NEAR(m_camera->m_FieldOfView, 40 - 15, .001f);
  EXPECT_NEAR(m_controller->GetZoomRatio(), (25 - 8) / 52.f, .001f);
  EXPECT_LT(distance(GroundAt(mouse), below), .01f);
}

TEST_F(CameraControllerTest, TheViewScrollsWhenAFingerIsNearAnEdge) {
  const auto slide = [&](Vector2 finger) {  // pixels a second
    const Vector3 middle = GetCentre();
    CameraUtils::ScreenEdgeDrag(*m_camera, {}, finger, .15f, .3f);
    return (Vector2(640, 360) - Vector2(m_camera->WorldToScreen(middle))) / Clock::kStep;
  };
  EXPECT_LT(glm::length(slide({200, 600})), 1);
  EXPECT_LT(distance(slide({0, 360}), Vector2(-.3f * 1280, 0)), 5);
  EXPECT_LT(distance(slide({640, 666}), Vector2(0, .3f * 720 / 2)), 5);
}

TEST_F(CameraControllerTest, TheFieldOfViewReturnsToItsRange) {
  for (const auto& [notches, end] : {std::pair{50.f, 10.f}, {-50.f, 55.f}}) {
    Input::TurnWheel(notches);
    Frames(5);
    EXPECT_TRUE(end == 10 ? m_camera->m_FieldOfView < 10 : m_camera->m_FieldOfView > 55);
    Frames(200);
    EXPECT_FLOAT_EQ(m_camera->m_FieldOfView, end);
    EXPECT_NEAR(toEuler(m_camera->GetObject().GetRotation()).x, end == 10 ? 31.2f : 57.1f, .1f)
        << "a lower pitch when zoomed in";
  }
}

TEST_F(CameraControllerTest, DragsCannotLeaveTheIsland) {
  const struct {
    Vector2 from, to;
  } drags[] = {{{100, 360}, {1200, 360}}, {{640, 700}, {640, 20}}, {{1200, 360}, {100, 360}}, {{640, 20}, {640, 700}}};
  for (auto& drag : drags)
    for (int i = 0; i < 12; i++) {
      Press(0, drag.from);
      Frames(1);
      Slide({drag.to}, 4);
      Lift(0);
      Frames(12);
      const Vector3 middle = GetCentre();
      EXPECT_TRUE(middle.x > -55.01f && middle.x < 58.01f && middle.z > -60.01f && middle.z < 38.01f);
    }
  EXPECT_EQ(GetPosition().y, kHeight);
}

TEST_F(CameraControllerTest, ScrollsToWhatTheGameFocusesOn) {
  const Vector3 camp(20, 3.7f, 12), hill(-30, 5, 10);
  const auto isCentred = [&](Vector3 position) {
    const Vector3 seen = m_camera->WorldToViewport(position);
    return std::abs(seen.x - .5f) < .06f && std::abs(seen.y - .5f) < .06f;
  };
  m_controller->SetFocusOnLocation(true, camp, true);
  Frames(2);
  Press(0, {640, 360});
  Slide({{200, 360}}, 5);
  EXPECT_FALSE(m_controller->IsDragging()) << "input is blocked";
  Frames(200);
  EXPECT_TRUE(isCentred(camp));
  Lift(0);
  Frames(2);
  Press(0, {640, 360});
  Frames(1);
  Slide({{200, 360}}, 5);
  EXPECT_TRUE(m_controller->IsDragging());
  Lift(0);
  Frames(100);
  EXPECT_FALSE(isCentred(camp)) << "input works again";

  SceneObject& runner = Scenes::CreateObject("runner");
  runner.SetPosition(hill);
  m_controller->CameraTrackTransform(&runner);
  for (int i = 0; i < 80; i++) {
    runner.SetPosition(runner.GetPosition() + Vector3(.2f, 0, 0));
    Frames(1);
  }
  EXPECT_TRUE(isCentred(hill)) << "a target that runs away does not hold the view";
  m_controller->CameraTrackTransform(&runner);
  m_controller->CameraTrackTransform(nullptr);
  Frames(60);
  EXPECT_TRUE(isCentred(hill)) << "the second request was cancelled";

  m_controller->SetFocusOnLocation(true, hill, false);
  Frames(200);
  EXPECT_TRUE(isCentred(hill));
  Press(0, {640, 360});
  Frames(1);
  Slide({{1200, 360}}, 10);
  Lift(0);
  Frames(150);
  EXPECT_TRUE(isCentred(hill)) << "the focus lasts until it is released";
}

TEST_F(CameraControllerTest, TheViewReturnsSmoothlyWhenTheGameHasScrolledBeyondItsLimits) {
  m_controller->SetFocusOnLocation(true, {0, 0, 48}, false);
  Frames(200);
  m_controller->SetFocusOnLocation(false);
  ASSERT_GT(GetCentre().z, 45);
  for (int i = 0; i < 100; i++) {
    const Vector3 before = GetCentre();
    Frames(1);
    EXPECT_LE(GetCentre().z, before.z + .001f);
    EXPECT_LT(distance(GetCentre(), before), 1);
  }
  EXPECT_NEAR(GetCentre().z, 38, .01f);
}

TEST_F(CameraControllerTest, BringsAFarBuildingBesideItsPanelInEveryWindow) {
  const Vector3 house(20, 3.7f, 12);
  for (const int width : {960, 1280, 2560}) {
    Drawing::SetSize(width, 720);
    Input::SetScreen(width, 720);
    Input::TurnWheel(-5);
    Frames(30);
    for (const float side : {-1.f, 1.f}) {
      const Vector3 offset = CameraController::GetOffsetBesidePanel() * side;
      m_camera->GetObject().SetPosition({-50, kHeight, -60});
      for (int i = 0; i < 160; i++) {
        m_controller->ScrollTowardsWorldPoint(house, offset, false);
        Frames(1);
      }
      EXPECT_NEAR(m_camera->WorldToViewport(house).x, .5f + offset.x / float(width), .06f)
          << "it flew off in another direction, or too slowly: " << width << " pixels";
    }
  }
}

TEST_F(CameraControllerTest, ShakesAndScriptedFlightsKeepTheHeight) {
  for (int i = 0; i < 50; i++) {
    m_controller->TriggerCameraShake(.15f, 1, false);
    const Vector3 before = GetPosition();
    Frames(3);
    EXPECT_NE(GetPosition(), before);
    EXPECT_LE(distance(GetPosition(), before), 1.01f);
    Frames(7);
  }
  EXPECT_EQ(GetPosition().y, kHeight);

  // A shake that is triggered during an override is ignored.
  const Vector3 home = GetPosition();
  m_controller->SetCreditsOverride(true);
  m_camera->GetObject().SetPosition({0, 100, 0});
  m_controller->TriggerCameraShake(.15f, 1, false);
  Frames(1);
  m_camera->GetObject().SetPosition(home);
  m_controller->SetCreditsOverride(false);
  Frames(10);
  EXPECT_LT(distance(GetPosition(), home), .01f);

  m_controller->SetTutorialOverride(true);
  m_camera->GetObject().SetPosition({30, 12, 10});
  m_camera->GetObject().SetRotation(fromEuler(5, 120, 0));
  m_controller->TriggerBlendIntoNormalMode();
  m_controller->SetTutorialOverride(false);
  Vector3 last = GetPosition();
  for (int i = 0; i < 90; i++) {
    Frames(1);
    EXPECT_LT(distance(GetPosition(), last), 2) << "in frame " << i;
    last = GetPosition();
  }
  EXPECT_EQ(GetPosition().y, kHeight);
  EXPECT_NEAR(toEuler(m_camera->GetObject().GetRotation()).y, 10, .01f);
}

}  // namespace
