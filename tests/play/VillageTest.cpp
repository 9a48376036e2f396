#include "Village.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "engine/files/Files.h"
#include "world/Building.h"

namespace {

class VillageTest : public Village {
 protected:
  static int Money() { return Economy::Instance().Coins(); }
  Building* Place(const char* id, float x, float z) { return World().SpawnBuilding(id, {x, 0, z}); }
};

TEST_F(VillageTest, ANewPlayerFindsACampOnTheIsland) {
  ASSERT_TRUE(Start());
  EXPECT_GT(World().GetAllBuildings().size(), 10u);
  EXPECT_GE(World().GetPeopleManager().GetPopulationCount(), 5);
  for (const auto& building : World().GetAllBuildings()) {
    const Vector3 place = building->GetObject().GetPosition();
    EXPECT_GT(place.y, -1) << building->GetDatabaseID() << " floats over nothing";
  }
}

TEST_F(VillageTest, TheVillageIsThereAgainAfterARestart) {
  ASSERT_TRUE(Start());
  Economy::Instance().SetCoins(777);
  const size_t buildings = World().GetAllBuildings().size();
  ASSERT_TRUE(Restart(3600));
  EXPECT_EQ(Money(), 777);
  EXPECT_EQ(World().GetAllBuildings().size(), buildings);
}

TEST_F(VillageTest, ADamagedSaveGivesWayToTheNewestBackup) {
  ASSERT_TRUE(Start());
  Economy::Instance().SetCoins(555);
  ASSERT_TRUE(World().ForceSaveNow());
  const std::string save = GameWorld::GameDefaultSavePath();
  std::string text = *files::read(save);
  text[text.size() / 2] ^= 1;
  Scenes::Clear();
  ASSERT_TRUE(files::replace(save, text));
  ASSERT_TRUE(Start());
  EXPECT_EQ(Money(), 555);
}

}  // namespace
