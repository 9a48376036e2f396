#include "villagers/VillagersFixture.h"

#include "BuildPaths.h"
#include "core/framework/data/MD5TextFile.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/BootTables.h"
#include "core/shell/GameComponents.h"
#include "economy/PeopleManager.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

VillagersFixture::VillagersFixture() {
  Random::Seed(7);
  Clock::SetManual(true);
  Clock::SetDate(1.7e9);
  Resources::SetFolder(dataFolder());
  Device::SetSaveFolder(::testing::TempDir() + "VillagersFixture");
  addGameComponents();
  for (const TableLoadStep load : getTableLoadSteps()) load();
  EXPECT_TRUE(Scenes::LoadNow("GameWorld"));
}

VillagersFixture::~VillagersFixture() { Scenes::Clear(); }

const PeopleManager::People& VillagersFixture::People() const { return World().GetPeopleManager().GetAllPeople(); }

void VillagersFixture::Step(int steps) {
  for (int i = 0; i < steps; i++) {
    Clock::Advance(Clock::kStep);
    Clock::BeginStep(Clock::kStep);
    Scenes::Step();
    Scenes::EndFrame();
    GameClock::EndFrame();
  }
}

bool VillagersFixture::StepUntil(const std::function<bool()>& condition, float seconds) {
  for (int steps = int(seconds / Clock::kStep); steps > 0 && !condition(); steps--) Step();
  return condition();
}

void VillagersFixture::LoadBuildings(const std::string& buildings) {
  const std::string path = ::testing::TempDir() + "VillagersFixture.dat";
  MD5TextFile().WriteData("{\"Buildings\":[" + buildings + "]}", path);
  World().LoadWorld(path);
  ASSERT_FALSE(World().IsFullyLoaded());
  ASSERT_TRUE(WaitForWorld());
}

bool VillagersFixture::WaitForWorld() {
  return StepUntil([this] { return World().IsFullyLoaded(); }, 10);
}

std::string VillagersFixture::SavedBuilding(const char* id, float x, float z, const char* more) {
  return std::string(R"({"DatabaseID":")") + id + R"(","XPos":)" + std::to_string(x) + R"(,"ZPos":)" +
         std::to_string(z) + R"(,"level":1,"PlacementConfirmed":true,"BuildState":"IDLE")" + more + "}";
}

void VillagersFixture::SaveAndReload(int secondsLater, const std::function<void()>& beforeLoading) {
  const std::string path = ::testing::TempDir() + "SaveAndReload.dat";
  ASSERT_TRUE(World().SaveWorld(path, true, false));
  Clock::Advance(secondsLater);
  beforeLoading();
  World().LoadWorld(path);
  ASSERT_FALSE(World().IsFullyLoaded());
  ASSERT_TRUE(WaitForWorld());
  Step(2);
}
