#include "screens/shop/MenuLayerIAP.h"

#include <algorithm>
#include <cstdio>
#include <string>

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/Economy.h"
#include "engine/base/Clock.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "screens/popups/PopupData.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/purchases/IAPDatabase.h"
#include "services/purchases/IAPManager.h"

bool MenuLayerIAP::Instance() {
  const bool isInstanced = MenuLayerShop::Instance();
  for (SVGEntity* card : FindCards("IAP#")) {
    SceneBinder(card).Get("IAP_Blurb").SetVisible(m_Items.empty());
    m_Items.emplace_back(*card);
    AddSparkle(*card);
  }
  EventManager::Instance().RegisterForEvent({this, &MenuLayerIAP::OnPurchaseSuccess},
                                            GameEvents::GAME_EVENT_IAP_SUCCESS);
  return isInstanced;
}

// ---- entering ----

void MenuLayerIAP::EnterPage() {
  AdvertisingManager::Instance().PollOfferWallRewards(false);
  IAPManager& purchases = IAPManager::Instance();
  m_IsStoreAvailable = !GameConfig::IAP_ENABLED || purchases.IsInitialized();
  m_ShouldClose = false;
  SetInAnimation(m_IsStoreAvailable ? "In" : "");
  SetOutAnimation(m_IsStoreAvailable ? "Out" : "");
  MenuLayerShop::EnterPage();  // before the cards are filled, because it shows every button, and they are buttons
  if (m_Root) m_Root->SetVisible(m_IsStoreAvailable);

  if (!m_IsStoreAvailable) {
    ShowUnavailableNotice();
  } else {
    if (GameConfig::IAP_ENABLED)
      AttachStoreProducts();
    else if (!FindItem(0))
      ShowConnectingPopup();
    RefreshItems();
  }
  purchases.GenerateIAPCrate(true);
  QueuePops();
}

void MenuLayerIAP::AttachStoreProducts() {
  IAPDatabase& table = IAPDatabase::Instance();
  for (const std::string& id : table.GetProductIds())
    if (auto product = IAPManager::Instance().GetProductById(id)) table.GetProductData(id)->m_Product = product;
}

void MenuLayerIAP::RefreshItems() {
  IAPDatabase& table = IAPDatabase::Instance();
  const std::vector<std::string>& ids = table.GetProductIds();
  for (size_t i = 0; i < m_Items.size(); i++)
    m_Items[i].SetProductData(i < ids.size() ? table.GetProductData(ids[i]) : nullptr);
}

// The cards appear from first to last, and then their stamps from last to first.
void MenuLayerIAP::QueuePops() {
  constexpr float kPauseBeforeStamps = .2f, kSecondsBetweenStamps = .075f;
  ClearScalePopEntryQueue();
  const size_t count = m_Items.size();
  for (size_t i = 0; i < count; i++) QueueCardPop(m_Items[i].GetRoot(), i, false);
  for (size_t i = 0; i < count; i++) {
    const float delay =
        kPauseBeforeStamps + kSecondsBetweenCards * float(count) + kSecondsBetweenStamps * float(count - 1 - i);
    QueueScalePopEntry(&m_Items[i].GetStamp(), Vector2(0), Vector2(1), delay, false, kPopSeconds);
  }
}

void MenuLayerIAP::ShowUnavailableNotice() {
  if (IAPManager::IsStorePresent())
    queueNotice("ServiceUnavailable_Title", "StoreUnavailable", OnStoreUnavailable);
  else
    queueNotice("UI_PearlShop", "StoreAbsent", OnStoreUnavailable);
}

void MenuLayerIAP::OnStoreUnavailable() { returnToIsland(); }

// ---- the frame ----

void MenuLayerIAP::Process() {
  MenuLayerShop::Process();
  if (!HasFocus()) return;
  // The notice can also be closed with the back key, and there is nothing behind it.
  const bool isNoticeGone = !m_IsStoreAvailable && !MenuRoot::Instance()->IsPopupQueued();
  if (isNoticeGone || (m_ShouldClose && !IsPremiumFlying())) returnToIsland();
  HandleMenuEvent();
}

// While the store closes, its codes are discarded. Left in the mailbox, one would buy something at the next visit.
bool MenuLayerIAP::OnMenuEvent(int code) {
  if (code == eExit) {
    if (!m_ShouldClose) returnToIsland();
  } else if (code >= eIap0 && code <= eIap5) {
    if (const IAPItem* item = FindItem(code - eIap0); item && !m_ShouldClose) Buy(*item);
  } else if (code >= eIap0Blurb && code <= eIap5Blurb) {
    if (const IAPItem* item = FindItem(code - eIap0Blurb); item && !m_ShouldClose) ShowDetails(*item);
  } else {
    return false;
  }
  return true;
}

const IAPItem* MenuLayerIAP::FindItem(int slot) const {
  return size_t(slot) < m_Items.size() && m_Items[size_t(slot)].HasValidProduct() ? &m_Items[size_t(slot)] : nullptr;
}

void MenuLayerIAP::Buy(const IAPItem& item) {
  m_Product = &item.Product();
  s_LastPressedButtonLocation = Vector2(item.GetRoot().GetWorldPosition());
  Economy::Instance().SetExtraIAPPercentFree(m_Product->m_ProductId, item.GetBonusOfferPercent());
  if (GameConfig::IAP_ENABLED)
    IAPManager::Instance().PurchaseById(m_Product->m_ProductId);
  else
    AskToConfirmPurchase();
}

void MenuLayerIAP::ShowDetails(const IAPItem& item) {
  m_Product = &item.Product();
  PopupData details(m_Product->GetTitle(), m_Product->GetDescription());
  details.m_TitleFontSize = 65;
  details.AddOption("OK");
  queuePopup(std::move(details));
}

// ---- the developer's store ----

static std::string connectingMessage(float secondsLeft) {
  char text[48];
  std::snprintf(text, sizeof text, "Connecting to store... %.2f", double(std::max(secondsLeft, 0.f)));
  return text;
}

void MenuLayerIAP::ShowConnectingPopup() {
  if (m_Root) m_Root->SetOpacity(0);
  m_FakeIAPTimer = .75f;
  PopupData popup("", connectingMessage(m_FakeIAPTimer));
  popup.m_UpdateCallback = [this](PopupData& shown) { FetchDataUpdate(shown); };
  popup.AddOption("Cancel", FetchDataCancel);
  queuePopup(std::move(popup));
}

void MenuLayerIAP::FetchDataUpdate(PopupData& popup) {
  m_FakeIAPTimer -= Clock::GetDelta();
  if (m_FakeIAPTimer <= 0) {
    RefreshItems();
    popup.m_ForceClosed = true;
  }
  popup.m_Message = connectingMessage(m_FakeIAPTimer);
}

void MenuLayerIAP::FetchDataCancel(PopupData&) { returnToIsland(); }

void MenuLayerIAP::AskToConfirmPurchase() {
  queueQuestion("Confirm Purchase", "Buy " + m_Product->GetTitle() + " for " + m_Product->GetPrice() + "?",
                {{"Cancel"}, {"Confirm", [this](PopupData&) { ConfirmPurchase(); }}});
}

void MenuLayerIAP::ConfirmPurchase() {
  Economy::Instance().AwardPurchase(m_Product);
  queueNotice("", "Congratulations, Purchase Confirmed!", [this] { OnPurchaseSuccess(); });
}
