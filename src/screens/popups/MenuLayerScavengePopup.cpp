/*
 * Keeps rewards in a static queue and shows them one popup at a time. SetData adds to the queue,
 * ShowWaitingReward asks for the popup when the menus are free, and EnterPage moves the front
 * entry into m_Reward and fills the slots from it. Payment is requested both by the exit button
 * and by ExitPage.
 */
#include "screens/popups/MenuLayerScavengePopup.h"

#include <algorithm>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "core/framework/debug/Debug.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PopupGate.h"
#include "screens/Pages.h"
#include "villagers/jobs/ScavengeDatabase.h"

// ---- the queue of rewards ----

void MenuLayerScavengePopup::SetData(const ScavengeRewardData& reward, const EconomyLevelData* buildingLevelData) {
  const int xp = buildingLevelData ? Economy::Instance().ConvertTimeToXP(buildingLevelData->m_RemovalTimeSecs) : 1;
  s_Waiting.emplace_back(ResourceBundle(reward.m_Reward, 1), xp);
}

void MenuLayerScavengePopup::SetData(const ResourceBundle& bundleReward) { s_Waiting.emplace_back(bundleReward); }

// The menus queue only one popup, and anybody may take that slot, so the request is repeated until the popup opens.
void MenuLayerScavengePopup::ShowWaitingReward() {
  if (s_Waiting.empty()) return;
  const MenuRoot* menus = MenuRoot::Instance();
  if (!menus || menus->IsPopupQueued() || menus->IsPopupShown() || isIslandBehindLetterbox()) return;
  // Entries that are no longer owed are dropped before the request, so that they do not open a
  // popup of their own.
  std::erase_if(s_Waiting, [](const OwedReward& reward) { return !reward.IsOwed(); });
  if (!s_Waiting.empty()) queuePopup(Popup::Scavenge);
}

// ---- the layer ----

bool MenuLayerScavengePopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  m_Slots.Bind(Scene(), 3);
  Bind(m_SlotsAlignNull, "SlotsAlignNull");
  m_ParticleSystem = &Scene().Get("VFX_SparkleExplosion_NULL").Create<SVGParticleSystem>();
  return isInstanced;
}

void MenuLayerScavengePopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  Kiv::Debug::Assert(!s_Waiting.empty(), "No reward has been set. Did you call SetData?");
  // Reset first, so that an opening with an empty queue cannot show the previous reward again.
  m_Reward = {};
  if (!s_Waiting.empty()) {
    m_Reward = s_Waiting.front();
    s_Waiting.pop_front();
  }
  m_ParticleSystem->LoadSystem("2DVFX/LevelUpExplosion");
  m_ParticleSystem->Trigger();
  ShowReward();
}

// This does not wait for the exit to finish, because a popup that is removed from under another gets only one call.
bool MenuLayerScavengePopup::ExitPage(eMenuAction action) {
  m_Reward.Pay();
  return MenuLayerMessageBox::ExitPage(action);
}

void MenuLayerScavengePopup::ShowReward() {
  const size_t used = m_Slots.Show(m_Reward.GetBundle());
  // The row moves left by half a slot for each slot after the first: one slot gives 0, two give
  // -185 and three give -370. Zero slots count as one, because the unsigned subtraction would wrap
  // around.
  m_SlotsAlignNull->SetPositionX(-RewardSlots::kHalfSpacing * float(std::max<size_t>(used, 1) - 1));
}

void MenuLayerScavengePopup::Process() {
  MenuLayerMessageBox::Process();
  if (HasFocus()) MenuHost::Get().holdTouch();
  HandleMenuEvent();
}

bool MenuLayerScavengePopup::OnMenuEvent(int code) {
  if (code != eExit) return false;
  m_Reward.Pay();
  removePopup(Popup::Scavenge);
  return true;
}
