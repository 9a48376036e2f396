/*
 * Holds what the popups with a pearl price share: placing the pay and advert buttons, starting an
 * advert and collecting its reward. EnterPage discards old rewards, ShowAdvert notes that an
 * advert has started, and ClaimAdvertReward reports the reward once, after which the derived popup
 * completes its purchase.
 */
#include "screens/popups/MenuLayerPaymentPopup.h"

#include "Kiv/Menus/MenuHost.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/AnalyticsEvent.h"

void MenuLayerPaymentPopup::BindButtons(std::string_view payButton) {
  Bind(m_SpeedUpButton, payButton);
  Bind(m_AdvertButton, "AdvertButton");
}

void MenuLayerPaymentPopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  AdvertisingManager::Instance().ResetUnclaimedRewards();  // an advert watched elsewhere is no payment here
  m_HasStartedAdvert = false;
}

void MenuLayerPaymentPopup::Process() {
  MenuLayerMessageBox::Process();
  if (HasFocus()) MenuHost::Get().holdTouch();
}

void MenuLayerPaymentPopup::SetAdvertOption(bool isEnabled) {
  m_AdvertOptionEnabled = isEnabled;
  m_AdvertButton->SetVisible(isEnabled);
  // The pay button mirrors the advert button: with the advert at x = 120 it moves to -120.
  m_SpeedUpButton->SetPositionX(isEnabled ? -m_AdvertButton->GetPosition().x : 0);
}

bool MenuLayerPaymentPopup::IsListening() const {
  return HasFocus() && !AdvertisingManager::Instance().IsShowingAdvert();
}

void MenuLayerPaymentPopup::ShowAdvert() {
  // The flag is set only when the advert really started, so a failed attempt leaves no claim to a
  // reward.
  if (m_AdvertOptionEnabled && AdvertisingManager::Instance().AttemptToShowAdvert(true, 0)) m_HasStartedAdvert = true;
}

bool MenuLayerPaymentPopup::ClaimAdvertReward() {
  AdvertisingManager& adverts = AdvertisingManager::Instance();
  // A reward counts if the offer stands or an advert was started from here. Resetting clears the
  // whole count, so several rewards still pay only once.
  if (!(m_AdvertOptionEnabled || m_HasStartedAdvert) || adverts.GetNumUnclaimedRewards() <= 0) return false;
  adverts.ResetUnclaimedRewards();
  return true;
}

AnalyticsEvent MenuLayerPaymentPopup::MakeSkipEvent(const std::string& action, bool adWatched, int price) {
  AnalyticsEvent event("actionSkipped");
  event.SetParameter("action", action);
  event.SetParameter("adWatched", adWatched);
  event.SetParameter("premiumCurrencyCost", price);
  return event;
}
