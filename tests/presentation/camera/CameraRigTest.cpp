#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/HiddenObject.h"
#include "presentation/camera/LODManager.h"
#include "presentation/camera/QXPostProcess.h"
#include "presentation/camera/SetRenderQueue.h"
#include "presentation/weather/CloudCamera.h"

namespace {

// The cameras of the game's scene without any objects. The world is plain red, and cloud shadows darken it by half.
class CameraRigTest : public testing::Test {
 protected:
  void SetUp() override {
    Resources::SetFolder(dataFolder());
    std::string error;
    if (!m_window.Open(320, 180, true, true, error)) GTEST_SKIP() << "no OpenGL ES: " << error;
    Drawing::SetSize(320, 180);
    Drawing::SetGraphics(std::make_unique<GlesGraphics>());
    m_world = &AddCamera("world", 1, 1);
    m_world->m_Background = {.8f, 0, 0, 1};
    m_world->GetObject().SetPosition({0, 30, 0});
    m_world->GetObject().AddComponent<CameraController>();
    m_clouds = &AddCamera("clouds", 2, 2);
    m_clouds->m_Background = {.5f, .5f, .5f, 1};
    m_clouds->GetObject().AddComponent<CloudCamera>();
    Camera& post = AddCamera("post", 3, 4);
    post.m_Clear = Camera::eNothing;
    post.GetObject().SetLayer(2);
    post.GetObject().AddComponent<SlaveCamera>();
    post.GetObject().AddComponent<QXPostProcess>();
  }
  void TearDown() override {
    Scenes::Clear();
    Drawing::SetGraphics(nullptr);
  }
  static Camera& AddCamera(const char* name, int order, int layers) {
    Camera& camera = Scenes::CreateObject(name).AddComponent<Camera>();
    camera.m_Order = order;
    camera.m_LayerMask = layers;
    return camera;
  }
  // Renders a frame and returns the red channel of its centre pixel.
  static int RenderRed() {
    Clock::BeginStep(Clock::kStep);
    Scenes::Step();
    Drawing::RenderFrame(true);
    Scenes::EndFrame();
    return int(Drawing::ReadPixels()[size_t((Drawing::GetHeight() + 1) * Drawing::GetWidth() / 2)] & 0xff);
  }

  Window m_window;
  Camera *m_world = nullptr, *m_clouds = nullptr;
};

TEST_F(CameraRigTest, TheCompositeAddsCloudShadowsToTheWorld) {
  EXPECT_NEAR(RenderRed(), 102, 2);
  EXPECT_EQ(m_clouds->GetPixelWidth(), 80);
  EXPECT_EQ(m_clouds->GetPixelHeight(), 45);
  EXPECT_EQ(m_clouds->GetObject().GetPosition(), m_world->GetObject().GetPosition());
  EXPECT_EQ(m_clouds->m_FieldOfView, m_world->m_FieldOfView);

  LODManager& quality = LODManager::Instance();
  quality.DBGTogglePost();
  EXPECT_NEAR(RenderRed(), 204, 2) << "the world camera draws directly to the screen";
  quality.DBGTogglePost();
  m_world->m_Background.r = .4f;
  EXPECT_NEAR(RenderRed(), 102, 2) << "it still does so, and is not frozen";
  quality.DBGCycleAA();
  EXPECT_NEAR(RenderRed(), 51, 2) << "until the render target is recreated";
  for (const int samples : {4, 1, 2}) {
    quality.DBGCycleAA();
    EXPECT_NEAR(RenderRed(), 51, 2);
    EXPECT_EQ(m_world->m_Target->GetSamples(), samples);
  }
  Drawing::SetSize(160, 90);
  RenderRed();
  EXPECT_EQ(m_world->GetPixelWidth(), 160) << "the render target follows the window size";
}

TEST(RenderQueue, MapsLayersToQueues) {
  for (const auto& [layer, queue] : {std::pair{RenderQueue::DEFAULT, -1},
                                     {RenderQueue::Terrain_20, 1010},
                                     {RenderQueue::Terrain_5, 1160},
                                     {RenderQueue::Terrain_0, 1210},
                                     {RenderQueue::Sea, 1220},
                                     {RenderQueue::NUM_LAYERS, -1}})
    EXPECT_EQ(RenderQueue::LayerLookup(layer), queue);
}

TEST(RenderQueue, ComponentsSetTheQueueAndHideTheObject) {
  const auto shared = Material::Create("World/Billboard");
  SceneObject& object = Scenes::CreateObject("Shore");
  auto& renderer = object.AddComponent<MeshRenderer>();
  renderer.SetSharedMaterial(shared);
  renderer.SetSharedMaterial(Material::Create("World/Billboard"), 1);
  object.AddComponent<SetRenderQueue>().m_DesiredRenderQueueLayer = RenderQueue::Sea;
  object.AddComponent<HiddenObject>();
  Scenes::Step();
  EXPECT_EQ(shared->GetQueue(), 1220) << "the shared material changes too";
  EXPECT_EQ(renderer.GetSharedMaterial(1)->GetQueue(), 1220);
  EXPECT_FALSE(renderer.IsEnabled());
  Scenes::Clear();
}

}  // namespace
