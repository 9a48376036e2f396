#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "hud/MenuLayerHUD.h"
#include "hud/widgets/Amounts.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/shop/MenuLayerIAP.h"
#include "screens/shop/MenuLayerIAPCratePopup.h"
#include "services/purchases/IAPDatabase.h"
#include "services/purchases/IAPManager.h"
#include "services/purchases/OfferData.h"

namespace {

using Shop = MenuLayerShop;
using Crate = MenuLayerIAPCratePopup;
constexpr int kPearlButton = MenuLayerHUD::eIAP, kCoinButton = MenuLayerHUD::eCoinStore;
constexpr int kOK = MenuLayerGenericPopup::eButtonOne, kYes = MenuLayerGenericPopup::eButtonTwo;

Economy& economy() { return Economy::Instance(); }

bool screenMentions(std::string_view words) {
  return std::ranges::any_of(Screen::ReadAll(), [&](const std::string& text) { return text.find(words) != text.npos; });
}

int slotOf(std::string_view productId) {
  const auto& ids = IAPDatabase::Instance().GetProductIds();
  return int(std::ranges::find(ids, productId) - ids.begin());
}

std::string partOf(std::string_view productId, const std::string& part) {
  return "IAP" + std::to_string(slotOf(productId)) + "/" + part;
}

class Shopper : public Player {
 protected:
  void Open(int hudButton, const char* page) {
    Press(hudButton);
    EXPECT_TRUE(WaitForPage(page));
    Pass(1);
  }
  void OpenStore() { Open(kPearlButton, Page::IAP); }
  void Buy(std::string_view productId) { Press(Shop::eIap0 + slotOf(productId)); }
};

class PearlStore : public Shopper {
 protected:
  // Returns the crate's contents.
  ResourceBundle BuyCrate() {
    OpenStore();
    const ResourceBundle contents = *IAPManager::Instance().GetIAPCrate();
    EXPECT_FALSE(contents.m_Resources.IsEmpty());
    Buy("BuildersCrate");
    EXPECT_TRUE(WaitForPopup(Popup::IAPCrate));
    return contents;
  }
  static int CountOwned(const ResourceBundle& kinds) {
    int count = economy().Premium();
    for (const auto& [id, amount] : kinds.m_Resources) count += economy().GetResourceAmount(id);
    return count;
  }
  static int CountItems(const ResourceBundle& bundle) {
    int count = bundle.m_Premium;
    for (const auto& [id, amount] : bundle.m_Resources) count += amount;
    return count;
  }

  FakeServices m_services;
};

using NoStore = Shopper;
using CoinStore = Shopper;

TEST_F(PearlStore, APackArrivesOnceAlthoughTheStoreReportsItTwice) {
  const int pearls = economy().Premium();
  OpenStore();
  Screenshot("store");
  EXPECT_EQ(Screen::Read(partOf("Premium2", "IAP_Price")), "£4.99");
  EXPECT_EQ(Screen::Read(partOf("Premium2", "IAP_Title")), "A Bowl of Pearls");
  EXPECT_EQ(Screen::Read(partOf("Premium5", "IAPSaleBadge")), "Save 26%");

  m_services.store.answer = FakeAnswer::eSucceedTwice;
  Buy("Premium2");
  Buy("Premium5");  // the store is closing: this tap buys nothing, now or at the next visit
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(economy().Premium(), pearls + 130);

  OpenStore();
  Press(Shop::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(economy().Premium(), pearls + 130);
}

TEST_F(PearlStore, FlyingPearlsSurviveTheBackKeyAPopupAndAnExit) {
  const int pearls = economy().Premium();
  OpenStore();
  Buy("Premium1");
  PressBack();
  queueNotice("", "OK");
  ASSERT_TRUE(WaitUntil([] { return isOnPage(Page::HUD); }));
  Settle();
  EXPECT_TRUE(WaitUntil([&] { return economy().Premium() == pearls + 50; }));

  OpenStore();
  Buy("Premium1");
  ASSERT_TRUE(Restart());
  EXPECT_EQ(economy().Premium(), pearls + 100);
}

TEST_F(PearlStore, ARefusedPurchaseLeavesTheStoreAsItWas) {
  ExpectError("Purchased FAILED");
  const int pearls = economy().Premium();
  OpenStore();
  for (const FakeAnswer answer : {FakeAnswer::eFail, FakeAnswer::eCancel}) {
    m_services.store.answer = answer;
    Buy("Premium1");
    Pass(3);
    EXPECT_TRUE(isOnPage(Page::IAP));
  }
  EXPECT_FALSE(Screen::FindButton(MenuLayerIAP::eIap0Blurb + 1));
  Press(MenuLayerIAP::eIap0Blurb);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_TRUE(screenMentions("Just what your next building needs."));
  Press(kOK);
  ASSERT_TRUE(WaitForPage(Page::IAP));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(economy().Premium(), pearls);
}

TEST_F(PearlStore, AnOfferGivesWhatItsStampPromises) {
  for (int day = 0; day < 10 && !economy().GetCurrentOffers(); day++) Skip(86400);
  Settle();
  const int pearls = economy().Premium();
  OpenStore();
  Screenshot("store-offer");
  EXPECT_EQ(Screen::Read(partOf("Premium2", "IAPSaleBadge")), "20% more");
  EXPECT_FALSE(Screen::Shows(partOf("Premium5", "IAP_SALE")));
  // The game is killed while the player pays. The store delivers at the next start, when the offer may be over.
  ASSERT_TRUE(RestartAfterKill([this] {
    m_services.store.isHoldingAnswers = true;
    Buy("Premium2");
    Pass(1);
  }));
  Settle();
  m_services.store.Deliver({*IAPManager::Instance().GetProductById("Premium2"), "paid before the end"});
  EXPECT_TRUE(WaitUntil([&] { return economy().Premium() == pearls + 156; }));

  OpenStore();
  Buy("Premium2");
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(economy().Premium(), pearls + 312);
}

TEST_F(PearlStore, ACrateIsOpenedAndCollected) {
  const ResourceBundle contents = BuyCrate();
  const int before = CountOwned(contents);
  Screenshot("crate-closed");
  Press(Crate::eCrate);
  Pass(2);
  Screenshot("crate-open");
  EXPECT_TRUE(Screen::Shows("Slot01_NULL"));
  Press(Crate::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(CountOwned(contents), before + CountItems(contents));

  BuyCrate();
  Screenshot("crate-second");
  EXPECT_FALSE(Screen::FindButton(Crate::eExit)) << "the next crate comes closed";
}

TEST_F(PearlStore, ACrateWaitsOverARestartAndTheBackKeyCollectsItOnce) {
  const ResourceBundle contents = BuyCrate();
  const int before = CountOwned(contents);
  ASSERT_TRUE(Restart());
  ASSERT_TRUE(WaitForPopup(Popup::IAPCrate));
  EXPECT_EQ(CountOwned(contents), before);
  PressBack();
  Pass(2);
  EXPECT_FALSE(isPopupShown(Popup::IAPCrate));
  ASSERT_TRUE(Restart());
  Settle();
  EXPECT_EQ(CountOwned(contents), before + CountItems(contents));
}

TEST_F(PearlStore, TheBackKeyFadesACrateWhereItIs) {
  for (const double secondsSinceTap : {0., .5, 1.2, 3.}) {  // closed, shaking, bursting and open
    SCOPED_TRACE(secondsSinceTap);
    const auto contents = std::make_shared<ResourceBundle>();
    contents->m_Coins = 10;
    economy().AwardCrate(contents);
    ASSERT_TRUE(WaitForPopup(Popup::IAPCrate));
    if (secondsSinceTap > 0) Press(Crate::eCrate);
    Pass(secondsSinceTap);

    const std::array parts{Screen::Find("CrateFan"), Screen::Find("ItemsFan")};
    const std::array before{parts[0]->GetWorldPosition(), parts[1]->GetWorldPosition()};
    Input::PressKey("Escape", true);
    Pass(.1);
    Input::PressKey("Escape", false);
    for (size_t i = 0; i < parts.size(); i++) {
      EXPECT_LT(glm::distance(parts[i]->GetWorldPosition(), before[i]), 30);
      EXPECT_LT(parts[i]->GetRenderColour().a, .5f);
    }
    Pass(1);
    EXPECT_FALSE(isPopupShown());
  }
}

TEST_F(PearlStore, AStoreThatIsOfflineSaysToTryLater) {
  ExpectError("Initialization failed");
  m_services.store.answer = FakeAnswer::eFail;
  ASSERT_TRUE(Restart());
  Settle();
  Press(kPearlButton);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_TRUE(screenMentions("try again later"));
  Press(kOK);
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(NoStore, TheStoreExplainsHowPearlsAreEarnedAndCloses) {
  for (const bool byKey : {false, true}) {
    Press(kPearlButton);
    ASSERT_TRUE(WaitForPopup(Popup::Generic));
    Screenshot("store-absent");
    EXPECT_TRUE(screenMentions("You earn pearls"));
    byKey ? PressBack() : Press(kOK);
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
}

TEST_F(NoStore, NoScreenMentionsPurchasesOrASale) {
  PlayerProfile::Instance().ShowIapWarningPopup();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("warning-absent");
  EXPECT_TRUE(screenMentions("Nothing in this version"));
  for (int day = 0; day < 5; day++) {
    Skip(86400);
    Settle();
    EXPECT_FALSE(Screen::Shows("OfferNull"));
  }
}

TEST_F(NoStore, APlayerWhoIsShortOfPearlsIsNotInvitedToAShop) {
  economy().SetPremium(9);
  Open(kCoinButton, Page::CoinStore);
  Press(Shop::eIap0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("short-of-pearls");
  EXPECT_TRUE(screenMentions("You earn pearls") && !screenMentions("visit the shop"));
  Press(kOK);
  Pass(1);
  EXPECT_TRUE(isOnPage(Page::CoinStore) && !isPopupShown());
}

TEST_F(NoStore, TheDevelopersStoreGrantsAfterAConfirmation) {
  GameConfig::IAP_ENABLED = false;
  const int pearls = economy().Premium();
  Press(kPearlButton);
  Pass(4);
  Buy("Premium1");
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(kYes);
  Pass(1.5);
  Press(kOK);
  EXPECT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(economy().Premium(), pearls + 50);
  GameConfig::IAP_ENABLED = true;
}

TEST_F(CoinStore, CoinsAreBoughtWithTheLastPearlsAndArriveAfterLeaving) {
  economy().SetPremium(25);
  const int coins = economy().Coins();
  Open(kCoinButton, Page::CoinStore);
  Screenshot("coins");
  EXPECT_EQ(Screen::Read("Pack1/Title"), "520 Coins");
  EXPECT_FALSE(Screen::Shows("Pack0/OfferBanner"));
  Press(Shop::eIap0 + 1);
  EXPECT_EQ(economy().Premium(), 0);
  Press(Shop::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_TRUE(WaitUntil([&] { return economy().Coins() == coins + 520; }));

  Open(kCoinButton, Page::CoinStore);
  PressBack();
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(PearlStore, TooFewPearlsForCoinsLeadToThePearlStore) {
  economy().SetPremium(9);
  EXPECT_EQ(payWithPremiumLabel(10), "To the shop");
  Open(kCoinButton, Page::CoinStore);
  Press(Shop::eIap0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(kYes);
  EXPECT_TRUE(WaitForPage(Page::IAP));
  EXPECT_EQ(economy().Premium(), 9);
}

TEST(PackSaving, IsRoundedUpAndZeroWhenPricesCannotBeCompared) {
  const auto pack = [](const char* price, int pearls) {
    IAPProductData product;
    product.m_Price = price;
    product.m_PremiumReward = pearls;
    return product;
  };
  const struct {
    IAPProductData product, reference;
    int saving;
  } cases[] = {
      {pack("$45.00", 550), pack("$10.00", 100), 19}, {pack("45,00 €", 550), pack("10,00 €", 100), 19},
      {pack("$60.00", 550), pack("$10.00", 100), 0},  {pack("$45.00", 550), pack("$10.00", 0), 0},
      {pack("$45.00", 550), pack("free", 100), 0},    {pack("1.000.000", 550), pack("500", 100), 0},
  };
  for (const auto& [product, reference, saving] : cases)
    EXPECT_EQ(IAPItem::CalculateSaving(product, reference), saving) << product.m_Price << " " << reference.m_Price;
}

}  // namespace
