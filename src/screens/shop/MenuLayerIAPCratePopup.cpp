#include "screens/shop/MenuLayerIAPCratePopup.h"

#include <utility>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "economy/Economy.h"
#include "engine/base/Clock.h"
#include "hud/widgets/Sequences.h"
#include "screens/Pages.h"
#include "services/audio/AudioManager.h"

// Both are timed to the frame of "In_Items" in which the lid gives way.
constexpr float kBurstDelay = 1.1f, kSoundDelay = 1.03f;  // seconds

void MenuLayerIAPCratePopup::SetData(std::shared_ptr<const ResourceBundle> bundleReward, OnClaimed callback) {
  m_BundleReward = std::move(bundleReward);
  m_OnClaimed = std::move(callback);
}

bool MenuLayerIAPCratePopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  m_Slots.Bind(Scene(), GameConfig::IAP_CHEST_MAX_ITEM_COUNT);
  Bind(m_SlotsAlignNull, "SlotsAlignNull");
  m_ParticleSystem = &Scene().Get("VFX_SparkleExplosion_NULL").Create<SVGParticleSystem>();
  m_IdleParticleSystem = &Scene().Get("SparkeNull").Create<SVGParticleSystem>();
  for (SVGParticleSystem* effect : {m_ParticleSystem, m_IdleParticleSystem}) effect->SetFadesWithParents(true);
  Scene().Get("VFX_Sparkle01_Copy").SetVisible(false);
  return isInstanced;
}

void MenuLayerIAPCratePopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  Kiv::Debug::Assert(m_BundleReward, "No reward has been set. Did you call SetData?");
  m_ParticleSystem->LoadSystem("2DVFX/IAPCrateOpen");
  m_IdleParticleSystem->LoadSystem("2DVFX/IAPCrateIdle");
  m_IdleParticleSystem->EnableAllEmitters(false);

  const size_t used = m_Slots.Show(m_BundleReward ? *m_BundleReward : ResourceBundle());
  m_SlotsAlignNull->SetPositionX(float(m_Slots.GetCount() - used) * RewardSlots::kHalfSpacing);

  m_VFXTimer = kBurstDelay;
  m_CrateOpened = m_PlayedOpenVFX = false;
  PlayThenLoop("In", "Idle_Prompt");
}

bool MenuLayerIAPCratePopup::ExitPage(eMenuAction action) {
  Collect();
  m_IdleParticleSystem->EnableAllEmitters(false);
  return MenuLayerMessageBox::ExitPage(action);
}

void MenuLayerIAPCratePopup::PlayThenLoop(const char* once, const char* loop) {
  SVGSubAnimationPlayer& player = *GetSubAnimationPlayer(eHUD);
  playOnce(player, once);
  queueLooping(player, loop);
}

void MenuLayerIAPCratePopup::Process() {
  MenuLayerMessageBox::Process();
  if (!HasFocus()) return;
  MenuHost::Get().holdTouch();
  m_IdleParticleSystem->EnableAllEmitters(m_PlayedOpenVFX);
  if (m_CrateOpened && !m_PlayedOpenVFX) {
    m_VFXTimer -= Clock::GetDelta();
    m_PlayedOpenVFX = m_VFXTimer <= 0;
    if (m_PlayedOpenVFX) m_ParticleSystem->Trigger();
  }
  HandleMenuEvent();
}

bool MenuLayerIAPCratePopup::OnMenuEvent(int code) {
  switch (code) {
    case eCrate:
      if (!m_CrateOpened) Open();
      return true;
    case eExit:
      playOnce(*GetSubAnimationPlayer(eHUD), "Out");
      Collect();
      removePopup(Popup::IAPCrate);
      return true;
    default:
      return false;
  }
}

void MenuLayerIAPCratePopup::Open() {
  PlayThenLoop("In_Items", "Idle_Open");
  AudioManager::Instance().PlayDelayedSX("SFX_PositiveLarge", kSoundDelay);
  m_CrateOpened = true;
}

void MenuLayerIAPCratePopup::Collect() {
  const auto reward = std::exchange(m_BundleReward, nullptr);
  if (!reward) return;
  Economy::Instance().AwardResources(*reward, false);
  if (const OnClaimed onClaimed = std::exchange(m_OnClaimed, nullptr)) onClaimed();
}
