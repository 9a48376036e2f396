#include "RecordingGraphics.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "play/Program.h"
#include "play/TouchFixture.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

namespace {

// This budget keeps the frame rate acceptable on phones and with software rendering.
constexpr int kMostTriangles = 60000, kMostDraws = 200;

TEST(RenderBudget, HoldsInTheVillageScene) {
  Program program;
  ASSERT_EQ(program.Run({"--scene", "Village", "--size", "320x180", "--frames", "300", "--stats",
                         program.GetPath("stats.json")}),
            0);
  EXPECT_EQ(program.GetErrors(), "");
  const Json stats = Json::Parse(files::read(program.GetPath("stats.json")).value_or(""));
  EXPECT_LE(stats["triangles"]["median"].AsInt(), kMostTriangles);
  EXPECT_LE(stats["draws"]["median"].AsInt(), kMostDraws);
  EXPECT_GT(stats["triangles"]["median"].AsInt(), kMostTriangles / 2);  // the village was really drawn
}

class MovingCamera : public TouchFixture {
 protected:
  void SetUp() override {
    auto record = std::make_unique<RecordingGraphics>();
    m_record = record.get();
    Drawing::SetGraphics(std::move(record));
    TouchFixture::SetUp();
    World().LoadWorldFromResources("Levels/LateGame");
    ASSERT_TRUE(WaitForVillage());
  }

  // Frames that bake the ground texture or the shadow map are left out, because that happens only after changes.
  void Draw() {
    m_record->m_calls.clear();
    Drawing::RenderFrame(true);
    if (!m_record->GetDraws("World/BakeGround").empty() || !m_record->GetDraws("World/ShadowMap").empty()) return;
    m_most.triangles = std::max(m_most.triangles, Drawing::GetStatistics().triangles);
    m_most.draws = std::max(m_most.draws, Drawing::GetStatistics().draws);
  }

  // Drags the camera in a growing spiral, so that the whole village comes into view.
  void DragAbout() {
    const Vector2 middle(640, 360);
    Touch(FingerTouch::eBegan, middle);
    Drawing::RenderFrame(false);  // discards the draw calls of earlier steps
    for (float angle = 0; angle < 8 * kPi; angle += .1f) {
      Touch(FingerTouch::eMoved, middle + Vector2(std::cos(angle) * 24, std::sin(angle) * 14) * angle);
      Draw();
    }
    Touch(FingerTouch::eEnded, m_at);
  }

  RecordingGraphics* m_record = nullptr;
  FrameStatistics m_most;
};

TEST_F(MovingCamera, KeepsTheRenderBudgetOverTheLateVillage) {
  const std::pair<void (WeatherManager::*)(), const char*> days[] = {{&WeatherManager::SetSeasonSummer, "Sunny"},
                                                                     {&WeatherManager::SetSeasonAutumn, "Storm2"},
                                                                     {&WeatherManager::SetSeasonWinter, "Snow2"}};
  for (const auto& [setSeason, weather] : days)
    for (const float bearing : {10.f, 100.f, 190.f}) {
      SCOPED_TRACE(testing::Message() << weather << ", looking towards " << bearing);
      (WeatherManager::Instance().*setSeason)();
      WeatherManager::Instance().SetWeather(weather);
      Eye().SetCurrentRotaion(bearing);
      LookAt(World().FindBuildingByID("CampFire")->GetPosition());
      m_most = {};
      DragAbout();
      EXPECT_LE(m_most.triangles, kMostTriangles);
      EXPECT_LE(m_most.draws, kMostDraws);
      EXPECT_GT(m_most.triangles, kMostTriangles / 2);  // the village was really drawn
    }
}

}  // namespace
