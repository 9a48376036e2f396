#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "presentation/camera/CameraController.h"

namespace {

// An eye over bare ground, and fingers that push it about.
class CameraControllerTest : public testing::Test {
 protected:
  static constexpr float kHeight = 30;

  void SetUp() override {
    Drawing::SetSize(1280, 720);
    Input::SetScreen(1280, 720);
    SceneObject& eye = Scenes::CreateObject("eye");
    eye.SetPosition({0, kHeight, -26});
    m_camera = &eye.AddComponent<Camera>();
    m_controller = &eye.AddComponent<CameraController>();
    Frames(2);
  }
  void TearDown() override { Scenes::Clear(); }

  void Frames(int count) {
    for (; count > 0; count--) {
      Clock::BeginStep(Clock::kStep);
      Input::BeginFrame();
      Scenes::Step();
      Scenes::EndFrame();
    }
  }
  void Press(int finger, Vector2 at) { Input::Touch(finger, FingerTouch::eBegan, m_fingers[finger] = at); }
  void Lift(int finger) { Input::Touch(finger, FingerTouch::eEnded, m_fingers[finger]); }
  // Both fingers, or the first alone, glide to new places.
  void Glide(std::vector<Vector2> to, int frames) {
    for (int left = frames; left > 0; left--) {
      for (size_t i = 0; i < to.size(); i++) {
        m_fingers[i] += (to[i] - m_fingers[i]) / float(left);
        Input::Touch(int64_t(i), FingerTouch::eMoved, m_fingers[i]);
      }
      Frames(1);
    }
  }
  Vector3 Place() const { return m_camera->GetObject().GetPosition(); }
  Vector3 Below(Vector2 pixel) const { return m_controller->TouchPlaneRayCast(pixel); }
  Vector3 Middle() const { return Below({640, 360}); }

  Camera* m_camera = nullptr;
  CameraController* m_controller = nullptr;
  Vector2 m_fingers[2];
};

TEST_F(CameraControllerTest, ADragCarriesTheLandAndLetsItCoast) {
  const Vector3 before = Place();
  Press(0, {640, 360});
  Frames(1);
  Glide({{680, 385}}, 10);
  EXPECT_EQ(Place(), before) << "a tap may tremble";
  Glide({{720, 360}}, 10);
  EXPECT_TRUE(m_controller->IsDragging());
  Frames(20);
  const Vector3 held = Below(m_fingers[0]);
  Glide({{400, 500}}, 20);
  Frames(30);
  EXPECT_LT(distance(Below(m_fingers[0]), held), .01f) << "what lies under the finger stays there";

  Glide({{700, 500}}, 8);
  Lift(0);
  Frames(1);
  const Vector3 lifted = Place();
  EXPECT_TRUE(m_controller->IsDragging()) << "or this would count as a tap";
  Frames(1);
  EXPECT_FALSE(m_controller->IsDragging());
  float last = distance(Place(), lifted);
  for (int i = 0; i < 10; i++) {
    const Vector3 from = Place();
    Frames(1);
    EXPECT_GT(distance(Place(), from), 0);
    EXPECT_LT(distance(Place(), from), last) << "it slows down evenly";
    last = distance(Place(), from);
  }
  EXPECT_LT(Place().x, lifted.x - 1) << "in the direction of the finger's land";
  Frames(200);
  const Vector3 rest = Place();
  Frames(10);
  EXPECT_EQ(Place(), rest);
}

TEST_F(CameraControllerTest, TwoFingersZoomAndTurnTheLandBetweenThem) {
  Press(0, {540, 360});
  Press(1, {740, 360});
  Frames(2);
  const Vector3 between = Middle();
  Glide({{400, 360}, {880, 360}}, 20);
  EXPECT_LT(m_camera->m_FieldOfView, 30) << "spread fingers bring the land closer";
  EXPECT_LT(distance(Middle(), between), .05f);
  EXPECT_EQ(m_controller->GetViewBearing(), 0) << "without turning it";

  Glide({{640, 120}, {640, 600}}, 30);
  EXPECT_NEAR(std::abs(m_controller->GetViewBearing()), (90 - 7) * .9f, 4);
  EXPECT_LT(distance(Middle(), between), .1f);

  const Vector3 before = Place();
  Lift(0);
  Frames(3);
  EXPECT_LT(distance(Place(), before), .01f) << "the finger that remains does not jerk it";
  m_fingers[1] = {900, 300};
  Input::Touch(1, FingerTouch::eMoved, m_fingers[1]);
  Frames(2);
  EXPECT_TRUE(m_controller->IsDragging()) << "but may drag it";
  Lift(1);
  Frames(2);

  m_controller->ResetCameraBearing();
  Frames(60);
  EXPECT_LT(std::abs(m_controller->GetViewBearing()), .5f);
}

TEST_F(CameraControllerTest, TwoFingersThatLandTogetherBeginAnew) {
  const Vector3 before = Place();
  for (const Vector2 at : {Vector2(300, 200), Vector2(900, 500)}) {
    Press(0, at);
    Press(1, at + Vector2(100, 0));
    Frames(3);
    Lift(0);
    Lift(1);
    Frames(3);
  }
  EXPECT_LT(distance(Place(), before), .001f) << "it leapt from where they were last";
}

TEST_F(CameraControllerTest, NoGestureBeginsOnAMenuButOneMayCrossIt) {
  const auto drags = [&](Vector2 from, Vector2 to, bool isHeldByMenu) {
    Press(0, from);
    if (isHeldByMenu) m_controller->SetMenusHasTouch();  // once is enough
    Frames(1);
    Glide({to}, 10);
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

TEST_F(CameraControllerTest, FiveNotchesOfTheWheelZoomAThirdOfTheWayTowardsTheMouse) {
  const Vector2 mouse(1000, 200);
  const Vector3 below = Below(mouse);
  Input::MoveMouse(mouse);
  Input::TurnWheel(5);
  Frames(30);
  EXPECT_NEAR(m_camera->m_FieldOfView, 40 - 15, .001f);
  EXPECT_NEAR(m_controller->GetZoomRatio(), (25 - 8) / 52.f, .001f);
  EXPECT_LT(distance(Below(mouse), below), .01f);
}

TEST_F(CameraControllerTest, TheViewSlidesTowardsTheEdgeThatAFingerIsNear) {
  const auto slide = [&](Vector2 finger) {  // pixels a second
    const Vector3 middle = Middle();
    CameraUtils::ScreenEdgeDrag(*m_camera, {}, finger, .15f, .3f);
    return (Vector2(640, 360) - Vector2(m_camera->WorldToScreen(middle))) / Clock::kStep;
  };
  EXPECT_LT(glm::length(slide({200, 600})), 1);
  EXPECT_LT(distance(slide({0, 360}), Vector2(-.3f * 1280, 0)), 5);
  EXPECT_LT(distance(slide({640, 666}), Vector2(0, .3f * 720 / 2)), 5);
}

TEST_F(CameraControllerTest, TheViewSpringsBackIntoItsRange) {
  for (const auto& [notches, end] : {std::pair{50.f, 10.f}, {-50.f, 55.f}}) {
    Input::TurnWheel(notches);
    Frames(5);
    EXPECT_TRUE(end == 10 ? m_camera->m_FieldOfView < 10 : m_camera->m_FieldOfView > 55);
    Frames(200);
    EXPECT_FLOAT_EQ(m_camera->m_FieldOfView, end);
    EXPECT_NEAR(toEuler(m_camera->GetObject().GetRotation()).x, end == 10 ? 31.2f : 57.1f, .1f) << "close: flat";
  }
}

TEST_F(CameraControllerTest, NoPushLeadsAwayFromTheIsland) {
  const struct {
    Vector2 from, to;
  } pushes[] = {{{100, 360}, {1200, 360}}, {{640, 700}, {640, 20}}, {{1200, 360}, {100, 360}}, {{640, 20}, {640, 700}}};
  for (auto& push : pushes)
    for (int i = 0; i < 12; i++) {
      Press(0, push.from);
      Frames(1);
      Glide({push.to}, 4);
      Lift(0);
      Frames(12);
      const Vector3 middle = Middle();
      EXPECT_TRUE(middle.x > -55.01f && middle.x < 58.01f && middle.z > -60.01f && middle.z < 38.01f);
    }
  EXPECT_EQ(Place().y, kHeight);
}

TEST_F(CameraControllerTest, GoesToWhatTheGameWantsToShow) {
  const Vector3 camp(20, 3.7f, 12), hill(-30, 5, 10);
  const auto isInTheMiddle = [&](Vector3 place) {
    const Vector3 seen = m_camera->WorldToViewport(place);
    return std::abs(seen.x - .5f) < .06f && std::abs(seen.y - .5f) < .06f;
  };
  m_controller->SetFocusOnLocation(true, camp, true);
  Frames(2);
  Press(0, {640, 360});
  Glide({{200, 360}}, 5);
  EXPECT_FALSE(m_controller->IsDragging()) << "the player waits";
  Frames(200);
  EXPECT_TRUE(isInTheMiddle(camp));
  Lift(0);
  Frames(2);
  Press(0, {640, 360});
  Frames(1);
  Glide({{200, 360}}, 5);
  EXPECT_TRUE(m_controller->IsDragging());
  Lift(0);
  Frames(100);
  EXPECT_FALSE(isInTheMiddle(camp)) << "and is free again";

  SceneObject& alert = Scenes::CreateObject("alert");
  alert.SetPosition(hill);
  m_controller->CameraTrackTransform(&alert);
  Frames(1);
  alert.Destroy();
  Frames(60);
  EXPECT_FALSE(isInTheMiddle(hill)) << "what is gone is nowhere";

  m_controller->SetFocusOnLocation(true, hill, false);
  Frames(200);
  EXPECT_TRUE(isInTheMiddle(hill));
  Press(0, {640, 360});
  Frames(1);
  Glide({{1200, 360}}, 10);
  Lift(0);
  Frames(150);
  EXPECT_TRUE(isInTheMiddle(hill)) << "it holds the view until it is let go";
}

TEST_F(CameraControllerTest, ShakesAndFlightsLeaveItAtItsHeight) {
  for (int i = 0; i < 50; i++) {
    m_controller->TriggerCameraShake(.15f, 1, false);
    const Vector3 before = Place();
    Frames(3);
    EXPECT_NE(Place(), before);
    EXPECT_LE(distance(Place(), before), 1.01f);
    Frames(7);
  }
  EXPECT_EQ(Place().y, kHeight);

  // Lightning while somebody else holds the camera is over when he gives it back.
  const Vector3 home = Place();
  m_controller->SetCreditsOverride(true);
  m_camera->GetObject().SetPosition({0, 100, 0});
  m_controller->TriggerCameraShake(.15f, 1, false);
  Frames(1);
  m_camera->GetObject().SetPosition(home);
  m_controller->SetCreditsOverride(false);
  Frames(10);
  EXPECT_LT(distance(Place(), home), .01f);

  m_controller->SetTutorialOverride(true);
  m_camera->GetObject().SetPosition({30, 12, 10});
  m_camera->GetObject().SetRotation(fromEuler(5, 120, 0));
  m_controller->TriggerBlendIntoNormalMode();
  m_controller->SetTutorialOverride(false);
  Vector3 last = Place();
  for (int i = 0; i < 90; i++) {
    Frames(1);
    EXPECT_LT(distance(Place(), last), 2) << "in frame " << i;
    last = Place();
  }
  EXPECT_EQ(Place().y, kHeight);
  EXPECT_NEAR(toEuler(m_camera->GetObject().GetRotation()).y, 10, .01f);
}

}  // namespace
