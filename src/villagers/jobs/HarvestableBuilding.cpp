// The jobs of harvest buildings: available actions, progress, payout and saving.
#include "villagers/jobs/HarvestableBuilding.h"

#include <algorithm>

#include "core/framework/config/GameCheats.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "engine/objects/Scenes.h"
#include "quests/QuestManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "world/WeatherManager.h"

// ---- available actions ----

static bool isAvailable(const HarvestAction& action) {
  const int level = action.UnlocksAtXpLevel();
  return Economy::Instance().XpLevelTruncated() >= level && action.IsAvailableInSeason(WeatherManager::eUnknown) &&
         !TechTree::Instance().IsTechSoftCapped(level);
}

static bool hasToolFor(const HarvestAction& action) {
  const std::string& tool = action.GetToolId(WeatherManager::eUnknown);
  return !tool.empty() && Economy::Instance().GetResourceAmount(tool) >= 1;
}

// Several actions can yield the same resource. This returns the one with the highest yield among those whose tool the
// player owns. Without any of the tools it returns the one with the lowest yield.
static const HarvestAction* chooseAction(const HarvestDatabase::Actions& actions, const std::string& resource) {
  constexpr int kFullCrew = 5;
  const HarvestAction *highest = nullptr, *lowest = nullptr;
  for (const HarvestAction* action : actions) {
    if (action->GetResourceId(WeatherManager::eUnknown) != resource) continue;
    const float amount = action->GetAmountOnComplete(kFullCrew);
    if (hasToolFor(*action) && (!highest || amount >= highest->GetAmountOnComplete(kFullCrew))) highest = action;
    if (!lowest || amount < lowest->GetAmountOnComplete(kFullCrew)) lowest = action;
  }
  return highest ? highest : lowest;
}

HarvestableBuilding::Actions HarvestableBuilding::GetFilteredHarvestActions() {
  const EconomyLevelData* row = GetEconomyData();
  if (!row) return {};
  Actions available = row->m_HarvestActions;
  std::erase_if(available, [](const HarvestAction* action) { return !action || !isAvailable(*action); });
  Actions offered = available;
  std::erase_if(offered, [&](const HarvestAction* action) {
    return action != chooseAction(available, action->GetResourceId(WeatherManager::eUnknown));
  });
  return offered;
}

// ---- the job ----

void HarvestableBuilding::StartHarvesting(const People& people) {
  const HarvestAction* action = HarvestDatabase::Instance().GetAction(m_DesiredHarvestAction);
  m_DesiredHarvestAction.clear();
  if (!action || people.empty()) {
    Kiv::Debug::LogWarning("StartHarvesting without an action or without people");
    for (const PersonPtr& person : people) person->DeAllocate();
    return;
  }
  m_HarvestAction = action;
  m_HarvestWorkers = people;
  m_SeasonHarvestActionStarted = WeatherManager::Instance().GetCurrentSeason();
  m_HarvestClaimed = 0;
  const int crew = int(people.size());
  m_HarvestClock.Start(toInt(action->GetSecondsToComplete(crew)), GetProductionTimePenaltyRatio());
  SaveDataDirty();

  AnalyticsEvent event("harvestStarted");
  event.SetParameter("itemName", GetJobResource());
  event.SetParameter("itemAmount", action->GetAmountOnComplete(crew));
  event.SetParameter("itemType", "harvest");
  event.SetParameter("populationSent", crew);
  event.SetParameter("resource1Name", action->ConsumableId());
  event.SetParameter("resource1Amount", action->ConsumableAmount());
  event.SetParameter("timeToComplete", m_HarvestClock.m_TimeToComplete);
  event.SetParameter("buildingName", m_DatabaseID);
  Analytics::Instance().RecordEvent(event);
}

void HarvestableBuilding::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return;
  Building::OnStep();
  if (IsSuspended()) ResumeJob();
  m_HarvestClock.Step(*this, m_HarvestWorkers);
  if (!m_HarvestAction) {
    DestroyCropAsset();
    return;
  }
  if (GameCheats::SKIP_HARVEST_TIME) m_HarvestClock.Finish();
  UpdateCropAsset();
  if (m_HarvestClock.IsOver()) FinishHarvesting();
}

void HarvestableBuilding::CompleteHarvest() {
  m_HarvestClock.Finish();
  FinishHarvesting();
}

int HarvestableBuilding::GetYield() const {
  return toInt(m_HarvestAction->GetAmountOnComplete(int(m_HarvestWorkers.size())));
}

// Damages the building, counts the yield in the statistics and hands it to the workers. A speed-up can be confirmed
// after the job has ended; then there is no action and nothing to hand out.
void HarvestableBuilding::FinishHarvesting() {
  if (m_HarvestAction) {
    ApplyWear();
    const std::string& resource = GetJobResource();
    // The workers of a loaded job may no longer exist; then the yield is lost.
    const int amount = m_HarvestWorkers.empty() ? 0 : GetYield() - m_HarvestClaimed;
    m_HarvestClaimed += amount;
    StatsManager& stats = StatsManager::Instance();
    stats.OnWellBeingEvent(StatsManager::eItemHarvest);
    stats.AddToStat(m_HarvestAction->StatGroup(), float(amount), this);
    stats.AddToResourceCollectedStat(resource, float(amount), this);
    HandOutYield(resource, amount);
  } else {
    Kiv::Debug::LogWarning("null action ");
  }
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_HARVEST_COMPLETE);
  EndJob();
}

void HarvestableBuilding::ApplyWear() {
  const float perSecond = SettingsDatabase::Instance().GetFloatSetting("HarvestBuildingDamagePerSecondOfUse");
  ApplyDamage(perSecond * (1 + GetProductionTimePenaltyRatio()) *
              m_HarvestAction->GetSecondsToComplete(int(m_HarvestWorkers.size())));
}

// All workers get the same share, and the last one also gets the remainder.
void HarvestableBuilding::HandOutYield(const std::string& resource, int amount) {
  const int crew = int(m_HarvestWorkers.size());
  const int share = amount > crew ? amount / crew : 1;
  int left = amount;
  for (const PersonPtr& worker : m_HarvestWorkers) {
    worker->DeAllocate();
    const int load = worker == m_HarvestWorkers.back() ? left : std::min(share, left);
    if (load > 0) worker->SetCarryingResource(resource, load, this);
    left -= load;
  }
  m_HarvestWorkers.clear();
}

void HarvestableBuilding::CancelHarvesting() { EndJob(); }

void HarvestableBuilding::EndJob() {
  for (const PersonPtr& worker : m_HarvestWorkers) worker->DeAllocate();
  m_HarvestWorkers.clear();
  m_HarvestAction = nullptr;
  m_SuspendedJob = {};
  m_SeasonHarvestActionStarted = WeatherManager::eUnknown;
  SaveDataDirty();
}

// ---- crops ----

void HarvestableBuilding::ExtractDBProperties() {
  Building::ExtractDBProperties();
  DestroyCropAsset();
}

void HarvestableBuilding::UpdateCropAsset() {
  if (!m_RenderAsset) return;
  const int stage = toInt(GetHarvestTimeRatio() * 4);
  ShowCropAsset(std::min(stage, 3));
}

void HarvestableBuilding::ShowCropAsset(int stage) {
  if (stage == m_CurrentCropAssetStage) return;
  DestroyCropAsset();
  m_CurrentCropAssetStage = stage;  // also without a model, so that a missing one is looked for only once
  const auto* crop = CropAssetsDatabase::Instance().GetData(m_BuildingType, m_Level, GetJobResource());
  if (!crop || stage < 1) return;
  const std::string& model = stage == 1   ? crop->m_CropAssetStage1
                             : stage == 2 ? crop->m_CropAssetStage2
                                          : crop->m_CropAssetStage3;
  m_CropAsset = Scenes::Instantiate("Prefabs/BuildingAssets/" + model, &GetObject());
}

void HarvestableBuilding::DestroyCropAsset() {
  if (m_CropAsset) m_CropAsset->Destroy();
  m_CropAsset = {};
  m_CurrentCropAssetStage = -1;
}

// ---- saving ----

void HarvestableBuilding::Serialize(Json& data) {
  for (const auto& [key, value] : m_SuspendedJob.Members()) data.Set(key.AsText(), value);
  if (!m_HarvestAction) return;
  data.Set("HAction", m_HarvestAction->ActionId());
  data.Set("HClaimed", m_HarvestClaimed);
  data.Set("HDuration", m_HarvestClock.m_TimeToComplete);
  data.Set("HElapsed", m_HarvestClock.m_TimeElapsed);
  data.Set("HUpdated", m_HarvestClock.m_TimeLastUpdated);
  data.Set("HWorkers", IdsOf(m_HarvestWorkers));
  data.Set("SHAS", int(m_SeasonHarvestActionStarted));
}

void HarvestableBuilding::DeSerialize(const Json& data) {
  if (data.IsMissing()) return;
  Building::DeSerialize(data);
  const std::string action = data["HAction"].AsText();
  if (action.empty()) return;  // no job
  if (HarvestDatabase::Instance().GetAction(action) && !data["HSuspended"].AsBool())
    return RestoreJob(data, RestoreWorkers(data["HWorkers"], Person::eHarvesting));
  for (const char* key : {"HAction", "HClaimed", "HDuration", "HElapsed", "HUpdated", "HWorkers", "SHAS"})
    if (data.Has(key)) m_SuspendedJob.Set(key, data[key]);
  m_SuspendedJob.Set("HSuspended", true);
}

void HarvestableBuilding::ResumeJob() {
  if (!HarvestDatabase::Instance().GetAction(m_SuspendedJob["HAction"].AsText()) || !IsHarvestingAllowed()) return;
  if (auto workers = ReplaceWorkers(m_SuspendedJob["HWorkers"], Person::eHarvesting))
    RestoreJob(std::exchange(m_SuspendedJob, {}), std::move(*workers));
}

void HarvestableBuilding::RestoreJob(const Json& data, People workers) {
  m_HarvestAction = HarvestDatabase::Instance().GetAction(data["HAction"].AsText());
  const int season = data["SHAS"].AsInt(int(WeatherManager::eUnknown));
  m_SeasonHarvestActionStarted = season >= int(Season::eSpring) && season < int(Season::eUnknown)
                                     ? Season(season)
                                     : WeatherManager::Instance().GetCurrentSeason();
  m_HarvestClock.Restore(data["HDuration"], data["HElapsed"], data["HUpdated"]);
  m_HarvestWorkers = std::move(workers);
  m_HarvestClaimed = std::max(data["HClaimed"].AsInt(m_HarvestClaimed), 0);
}

// ---- water sources ----

void WaterSource::FinishHarvesting() {
  const bool hadJob = GetRunningAction();  // without a job HarvestClaimed is still the yield of the last one
  HarvestableBuilding::FinishHarvesting();
  if (hadJob) StatsManager::Instance().AddToStat("HarvestWater", float(HarvestClaimed()));
}

AnimationMappings::AnimationID WaterSource::GetAIInteractionAnimation(const Person& person) const {
  return IsHarvesting() ? AnimationMappings::Interact_WithBucket
                        : HarvestableBuilding::GetAIInteractionAnimation(person);
}

// ---- forest ----

HarvestableBuilding::Actions ForestEntryPoint::GetFilteredHarvestActions() {
  const bool isOpen = QuestManager::Instance().GetElementVisibility(UIElement::eAction_HarvestEntryPoint);
  return isOpen ? HarvestableBuilding::GetFilteredHarvestActions() : Actions();
}

AnimationMappings::AnimationID ForestEntryPoint::GetAIInteractionAnimation(const Person& person) const {
  if (!IsHarvesting()) return HarvestableBuilding::GetAIInteractionAnimation(person);
  return GetJobTool() == "Axe" ? AnimationMappings::Interact_WithAxe : AnimationMappings::Interact;
}
