#include "screens/shop/MenuLayerCoinStore.h"

#include <string>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "hud/widgets/Amounts.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "screens/shared/MenuLayerParticles.h"
#include "screens/shop/PearlShortage.h"
#include "services/purchases/CoinPackDatabase.h"

bool MenuLayerCoinStore::Instance() {
  const bool isInstanced = MenuLayerShop::Instance();
  for (SVGEntity* card : FindCards("Pack#")) {
    const SceneBinder parts(card);
    PackItem& item = m_Items.emplace_back();
    item.m_Root = card;
    parts.Bind(item.m_Title, "Title");
    parts.Bind(item.m_Price, "Price");
    parts.Bind(item.m_Banner, "OfferBanner");
    parts.Bind(item.m_BannerText, "BannerText");
    item.m_BannerText->SetTextBoxType(SVGTextBox_Fit);
    AddSparkle(*card);
  }
  return isInstanced;
}

void MenuLayerCoinStore::EnterPage() {
  MenuLayerShop::EnterPage();  // first, because it shows every button, and the cards are buttons
  RefreshItems();
  ClearScalePopEntryQueue();
  for (size_t i = 0; i < m_Items.size(); i++) QueueCardPop(*m_Items[i].m_Root, i, i + 1 == m_Items.size());
}

void MenuLayerCoinStore::RefreshItems() {
  const std::vector<CoinPackData>& packs = CoinPackDatabase::Instance().GetProductData();
  for (size_t i = 0; i < m_Items.size(); i++) m_Items[i].Show(i < packs.size() ? &packs[i] : nullptr);
}

void MenuLayerCoinStore::PackItem::Show(const CoinPackData* pack) {
  m_Root->SetVisible(pack != nullptr);
  if (!pack) return;
  m_Title->SetText(phraseWith("CoinAmount", {writeAmount(pack->m_NumCoins)}));
  m_Price->SetText(writeAmount(pack->m_PremiumCost));
  m_Banner->SetVisible(!pack->m_BonusTag.empty());
  if (!pack->m_BonusTag.empty())
    m_BannerText->SetText(phraseWith(pack->m_BonusTag, {std::to_string(pack->m_BonusPercent)}));
  m_PremiumCost = pack->m_PremiumCost;
  m_CoinReward = pack->m_NumCoins;
}

void MenuLayerCoinStore::Process() {
  MenuLayerShop::Process();
  HandleMenuEvent();
}

bool MenuLayerCoinStore::OnMenuEvent(int code) {
  if (code == eExit) {
    returnToIsland();
    return true;
  }
  if (code < eIap0 || code > eIap5) return false;
  if (MenuControllers::WasPressedAgain()) return true;
  if (const size_t slot = size_t(code - eIap0); slot < m_Items.size() && m_Items[slot].m_CoinReward > 0)
    Buy(m_Items[slot]);
  return true;
}

void MenuLayerCoinStore::Buy(const PackItem& item) {
  constexpr float kSpread = 75;  // scene units
  Economy& economy = Economy::Instance();
  if (economy.Premium() < item.m_PremiumCost) return GoToStorePopup();
  economy.SetPremium(economy.Premium() - item.m_PremiumCost);
  if (MenuLayerParticles* particles = MenuLayerParticles::GetInstance())
    particles->AwardCoins(item.m_CoinReward, Vector2(item.m_Root->GetWorldPosition()), kSpread);
  else
    economy.SetCoins(toInt(double(economy.Coins()) + item.m_CoinReward));
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
}

void MenuLayerCoinStore::GoToStorePopup() { offerPearlStore(); }
