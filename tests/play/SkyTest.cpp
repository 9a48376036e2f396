/*
 * Draws cloud shadows and light shafts with real graphics and judges them by the red values of the
 * pixels. The game starts without graphics, and DrawnSky then opens a small window and installs
 * the GLES backend. Where no window can be opened, its tests are skipped. The last test needs no
 * drawing, so it uses the plain fixture and runs everywhere.
 */
#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/app/Window.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "play/TouchFixture.h"
#include "presentation/weather/CloudCamera.h"
#include "presentation/weather/LightShaft.h"
#include "world/WeatherManager.h"

using SkyTest = TouchFixture;

class DrawnSky : public SkyTest {
 protected:
  void SetUp() override {
    SkyTest::SetUp();
    // The base fixture renders at half resolution; these tests count pixels at full scale.
    LODManager::Instance().SetRenderBufferScale(1);
    Pass(.1);  // the camera creates its render target anew
    std::string error;
    if (!m_window.Open(64, 64, true, true, error)) GTEST_SKIP() << "this machine cannot draw: " << error;
    Drawing::RenderFrame(false);  // discards the draw calls that were collected without graphics
    Drawing::SetGraphics(std::make_unique<GlesGraphics>());
  }
  void TearDown() override {
    // The scenes go first, while the graphics that their resources belong to still exist.
    Scenes::Clear();
    Drawing::SetGraphics(nullptr);
  }
  static std::vector<uint32_t> Draw(Camera& camera) {
    camera.RenderNow();
    return Drawing::ReadPixels(camera.m_Target.get());
  }

 private:
  Window m_window;
};

TEST_F(DrawnSky, CloudShadowsAreRendered) {
  const auto pixels = Draw(*CloudCamera::GetInstance()->GetObject().GetComponent<Camera>());
  const auto shaded = std::ranges::count_if(pixels, [](uint32_t pixel) { return (pixel & 0xff) < 245; });
  // More than a twentieth must be darkened, but not everything: a uniformly dark target would mean
  // that no cloud shapes were drawn.
  EXPECT_GT(size_t(shaded), pixels.size() / 20);
  EXPECT_LT(size_t(shaded), pixels.size());
}

// Compares views with and without a light shaft, at each zoom and from five directions.
TEST_F(DrawnSky, LightShaftsAreVisibleAndSoftFromAnySide) {
  SceneObject& shaft = Scenes::FindAll<LightShaft>().at(0)->GetObject();
  const Vector3 foot = World().PutOnTerrain({30, 0, -6});
  shaft.SetPosition(foot);
  auto& renderer = *shaft.GetComponentInTree<MeshRenderer>();
  renderer.GetOwnMaterial()->m_Colour = {0, 1, 0, 1};
  Camera& camera = *Eye().GetCamera();
  struct Zoom {
    float fieldOfView, pitch;  // degrees
  };
  for (const auto& [fieldOfView, pitch] : {Zoom{10, 31}, Zoom{40, 48}, Zoom{55, 58}})
    for (int yaw = 0; yaw < 360; yaw += 72) {
      const Quaternion look = glm::angleAxis(float(yaw) * kDegrees, kUp) * glm::angleAxis(pitch * kDegrees, kRight);
      camera.m_FieldOfView = fieldOfView;
      camera.GetObject().SetRotation(look);
      // Steps back 35 units from a point 4 above the foot, so the shaft stays in view at each
      // angle.
      camera.GetObject().SetPosition(foot + kUp * 4.f - rotate(look, kForward) * 35.f);
      renderer.SetEnabled(false);
      const auto without = Draw(camera);
      renderer.SetEnabled(true);
      const auto with = Draw(camera);

      size_t bright = 0, edges = 0;
      // Compares each gain with that of the pixel before it. Gains of 0, 50, 50, 0 count as two
      // edges, because only jumps above 40 count.
      for (int before = 0; const size_t i : std::views::iota(size_t(0), with.size())) {
        const int gain = int(with[i] & 0xff) - int(without[i] & 0xff);  // of red, from 0 to 255
        bright += gain > 15;
        edges += std::abs(gain - std::exchange(before, gain)) > 40;
      }
      EXPECT_GT(bright, with.size() / 500) << "field of view " << fieldOfView << ", turned by " << yaw;
      // With 1000 bright pixels, at most 19 hard edges pass.
      EXPECT_LT(edges, bright / 50) << "field of view " << fieldOfView << ", turned by " << yaw;
    }
}

TEST_F(SkyTest, LightShaftsKeepTheirWorldPositionWhenTheCameraMoves) {
  WeatherManager::Instance().SetWeather("LightRain");  // no new light shaft appears in this weather
  Pass(2);
  const SceneObject& shaft = Scenes::FindAll<LightShaft>().at(0)->GetObject();
  const Vector3 before = shaft.GetPosition();
  LookAt({-20, 4, 10});
  EXPECT_EQ(shaft.GetPosition(), before);
}
