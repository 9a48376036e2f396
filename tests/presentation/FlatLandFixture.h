#pragma once
#include <functional>
#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/files/Resources.h"
#include "engine/ground/Colliders.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/Scenes.h"
#include "presentation/PresentationComponents.h"
#include "presentation/camera/CameraController.h"
#include "presentation/land/TerrainTier.h"
#include "world/WeatherManager.h"

// A world with a flat square of land, 40 units wide, a camera above it, and weather that a test can set.
class FlatLandFixture : public testing::Test {
 protected:
  static constexpr float kHeight = 3;

  void SetUp() override {
    addEngineComponents();
    addPresentationComponents();
    Clock::SetManual(true);
    Clock::SetDate(1.7e9);
    Random::Seed(5);
    Resources::SetFolder(dataFolder());
    Drawing::SetSize(1280, 720);
    Scenes::CreateObject("World").AddComponent<GameWorld>().SetEnabled(false);
    SceneObject& land = Scenes::CreateObject("Land");
    land.AddComponent<MeshCollider>().SetTriangles(
        {{-20, kHeight, -20}, {-20, kHeight, 20}, {20, kHeight, 20}, {20, kHeight, -20}}, {0, 1, 2, 0, 2, 3});
    land.AddComponent<TerrainTier>();
    SceneObject& camera = Scenes::CreateObject("Camera");
    camera.SetPosition({0, 30, -24});
    camera.AddComponent<Camera>();
    camera.AddComponent<CameraController>();
  }
  void TearDown() override { Scenes::Clear(); }

  static void Steps(int count) {
    for (; count > 0; count--) {
      Clock::Advance(Clock::kStep);
      Clock::BeginStep(Clock::kStep);
      Scenes::Step();
      Scenes::EndFrame();
      GameClock::EndFrame();
    }
  }
  static void Seconds(float seconds) { Steps(int(seconds / Clock::kStep + .5f)); }

  static void SetWeather(const char* id, const std::function<void(WeatherEvent&)>& change = {}) {
    auto weather = std::make_shared<WeatherEvent>();
    weather->m_ID = id;
    if (change) change(*weather);
    WeatherManager::Instance().SetWeather(std::move(weather));
  }
};
