#include "hud/panels/MenuLayerHUDAchievements.h"

#include <algorithm>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "hud/panels/MenuOptionAchievementItem.h"
#include "quests/rewards/AchievementsDatabase.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "services/audio/AudioManager.h"

bool MenuLayerHUDAchievements::Instance() {
  const bool isInstanced = MenuLayerQXMenu::Instance();
  Scene().Get("ScrollArea").SetClipBox(true, true);
  m_ScrollPanel = FindScrollPanel("Scroll_Null");
  Kiv::Debug::Assert(m_ScrollPanel, "The achievements panel has no list Scroll_Null");
  return isInstanced;
}

bool MenuLayerHUDAchievements::Initialize() {
  m_ParticleSystem = &GetHierarchy()->Create<SVGParticleSystem>();
  return MenuLayerQXMenu::Initialize();
}

void MenuLayerHUDAchievements::EnterPage() {
  MenuLayerQXMenu::EnterPage();
  AudioManager::Instance().PlaySFX("SFX_MenuSwipe");
  m_ParticleSystem->ClearAllParticles();
  if (!m_ScrollPanel) return;
  m_ScrollPanel->SetVirtualSize(int(AchievementsDatabase::Instance().GetAchievements().size()));
  m_ScrollPanel->RefreshItems();
  ScrollToClaim();
}

void MenuLayerHUDAchievements::ScrollToClaim() {
  constexpr float kFirstRowToTop = -.5f;  // a row's position is its centre
  const auto& achievements = AchievementsDatabase::Instance().GetAchievements();
  const auto waiting = std::ranges::find_if(achievements, &AchievementData::IsWaitingToClaimStar);
  if (waiting != achievements.end()) m_ScrollPanel->ScrollToIndex(int(waiting - achievements.begin()), kFirstRowToTop);
}

void MenuLayerHUDAchievements::Process() {
  MenuLayerQXMenu::Process();
  HandleMenuEvent();
}

void MenuLayerHUDAchievements::Close() { returnToIsland(); }

bool MenuLayerHUDAchievements::OnMenuEvent(int code) {
  if (code == eExit)
    Close();
  else if (code >= eClaim0 && code <= eClaim4)
    Claim(code - eClaim0);
  else
    return false;
  return true;
}

void MenuLayerHUDAchievements::Claim(int slot) {
  auto& achievements = AchievementsDatabase::Instance().GetAchievements();
  const size_t index = m_ScrollPanel ? size_t(m_ScrollPanel->GetVirtualIndex(slot)) : achievements.size();
  if (index >= achievements.size()) return;
  if (const int star = achievements[index].Claim(); star > 0) Celebrate(slot, star);
  m_ScrollPanel->RefreshItems();
  GameWorld::GetInstance()->RequestAutoSave();
}

void MenuLayerHUDAchievements::Celebrate(int slot, int star) {
  constexpr const char* kEffects[] = {"2DVFX/Achieve_Bronze", "2DVFX/Achieve_Silver", "2DVFX/Achieve_Gold"};
  m_ParticleSystem->LoadSystem(kEffects[star - 1]);
  if (const auto* row = dynamic_cast<MenuOptionAchievementItem*>(m_ScrollPanel->GetMenuOption(slot)))
    m_ParticleSystem->SetPosition(row->GetStar(star).GetWorldPosition());
  m_ParticleSystem->Trigger();
  AudioManager::Instance().PlaySFX("SFX_PositiveSmall");
}
