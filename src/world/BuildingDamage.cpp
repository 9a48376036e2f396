// Damage to buildings and its repair.
#include <algorithm>

#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "quests/alerts/GameAlertManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "world/Building.h"
#include "world/CampFire.h"

// ---- damage ----

void Building::ApplyDamage(float hp) {
  // Damage counts only in the idle state, so a building that is being built, upgraded or removed,
  // or whose finished job still waits to be collected, keeps its HP.
  if (m_IsInvicible || m_BuildState != eBuildState_Idle) return;
  m_HP = std::max(m_HP - hp, 0.f);
  SaveDataDirty();
}

// The loss is a share of the current HP, not of the maximum, so it shrinks from call to call: at
// 10 percent, 200 HP lose 20 and then 18. The argument has no influence.
void Building::ApplyDailyDamage(float /*days*/) {
  ApplyDamage(m_HP * SettingsDatabase::Instance().GetFloatSetting("DailyDamagePercent") / 100);
}

// Changes nothing itself: the buildings that registered in OnStart receive the amount in
// OnDamageAllBuildingsEvent, where ApplyDamage may still turn it down.
void Building::DamageAllBuildings(float hp) {
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_DAMAGE_ALL_BUILDINGS, hp);
}
void Building::RepairAllBuildings() {
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_REPAIR_ALL_BUILDINGS);
}
void Building::OnDamageAllBuildingsEvent(const EventData& data) { ApplyDamage(eventNumber(data)); }

// ---- effects of damage ----

float Building::GetHealthPercent() const { return m_IsInvicible || m_MaxHP <= 0 ? 1 : clamp01(m_HP / m_MaxHP); }

float Building::GetHealthBarPercent() const {
  if (m_IsInvicible) return 1;
  const float health = GetHealthPercent();
  const float threshold = SettingsDatabase::Instance().GetFloatSetting("BuildingDamageHealthStartPenalty");
  // Health below the threshold is stretched over the whole bar: with a threshold of 0.8, health of
  // 0.9 shows as full and 0.4 as 0.5. Without a positive threshold there is nothing to divide by,
  // so the bar is either full or empty.
  if (threshold <= 0) return health > 0 ? 1 : 0;
  return health > threshold ? 1 : health / threshold;
}

bool Building::IsProductionEnabled() const { return !m_IsDestroyed && !CampFire::IsGathering(); }

float Building::GetProductionTimePenaltyRatio() const {
  const float bar = GetHealthBarPercent();
  if (!ShouldApplyProductionPenaltyWhenDamaged() || bar >= 1) return 0;
  const float maxPenalty = SettingsDatabase::Instance().GetFloatSetting("BuildingDamagePenaltyPercentMax");
  // With a maximum of 50 and a bar of 0.6, the penalty is 50 * 0.4 = 20.
  return m_IsDestroyed ? maxPenalty : maxPenalty * (1 - bar);
}

// ---- repair ----

int Building::GetSecondsRequiredForFullRepair() {
  const EconomyLevelData* row = GetEconomyData();
  return m_HP >= m_MaxHP || !row ? 0 : toInt(row->m_RepairTimeSeconds * (1 - GetHealthPercent()));
}

void Building::StartRepair() {
  if (m_IsBeingRepaired) return;
  StatsManager::Instance().AddToStat(StatsManager::StatID_StartRepair, 1);
  if (GameWorld* world = GameWorld::GetInstance())
    m_RepairPeople = world->GetPeopleManager().AllocatePeople(GetNumPeopleRequiredForRepair(), this, Person::eRepair);
  m_LastRepairUpdateTime = GameClock::GetGameTime();
  m_RepairTimeElapsed = 0;
  m_RepairStartHP = m_HP;
  // Zero at full HP or without a row; the next ProcessRepair then completes the repair, even
  // before anyone has arrived.
  m_RepairTime = GetSecondsRequiredForFullRepair();
  m_IsBeingRepaired = true;
  m_SomeoneArrivedToRepair = false;
  SaveDataDirty();

  AnalyticsEvent event("repairStarted");
  event.SetParameter("xLocation", toInt(GetPosition().x));
  event.SetParameter("yLocation", toInt(GetPosition().y));
  event.SetParameter("timeToComplete", m_RepairTime);
  event.SetParameter("buildingName", m_DatabaseID);
  Analytics::Instance().RecordEvent(event);
}

void Building::ProcessRepair() {
  if (!m_IsBeingRepaired) return;
  if (!m_SomeoneArrivedToRepair)
    m_SomeoneArrivedToRepair = std::any_of(m_RepairPeople.begin(), m_RepairPeople.end(),
                                           [](const PersonPtr& person) { return person->IsAtAllocatedBuilding(); });
  CountTime(m_LastRepairUpdateTime, m_RepairTimeElapsed, CampFire::IsGathering() || !m_SomeoneArrivedToRepair);
  const int left = m_RepairTime - m_RepairTimeElapsed;
  if (left <= 0) {
    CompleteRepair();
    GameAlertManager::Instance().AddAlert("Alert_RepairComplete", this);
  } else {
    // Computed from the HP at the start, so damage taken during the repair is overwritten. From 40
    // to 100 HP, with 75 of 100 seconds left, the result is 55.
    m_HP = lerp(m_RepairStartHP, m_MaxHP, 1 - float(left) / float(m_RepairTime));
  }
}

// Also called by CompleteBuild and by a confirmed speed-up, so it must work when no repair is
// running. The HP are then filled up all the same, but without a crew nothing is counted or
// released.
void Building::CompleteRepair() {
  SaveDataDirty();
  m_IsBeingRepaired = false;
  m_HP = m_MaxHP;
  if (m_RepairPeople.empty()) return;
  StatsManager::Instance().AddToStat(StatsManager::StatID_RepairComplete, 1);
  if (GameWorld* world = GameWorld::GetInstance()) world->GetPeopleManager().DeAllocatePeople(m_RepairPeople);
  m_RepairPeople.clear();
}
