/*
 * Counts the draw calls that bake the ground, frame by frame, with a backend that records them.
 * The tests add, move and destroy models and change the atmosphere: a changed model has to be
 * baked in the next frame at a small cost, while a new season is spread over many frames. Each
 * count clears the record first, so it covers one frame.
 */
#include <gtest/gtest.h>
#include <set>

#include "BuildPaths.h"
#include "RecordingGraphics.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/land/GroundPass.h"

namespace {

class GroundPassTest : public ::testing::Test {
 protected:
  GroundPassTest() {
    Resources::SetFolder(dataFolder());
    auto record = std::make_unique<RecordingGraphics>();
    // Taken before the move, which empties the unique pointer. It stays valid until the destructor
    // replaces the graphics.
    m_record = record.get();
    Drawing::SetGraphics(std::move(record));
    WorldLight::SetAtmosphere(Atmosphere::Find("Summer"));
    Scenes::CreateObject("camera").AddComponent<Camera>();
  }
  ~GroundPassTest() override {
    // The scene is cleared while its graphics still exist.
    Scenes::Clear();
    Drawing::SetGraphics(nullptr);
  }

  SceneObject& Build(Vector3 position) {
    auto& renderer = Scenes::CreateObject("house").AddComponent<ModelRenderer>();
    renderer.GetObject().SetPosition(position);
    renderer.SetModel(Resources::LoadModel("Models/Well_L1"));
    renderer.m_GroundMark = ModelRenderer::eWorn;
    return renderer.GetObject();
  }
  // The number of bake draw calls in the next frame.
  size_t CountBakes() {
    m_record->m_calls.clear();
    Drawing::RenderFrame(true);
    return m_record->GetDraws("World/BakeGround").size();
  }
  // Counts the frames with bake draw calls among the next hundred. Tiles of open sea need none.
  int CountFramesThatBake() {
    int frames = 0;
    // Adds 1 for a frame with bakes, however many it has.
    for (int frame = 0; frame < 100; frame++) frames += CountBakes() > 0;
    // One more frame shows that the work was finished within the hundred.
    EXPECT_EQ(CountBakes(), 0u);
    return frames;
  }

  RecordingGraphics* m_record;
};

TEST_F(GroundPassTest, BakesTheGroundOnceAndThenOnlyWhereModelsChange) {
  const auto land = LandFile::Load("Land/Island.land");
  ASSERT_TRUE(land);
  const GroundPass ground(land);
  // The first frame bakes the whole ground, and its count is the yardstick for the partial bakes.
  const size_t all = CountBakes();
  EXPECT_GT(all, 0u);
  EXPECT_EQ(CountBakes(), 0u);

  SceneObject& house = Build({14, 3.74f, 6});
  const size_t part = CountBakes();
  EXPECT_GT(part, 0u);
  // One house may cost less than an eighth of the whole: with 80 calls for everything, at most 9.
  EXPECT_LT(part * 8, all);
  EXPECT_EQ(CountBakes(), 0u);
  // One frame has to deal with the move completely, as the frame after it must not bake.
  house.SetPosition({20, 3.74f, 6});
  EXPECT_GT(CountBakes(), 0u);
  EXPECT_EQ(CountBakes(), 0u);
  house.Destroy();
  // Ends the frame, so that the destroyed house is gone before the next count.
  Scenes::EndFrame();
  EXPECT_GT(CountBakes(), 0u) << "the worn earth disappears with its house";
  EXPECT_EQ(CountBakes(), 0u);

  WorldLight::SetAtmosphere(Atmosphere::Find("Winter"));
  EXPECT_GT(CountFramesThatBake(), 30) << "one tile per frame";
  WorldLight::SetAtmosphere(Atmosphere::Find("Summer"));
  // While this is set, a new season is baked in a single frame instead of more than 30. It is
  // global, so it is reset afterwards.
  Drawing::SetTakingScreenshot(true);
  EXPECT_EQ(CountFramesThatBake(), 1) << "a screenshot shows the finished ground";
  Drawing::SetTakingScreenshot(false);

  // Many models change together; the count also checks that their bakes come to an end.
  for (int i = 0; i < 20; i++) Build({float(i), 3.74f, 12});
  EXPECT_GT(CountFramesThatBake(), 0);
}

TEST_F(GroundPassTest, ANewSeasonProgressesWhileModelsKeepChanging) {
  const GroundPass ground(LandFile::Load("Land/Island.land"));
  CountBakes();
  WorldLight::SetAtmosphere(Atmosphere::Find("Winter"));
  // A set, so that a tile counts once however often it is baked.
  std::set<std::pair<float, float>> tiles;
  for (int frame = 0; frame < 16; frame++) {
    // Sixteen new models per frame keep asking for bakes of their own, which must not hold up the
    // tiles that wait for the new season.
    for (int i = 0; i < 16; i++) Build({float(i), 3.74f, float(frame)});
    CountBakes();
    for (auto& draw : m_record->GetDraws("World/BakeGround"))
      tiles.emplace(draw.values["_Patch"].x, draw.values["_Patch"].y);
  }
  EXPECT_GT(tiles.size(), 10u);
}

}  // namespace
