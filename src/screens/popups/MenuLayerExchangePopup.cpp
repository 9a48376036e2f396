/*
 * Turns a purchase the player cannot afford into a price in pearls, and pays it. SetData parks the
 * purchase in a static slot, EnterPage moves it into the popup, and UpdateItems compares its costs
 * with what the player owns to fill the rows and the total. Process then waits for a watched
 * advert or a button. PerformConversion spends the payment and hands the success callback on,
 * while leaving in another way runs the cancel callback from ExitPage.
 */
#include "screens/popups/MenuLayerExchangePopup.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "hud/widgets/Amounts.h"
#include "screens/Pages.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/AnalyticsEvent.h"

static int countFreeVillagers() { return GameWorld::GetInstance()->GetPeopleManager().GetAvailablePeopleCount(); }

// ---- one row ----

void MenuLayerExchangePopup::ExchangeResource::Bind(const SceneBinder& scene, const std::string& name) {
  scene.Bind(m_Title, name + "_Title");
  scene.Bind(m_Quantity, name + "_Count");
  scene.Bind(m_Cost, name + "_Cost");
  scene.Bind(m_Icon, name + "_Icon");
  scene.Bind(m_CurrencyIcon, name + "_PCIcon");
  scene.Bind(m_SmallFrame, name + "_SmallFrame");
  scene.Bind(m_LargeFrame, name + "_LargeFrame");
  m_Title->SetTextBoxType(SVGTextBox_Fit);
}

// The row counts as taken from here on, because AddRow looks for the first row that is not
// enabled.
void MenuLayerExchangePopup::ExchangeResource::Show(const std::string& item, int quantity, int premiumCost) {
  Economy::Instance().SetResourceIcon(*m_Icon, item);
  m_Title->SetTextTag(item);
  m_Quantity->SetNumber(quantity, SVGTextNumberFormat_Separated);
  m_Cost->SetNumber(premiumCost, SVGTextNumberFormat_Separated);
  SetEnabaled(true);
}

void MenuLayerExchangePopup::ExchangeResource::SetEnabaled(bool enabled) {
  m_IsEnabled = enabled;
  // The list type is spelled out because the parts are a mix of SVGText and SVGImage pointers,
  // from which no common type can be deduced.
  for (SVGEntity* part : std::initializer_list<SVGEntity*>{m_Title, m_Quantity, m_Icon, m_Cost, m_CurrencyIcon})
    part->SetVisible(enabled);
  for (SVGEntity* frame : {m_SmallFrame, m_LargeFrame}) frame->SetOpacity(enabled ? .4f : .2f);
}

// ---- opening and closing ----

void MenuLayerExchangePopup::SetData(std::shared_ptr<const ResourceBundle> costs, SpendResourcesDelegate onConversion,
                                     SpendResourcesDelegate onCancel) {
  // A second call before the popup opens overwrites the first purchase, callbacks included.
  s_NextPurchase = {std::move(costs), std::move(onConversion), std::move(onCancel)};
}

bool MenuLayerExchangePopup::Instance() {
  const bool isInstanced = MenuLayerPaymentPopup::Instance();
  for (int i = 0; ExchangeResource & row : m_Items) row.Bind(Scene(), numbered("Item#", i++));
  BindButtons("Exchange_Null");
  Bind(m_TotalCost, "Item6_Cost");
  Bind(m_Exchange, "Exchange");
  SetAutoFontSize(*m_Exchange, Scene().Get("Large_Lozenge_Button"), .85f);
  SetAutoFontSize(Scene().Get<SVGText>("Exchange_Copy"), Scene().Get("Large_Lozenge_Button_Copy"), .85f);
  Scene().Get<SVGText>("ResourceExchange_Explanation").SetTextBoxType(SVGTextBox_Fit);
  return isInstanced;
}

void MenuLayerExchangePopup::EnterPage() {
  MenuLayerPaymentPopup::EnterPage();
  // Emptying the static slot keeps a later opening from picking up the same purchase again.
  m_Purchase = std::exchange(s_NextPurchase, {});
  Kiv::Debug::Assert(GetCosts(), "Costs cannot be null. Did you call SetCost?");
  // Without costs the popup stays empty, and Process removes it as soon as it is listening.
  if (!GetCosts()) return;
  UpdateItems();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_OPEN_MISSING_MATERIALS);
}

// This is asked again while the other layers of a page leave. Clearing the purchase first makes it cancel only once.
bool MenuLayerExchangePopup::ExitPage(eMenuAction action) {
  // If the base refuses to leave, the purchase stays in place and the popup can still be paid.
  if (!MenuLayerPaymentPopup::ExitPage(action)) return false;
  // The callback runs from a local copy, so GetCosts is already null while it runs. After a
  // payment there is no cancel callback left, and this step only clears the purchase.
  if (const Purchase purchase = std::exchange(m_Purchase, {}); purchase.m_OnCancel) purchase.m_OnCancel();
  return true;
}

// ---- the price ----

void MenuLayerExchangePopup::UpdateItems() {
  if (!GetCosts()) return;
  const ResourceBundle& costs = *GetCosts();
  const Economy& economy = Economy::Instance();
  // The sum and the rows are rebuilt from nothing, so the method can be called repeatedly. Rows
  // left enabled would look occupied to AddRow.
  m_TotalPremium = 0;
  for (ExchangeResource& row : m_Items) row.SetEnabaled(false);

  // Only a positive difference is a shortfall: with a cost of 500 coins and 300 in hand, 200 are
  // missing and only those are priced.
  if (const int missing = costs.m_Coins - economy.Coins(); missing > 0)
    AddShortfall("Coins", missing, economy.CoinsToPremium(missing));
  if (const int missing = costs.m_People - countFreeVillagers(); missing > 0) {
    const float each = SettingsDatabase::Instance().GetFloatSetting("PERSON_TO_PREMIUM");
    // Rounded up, so that a fraction of a pearl is charged as a whole one. At a rate of 0.5, three
    // missing villagers cost 1.5 and are priced at 2.
    AddShortfall("People", missing, int(std::ceil(float(missing) * each)));
  }
  for (const auto& [id, amount] : costs.m_Resources)
    if (const int missing = amount - economy.GetResourceAmount(id); missing > 0 && !id.empty())
      AddShortfall(id, missing, economy.GetPremiumCostForResource(id, missing));
  if (GetOwnPremium() > 0) AddRow("Premium", GetOwnPremium(), GetOwnPremium());  // so that the rows add up

  // The purchase's own pearls are not part of m_TotalPremium; GetPremiumDue adds them. Shortfalls
  // of 20 and 15 with 10 own pearls give 45, and adding the own pearls to the sum as well would
  // charge them twice.
  m_Exchange->SetText(payWithPremiumLabel(GetPremiumDue()));
  m_TotalCost->SetNumber(GetPremiumDue(), SVGTextNumberFormat_Separated);
  // An advert replaces only the price of the shortfalls, so it is offered only to a player who can
  // pay the purchase's own pearls. The advert rules judge the shortfall price alone.
  SetAdvertOption(economy.Premium() >= GetOwnPremium() &&
                  AdvertisingManager::Instance().CanAdvertBeUsedToSpeedUp(m_TotalPremium));
}

bool MenuLayerExchangePopup::AddRow(const std::string& item, int quantity, int premiumCost) {
  // Rows fill from the top, in the order in which UpdateItems adds them: coins, people, resources,
  // then the purchase's own pearls.
  const auto row = std::ranges::find(m_Items, false, &ExchangeResource::IsEnabaled);
  if (row != m_Items.end()) row->Show(item, quantity, premiumCost);
  return row != m_Items.end();
}

void MenuLayerExchangePopup::AddShortfall(const std::string& item, int missing, int premiumCost) {
  if (AddRow(item, missing, premiumCost))
    m_TotalPremium += premiumCost;
  else
    Kiv::Debug::LogError("Too many items to exchange, player will not be offered ", item);
}

// Dereferences the costs, so it and GetPremiumDue may be called only while a purchase is held. A
// negative pearl cost counts as zero.
int MenuLayerExchangePopup::GetOwnPremium() const { return std::max(GetCosts()->m_Premium, 0); }

// ---- paying ----

void MenuLayerExchangePopup::Process() {
  MenuLayerPaymentPopup::Process();
  if (!IsListening()) return;
  if (!GetCosts()) return removePopup(Popup::Exchange);
  // The advert reward is looked at before the buttons. When there is one, the waiting menu event
  // is dropped, so that a press from the same frame cannot act on a purchase that is already being
  // paid.
  if (!ClaimAdvertReward()) return HandleMenuEvent();
  clearMenuEvent();
  PerformConversion(true);
}

bool MenuLayerExchangePopup::OnMenuEvent(int code) {
  if (code == eExit) {
    removePopup(Popup::Exchange);
  } else if (code == eExchange && Economy::Instance().Premium() < GetPremiumDue()) {
    startPage(Page::IAP);
    removePopup(Popup::Exchange);
  } else if (code == eExchange) {
    PerformConversion(false);
  } else if (code == eAdvert) {
    ShowAdvert();
  } else {
    return false;
  }
  return true;
}

// An advert waives the price of what is missing, but not the pearls of the purchase itself.
void MenuLayerExchangePopup::PerformConversion(bool fromAdvert) {
  Economy& economy = Economy::Instance();
  const ResourceBundle& costs = *GetCosts();
  // The event carries the shortfall price even when an advert paid for it; the adWatched parameter
  // tells the two apart.
  AnalyticsEvent event = MakeSkipEvent("ExchangePremium", fromAdvert, m_TotalPremium);
  event.AddResources(costs);
  Analytics::Instance().RecordEvent(event);

  const auto payment = std::make_shared<ResourceBundle>();
  // Each item is paid up to what the player has, and the pearls stand for the rest. For a cost of
  // 500 coins with 300 in hand, the payment holds 300 coins plus the price of the missing 200.
  payment->m_Coins = std::min(costs.m_Coins, economy.Coins());
  payment->m_People = std::min(costs.m_People, countFreeVillagers());
  payment->m_Premium = fromAdvert ? GetOwnPremium() : GetPremiumDue();
  for (const auto& [id, amount] : costs.m_Resources)
    payment->SetResource(id, std::min(amount, economy.GetResourceAmount(id)));

  // This has to happen before the popup is removed, or ExitPage would report a paid purchase as
  // cancelled. The success callback is moved out, so the popup keeps no copy of it.
  m_Purchase.m_OnCancel = nullptr;
  economy.SpendResources(payment, std::exchange(m_Purchase.m_OnConversion, {}));
  removePopup(Popup::Exchange);
}
