/*
 * Shows the rewards handed over through the static s_NextRewards and runs the offer to double the
 * coins. SetRewards has to come before EnterPage, which takes the bundle and leaves an empty one
 * behind. Pressing OK either opens the advert box or closes the page, depending on the coins, the
 * adverts available and whether the offer was used. A watched advert is found by polling in
 * Process, and its extra coins stay in m_AdvertCoins until the page closes. The static m_IsShowing
 * pairs the start of the villagers' celebration with exactly one end.
 */
#include "hud/panels/MenuLayerHUDLevelUp.h"

#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/StatsManager.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/widgets/Sequences.h"
#include "presentation/camera/CameraController.h"
#include "presentation/effects/CampFireVFX.h"
#include "screens/Pages.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/audio/AudioManager.h"
#include "services/social/SocialNetworkManager.h"
#include "villagers/characters/AICharacter.h"
#include "world/CampFire.h"

// Applied on entry and again on exit, so the quiet lasts for 20 seconds after the page has gone,
// however briefly it was open.
static constexpr float kChatterPause = 20;  // seconds

MenuLayerHUDLevelUp::~MenuLayerHUDLevelUp() {
  // Covers a page destroyed while still showing. After a normal ExitPage the flag is already false
  // and the global celebration is left alone.
  if (std::exchange(m_IsShowing, false)) AICharacter::SetGlobalCelebration(false);
}

bool MenuLayerHUDLevelUp::Instance() {
  const bool isInstanced = MenuLayerHUDBase::Instance();
  Bind(m_LevelText, "LevelDisplay");
  Bind(m_FBShare, "FB_Share");
  Bind(m_CloseButton, "OK_Button");
  Bind(m_RewardsNull, "Rewards_NULL");
  Bind(m_RewardImages, "Rewards_Icon#", 1);
  Bind(m_RewardObjects, "Reward#_NULL", 1);
  Bind(m_RewardAmounts, "VAR:Rewards#", 1);
  Bind(m_RewardTitles, "Reward#_Title", 1);
  for (SVGText* title : m_RewardTitles) title->SetTextBoxType(SVGTextBox_Fit);
  Bind(m_AdvertBox, "AdvertPopupNull");
  m_AdvertBox->SetShouldFlushText(true);
  // The place is read once, before any animation has moved the box, and EnterPage puts the box
  // back there on each visit.
  m_AdvertBoxRestY = m_AdvertBox->GetPosition().y;
  m_ParticleSystem = &Scene().Get("VFX_SparkleExplosion_NULL").Create<SVGParticleSystem>();
  Scene().Get<SVGText>("SHARE").SetFontSize(50);
  return isInstanced;
}

void MenuLayerHUDLevelUp::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  // The level may have come while a panel was open, which does not come back.
  if (GameWorld* world = GameWorld::GetInstance()) world->CancelCurrentSelection();
  m_AdvertAwardToApply = m_AdvertBoxOpen = m_AdvertBoxUsed = false;
  m_AdvertBox->SetPositionY(m_AdvertBoxRestY);
  // Taking the bundle out means that a later visit without a new SetRewards shows no rewards
  // instead of the old ones.
  m_Rewards = std::exchange(s_NextRewards, {});
  // Zero differs from any real level, so the first Process with focus writes the level text.
  m_ShownLevel = 0;
  Economy::Instance().OnLevelUpShown();

  AnalyticsEvent event("levelUp");
  event.SetParameter("levelUpName", "LEVEL " + std::to_string(Economy::Instance().XpLevelTruncated()));
  Analytics::Instance().RecordEvent(event);

  AICharacter::SetGlobalCelebration(true);
  if (const auto& flames = CampFireVFX::s_CampFireVFX) flames->TriggerBoostVFX();
  m_IsShowing = true;
  StatsManager::Instance().OnWellBeingEvent(StatsManager::eLevelUp);
  RefreshRewards();
  ArrangeButtons();
  Play("In", eScreen);
  PlayFanfare();
  MenuLayerHUDProgressIndicators::SuppressCharacterMessageBubbles(kChatterPause);
}

bool MenuLayerHUDLevelUp::ExitPage(eMenuAction action) {
  if (!MenuLayerHUDBase::ExitPage(action)) return false;
  if (!std::exchange(m_IsShowing, false)) return true;  // it is asked again while other layers still leave

  // Close pays as well, but the page can also be left by another route, and the coins of a watched
  // advert must not be lost then.
  m_AdvertCoins.Pay();
  m_Rewards = {};
  m_AdvertBoxOpen = m_AdvertBoxUsed = false;
  AICharacter::SetGlobalCelebration(false);
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
  MenuLayerHUDProgressIndicators::SuppressCharacterMessageBubbles(kChatterPause);
  return true;
}

// ---- what it shows ----

void MenuLayerHUDLevelUp::RefreshRewards() {
  size_t used = 0;
  // Returns the slot's icon, or null when the amount gets no slot.
  const auto fillSlot = [&](int amount, std::string_view titleTag) -> SVGImage* {
    if (amount <= 0 || used == kSlots) return nullptr;
    m_RewardAmounts[used]->SetNumber(amount, SVGTextNumberFormat_Separated);
    m_RewardTitles[used]->SetTextTag(titleTag);
    return m_RewardImages[used++];
  };
  if (SVGImage* icon = fillSlot(toInt((m_AdvertAwardToApply ? 2. : 1.) * m_Rewards.m_Coins), "Coins"))
    icon->SetTexture("HUD_Icon_Currency.png");
  if (SVGImage* icon = fillSlot(m_Rewards.m_Premium, "Premium")) icon->SetTexture("HUD_Icon_PremiumCurrency.png");
  if (SVGImage* icon = fillSlot(m_Rewards.m_People, m_Rewards.m_People == 1 ? "Person" : "People"))
    icon->SetTexture("HUDResourceIcon_People.png");
  for (const auto& [id, amount] : m_Rewards.m_Resources)
    if (SVGImage* icon = fillSlot(amount, id)) Economy::Instance().SetResourceIcon(*icon, id);

  for (size_t i = 0; i < kSlots; i++) m_RewardObjects[i]->SetVisible(i < used);
  // The slots keep their places within the row, so the whole row is shifted to centre those in
  // use. The first entry has no visible effect, because no slot is shown then.
  constexpr float kCentredX[kSlots + 1] = {-397, 0, -198, -397};  // by the number of slots in use
  m_RewardsNull->SetPositionX(kCentredX[used]);
}

// OK stands opposite the share button, or in the middle when there is no social network to share with.
void MenuLayerHUDLevelUp::ArrangeButtons() {
  const bool canShare = SocialNetworkManager::IsNetworkPresent();
  m_FBShare->SetVisible(canShare);
  m_CloseButton->SetPositionX(canShare ? -m_FBShare->GetPosition().x : 0);
}

void MenuLayerHUDLevelUp::PlayFanfare() {
  m_ParticleSystem->LoadSystem("2DVFX/LevelUpExplosion");
  m_ParticleSystem->Trigger();
  AudioManager::Instance().PlaySFX("SFX_LevelUpFanfare");
}

void MenuLayerHUDLevelUp::Play(const char* sequence, AnimPlayer player) {
  playOnce(*GetSubAnimationPlayer(player), sequence);
}

// ---- what the player does ----

void MenuLayerHUDLevelUp::Process() {
  MenuLayerHUDBase::Process();
  if (!HasFocus()) return;
  CameraController* camera = CameraController::GetInstance();
  if (const CampFire* fire = CampFire::GetInstance(); camera && fire) {
    // Repeated every frame with focus, so the camera keeps heading for the fire. Camera and fire
    // are both looked up afresh and may be absent.
    camera->ScrollTowardsWorldPoint(fire->GetPosition(), false);
    camera->SetMenusHasTouch();
  }
  // The exchange stores the new level and compares the old one with it, so the phrase is built
  // only on a change. A further level gained while the page is open is picked up too.
  if (const int level = Economy::Instance().XpLevelTruncated(); std::exchange(m_ShownLevel, level) != level)
    m_LevelText->SetText(phraseWith("LevelDisplay", {std::to_string(level)}));
  HandleMenuEvent();
  PollAdvert();
}

bool MenuLayerHUDLevelUp::OnMenuEvent(int code) {
  // While the box is moving both values are false, so a press then can neither open, answer nor
  // close anything.
  const bool isBoxClosed = !m_AdvertBoxOpen && IsAdvertBoxAtRest(), isBoxOpen = m_AdvertBoxOpen && IsAdvertBoxAtRest();
  switch (code) {
    case eClose:
      if (isBoxClosed) OfferAdvertOrClose();
      return true;
    case eShare:
      if (isBoxClosed) SocialNetworkManager::Instance().Share();
      return isBoxClosed;  // otherwise the press waits for the box to close
    case eAdvertNoThanks:
      if (!isBoxOpen) return true;
      m_AdvertBoxOpen = false;
      m_AdvertBoxUsed = true;
      Play("AdvertOut", eAdvertBox);
      Close();
      return true;
    case eAdvertYes:
      // Nothing is awarded here. PollAdvert sees the result later as an unclaimed reward, and
      // until then the box stays open.
      if (isBoxOpen) AdvertisingManager::Instance().AttemptToShowAdvert(false);
      return true;
    default:
      return false;
  }
}

// A letterbox waits until this screen has closed.
bool MenuLayerHUDLevelUp::IsTouchCovered() { return MenuControllers::IsStrayClick(); }

void MenuLayerHUDLevelUp::OfferAdvertOrClose() {
  // The offer needs coins to double, an advert that is ready and no earlier answer. After an
  // answer the next OK therefore goes straight to Close.
  m_AdvertBoxOpen =
      m_Rewards.m_Coins > 0 && !m_AdvertBoxUsed && AdvertisingManager::Instance().AreRewardedAdvertsAvailable();
  if (m_AdvertBoxOpen)
    Play("AdvertIn", eAdvertBox);
  else
    Close();
}

void MenuLayerHUDLevelUp::Close() {
  // The coins are paid before the save is requested, so that the save can include them.
  m_AdvertCoins.Pay();
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
  startPage(Page::HUD);
}

void MenuLayerHUDLevelUp::PollAdvert() {
  AdvertisingManager& adverts = AdvertisingManager::Instance();
  if (!m_AdvertBoxOpen || !IsAdvertBoxAtRest() || adverts.GetNumUnclaimedRewards() <= 0) return;
  // Clearing the count keeps one advert from being rewarded again in the next frame.
  adverts.ResetUnclaimedRewards();
  m_AdvertBoxUsed = m_AdvertAwardToApply = true;
  ResourceBundle coins;
  // Only the extra share is owed, as the first was paid with the level. For a reward of 100 coins
  // the screen shows 200 and this bundle holds 100. The flag must be set before RefreshRewards,
  // which reads it for the doubling.
  coins.m_Coins = m_Rewards.m_Coins;
  m_AdvertCoins = OwedReward(std::move(coins));
  RefreshRewards();

  m_AdvertBoxOpen = false;
  Play("AdvertOut", eScreen);
  PlayFanfare();
}
