/*
 * Sells the end of a running task for pearls or an advert. SetData parks the task in a static
 * slot, EnterPage moves it into the popup, and Process then asks the task's own callback how long
 * it has left. While time remains, the price is kept current and the buttons are handled. Both
 * ways of paying end in TriggerConfirmation, which finishes the task, records the event and closes
 * the popup.
 */
#include "screens/popups/MenuLayerSpeedUpPopup.h"

#include <utility>

#include "Kiv/Menus/MenuPage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/Economy.h"
#include "hud/widgets/Amounts.h"
#include "screens/Pages.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/AnalyticsEvent.h"

void MenuLayerSpeedUpPopup::SetData(SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeftUpdate,
                                    std::string messageLocTag) {
  s_NextTask = {std::move(callback), std::move(timeLeftUpdate), std::move(messageLocTag)};
}

bool MenuLayerSpeedUpPopup::Instance() {
  const bool isInstanced = MenuLayerPaymentPopup::Instance();
  BindButtons("SpeedUpButton");
  Bind(m_Body, "Body");
  Bind(m_ButtonText, "SpeedUpLabel");
  Bind(m_timeLeftText, "timeLeftText");
  Bind(m_PremiumCostText, "PremiumCost");
  m_ButtonText->SetTextBoxType(SVGTextBox_Fit);
  Scene().Get<SVGText>("AdvertButtonLabel").SetTextBoxType(SVGTextBox_Fit);
  return isInstanced;
}

void MenuLayerSpeedUpPopup::EnterPage() {
  MenuLayerPaymentPopup::EnterPage();
  // The exchange empties the slot, so a task serves one opening only.
  m_Task = std::exchange(s_NextTask, {});
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_OPEN_SPEEDUP);
  // Forgets the last opening's price, so that UpdatePrice fills the labels even when the new price
  // is the same.
  m_Cost = -1;
  m_Body->SetTextTag(m_Task.m_MessageLocTag);
}

void MenuLayerSpeedUpPopup::Process() {
  MenuLayerPaymentPopup::Process();
  // A popup that opens over this one hides it. Without the focus it shows only while it animates out.
  SetVisible(HasFocus() || GetCurrentPage()->GetLastMessageBoxName() == GetName());
  if (!IsListening()) return;

  // The time comes first, because the task may have ended or its building may have gone while an advert played.
  const bool hasWatchedAdvert = ClaimAdvertReward();
  const int secondsLeft = GetSecondsLeft();
  // An empty task ends here too, since GetSecondsLeft returns 0 without a time callback.
  if (secondsLeft <= 0 || !m_Task.m_Confirm) return Dismiss();
  if (hasWatchedAdvert) return TriggerConfirmation(true);
  UpdatePrice(secondsLeft);
  HandleMenuEvent();
}

void MenuLayerSpeedUpPopup::UpdatePrice(int secondsLeft) {
  showDuration(*m_timeLeftText, secondsLeft);
  const int price = Economy::Instance().ConvertTimeToPremium(secondsLeft);
  // The exchange stores the new price and returns the old one, so the labels and the advert option
  // are touched only on a change: 12 after 12 returns here, 11 after 12 goes on.
  if (std::exchange(m_Cost, price) == price) return;
  m_ButtonText->SetText(payWithPremiumLabel(price));
  m_PremiumCostText->SetNumber(price, SVGTextNumberFormat_Separated);
  SetAdvertOption(AdvertisingManager::Instance().CanAdvertBeUsedToSpeedUp(price));
}

bool MenuLayerSpeedUpPopup::OnMenuEvent(int code) {
  if (code == eExit)
    Dismiss();
  else if (code == eConfirm)
    Pay();
  else if (code == eAdvert)
    ShowAdvert();
  else
    return false;
  return true;
}

void MenuLayerSpeedUpPopup::Pay() {
  Economy& economy = Economy::Instance();
  // A balance equal to the price is enough. A smaller one opens the IAP page and leaves the task
  // running.
  if (economy.Premium() < m_Cost) return startPage(Page::IAP);
  economy.SetPremium(economy.Premium() - m_Cost);
  TriggerConfirmation(false);
}

void MenuLayerSpeedUpPopup::TriggerConfirmation(bool advert) {
  m_Task.m_Confirm();
  AnalyticsEvent event = MakeSkipEvent(m_Task.m_MessageLocTag, advert, m_Cost);
  event.SetParameter("timeToComplete", GetSecondsLeft());
  Analytics::Instance().RecordEvent(event);
  Dismiss();
}

void MenuLayerSpeedUpPopup::Dismiss() { removePopup(Popup::SpeedUp); }
