#include <gtest/gtest.h>
#include <set>

#include "BuildPaths.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/backends/RecordingGraphics.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/land/GroundPass.h"

namespace {

// Without a card a long paint is spread over frames, so both kinds of machine are played.
class Record : public RecordingGraphics {
 public:
  explicit Record(bool isSoftware) : m_isSoftware(isSoftware) {}
  bool IsSoftware() const override { return m_isSoftware; }

 private:
  bool m_isSoftware;
};

class GroundPassTest : public ::testing::TestWithParam<bool> {
 protected:
  GroundPassTest() {
    Resources::SetFolder(dataFolder());
    auto record = std::make_unique<Record>(GetParam());
    m_record = record.get();
    Drawing::SetGraphics(std::move(record));
    WorldLight::SetAtmosphere(Atmosphere::Find("Summer"));
    Scenes::CreateObject("eye").AddComponent<Camera>();
  }
  ~GroundPassTest() override {
    Scenes::Clear();
    Drawing::SetGraphics(nullptr);
  }

  SceneObject& Build(Vector3 place) {
    auto& renderer = Scenes::CreateObject("house").AddComponent<ModelRenderer>();
    renderer.GetObject().SetPosition(place);
    renderer.SetModel(Resources::LoadModel("Models/Well_L1"));
    renderer.m_GroundMark = ModelRenderer::eWorn;
    return renderer.GetObject();
  }
  // How much of the ground is painted in the next frame.
  size_t CountPainted() {
    m_record->m_calls.clear();
    Drawing::RenderFrame(true);
    return m_record->GetDraws("World/BakeGround").size();
  }
  // Of the next hundred; a tile of open sea has no ground to paint.
  int CountFramesThatPaint() {
    int frames = 0;
    for (int frame = 0; frame < 100; frame++) frames += CountPainted() > 0;
    EXPECT_EQ(CountPainted(), 0u);
    return frames;
  }

  Record* m_record;
};

TEST_P(GroundPassTest, PaintsTheGroundOnceAndThenOnlyWhereSomethingStandsAnew) {
  const auto land = LandFile::Load("Land/Island.land");
  ASSERT_TRUE(land);
  const GroundPass ground(land);
  const size_t everything = CountPainted();
  EXPECT_GT(everything, 0u);
  EXPECT_EQ(CountPainted(), 0u);

  SceneObject& house = Build({14, 3.74f, 6});
  const size_t piece = CountPainted();
  EXPECT_GT(piece, 0u);
  EXPECT_LT(piece * 8, everything);
  EXPECT_EQ(CountPainted(), 0u);
  house.SetPosition({20, 3.74f, 6});
  EXPECT_GT(CountPainted(), 0u);
  EXPECT_EQ(CountPainted(), 0u);

  WorldLight::SetAtmosphere(Atmosphere::Find("Winter"));
  const int frames = CountFramesThatPaint();
  if (GetParam())
    EXPECT_GT(frames, 30) << "a tile a frame";
  else
    EXPECT_EQ(frames, 1);

  for (int i = 0; i < 20; i++) Build({float(i), 3.74f, 12});
  EXPECT_GT(CountFramesThatPaint(), 0);
}

TEST_P(GroundPassTest, ANewSeasonSpreadsWhileHousesStillChangeTheirLooks) {
  const GroundPass ground(LandFile::Load("Land/Island.land"));
  CountPainted();
  WorldLight::SetAtmosphere(Atmosphere::Find("Winter"));
  std::set<std::pair<float, float>> tiles;
  for (int frame = 0; frame < 16; frame++) {
    for (int i = 0; i < 16; i++) Build({float(i), 3.74f, float(frame)});
    CountPainted();
    for (auto& draw : m_record->GetDraws("World/BakeGround"))
      tiles.emplace(draw.values["_Patch"].x, draw.values["_Patch"].y);
  }
  EXPECT_GT(tiles.size(), 10u);
}

INSTANTIATE_TEST_SUITE_P(OnCardsAndWithoutOne, GroundPassTest, ::testing::Bool());

}  // namespace
