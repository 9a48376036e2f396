/*
 * Checks textured quads placed in the world, and a component that stops particles while their
 * house is off screen. A manager holds the billboards and plays them as the scene steps. The tests
 * turn a billboard into a mesh through a QuadBatch and read its corners, so frame and direction
 * are judged by the geometry that would be drawn. Billboards are shared pointers, so a test can
 * still hold one that the manager has dropped.
 */
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "RecordingGraphics.h"
#include "core/shell/GameComponents.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Renderer.h"
#include "engine/particles/ParticleSystem.h"
#include "presentation/FlatLandFixture.h"
#include "presentation/effects/BillboardBird.h"
#include "presentation/effects/ParticleSystemOffScreenOpt.h"

namespace {

using Billboard = BillboadManager::Billboard;

class BillboardTest : public FlatLandFixture {
 protected:
  void SetUp() override {
    FlatLandFixture::SetUp();
    SceneObject& object = Scenes::CreateObject("Billboards");
    object.AddComponent<TexturePageLoader>().AddPageFile({.m_TexturePagePath = "Pages/Billboards.xml", .m_Tag = ""});
    m_manager = &object.AddComponent<BillboadManager>();
    Steps(2);
  }
  // The left edge of the current frame, as a fraction of the flipbook's width.
  static float FindFrame(const Billboard& billboard, Vector4 strip) {
    QuadBatch batch;
    billboard.AddTo(batch);
    auto mesh = Mesh::Create();
    batch.Fill(*mesh);
    // Corner 0 has the left u coordinate. Taking off the strip's start and dividing by its width
    // gives 5 / 15 for frame 5 of 15, wherever the strip lies on its page.
    return (mesh->GetVertices()[0].uv.x - strip.x) / strip.z;
  }
  static Vector3 FindNormal(const Billboard& billboard) {
    QuadBatch batch;
    billboard.AddTo(batch);
    auto mesh = Mesh::Create();
    batch.Fill(*mesh);
    const auto& corners = mesh->GetVertices();
    // Both edges start at corner 0, so their cross product is perpendicular to the quad. Its sign
    // depends on the order of the corners: a quad seen from behind gives the opposite normal.
    return normalised(glm::cross(corners[1].position - corners[0].position, corners[3].position - corners[0].position));
  }

  BillboadManager* m_manager = nullptr;
};

using ParticleSystemOffScreenOptTest = FlatLandFixture;

struct Glow : BillboardObject {
  // There may be no billboard yet, which counts as not shown.
  bool IsShown() const { return m_Billboard && m_Billboard->IsShown(); }
};

}  // namespace

TEST_F(BillboardTest, FlipbooksPlayOnceOrLoop) {
  // The name is in lower case here and in mixed case below; both have to find the same strip.
  const Vector4 strip = m_manager->GetUVRange("rainsplash");
  ASSERT_GT(strip.z, 0);
  const auto once =
      std::make_shared<Billboard>(Vector3(0), Vector2(1), "RainSplash", 1.5f, 15, 1, kUp, false, Colour());
  const auto looping = std::make_shared<Billboard>(*once);
  looping->m_Looping = true;
  m_manager->AddBillboard(once);
  m_manager->AddBillboard(looping);
  // 15 frames in 1.5 seconds last .1 each, so .55 is in the middle of frame 5, where a small
  // timing error cannot select its neighbour.
  Seconds(.55f);
  EXPECT_NEAR(FindFrame(*once, strip), 5 / 15.f, .001f);
  EXPECT_GT(FindNormal(*once).y, .999f) << "it is horizontal";
  // At 1.55 seconds the first billboard has ended and left the manager, while the looping one is
  // about .05 seconds into its second round.
  Seconds(1);
  EXPECT_EQ(m_manager->GetBillboardCount(), 1u);
  EXPECT_LT(FindFrame(*looping, strip), 2 / 15.f);
  // An unknown name gives an empty range.
  EXPECT_EQ(m_manager->GetUVRange("Dragon"), Vector4(0));
}

TEST_F(BillboardTest, FacesTheCameraOrStaysUpright) {
  const auto flame = std::make_shared<Billboard>(Vector3(0), Vector2(1), "Bird", 0.f, 0, 0, kForward, true, Colour());
  flame->m_AutoBillboard = true;
  m_manager->AddBillboard(flame);
  Steps(1);
  // The billboard is at the origin, so the camera's position is also the direction towards it.
  const Vector3 towards = normalised(CameraController::GetInstance()->GetObject().GetPosition());
  EXPECT_LT(distance(FindNormal(*flame), towards), .01f);
  // Without the vertical part of the direction, the quad turns about the y axis alone and its
  // normal stays horizontal.
  flame->m_yAxisDirectionScale = 0;
  Steps(1);
  EXPECT_NEAR(FindNormal(*flame).y, 0, .001f);
}

TEST_F(BillboardTest, BirdsFlyAwayAndAreDestroyed) {
  // A Ref becomes false once its object is destroyed, which the last loop relies on.
  std::vector<Ref<SceneObject>> birds;
  for (int i = 0; i < 10; i++)
    birds.emplace_back(Scenes::Instantiate("Prefabs/Effects/BillboardBird", {0, kHeight, 0}, identityRotation()));
  Seconds(1);
  EXPECT_EQ(m_manager->GetBillboardCount(), birds.size());
  for (const auto& bird : birds) EXPECT_NEAR(distance(bird->GetPosition(), {0, 9, 0}), 4, .3f);
  Seconds(40);
  for (const auto& bird : birds) EXPECT_FALSE(bird);
  EXPECT_EQ(m_manager->GetBillboardCount(), 0u);
}

TEST_F(BillboardTest, IsHiddenWhileItsParentIsInactive) {
  SceneObject& fire = Scenes::CreateObject("Fire");
  auto& glow = Scenes::CreateObject("Glow", &fire).AddComponent<Glow>();
  glow.m_LoopingEffect = true;
  Seconds(1);
  EXPECT_TRUE(glow.IsShown());
  // No step runs between the switch and the question, so hiding and showing must take effect at
  // once.
  fire.SetActive(false);
  EXPECT_FALSE(glow.IsShown());
  fire.SetActive(true);
  EXPECT_TRUE(glow.IsShown());
}

TEST_F(ParticleSystemOffScreenOptTest, SmokeStopsWhileItsHouseIsOffScreen) {
  Drawing::SetGraphics(std::make_unique<RecordingGraphics>());
  addGameComponents();
  SceneObject* house = Scenes::Instantiate("Prefabs/BuildingAssets/Kitchen_L3");
  ASSERT_TRUE(house && house->GetComponentInTree<ParticleSystemOffScreenOpt>());
  const ParticleSystem& smoke = *house->GetComponentInTree<ParticleSystem>();
  Seconds(1);
  EXPECT_TRUE(smoke.IsPlaying()) << "it plays until the house has been visible once";
  for (const float x : {0.f, 200.f, 0.f}) {
    house->SetPosition({x, kHeight, 0});
    // The frame comes before the step, so that the component can react to what that frame showed.
    Drawing::RenderFrame(true);
    Steps(1);
    EXPECT_EQ(smoke.IsPlaying(), x == 0);
  }
}
