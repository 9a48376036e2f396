/*
 * Keeps the shared list of fishing spots and decides when each one shows, can be selected and can
 * be worked. A timer in the step asks whether any harvest action is left after filtering; the
 * answer drives visibility, selection and the fish effect. Starting a job also depends on the boat
 * and on all other spots, since the running job is looked up across the shared list.
 */
#include "villagers/fishing/FishingSpot.h"

#include <algorithm>
#include <array>

#include "core/framework/config/GameCheats.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/Scenes.h"
#include "villagers/fishing/FishingBoat.h"

std::vector<Ref<FishingSpot>> FishingSpot::s_FishingSpots;

FishingSpot* FishingSpot::GetActiveFishingSpot() {
  for (const auto& spot : s_FishingSpots)
    if (spot && spot->HasInProgressAction()) return spot.Get();
  return nullptr;
}

void FishingSpot::OnStart() {
  HarvestableBuilding::OnStart();
  s_FishingSpots.push_back(this);
}

void FishingSpot::OnDestroy() {
  HarvestableBuilding::OnDestroy();
  std::erase_if(s_FishingSpots, [](const auto& spot) { return !spot; });
}

void FishingSpot::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return;
  m_UpdateTimer -= Clock::GetDelta();
  if (m_UpdateTimer < 0) {
    // Gives 25 to 40 seconds until the next check. The random part keeps spots from all checking
    // in the same frame.
    m_UpdateTimer = 15 + Random::Range(10.f, 25.f);
    m_SpotEnabled = !GetFilteredHarvestActions().empty();
  }
  // Passing true does not force the spot to show: the override combines it with m_SpotEnabled, so
  // a disabled spot is hidden here.
  ShowRanderAsset(true);
  UpdateFishEffect();
  HarvestableBuilding::OnStep();
}

void FishingSpot::UpdateFishEffect() {
  const bool isWanted = m_SpotEnabled && !IsHarvesting();
  // The effect is created when first wanted, then only switched on and off.
  if (isWanted && !m_FishVFX) m_FishVFX = Scenes::Instantiate("Prefabs/Effects/FX_FishingSpot", &GetObject());
  if (m_FishVFX && m_FishVFX->IsActiveSelf() != isWanted) m_FishVFX->SetActive(isWanted);
}

bool FishingSpot::IsHarvestingAllowed() const {
  const FishingBoat* boat = FishingBoat::GetInstance();
  return !GetActiveFishingSpot() && boat && boat->GetState() == FishingBoat::eOnShore;
}

bool FishingSpot::CanBeSelected() const {
  return m_SpotEnabled ? HarvestableBuilding::CanBeSelected() : GameCheats::CAN_SELECT_ANYTHING;
}

Vector3 FishingSpot::GetEntryPointPosition() const {
  const FishingBoat* boat = FishingBoat::GetInstance();
  return boat ? boat->GetObject().GetPosition() : HarvestableBuilding::GetEntryPointPosition();
}

Vector3 FishingSpot::GetLocationForAIToVisit() {
  static constexpr std::array<Vector3, 5> kPlaces{{{36.91f, .4f, -33.66f},
                                                   {36.38f, .4f, -34.09f},
                                                   {35.96f, .4f, -34.43f},
                                                   {35.484f, .4f, -34.813f},
                                                   {34.603f, .4f, -34.595f}}};
  static size_t pos = 0;  // shared by all fishing spots
  // Advances before reading, so the first call returns entry 1, then 2, 3, 4 and 0.
  pos = (pos + 1) % kPlaces.size();
  return kPlaces[pos];
}

void FishingSpot::DeSerialize(const Json& data) {
  HarvestableBuilding::DeSerialize(data);
  m_SpotEnabled = true;
  Vector3 position = GetPosition();
  position.y = 0;
  GetObject().SetPosition(position);
  FishingBoat* boat = FishingBoat::GetInstance();
  // A job restored from the save needs the boat out at sea, not on the shore.
  if (boat && HasInProgressAction()) boat->TeleportToNextSpot();
}
