// Purchases, crates and the cycle of special offers.
#include <utility>

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PopupGate.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "screens/Pages.h"
#include "screens/shared/MenuLayerParticles.h"
#include "screens/shop/MenuLayerIAP.h"
#include "screens/shop/MenuLayerIAPCratePopup.h"
#include "services/purchases/IAPManager.h"
#include "services/purchases/IAPProductData.h"
#include "services/purchases/OffersDatabase.h"

// Returns false without a world, as well as when the forced save itself reports failure.
static bool saveNow() {
  GameWorld* world = GameWorld::GetInstance();
  return world && world->ForceSaveNow();
}

// The store may answer only after the next start, so the offer is saved before the player pays.
void Economy::SetExtraIAPPercentFree(const std::string& productId, int percent) {
  // Indexing the map creates an entry of 0 for a product without one, and exchange returns the old
  // value. The game is therefore saved only when the percentage really changes.
  if (std::exchange(m_ExtraIAPPercentFree[productId], percent) != percent) saveNow();
}

bool Economy::AwardPurchase(const IAPProductData* purchase) {
  if (!purchase) return false;
  if (purchase->m_PremiumReward != 0) {
    // This is a reference into the map, so setting it to 0 below uses up the bonus and the next
    // purchase of the product starts without one. With 25 percent on a reward of 200, the bonus is
    // 50 and the player gets 250.
    int& bonusPercent = m_ExtraIAPPercentFree[purchase->m_ProductId];
    const int bonus = toInt(float(bonusPercent) / 100 * float(purchase->m_PremiumReward));
    bonusPercent = 0;
    const int amount = Sum(purchase->m_PremiumReward, bonus);
    if (MenuLayerParticles* flying = MenuLayerParticles::GetInstance())
      flying->AwardPremium(amount, MenuLayerIAP::GetLastPressedButtonPosition(), 75);
    else
      m_Premium = Sum(m_Premium, amount);
  } else {
    // A product without a premium reward delivers a crate. It is cleared from the manager once it
    // is queued here, so that a later purchase does not hand out the same crate again.
    AwardCrate(IAPManager::Instance().GetIAPCrate());
    IAPManager::Instance().ClearIAPCrate();
  }
  MenuLayerHUDBuildMenu::RequestRefreshCanBeBuiltNotifications();
  return saveNow();
}

void Economy::AwardCrate(std::shared_ptr<ResourceBundle> contents) {
  if (contents) m_UnclaimedIAPCrates.push_back(std::move(contents));
}

void Economy::ProcessUnclaimedPurchases() {
  MenuRoot* menus = MenuRoot::Instance();
  // When something blocks the popup, the crates stay in the list and a later call tries again.
  if (m_UnclaimedIAPCrates.empty() || !menus || *whatBlocksPopups({Page::HUD}) || !menus->GetMenuLayer(Popup::IAPCrate))
    return;
  // The crate stays at the front until the player has collected it. New crates are added at the
  // back, so the callback erases the one that was shown.
  MenuLayerIAPCratePopup::SetData(m_UnclaimedIAPCrates.front(), [this] { OnUnclaimedPurcahseCollected(); });
  menus->ShowPopup(Popup::IAPCrate);
}

void Economy::OnUnclaimedPurcahseCollected() {
  if (!m_UnclaimedIAPCrates.empty()) m_UnclaimedIAPCrates.erase(m_UnclaimedIAPCrates.begin());
  saveNow();
}

// ---- offers ----

void Economy::ProcessOffers() {
  const int today = int(GameClock::GetGameDay());
  if (today == m_GameDayLastOfferRefresh) return;
  if (m_CurrentOfferIndex < 0 || m_GameDayCurrentOfferEnds < today || m_GameDayCurrentOfferStarts < 0) AdvanceOffers();
  m_GameDayLastOfferRefresh = today;
}

void Economy::AdvanceOffers() {
  const auto& offers = OffersDatabase::Instance().GetOfferData();
  if (offers.empty()) {
    m_CurrentOfferIndex = -1;
    return;
  }
  const size_t next = size_t(m_CurrentOfferIndex) + 1;  // the first one after -1
  m_CurrentOfferIndex = next < offers.size() ? int(next) : 0;
  const auto& offer = offers[size_t(m_CurrentOfferIndex)];
  // The end day is exclusive. On day 10, a delay of 2 and 3 available days give a start of 12 and
  // an end of 15, so the offer runs on days 12, 13 and 14.
  m_GameDayCurrentOfferStarts = int(GameClock::GetGameDay()) + offer.m_DelayDays;
  m_GameDayCurrentOfferEnds = m_GameDayCurrentOfferStarts + offer.m_AvailableDays;
}

const OfferData* Economy::GetCurrentOffers() const {
  const auto& offers = OffersDatabase::Instance().GetOfferData();
  const int today = int(GameClock::GetGameDay());
  const bool isRunning = today >= m_GameDayCurrentOfferStarts && today < m_GameDayCurrentOfferEnds;
  const bool isListed = m_CurrentOfferIndex >= 0 && size_t(m_CurrentOfferIndex) < offers.size();
  return isRunning && isListed ? &offers[size_t(m_CurrentOfferIndex)] : nullptr;
}

int Economy::GetSecondsLeftOffers() const {
  constexpr int kDay = 86400;
  // Counts the full days after today, since the rest of today is added separately. With an end of
  // 15 on day 13, that is one full day, day 14.
  const int64_t days = int64_t(m_GameDayCurrentOfferEnds) - GameClock::GetGameDay() - 1;
  return toInt(double(GameClock::GetTimeLeftCurrentGameDay() + days * kDay));
}
