/*
 * Runs the boat house and its expeditions, one at a time. StartExpedition fills the current
 * record, the crew gathers inside, the time runs, and Harvest hands out the reward and drops the
 * record so that another can be drawn. OnStep drives this: it first matches the boat to the
 * building's level, then advances the expedition, then moves the boat. The boat has no stage of
 * its own; GetBoatDesiredPos derives its target from the expedition record, so that record must be
 * up to date before the boat is moved.
 */
#include "villagers/fishing/BoatHouse.h"

#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/EconomyDatabase.h"
#include "engine/objects/Scenes.h"
#include "engine/particles/ParticleSystem.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "screens/Pages.h"
#include "screens/TaskData.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/BoatWaypoint.h"
#include "villagers/jobs/WorkInterface.h"

using Indicators = MenuLayerHUDProgressIndicators;

static constexpr float s_DefaultyRot = 38;  // degrees, for the house and the boat
static constexpr Vector3 s_BoatDockedPotision{-36.32f, 0, -22.18f}, s_BoatAtSeaPotision{-114.3f, 0, -122};
static constexpr const char* kCargo = "TradeCrate";

Ref<BoatHouse> BoatHouse::s_Instance;
BoatHouse* BoatHouse::Instance() { return s_Instance.Get(); }

// The base class starts first. The building is counted in the tech tree only if its count is still
// zero, so one that is already counted is not added twice.
void BoatHouse::OnStart() {
  Building::OnStart();
  s_Instance = this;
  SetAssetRotation(s_DefaultyRot);
  TechTree& techs = TechTree::Instance();
  if (techs.GetBuildingCount(m_DatabaseID) <= 0) techs.OnCreateBuilding(m_DatabaseID);
  techs.OnBuildingSetLevel(m_DatabaseID, m_Level);
  m_PlacementConfirmed = true;
  if (m_BuildState == eBuildState_NotPlaced) m_BuildState = eBuildState_Idle;  // the first one needs no construction
}

void BoatHouse::OnDestroy() {
  Building::OnDestroy();
  if (m_Boat) m_Boat->Destroy();  // the boat is not a child object
}

// ---- expeditions ----

bool BoatHouse::IsExpeditionAllowed() const {
  // Level 2 is also where UpdateBoatPresence begins to show a boat, so the two limits must stay
  // equal.
  return m_BuildState == eBuildState_Idle && m_Level > 1 && !BoatHouseDatabase::Instance().GetAllData().empty();
}

// Draws an expedition on first use. The reference is to the member itself, which Harvest empties,
// so copy the pointer to keep the record for longer.
const BoatHouse::ExpeditionPtr& BoatHouse::GetExpeditionData() {
  if (!m_ExpeditionData) PopulateNewExpeditionData();
  return m_ExpeditionData;
}

// The used ids are passed along to guide the choice. The record is saved even before it starts, so
// the same offer is there after loading.
void BoatHouse::PopulateNewExpeditionData() {
  m_ExpeditionData = std::make_shared<ExpeditionData>();
  m_ExpeditionData->m_Data = BoatHouseDatabase::Instance().GetNextExpedition(m_UsedExpeditionIDS);
  SaveDataDirty();
}

// Resets the progress but keeps the table row that was drawn before. The time does not run yet:
// with m_AllPeopleArrived false, StepExpedition only gathers the crew.
void BoatHouse::StartExpedition(const People& people, int time) {
  ExpeditionData& expedition = *GetExpeditionData();
  expedition.m_ExpeditionStarted = true;
  expedition.m_ExpeditionFinished = false;
  expedition.m_ExpeditionTimeElapsed = 0;
  expedition.m_ExpeditionDurationSeconds = time;
  expedition.m_GameTimeLastUpdate = GameClock::GetGameTime();
  expedition.m_ExpeditionPeople = people;
  expedition.m_AllPeopleArrived = false;
  m_NumExpeditionsStarted++;
  SaveDataDirty();
}

int BoatHouse::GetExpeditionTimeLeft() const {
  return HasInProgressExpedition() ? toInt(m_ExpeditionData->TimeRemaining()) : 0;
}

// The next step finishes the expedition. The boat returns at once.
void BoatHouse::SpeedUpExpedition() {
  // The request can come back after the expedition has ended, and then there is nothing left to
  // shorten.
  if (!HasInProgressExpedition()) return;
  // Both fields must be set before TeleportBoat, which reads them to find the target. Counting the
  // crew as aboard also skips the gathering, during which no time would be counted.
  m_ExpeditionData->m_AllPeopleArrived = true;
  m_ExpeditionData->m_ExpeditionTimeElapsed = m_ExpeditionData->m_ExpeditionDurationSeconds;
  SaveDataDirty();
  CancelSelectionOfThis();
  TeleportBoat();
}

// The base class goes first; if it harvests something, a completed expedition waits for the next
// call. The result is true in either case.
bool BoatHouse::Harvest() {
  if (!Building::Harvest() && HasCompletedExpedition()) {
    // Moving the record out empties the member, so the same expedition cannot be rewarded twice
    // and GetExpeditionData will draw a new one.
    const ExpeditionPtr expedition = std::move(m_ExpeditionData);
    for (const PersonPtr& person : expedition->m_ExpeditionPeople) person->DeAllocate();
    // Without a table row the crew is still released, but there is no crate.
    if (const auto* row = expedition->m_Data) {
      if (std::find(m_UsedExpeditionIDS.begin(), m_UsedExpeditionIDS.end(), row->m_ID) == m_UsedExpeditionIDS.end())
        m_UsedExpeditionIDS.push_back(row->m_ID);
      Economy::Instance().AwardCrate(std::make_shared<ResourceBundle>(row->m_Rewards));
    }
  }
  SaveDataDirty();
  return true;
}

// ---- per-frame step ----

void BoatHouse::OnStep() {
  Building::OnStep();
  // The expedition needs the crew's characters, so nothing moves until the world is complete.
  if (!m_GameWorld || !m_GameWorld->IsFullyLoaded()) return;
  UpdateBoatPresence();
  // While a crew member has no character, the boat stays where it is too.
  if (StepExpedition()) StepBoat();
}

// Compares the boat with the level in each step, so upgrades and loaded games need no call of
// their own. If the boat cannot be created, the next step tries again.
void BoatHouse::UpdateBoatPresence() {
  if (m_Level <= 1) {
    if (m_Boat) m_Boat->Destroy();
    m_Boat = {};
    return;
  }
  if (m_Boat) return;
  m_Boat =
      Scenes::Instantiate("Prefabs/BuildingAssets/ColonizerBoat", s_BoatDockedPotision, fromEuler(0, s_DefaultyRot, 0));
  if (!m_Boat) return;
  const auto findWake = [this](const char* name) {
    const SceneObject* wake = m_Boat->FindChild(name);
    return wake ? wake->GetComponent<ParticleSystem>() : nullptr;
  };
  m_WakeParticlesOut = findWake("WakeParticlesOut");
  m_WakeParticlesHome = findWake("WakeParticlesHome");
  for (const auto& wake : {m_WakeParticlesOut, m_WakeParticlesHome})
    if (wake) wake->SetEmitting(false);
  // A loaded expedition may already be at sea, and the call in DeSerialize does nothing when there
  // is no boat yet. It comes after the wakes are found because choosing the target also switches
  // them.
  TeleportBoat();
}

// Returns false only if a crew member has no character yet. The time of the last update is then
// left alone, so the seconds spent waiting are counted later.
bool BoatHouse::StepExpedition() {
  if (!m_ExpeditionData) return true;
  ExpeditionData& expedition = *m_ExpeditionData;
  for (const PersonPtr& person : expedition.m_ExpeditionPeople)
    if (!person->GetAICharacter()) return false;
  if (!expedition.m_ExpeditionStarted) return true;

  // Both values must be read before the time of the last update is overwritten.
  const int64_t passed = GameClock::GetSecondsSince(expedition.m_GameTimeLastUpdate);
  const bool wasAway = GameClock::WasAwaySince(expedition.m_GameTimeLastUpdate);
  expedition.m_GameTimeLastUpdate = GameClock::GetGameTime();
  // After an absence the crew counts as aboard, so the whole absence goes towards the expedition
  // even if the gathering was not over.
  if (wasAway) expedition.m_AllPeopleArrived = true;
  if (!expedition.m_AllPeopleArrived) {
    // Nothing is added to the elapsed time here, and the update time has just been renewed, so
    // gathering does not shorten the expedition.
    GatherPeople();
    return true;
  }
  for (const PersonPtr& person : expedition.m_ExpeditionPeople) person->GetAICharacter()->SetInsideBuilding(true);
  // Added as doubles, so a very long absence cannot overflow an int, and then capped. With 3500 of
  // 3600 seconds elapsed and 500 passed, the sum of 4000 becomes 3600 and the expedition is
  // finished.
  const double elapsed = double(expedition.m_ExpeditionTimeElapsed) + double(passed);
  expedition.m_ExpeditionTimeElapsed = toInt(std::min(elapsed, double(expedition.m_ExpeditionDurationSeconds)));
  if (expedition.m_ExpeditionTimeElapsed >= expedition.m_ExpeditionDurationSeconds)
    expedition.m_ExpeditionFinished = true;
  // This must follow the new elapsed time, from which the target is derived.
  if (wasAway) TeleportBoat();  // it has sailed on in the meantime
  return true;
}

// The villagers enter one after the other, in the order of the list.
void BoatHouse::GatherPeople() {
  // The first villager who is neither inside nor at the building ends the loop, so those later in
  // the list wait even if they are already there. An empty list counts as complete at once.
  for (const PersonPtr& person : m_ExpeditionData->m_ExpeditionPeople) {
    // StepExpedition has made sure that each of them has a character; a call from elsewhere would
    // have to do the same.
    AICharacter& character = *person->GetAICharacter();
    if (!character.IsInsideBuilding() && !person->IsAtAllocatedBuilding()) return;
    character.SetInsideBuilding(true);
  }
  m_ExpeditionData->m_AllPeopleArrived = true;
}

// ---- boat ----

void BoatHouse::StepBoat() {
  // Dock and sea are about 127 units apart, so a full trip takes about 63 seconds.
  constexpr float kSpeed = 2;  // units a second
  if (!m_Boat) return;
  if (!HasInProgressExpedition()) {
    // The boat is set down at the dock as soon as no expedition is in progress. This also covers
    // the rest of the way home, since 60 seconds at this speed make only 120 of the 127 units.
    m_Boat->SetPosition(s_BoatDockedPotision);
    return;
  }
  const Vector3 target = GetBoatDesiredPos(), position = m_Boat->GetPosition();
  // The step is capped at the remaining distance, so the boat lands exactly on its target instead
  // of swinging around it.
  const float step = std::min(kSpeed * Clock::GetDelta(), distance(target, position));
  m_Boat->SetPosition(position + normalised(target - position) * step);
}

void BoatHouse::TeleportBoat() {
  if (m_Boat && m_ExpeditionData) m_Boat->SetPosition(GetBoatDesiredPos());
}

// The boat stays at sea until the last minute. Its wake is visible while it moves.
Vector3 BoatHouse::GetBoatDesiredPos() {
  constexpr int kReturnTime = 60;  // seconds
  const ExpeditionData& expedition = *m_ExpeditionData;
  const bool hasLeft = expedition.m_ExpeditionStarted && expedition.m_AllPeopleArrived;
  // An expedition of 600 seconds turns home once fewer than 60 remain, after 540 have elapsed. The
  // first condition serves expeditions shorter than a minute: the boat heads out until the first
  // second is counted.
  const bool isOut = hasLeft && (expedition.m_ExpeditionTimeElapsed <= 0 || expedition.TimeRemaining() >= kReturnTime);
  const Vector3 target = isOut ? s_BoatAtSeaPotision : s_BoatDockedPotision;
  // The small tolerance keeps rounding errors from showing a wake behind a boat that has arrived.
  const bool isMoving = hasLeft && distance(m_Boat->GetPosition(), target) > 1e-5f;
  if (m_WakeParticlesOut) m_WakeParticlesOut->SetEmitting(isMoving && isOut);
  if (m_WakeParticlesHome) m_WakeParticlesHome->SetEmitting(isMoving && !isOut);
  return target;
}

// ---- saving ----

void BoatHouse::Serialize(Json& data) {
  if (m_ExpeditionData) {
    const ExpeditionData& expedition = *m_ExpeditionData;
    Json entry = Json::Object();
    entry.Set("ExpeditionDurationSeconds", expedition.m_ExpeditionDurationSeconds);
    entry.Set("ExpeditionTimeElapsed", expedition.m_ExpeditionTimeElapsed);
    entry.Set("GameTimeLastUpdate", expedition.m_GameTimeLastUpdate);
    entry.Set("ExpeditionStarted", expedition.m_ExpeditionStarted);
    entry.Set("ExpeditionFinished", expedition.m_ExpeditionFinished);
    // The crew is saved as ids, which RestoreWorkers turns back into villagers. Whether they are
    // all aboard is not saved.
    entry.Set("People", IdsOf(expedition.m_ExpeditionPeople));
    if (expedition.m_Data) entry.Set("DatabaseID", expedition.m_Data->m_ID);
    data.Set("ExpeditionData", std::move(entry));
  }
  data.Set("NumExpeditionsStarted", m_NumExpeditionsStarted);
  // An empty list is left out, which loads correctly because DeSerialize clears the list before it
  // reads the entry.
  if (m_UsedExpeditionIDS.empty()) return;
  Json used = Json::Array();
  for (int id : m_UsedExpeditionIDS) used.Add(id);
  data.Set("UsedExpeditionIDS", std::move(used));
}

void BoatHouse::DeSerialize(const Json& data) {
  if (data.IsMissing()) return;
  Building::DeSerialize(data);
  m_NumExpeditionsStarted = data["NumExpeditionsStarted"].AsInt(m_NumExpeditionsStarted);
  m_UsedExpeditionIDS.clear();
  for (const auto& [name, id] : data["UsedExpeditionIDS"].Members()) m_UsedExpeditionIDS.push_back(id.AsInt());

  const Json& entry = data["ExpeditionData"];
  if (entry.IsMissing()) return;
  m_ExpeditionData = std::make_shared<ExpeditionData>();
  ExpeditionData& expedition = *m_ExpeditionData;
  expedition.m_ExpeditionDurationSeconds = entry["ExpeditionDurationSeconds"].AsInt();
  expedition.m_ExpeditionTimeElapsed = std::max(entry["ExpeditionTimeElapsed"].AsInt(), 0);
  // Without a saved time the present is used, so no time counts as passed.
  expedition.m_GameTimeLastUpdate =
      std::max<int64_t>(entry["GameTimeLastUpdate"].AsInt64(GameClock::GetGameTime()), -1);
  expedition.m_ExpeditionStarted = entry["ExpeditionStarted"].AsBool();
  expedition.m_ExpeditionFinished = entry["ExpeditionFinished"].AsBool();
  expedition.m_ExpeditionPeople = RestoreWorkers(entry["People"], Person::eHarvesting);
  // An expedition that is no longer in the table is replaced by the next one.
  const BoatHouseDatabase& expeditions = BoatHouseDatabase::Instance();
  expedition.m_Data = expeditions.GetExpeditionData(entry["DatabaseID"].AsInt(-1));
  if (!expedition.m_Data) expedition.m_Data = expeditions.GetNextExpedition(m_UsedExpeditionIDS);
  TeleportBoat();
}

// ---- villagers ----

bool BoatHouse::IsCharacterAtBuilding(const AICharacter& character) const {
  // Crew members must come within one unit of the door; everyone else follows the base class's
  // rule.
  if (!character.GetPerson() || !IsGoingToSea(*character.GetPerson()))
    return Building::IsCharacterAtBuilding(character);
  return horizontalDistance(character.GetPosition(), s_DoorPosition) < 1;
}

std::string BoatHouse::GetCurrentActionName(const Person& person) const {
  return IsGoingToSea(person) ? "Action_BoatHouse" : Building::GetCurrentActionName(person);
}

std::string BoatHouse::GetCurrentActionIcon(const Person& person) const {
  if (!IsGoingToSea(person)) return Building::GetCurrentActionIcon(person);
  return Economy::Instance().GetHUDresourceIconPath(kCargo);
}

// ---- interface ----

bool BoatHouse::HasInProgressAction() const {
  // A completed expedition overrides the rest: until it is harvested the answer is false, even if
  // the base class has an action running.
  return (Building::HasInProgressAction() || HasInProgressExpedition()) && !HasCompletedExpedition();
}

// Before the first upgrade there is no boat and thus no button, so the player is told what is missing.
void BoatHouse::ShowWhenSelected() {
  Building::ShowWhenSelected();
  if (m_BuildState != eBuildState_Idle || m_Level > 1) return;
  const EconomyLevelData* next = GetEconomyDataForLevel(m_Level + 1);
  if (!next) return;
  // The level is compared with its fraction, so 4.9 does not yet open an upgrade that needs 5.
  const bool isOpen = Economy::Instance().XpLevel() >= float(next->m_PreReqLevel);
  Indicators::ShowFloatAwayText(this,
                                isOpen ? phraseWith("UpgradeToLevel", {std::to_string(m_Level + 1)})
                                       : phraseWith("UpgradeAtLevel", {std::to_string(next->m_PreReqLevel)}),
                                Indicators::eErrorMessage);
}

void BoatHouse::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  // An expedition that is drawn but not started does not hide the button; a running or unharvested
  // one does.
  if (!GetEconomyData() || !IsExpeditionAllowed() || HasInProgressExpedition() || HasCompletedExpedition()) return;
  buttons.emplace_back("Expedition", Economy::Instance().GetHUDresourceIconPath(kCargo), false, false, true);
  buttons.back().m_Title = "Expedition";
}

void BoatHouse::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "Expedition") startPage(Page::Harvest);
}

bool BoatHouse::SpeedUpCurrentTask() {
  // The base class's task comes first, and the expedition is offered only if there was none to
  // speed up.
  if (!Building::SpeedUpCurrentTask() && HasInProgressExpedition())
    Economy::Instance().SpeedUpTask(whileAlive(this, &BoatHouse::SpeedUpExpedition),
                                    whileAlive(this, &BoatHouse::GetExpeditionTimeLeft), "SpeedUpExpedition");
  SaveDataDirty();
  return false;
}

bool BoatHouse::SetProgressBar(ProgressBar& bar) {
  // The bar shows one task, and the base class's own has precedence over the expedition.
  if (Building::SetProgressBar(bar)) return true;
  if (!m_ExpeditionData || !m_ExpeditionData->IsRunning()) return false;
  FillProgressBar(bar, m_ExpeditionData->m_ExpeditionDurationSeconds, GetExpeditionTimeLeft());
  showResource(bar, kCargo, &Economy::SetResourceIcon);
  return true;
}

void BoatHouse::SetHarvestItem(HarvestItem& item) {
  Building::SetHarvestItem(item);
  // A completed expedition overwrites what the base class has just put into the item.
  if (!HasCompletedExpedition()) return;
  showResource(item, kCargo, &Economy::SetResourceIcon);
  FillHarvestItem(item, "", "CraftingCompleteContextLabel", HarvestItem::m_HarvestIconPosY);
}

// The expedition gets an entry of its own beside those of the base class, so both can be listed
// together.
void BoatHouse::AddToTaskMenu(std::vector<TaskData>& taskList) {
  Building::AddToTaskMenu(taskList);
  if (!HasInProgressExpedition()) return;
  taskList.emplace_back(this, whileAlive(this, &BoatHouse::SpeedUpExpedition),
                        whileAlive(this, &BoatHouse::GetExpeditionTimeLeft), "HUDResourceIcon_TradeCrate.png",
                        "Expedition", m_ExpeditionData->m_ExpeditionDurationSeconds);
}
