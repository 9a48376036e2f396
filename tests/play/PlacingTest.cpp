#include "TouchFixture.h"
#include "economy/Economy.h"
#include "engine/files/Files.h"
#include "engine/objects/ObjectTemplate.h"
#include "play/Screen.h"
#include "play/VisibleTargets.h"
#include "screens/shared/MenuLayerMessage.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

namespace {

// Simulates dragging a new building out of the build menu and dropping it on the island.
class PlacingTest : public TouchFixture {
 protected:
  void SetUp() override {
    TouchFixture::SetUp();
    Economy::Instance().SetCoins(100);
    Economy::Instance().SetResourceAmount("Wood", 50 + 5);  // the camp fire costs five
    World().SpawnBuilding("CampFire", {14, 0, 4});
    Pass(.1);
    World().FindBuildingByID("CampFire")->ConfirmSpeedUpBuild();
    Pass(.1);
    LookAt(OnGround(14, -2));
    m_free = VisibleTargets::FindFreeGround({6, 6}).value();
    LookAt(m_free);
  }
  Ref<Building> TakeFromMenu(const char* id, Vector3 position) {
    Touch(FingerTouch::eBegan, OnScreen(position));
    const Ref<Building> building = World().SpawnBuilding(id, position);
    Step();
    return building;
  }
  void DragTo(Vector3 position) {
    const Vector2 from = m_at, to = OnScreen(position);
    for (int i = 1; i <= 10; i++) Touch(FingerTouch::eMoved, lerp(from, to, float(i) / 10));
  }
  void LetGo() {
    Touch(FingerTouch::eEnded, m_at);
    Pass(.1);
  }
  static Vector3 OnGround(float x, float z) { return {x, World().GetTerrainHeight(x, z), z}; }
  static int Coins() { return Economy::Instance().Coins(); }

  Vector3 m_free{0};  // a valid position for a workshop
};

TEST_F(PlacingTest, DroppingOnAValidPositionPaysAndStartsTheBuild) {
  const Ref<Building> workshop = TakeFromMenu("Workshop", m_free + Vector3(0, 0, -3));
  DragTo(m_free);
  EXPECT_TRUE(workshop->IsBeingDragged());
  EXPECT_TRUE(workshop->GetCurrentLocationValid());
  EXPECT_EQ(Coins(), 100);
  const float facing = workshop->GetAssetRotation();
  Pass(1.1);
  EXPECT_EQ(std::fmod(workshop->GetAssetRotation() - facing + 360, 360), 90) << "held still, it turns";
  LetGo();
  ASSERT_TRUE(workshop);
  EXPECT_EQ(workshop->GetBuildState(), Building::eBuildState_Building);
  EXPECT_LT(distance(workshop->GetPosition(), m_free), 1);
  EXPECT_EQ(Coins(), 80);
}

TEST_F(PlacingTest, DroppingOnAnInvalidPositionWaitsAndATouchElsewhereCancels) {
  const Ref<Building> fire = World().FindBuildingByID("CampFire"), workshop = TakeFromMenu("Workshop", m_free);
  DragTo(fire->GetPosition());
  EXPECT_FALSE(workshop->GetCurrentLocationValid());
  LetGo();
  ASSERT_TRUE(workshop);
  EXPECT_TRUE(workshop->IsPlacedInInvalidLocation());

  Touch(FingerTouch::eBegan, OnScreen(workshop->GetPosition()));
  DragTo(m_free);
  EXPECT_FALSE(workshop->IsPlacedInInvalidLocation());
  DragTo(fire->GetPosition());
  LetGo();
  ASSERT_TRUE(workshop);

  MenuLayerMessage::ParseAndQueueMessage("TutorialRotateBuilding:btm");
  Pass(2);
  const auto message = Screen::PositionOf("VAR:MsgBtm");
  ASSERT_TRUE(message);
  Tap(*message);
  EXPECT_TRUE(workshop) << "reading a message is no touch elsewhere";
  MenuLayerMessage::ClearAllMessages();
  Pass(1);

  Touch(FingerTouch::eBegan, OnScreen(m_free));
  EXPECT_FALSE(workshop);
  LetGo();
  EXPECT_EQ(Coins(), 100);

  // An existing building returns to its old position.
  const Vector3 home = fire->GetPosition();
  const Building& store = *World().FindBuildingByID("Store");
  Touch(FingerTouch::eBegan, OnScreen(home));
  Pass(1.2);
  ASSERT_TRUE(fire->IsBeingDragged());
  DragTo(store.GetPosition());
  EXPECT_GT(distance(fire->GetPosition(), home), 3);
  LetGo();
  EXPECT_EQ(fire->GetPosition(), home);
}

// Whenever the program is killed, the save contains either the money or the building, never both and never neither.
TEST_F(PlacingTest, EverySaveHasEitherTheMoneyOrTheBuilding) {
  Pass(11);  // until the autosave has written the current state
  World().SpawnBuilding("Workshop", m_free);
  std::vector<std::string> saves;
  for (double pause : {0., .1, 3., 8., 1., 10.}) {
    Pass(pause);
    saves.push_back(*files::read(GameWorld::GameDefaultSavePath()));
  }
  for (const std::string& save : saves) {
    files::replace(m_saves + "/killed.dat", save);
    World().LoadWorld(m_saves + "/killed.dat");
    ASSERT_TRUE(WaitForVillage());
    const bool isBuilt = World().FindBuildingByID("Workshop");
    EXPECT_EQ(Coins(), isBuilt ? 80 : 100);
    EXPECT_EQ(Economy::Instance().GetResourceAmount("Wood"), isBuilt ? 42 : 50);
  }
  EXPECT_TRUE(World().FindBuildingByID("Workshop")) << "it is not even saved after 22 seconds";
}

TEST_F(PlacingTest, EveryBuildingUsesItsWinterModel) {
  World().LoadWorldFromResources("Levels/LateGame");
  ASSERT_TRUE(WaitForVillage());
  WeatherManager::Instance().SetSeasonWinter();
  Pass(1);
  for (const auto& building : World().GetAllBuildings()) {
    const auto winter = Resources::LoadTemplate(building->GetDatabaseObjectString("AssetPrefabWinter"));
    if (!winter || building->IsInBuildOrUpgradeState()) continue;
    ASSERT_TRUE(building->GetRenderAsset()) << building->GetDatabaseID();
    EXPECT_EQ(building->GetRenderAsset()->GetName(), winter->GetName());
  }
}

}  // namespace
