#include "villagers/jobs/ScavengableBuilding.h"

#include <algorithm>

#include "core/framework/config/GameCheats.h"
#include "core/shell/GameWorld.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "engine/base/Random.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/TaskData.h"
#include "services/analytics/AnalyticsEvent.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/jobs/WorkInterface.h"

using Indicators = MenuLayerHUDProgressIndicators;

static constexpr const char* kIcon = "ResourceIcon_Scavenge";

int ScavengableBuilding::s_count = 0;

void ScavengableBuilding::OnStart() {
  Building::OnStart();
  if (!m_Counted) s_count++;
  m_Counted = true;
}

void ScavengableBuilding::OnDestroy() {
  Building::OnDestroy();
  if (m_Counted) s_count--;
  m_Counted = false;
}

// ---- the job ----

void ScavengableBuilding::StartScavenging() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world || HasJob()) return;
  PeopleManager& people = world->GetPeopleManager();
  const int level = Economy::Instance().XpLevelTruncated();
  const auto* reward = ScavengeDatabase::Instance().GetRandomRewardForLevel(m_DatabaseID, level);
  if (people.GetAvailablePeopleCount() <= 0 || !reward || reward->m_Reward.empty()) {
    Indicators::ShowFloatAwayTextTag(this, "NotEnoughPeople", Indicators::eErrorMessage);
    return;
  }
  m_ScavengeData = reward;
  m_ScavengeReward = reward->m_Reward;
  m_ScavengeClaimed = 0;
  m_Scavengers = people.AllocatePeople(1, this, Person::eScavenge);

  const SettingsDatabase& settings = SettingsDatabase::Instance();
  const EconomyLevelData* row = GetEconomyData();
  const int steps = Random::Range(0, settings.GetIntSetting("SCAVENGABLES_ADDITIONAL_TIME_MAX_STEPS") + 1);
  m_ScavengeClock.Start(
      (row ? row->m_RemovalTimeSecs : 0) + settings.GetIntSetting("SCAVENGABLES_ADDITIONAL_TIME_STEP") * steps, 0);
  SaveDataDirty();

  AnalyticsEvent event("foragingStarted");
  event.SetParameter("forageItem", m_DatabaseID);
  event.SetParameter("xLocation", toInt(GetPosition().x));
  event.SetParameter("yLocation", toInt(GetPosition().y));
  event.SetParameter("timeToComplete", m_ScavengeClock.m_TimeToComplete);
  Analytics::Instance().RecordEvent(event);
}

void ScavengableBuilding::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return;
  Building::OnStep();
  if (!IsScavenging()) {
    m_AlertShown = false;
    return;
  }
  m_ScavengeClock.Step(*this, m_Scavengers);
  if (GameCheats::SKIP_HARVEST_TIME) m_ScavengeClock.Finish();
  if (!m_ScavengeClock.IsOver()) return;
  if (!m_AlertShown) AddCompleteAlert();
  m_AlertShown = true;
  Harvest();
}

// It leads to the villager who carries the find to the store, because the searched object is removed at once.
void ScavengableBuilding::AddCompleteAlert() const {
  const AICharacter* finder = m_Scavengers.empty() ? nullptr : m_Scavengers.front()->GetAICharacter().Get();
  GameAlertManager::Instance().AddAlert(m_DatabaseID, "Alert_ScavengeComplete",
                                        finder ? &finder->GetObject() : nullptr);
}

bool ScavengableBuilding::Harvest() {
  if (!Building::Harvest() && IsScavengingComplete()) CompleteScavenging();
  return true;
}

void ScavengableBuilding::CompleteScavenging() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  if (!m_Scavengers.empty()) {
    world->GetPeopleManager().DeAllocatePeople(m_Scavengers);
    m_Scavengers.front()->SetCarryingResource(m_ScavengeReward, 1, this);
    m_Scavengers.clear();
  }
  StatsManager::Instance().OnWellBeingEvent(StatsManager::eScavengeHarvest);
  world->RemoveBuilding(this);
  SaveDataDirty();
}

// ---- saving ----

void ScavengableBuilding::Serialize(Json& data) {
  if (m_Scavengers.empty()) return;
  Json job = Json::Object();
  job.Set("SAction", m_ScavengeData ? m_ScavengeData->m_PrizeId : "");
  job.Set("SClaimed", m_ScavengeClaimed);
  job.Set("SDuration", m_ScavengeClock.m_TimeToComplete);
  job.Set("SElapsed", m_ScavengeClock.m_TimeElapsed);
  job.Set("SUpdated", m_ScavengeClock.m_TimeLastUpdated);
  job.Set("SReward", m_ScavengeReward);
  job.Set("SWorkers", IdsOf(m_Scavengers));
  data.Set("SData", std::move(job));
}

void ScavengableBuilding::DeSerialize(const Json& data) {
  Building::DeSerialize(data);
  const Json& job = data["SData"];
  const GameWorld* world = GameWorld::GetInstance();
  if (job.IsMissing() || (world && world->IsPerformingReset())) return;
  // The reward is also saved by its resource id, in case its row is no longer in the table.
  m_ScavengeData = ScavengeDatabase::Instance().GetRewardData(job["SAction"].AsText());
  m_ScavengeReward = job["SReward"].AsText(m_ScavengeData ? m_ScavengeData->m_Reward : "");
  m_ScavengeClock.Restore(job["SDuration"], job["SElapsed"], job["SUpdated"]);
  m_ScavengeClaimed = std::max(job["SClaimed"].AsInt(), 0);
  if (HasJob()) m_Scavengers = RestoreWorkers(job["SWorkers"], Person::eScavenge);
}

// ---- interface ----

void ScavengableBuilding::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  if (m_BuildState != eBuildState_Building && !HasJob())
    buttons.emplace_back("Scavenge", ContextButton::Icon::Scavenge, true);
}

void ScavengableBuilding::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "Scavenge") StartScavenging();
}

bool ScavengableBuilding::SpeedUpCurrentTask() {
  if (Building::SpeedUpCurrentTask()) return true;
  if (!IsScavenging()) return false;
  Economy::Instance().SpeedUpTask(whileAlive(this, &ScavengableBuilding::CompleteScavenging),
                                  whileAlive(this, &ScavengableBuilding::GetScavengingTimeLeft), "SpeedUpScavenging");
  return true;
}

bool ScavengableBuilding::SetProgressBar(ProgressBar& bar) {
  if (Building::SetProgressBar(bar)) return true;
  if (!IsScavenging()) return false;
  FillProgressBar(bar, m_ScavengeClock.m_TimeToComplete, GetScavengingTimeLeft());
  bar.SetIcon(kIcon);
  return true;
}

void ScavengableBuilding::SetHarvestItem(HarvestItem& item) {
  Building::SetHarvestItem(item);
  if (!IsScavengingComplete()) return;
  item.SetIcon(kIcon);
  FillHarvestItem(item, std::to_string(1 - m_ScavengeClaimed),
                  Economy::Instance().IsStoreFull() ? "StoreFull" : "ScavegingCompleteContextLabel",
                  HarvestItem::m_HarvestIconPosYWithNumber);
}

void ScavengableBuilding::AddToTaskMenu(std::vector<TaskData>& taskList) {
  Building::AddToTaskMenu(taskList);
  if (!IsScavenging()) return;
  taskList.emplace_back(this, whileAlive(this, &ScavengableBuilding::CompleteScavenging),
                        whileAlive(this, &ScavengableBuilding::GetScavengingTimeLeft), "HUDResourceIcon_Scavenge.png",
                        "Foraging", m_ScavengeClock.m_TimeToComplete);
}

AnimationMappings::AnimationID ScavengableBuilding::GetAIInteractionAnimation(const Person& person) const {
  return IsScavenging() ? AnimationMappings::Interact_Scavenge : Building::GetAIInteractionAnimation(person);
}

std::string ScavengableBuilding::GetCurrentActionName(const Person& person) const {
  return IsAmong(m_Scavengers, person) ? "Action_Foraging" : Building::GetCurrentActionName(person);
}

std::string ScavengableBuilding::GetCurrentActionIcon(const Person& person) const {
  return IsAmong(m_Scavengers, person) ? "HUDResourceIcon_Scavenge.png" : Building::GetCurrentActionIcon(person);
}
