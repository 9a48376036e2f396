#include <algorithm>

#include "engine/app/Window.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "play/TouchFixture.h"
#include "presentation/weather/CloudCamera.h"
#include "presentation/weather/LightShaft.h"
#include "world/WeatherManager.h"

using SkyTest = TouchFixture;

TEST_F(SkyTest, CloudShadowsAreRendered) {
  Window window;
  std::string error;
  if (!window.Open(64, 64, true, true, error)) GTEST_SKIP() << "this machine cannot draw: " << error;
  Drawing::RenderFrame(false);  // discards the draw calls that were collected without graphics
  Drawing::SetGraphics(std::make_unique<GlesGraphics>());
  CloudCamera& clouds = *CloudCamera::GetInstance();
  clouds.GetObject().GetComponent<Camera>()->RenderNow();
  const auto pixels = Drawing::ReadPixels(clouds.GetRenderTarget().get());
  const auto shaded = std::ranges::count_if(pixels, [](uint32_t pixel) { return (pixel & 0xff) < 245; });
  EXPECT_GT(size_t(shaded), pixels.size() / 20);
  EXPECT_LT(size_t(shaded), pixels.size());
  Scenes::Clear();
  Drawing::SetGraphics(nullptr);
}

TEST_F(SkyTest, LightShaftsKeepTheirWorldPositionWhenTheCameraMoves) {
  WeatherManager::Instance().SetWeather("LightRain");  // no new light shaft appears in this weather
  Pass(2);
  const SceneObject& shaft = Scenes::FindAll<LightShaft>().at(0)->GetObject();
  const Vector3 before = shaft.GetPosition();
  LookAt({-20, 4, 10});
  EXPECT_EQ(shaft.GetPosition(), before);
}
