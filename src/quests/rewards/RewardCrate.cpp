#include "quests/rewards/RewardCrate.h"

#include "core/shell/GameWorld.h"
#include "engine/drawing/Renderer.h"
#include "engine/ground/Colliders.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/camera/CameraController.h"
#include "quests/rewards/DailyRewardsManager.h"

void RewardCrate::Describe(ComponentFields<RewardCrate>& fields) {
  fields.Add("m_CrateType", &RewardCrate::m_CrateType);
}

void RewardCrate::OnStart() {
  m_Renderer = GetObject().GetComponentInTree<Renderer>();
  GetObject().SetLocalScale(Vector3(1.5f));
  SetShown(false);
}

void RewardCrate::OnStep() {
  const DailyRewardsManager& rewards = DailyRewardsManager::Instance();
  const bool isAvailable =
      m_CrateType == eRewardLarge ? rewards.IsLargeCrateAvailable() : rewards.IsSmallCrateAvailable();
  if (isAvailable == m_Enabled) return;
  if (isAvailable) FocusOnCrate();
  SetShown(isAvailable);
}

// A crate that cannot be seen takes no taps and blocks no villagers.
void RewardCrate::SetShown(bool shown) {
  m_Enabled = shown;
  if (m_Renderer) m_Renderer->SetEnabled(shown);
  if (Collider* collider = GetObject().GetComponent<Collider>()) collider->SetEnabled(shown);
  if (NavObstacle* obstacle = GetObject().GetComponent<NavObstacle>()) obstacle->SetEnabled(shown);
}

void RewardCrate::FocusOnCrate() {
  if (GameWorld* world = GameWorld::GetInstance()) world->CancelCurrentSelection();
  if (CameraController* camera = CameraController::GetInstance())
    camera->SetFocusOnLocation(true, GetObject().GetPosition(), true);
}

bool RewardCrate::OnTap() {
  if (m_Enabled) DailyRewardsManager::Instance().ClaimCrate(m_CrateType);
  return m_Enabled;
}
