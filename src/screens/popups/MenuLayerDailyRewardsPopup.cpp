/*
 * Shows the rewards of today and the following days, and pays today's when it is claimed.
 * EnterPage resets the visit and picks the prize. Claim pays at once if no rewarded advert is
 * available; otherwise it slides in an offer to double the prize. From then on ProcessOffer leads
 * the way through three flags: the box is open, the offer is answered, and the award is doubled.
 * Both answers end in AwardPrize.
 */
#include "screens/popups/MenuLayerDailyRewardsPopup.h"

#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "hud/widgets/Sequences.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "screens/Pages.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/audio/AudioManager.h"

namespace {

// In a full village a person day gives the day's other reward.
bool givesPerson(const DailyRewardData& row) {
  return row.m_People > 0 &&
         GameWorld::GetInstance()->GetPeopleManager().GetPopulationCount() < GameConfig::POPULATION_CAP;
}

bool givesCrate(const DailyRewardData& row) { return row.m_Crate != DailyRewardDatabase::eNone; }

// The order decides what a row with several rewards shows: person, crate, coins, then pearls.
// PayPrize tests people and crates in the same order, so keep the two in step.
std::pair<const char*, int> iconAndAmount(const DailyRewardData& row) {
  if (givesPerson(row)) return {"SVG/PNG/ResourceIcon_People.png", 1};
  if (givesCrate(row)) return {"SVG/PNG/ResourceIcon_LargeCrate.png", 1};
  if (row.GetCoins() > 0) return {"SVG/PNG/ResourceIcon_Coins.png", row.GetCoins()};
  return {"SVG/PNG/ResourceIcon_Premium.png", row.GetPremium()};
}

}  // namespace

bool MenuLayerDailyRewardsPopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  const MenuRoot& menus = *MenuRoot::Instance();
  float scale = .9f;
  if (menus.IsIPadAspect()) scale = .8f;
  // Tested last, so this scale wins if both aspects apply.
  if (menus.IsIPhone4Aspect()) scale = .7f;
  Scene().Get("AspectScaleNull").SetScale(scale);
  Scene().Get("AdvertPopupNull").SetShouldFlushText(true);
  m_ParticleSystem = &Scene().Get("FX_Burst").Create<SVGParticleSystem>();
  m_ParticleSystem->SetFadesWithParents(true);
  Bind(m_RewardIconExitAnim, "ResourceIcon_Blank");
  Bind(m_ClaimedRewardCountText, "ClaimedRewardCount");
  // Slot names count from 1, the array from 0.
  for (int number = 1; DailyRewardItem & item : m_DailyRewardItems)
    item.Bind(Scene().Within(numbered("Slot#_NULL", number++)));
  return isInstanced;
}

// ---- the strip of days ----

void MenuLayerDailyRewardsPopup::DailyRewardItem::Bind(const SceneBinder& slot) {
  slot.Bind(m_DayCount, "DayCount");
  slot.Bind(m_Amount, "VAR:RewardAmount");
  slot.Bind(m_Icon, "RewardIcon01");
  slot.Bind(m_Tick, "Icon_Tick");
  slot.Bind(m_ClaimButton, "ClaimButton_NULL");
  slot.Bind(m_Claimed_NULL, "Claimed_NULL");
  slot.Bind(m_RewardFrame, "HUD_MedMeterFrame");
}

void MenuLayerDailyRewardsPopup::DailyRewardItem::Show(int day, const char* icon, int amount, bool isToday) const {
  m_DayCount->SetText(phraseWith("DayN", {std::to_string(day)}));
  m_Icon->SetTexture(icon);
  m_Amount->SetText(std::to_string(amount));
  m_RewardFrame->SetVisible(true);
  m_ClaimButton->SetVisible(isToday);
  m_Tick->SetVisible(false);
  m_Claimed_NULL->SetOpacity(1);
}

void MenuLayerDailyRewardsPopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  Scene().Get("Close_NULL").SetVisible(false);  // entering shows every button
  m_ClaimedRewardCountText->SetText("");
  m_ParticleSystem->ClearAllParticles();
  // The reset has to come before the loop below, in which ShowDay sets today's people and prize.
  m_AdvertBoxUsed = m_AdvertAwardToApply = m_AdvertBoxOpen = false;
  m_PeopleToAward = 0;
  m_Prize.reset();
  // A reward day of 0 counts as 1. On day 4 the first slot shows day 4, the second day 5.
  const int today = std::max(DailyRewardsManager::Instance().GetRewardDay(), 1);
  for (size_t i = 0; i < m_DailyRewardItems.size(); i++) ShowDay(today + int(i), m_DailyRewardItems[i], i == 0);
}

void MenuLayerDailyRewardsPopup::ShowDay(int day, const DailyRewardItem& item, bool isToday) {
  std::optional<DailyRewardData> row = DailyRewardDatabase::Instance().GetDataForDay(day);
  // Without data the slot stays as it was. If that happens for today, m_Prize remains empty and
  // PayPrize returns 0.
  if (!row) return;
  // This also catches a person day in a full village whose row has no other reward. The 10 coins
  // go into the local row, which m_Prize takes over below.
  if (!givesPerson(*row) && !givesCrate(*row) && row->GetCoins() <= 0 && row->GetPremium() <= 0) {
    Kiv::Debug::LogError("Daily reward data is not a crate and has no coins or premium");
    row->m_Coins = 10;
  }
  const auto [icon, amount] = iconAndAmount(*row);
  item.Show(day, icon, amount, isToday);
  if (!isToday) return;
  m_RewardIconExitAnim->SetTexture(icon);
  // Decided here once, so a population that changes while the popup is open does not turn the
  // person shown into another reward.
  m_PeopleToAward = givesPerson(*row) ? 1 : 0;
  m_Prize = row;
}

// ---- claiming, and the advert offer ----

void MenuLayerDailyRewardsPopup::Process() {
  MenuLayerMessageBox::Process();
  if (!HasFocus()) return;
  MenuHost::Get().holdTouch();
  HandleMenuEvent();
  // Asked again because the event just handled may have dismissed the popup.
  if (HasFocus()) ProcessOffer();
}

bool MenuLayerDailyRewardsPopup::OnMenuEvent(int code) {
  if (code == eClose)
    Dismiss();
  else if (code == eClaim)
    Claim();
  else if (code == eNoThanks)
    DeclineOffer();
  else if (code == eWatch && m_AdvertBoxOpen)
    AdvertisingManager::Instance().AttemptToShowAdvert(false);
  return code >= eClose && code <= eWatch;
}

void MenuLayerDailyRewardsPopup::Claim() {
  // Once there is an offer, the claim button acts as a refusal, so it can't pay past the offer or
  // pay twice.
  if (m_AdvertBoxOpen || m_AdvertBoxUsed) return DeclineOffer();
  if (!AdvertisingManager::Instance().AreRewardedAdvertsAvailable()) return AwardPrize();
  playOnce(GetOfferPlayer(), "AdvertIn");
  m_AdvertBoxOpen = true;
}

void MenuLayerDailyRewardsPopup::DeclineOffer() {
  // A press while the box is still sliding in is ignored, so a quick double click on claim does
  // not refuse the offer unseen.
  if (m_AdvertBoxOpen && GetOfferPlayer().Finished()) m_AdvertBoxUsed = true;
}

// An answered offer slides out first, and the gift is paid when it has gone.
void MenuLayerDailyRewardsPopup::ProcessOffer() {
  // Waits for either slide to end, which is what delays the payment until the box has gone.
  if (!GetOfferPlayer().Finished()) return;
  if (AdvertisingManager& adverts = AdvertisingManager::Instance();
      m_AdvertBoxOpen && adverts.GetNumUnclaimedRewards() > 0) {
    // Cleared so that the same advert can't double another prize. Several unclaimed rewards still
    // double this one just once.
    adverts.ResetUnclaimedRewards();
    m_AdvertBoxUsed = m_AdvertAwardToApply = true;
  }
  if (!m_AdvertBoxUsed) return;
  // Runs in two passes: the first finds the box open, marks it closed and starts the slide; a
  // later one, after the slide, finds it closed and pays.
  if (std::exchange(m_AdvertBoxOpen, false))
    playOnce(GetOfferPlayer(), "AdvertOut");
  else
    AwardPrize();
}

// ---- paying ----

void MenuLayerDailyRewardsPopup::AwardPrize() {
  Dismiss();
  AudioManager::Instance().PlaySFX("SFX_PositiveSmall");
  PlayBurst();

  AnalyticsEvent event("dailyRewardClaimed");
  event.SetParameter("dailyRewardDay", std::to_string(DailyRewardsManager::Instance().GetRewardDay()));
  event.SetParameter("adWatched", m_AdvertAwardToApply);
  Analytics::Instance().RecordEvent(event);

  // A single villager, crate or coin needs no number.
  if (const int count = PayPrize(); count > 1) m_ClaimedRewardCountText->SetText(std::to_string(count));
  DailyRewardsManager::Instance().OnDailyRewardSeen();
}

// The gift flies to the middle of the screen meanwhile. Stars and confetti stay where they were thrown, but the rays
// and the glow have no speed of their own and must move with the gift.
void MenuLayerDailyRewardsPopup::PlayBurst() {
  m_ParticleSystem->LoadSystem("2DVFX/LevelUpExplosion");
  for (const auto& emitter : m_ParticleSystem->GetEmitters())
    if (emitter->m_MaxStartSpeed == 0) emitter->m_WorldSpaceParticles = false;
  m_ParticleSystem->Trigger();
}

// Returns the number of villagers, crates, coins or pearls that the player got.
int MenuLayerDailyRewardsPopup::PayPrize() {
  const int times = m_AdvertAwardToApply ? 2 : 1;
  Economy& economy = Economy::Instance();
  // People are added to the unclaimed rewards, not to the village. The exchange sets the count to
  // 0, so they can't be added twice.
  if (const int people = std::exchange(m_PeopleToAward, 0) * times; people > 0) {
    economy.SetUnclaimedPeopleRewards(economy.UnclaimedPeopleRewards() + people);
    return people;
  }
  if (!m_Prize) return 0;
  DailyRewardsManager::Instance().OnClaimDailyReward(*m_Prize, m_AdvertAwardToApply);
  // A crate is no amount of coins or pearls, so the bundle below is skipped. The count is 1, or 2
  // after an advert.
  if (givesCrate(*m_Prize)) return times;

  ResourceBundle gift;
  gift.m_Coins = m_Prize->GetCoins() * times;
  gift.m_Premium = m_Prize->GetPremium() * times;
  economy.AwardResources(gift, false);
  // A prize of 50 coins without pearls, doubled, gives 100 and 0, so 100 is returned.
  return std::max(gift.m_Coins, gift.m_Premium);
}

void MenuLayerDailyRewardsPopup::Dismiss() { removePopup(Popup::DailyRewards); }
