#include <filesystem>

#include "economy/Economy.h"
#include "engine/files/Files.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "services/platform/MobilePlatform.h"
#include "services/purchases/IAPManager.h"
#include "services/purchases/IAPProductData.h"

namespace {

class Purchases : public Player {
 protected:
  FakeServices m_services;
};

TEST_F(Purchases, WhatCannotBeGrantedStaysPendingAndComesAgain) {
  ExpectError("Could not find product data");
  FakeStore& store = m_services.store;
  StoreProduct unknown;
  unknown.id = "AddedInALaterVersion";
  store.Deliver({unknown, "first"});
  Pass(.1);
  EXPECT_EQ(store.pending.size(), 1u);

  World().LoadWorldFromResources("Levels/EarlyGame");
  ASSERT_TRUE(WaitUntil([] { return !World().IsFullyLoaded(); }));
  store.Deliver({*IAPManager::Instance().GetProductById("Premium1"), "second"});
  ASSERT_TRUE(WaitForVillage());
  EXPECT_EQ(store.pending.size(), 2u);

  const int pearls = Economy::Instance().Premium();
  ASSERT_TRUE(Restart());
  Settle();
  EXPECT_TRUE(WaitUntil([&] { return Economy::Instance().Premium() == pearls + 50; }));
  EXPECT_EQ(store.pending.size(), 1u);
}

TEST_F(Purchases, AreGrantedOnceWhereverTheGameIsKilled) {
  ExpectError("SAVE FAILED");
  const int pearls = Economy::Instance().Premium();
  FakeStore& store = m_services.store;
  const StorePurchase purchase{*IAPManager::Instance().GetProductById("Premium1"), "first"};
  const std::string obstacle = GameWorld::GameDefaultSavePath() + ".part/in the way";
  const auto deliver = [&] {
    store.Deliver(purchase);
    Pass(.1);
  };
  ASSERT_TRUE(RestartAfterKill([&] {
    files::makeFolder(obstacle);
    deliver();
    deliver();
    EXPECT_EQ(store.pending.size(), 2u) << "the store was told that unsaved pearls had arrived";
  }));
  EXPECT_EQ(Economy::Instance().Premium(), pearls);

  std::filesystem::remove_all(std::filesystem::path(obstacle).parent_path());
  ASSERT_TRUE(RestartAfterKill([&] {
    deliver();
    EXPECT_TRUE(store.pending.empty());
  }));
  Settle();
  EXPECT_EQ(Economy::Instance().Premium(), pearls + 50);
  deliver();  // the game was killed before the store had noted the answer
  Pass(4);
  EXPECT_TRUE(store.pending.empty());
  EXPECT_EQ(Economy::Instance().Premium(), pearls + 50);
}

TEST_F(Purchases, WithoutAnIdAreNeverDeliveredAgain) {
  ExpectError("SAVE FAILED");
  files::makeFolder(GameWorld::GameDefaultSavePath() + ".part/in the way");
  m_services.store.Deliver({*IAPManager::Instance().GetProductById("Premium1"), ""});
  Pass(.1);
  EXPECT_TRUE(m_services.store.pending.empty());
}

TEST_F(Purchases, AreRestoredOnlyWhereTheStoreCanAndGrantedOnce) {
  IAPManager& purchases = IAPManager::Instance();
  const int pearls = Economy::Instance().Premium();
  const auto pearlsAfterRestoring = [&](MobilePlatform::Vendor vendor) {
    m_services.store.pending = {{*purchases.GetProductById("Premium1"), "earlier"}};
    MobilePlatform::SetVendor(vendor);
    purchases.RestorePurchases();
    Pass(4);
    return Economy::Instance().Premium() - pearls;
  };
  EXPECT_EQ(pearlsAfterRestoring(MobilePlatform::eUnknown), 0);
  EXPECT_EQ(pearlsAfterRestoring(MobilePlatform::eApple), 50);
  EXPECT_EQ(pearlsAfterRestoring(MobilePlatform::eApple), 50);
  ASSERT_TRUE(Restart());
  Settle();
  EXPECT_EQ(pearlsAfterRestoring(MobilePlatform::eApple), 50);
  MobilePlatform::SetVendor(std::nullopt);
}

TEST(Prices, AreConvertedToMinorUnitsWithoutLosingACent) {
  const struct {
    const char *price, *currency;
    int64_t amount;
  } cases[] = {{"4.99", "USD", 499},  {"19.99", "EUR", 1999}, {"5", "GBP", 500},   {"0.5", "USD", 50},
               {"1.239", "KWD", 123}, {"120", "JPY", 120},    {"99.9", "THB", 99}, {"", "USD", 0}};
  for (const auto& [price, currency, amount] : cases) {
    StoreProduct product;
    product.price = price;
    product.currency = currency;
    EXPECT_EQ(IAPManager::GetCurrencySpentAmount(product), amount) << price;
  }
}

TEST(ProductTitles, LoseTheGamesNameInBrackets) {
  for (const auto& [fromStore, shown] :
       {std::pair{"Pearls (Tavrin)", "Pearls"}, {" Pearls (many ", "Pearls (many"}, {"1) Pearls", "1) Pearls"}}) {
    StoreProduct product;
    product.title = fromStore;
    IAPProductData row;
    row.m_Product = std::make_shared<StoreProduct>(product);
    EXPECT_EQ(row.GetTitle(), shown);
  }
}

}  // namespace
