// A building's data and saving.
#include "world/Building.h"

#include <algorithm>

#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "engine/base/Text.h"
#include "villagers/characters/AICharacter.h"

// ---- database entry and level ----

const Json& Building::GetDatabaseObjectProperty(std::string_view name, int level) const {
  // At level 3 the blocks Level3, Level2 and Level1 are tried in turn, so a block needs to hold
  // just the properties that change at its level. The initial m_Level of -1 is raised to 1 and
  // therefore still finds the Level1 block.
  for (int block = std::max(level, 1); block >= 1; block--)
    if (const Json& value = m_DatabaseObject["Level" + std::to_string(block)][name]; !value.IsMissing()) return value;
  return m_DatabaseObject[name];
}

// Runs for a new entry and again from ApplyLevel, which passes this building's own members so that
// the properties are read afresh for the new level. The lookups below depend on m_DatabaseObject
// and m_Level, so both must be current before the first of them.
void Building::SetDatabaseObject(const Json& object, const std::string& databaseId) {
  m_DatabaseObject = object;
  m_DatabaseID = databaseId;
  // The cached rows were looked up under the previous id, so they have to go whenever the id may
  // have changed.
  ForgetEconomyData();

  const std::string type = GetDatabaseObjectString("BuildingType");
  // Keeps the part after the last slash: "Farm/Well" becomes "Well". Without a slash, rfind
  // returns npos, and adding 1 wraps to 0, which keeps the whole text.
  if (!type.empty()) m_BuildingType = type.substr(type.rfind('/') + 1);
  m_AutoSell = GetDatabaseObjectProperty("AutoSell").AsBool(false);
  m_Birds = GetDatabaseObjectProperty("Birds").AsInt(0);
  m_GroupID = GetDatabaseObjectProperty("Group").AsText(databaseId);
  const Json &sizeX = GetDatabaseObjectProperty("SizeX"), &sizeZ = GetDatabaseObjectProperty("SizeZ");
  // A size given along one axis alone is ignored and the previous size stays. The y member of
  // m_GridSize holds the extent along z.
  if (!sizeX.IsMissing() && !sizeZ.IsMissing()) m_GridSize = {sizeX.AsFloat(), sizeZ.AsFloat()};
  const Json &animal = GetDatabaseObjectProperty("ChildAnimal"),
             &animalCount = GetDatabaseObjectProperty("ChildAnimalCount");
  // Animals need both an id and a count. If either is missing the desired count becomes 0, and
  // ProcessAnimals then removes those left from an earlier level.
  const bool hasAnimals = !animal.IsMissing() && !animalCount.IsMissing();
  m_ChildAnimalID = hasAnimals ? animal.AsText() : "";
  m_DesiredChildAnimalCount = hasAnimals ? std::max(animalCount.AsInt(), 0) : 0;
  m_CanBeMoved = GetDatabaseObjectProperty("CanBeMoved").AsBool(true);
  m_CanBeSelected = GetDatabaseObjectProperty("CanBeSelected").AsBool(true);
  m_CanBuildAnywhere = GetDatabaseObjectProperty("BuildAnywhere").AsBool(false);
  // Falls back to the present height instead of a constant, so a level without the property keeps
  // what was read before, at first 2.5.
  m_Height = GetDatabaseObjectProperty("Height").AsFloat(m_Height);
  if (const Json& sound = GetDatabaseObjectProperty("IdleAudio"); !sound.IsMissing()) SetIdleAudio(sound.AsText());

  // Comes after the base properties so that a subclass can build on them. It runs again on a
  // change of level, so an override must tolerate repeated calls.
  ExtractDBProperties();
  SaveDataDirty();
}

// Setting the present level again changes nothing, in particular not the hit points. A new level
// must be stored before ApplyLevel, whose lookups go by m_Level.
void Building::SetLevel(int level) {
  if (level == m_Level) return;
  m_Level = level;
  m_AssetsInvalid = true;
  ApplyLevel();
}

// Sets the hit points to the level's maximum and reads the properties of the level.
void Building::ApplyLevel() {
  ForgetEconomyData();
  const EconomyLevelData* row = GetEconomyData();
  m_HP = m_MaxHP = row ? row->m_HP : 0;
  // A level without a row, or with no positive hit points, makes the building invincible, and
  // ProcessAssetsState then stops comparing its model with the destroyed state.
  m_IsInvicible = m_MaxHP <= 0;
  SetDatabaseObject(m_DatabaseObject, m_DatabaseID);
}

// ---- rows of the rule table ----

void Building::ForgetEconomyData() {
  m_EconomyLevelData = m_EconomyLevelDataBuildTargetLevel = nullptr;
  // The marker -1 differs from any real level and so forces a new lookup. While m_Level itself is
  // still -1 the two match, and GetEconomyData returns null without asking the table.
  m_LastFetchedEconomyData = m_LastFetchedTargetEconomyData = -1;
}

const EconomyLevelData* Building::GetEconomyDataForLevel(int level) const {
  return EconomyDatabase::Instance().GetEntry(m_DatabaseID, level);
}

const EconomyLevelData* Building::GetEconomyData() {
  // A null result is cached too, so a level that has no row is looked up once and not on each
  // call.
  if (m_Level == m_LastFetchedEconomyData) return m_EconomyLevelData;
  m_LastFetchedEconomyData = m_Level;
  m_EconomyLevelData = GetEconomyDataForLevel(m_Level);
  // This flag and the next are refreshed as a side effect of fetching the row, so they are current
  // once GetEconomyData has run for the level. Upper and lower case are treated alike.
  m_UseAxeToRemove = m_EconomyLevelData && toLower(m_EconomyLevelData->m_RemovalTool).find("axe") != std::string::npos;
  m_ShouldAutoUpgrade = m_EconomyLevelData && m_EconomyLevelData->m_ShouldAutoUpgrade;
  return m_EconomyLevelData;
}

const EconomyLevelData* Building::GetEconomyDataBuildTargetLevel() {
  // The target level has a cache of its own because the current and the target row are both needed
  // during an upgrade and would otherwise evict each other.
  if (m_BuildTargetLevel != m_LastFetchedTargetEconomyData) {
    m_LastFetchedTargetEconomyData = m_BuildTargetLevel;
    m_EconomyLevelDataBuildTargetLevel = GetEconomyDataForLevel(m_BuildTargetLevel);
  }
  return m_EconomyLevelDataBuildTargetLevel;
}

int Building::GetPopCap() {
  const EconomyLevelData* row = GetEconomyData();
  return row ? std::max(row->m_PopCap, 0) : 0;
}

// ---- queries ----

void Building::WarnOfAnother(const Building* current, const char* kind) const {
  // The first instance, and one that registers itself again, cause no warning.
  if (current && current != this)
    Kiv::Debug::LogWarning("There are multiple " + std::string(kind) + ", the most recent one will be used");
}

Vector3 Building::GetPosition() const { return GetObject().GetPosition(); }
// An autosave can fall into a drag, when the live position is not yet confirmed.
Vector3 Building::GetSavePos() const { return IsBeingDragged() ? m_PreMovePosition : GetPosition(); }

// Finished jobs count until they are collected, so ChooseAsset keeps the scaffold standing until
// then. Removal does not count.
bool Building::IsInBuildOrUpgradeState() const {
  return m_BuildState == eBuildState_Building || m_BuildState == eBuildState_BuildCompleteWaitingForHarvest ||
         m_BuildState == eBuildState_Upgrading || m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest;
}

bool Building::IsAmong(const People& people, const Person& person) {
  return std::any_of(people.begin(), people.end(), [&](const auto& listed) { return listed.get() == &person; });
}
bool Building::IsBuilder(const AICharacter& character) const {
  return std::any_of(m_Builders.begin(), m_Builders.end(),
                     [&](const auto& person) { return person->GetAICharacter() == &character; });
}

// ---- saving ----

static constexpr const char* kStateIds[Building::eBuildState_Count] = {
    "NP", "BUILDING", "BUILDHARVEST", "IDLE", "UPG", "UPGHARVEST", "REMOVING", "REMOVEHARVEST"};

std::string Building::GetBuildStateID(BuildState state) {
  // The table is indexed by the enum's value, so both must keep the same order. The ids are stored
  // in saved games; a renamed id would no longer be recognised on loading.
  if (state >= 0 && state < eBuildState_Count) return kStateIds[state];
  Kiv::Debug::LogError("INVALID BUILD STATE : DOES THE ENUM MATCH THE LOOKUP FUNCTION?");
  return "";
}

Building::BuildState Building::GetBuildStateFromID(std::string_view id) {
  // "IDLE" is found at index 3, which is eBuildState_Idle. For an unknown id, find returns the
  // end, whose distance from the start is 8, or eBuildState_Count.
  return BuildState(std::find(std::begin(kStateIds), std::end(kStateIds), id) - std::begin(kStateIds));
}

void Building::SaveDataDirty() {
  m_SaveDataDirty = true;
  // Before the world is known just the flag is set, which is enough for the next Serialize to
  // rebuild its data.
  if (m_GameWorld) m_GameWorld->RequestAutoSave();
}

Json Building::IdsOf(const People& people) {
  Json ids = Json::Array();
  for (const auto& person : people) ids.Add(person->Id());
  return ids;
}

// Caches the base members in m_JSONObject and rebuilds them when they are dirty, absent or
// changing with a job's clock. HasInProgressAction is called with its class name to bypass
// overrides, since a subclass's own work is not part of this cache.
Json Building::Serialize() {
  // A running job changes the elapsed time every second without setting the dirty flag.
  const bool isClockRunning = Building::HasInProgressAction() || m_BuildState == eBuildState_Upgrading;
  if (m_SaveDataDirty || isClockRunning || m_JSONObject.IsMissing()) {
    m_SaveDataDirty = false;
    m_JSONObject = Json::Object();
    const auto set = [this](const char* key, Json value) {
      // DeSerialize looks the values up by the same long names, so a key must be spelled alike in
      // both places, RemoveTimeElaped included.
      m_JSONObject.Set(SaveGameFormat::GetOptimisedID(key), std::move(value));
    };
    const Vector3 position = GetSavePos();
    set("DatabaseID", m_DatabaseID);
    set("XPos", position.x);
    set("ZPos", position.z);
    set("level", m_Level);
    set("PlacementConfirmed", m_PlacementConfirmed);
    set("BuildState", GetBuildStateID(m_BuildState));
    set("BuildTargetLevel", m_BuildTargetLevel);
    set("AssetRotationY", m_AssetRotationY);
    set("hp", m_HP);
    set("Builders", IdsOf(m_Builders));
    set("LastRemoveUpdateTime", m_LastRemoveUpdateTime);
    set("RemoveTimeElaped", m_RemoveTimeElaped);
    set("RepairPeople", IdsOf(m_RepairPeople));
    set("IsBeingRepaired", m_IsBeingRepaired);
    set("RepairTime", m_RepairTime);
    set("RepairStartHP", m_RepairStartHP);
    set("LastRepairUpdateTime", m_LastRepairUpdateTime);
    set("RepairTimeElapsed", m_RepairTimeElapsed);
    set("LastBuildUpdateTime", m_LastBuildUpdateTime);
    set("BuildStateTimeElapsed", m_BuildStateTimeElapsed);
    m_JSONObject.CacheText();
  }
  // Subclass members can change without setting the dirty flag, so they are written every time.
  Json object = m_JSONObject;
  Serialize(object);
  return object;
}

People Building::RestoreWorkers(const Json& ids, Person::BuildingAllocationReason reason) {
  People workers;
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return workers;
  for (const auto& [name, id] : ids.Members())
    if (const PersonPtr person = world->GetPeopleManager().GetPersonById(id.AsInt(-1))) {
      // Restores the person's side of the link. The building's side is the returned list, which
      // the caller must store.
      person->AllocateToBuilding(this, reason);
      workers.push_back(person);
    }
  return workers;
}

std::optional<People> Building::ReplaceWorkers(const Json& ids, Person::BuildingAllocationReason reason) {
  PeopleManager& people = m_GameWorld->GetPeopleManager();
  // A crew of 5 in a village that has shrunk to 3 becomes a crew of 3; otherwise the job could
  // never go on.
  const int count = std::min(int(ids.Size()), people.GetPopulationCount());
  // Checked before anybody is allocated, so a shortage leaves no partial crew. The empty optional
  // means "try later", unlike an empty list, which is a valid crew for an empty id list.
  if (people.GetAvailablePeopleCount() < count) return {};
  return people.AllocatePeople(count, this, reason);
}

void Building::DeSerialize(const Json& data) {
  if (!m_GameWorld) m_GameWorld = GameWorld::GetInstance();
  const auto get = [&](const char* key) -> const Json& { return SaveGameFormat::GetProperty(data, key); };
  // Negative times become 0, and so does the initial -1 of m_BuildStateTimeElapsed when the save
  // lacks that key.
  const auto getSeconds = [&](const char* key, int otherwise) { return std::max(get(key).AsInt(otherwise), 0); };

  m_PlacementConfirmed = get("PlacementConfirmed").AsBool(m_PlacementConfirmed);
  constexpr int kHighestLevel = 1000;  // bounds the downward search for a level's properties
  // Must precede the hit points, because a change of level resets them. With a maximum of 100 and
  // 40 saved, SetLevel first sets 100 and the next line restores 40; the other way round the
  // damage would be lost.
  SetLevel(std::clamp(get("level").AsInt(1), 1, kHighestLevel));
  m_HP = get("hp").AsFloat(m_MaxHP);
  // A missing state means idle, whereas an unrecognised one becomes eBuildState_Count.
  m_BuildState = get("BuildState").IsMissing() ? eBuildState_Idle : GetBuildStateFromID(get("BuildState").AsText());
  m_BuildTargetLevel = std::min(get("BuildTargetLevel").AsInt(m_BuildTargetLevel), kHighestLevel);
  if (!get("AssetRotationY").IsMissing()) SetAssetRotation(get("AssetRotationY").AsFloat());

  m_Builders = RestoreWorkers(get("Builders"), Person::eBuildOrUpgrade);
  // Timestamps are not clamped as durations are, since -1 is their value for "not set".
  m_LastRemoveUpdateTime = get("LastRemoveUpdateTime").AsInt64(m_LastRemoveUpdateTime);
  m_RemoveTimeElaped = getSeconds("RemoveTimeElaped", m_RemoveTimeElaped);
  m_RepairPeople = RestoreWorkers(get("RepairPeople"), Person::eRepair);
  m_IsBeingRepaired = get("IsBeingRepaired").AsBool(m_IsBeingRepaired);
  m_LastRepairUpdateTime = get("LastRepairUpdateTime").AsInt64(m_LastRepairUpdateTime);
  m_RepairTimeElapsed = getSeconds("RepairTimeElapsed", m_RepairTimeElapsed);
  m_LastBuildUpdateTime = get("LastBuildUpdateTime").AsInt64(m_LastBuildUpdateTime);
  m_BuildStateTimeElapsed = getSeconds("BuildStateTimeElapsed", m_BuildStateTimeElapsed);
  m_RepairTime = getSeconds("RepairTime", m_RepairTime);
  m_RepairStartHP = get("RepairStartHP").AsFloat(m_RepairStartHP);

  // SetLevel does not inform the tech tree, so a loaded building is reported here, once its final
  // level is known.
  TechTree::Instance().OnCreateBuilding(m_DatabaseID);
  TechTree::Instance().OnBuildingSetLevel(m_DatabaseID, m_Level);
  SaveDataDirty();
}
