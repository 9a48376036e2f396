#pragma once
#include <memory>
#include <string>

struct StoreProduct;

// One product that can be bought with money: a pack of pearls or the crate.
struct IAPProductData {
  // The store's own texts once its product is attached, else the table's price and the dictionary's phrases.
  const std::string& GetPrice() const;
  std::string GetTitle() const;
  std::string GetDescription() const;

  std::string m_ProductId;
  std::string m_BadgePhrase;  // empty: no badge
  int m_PremiumReward = 0;    // 0: the crate
  int m_SunshineSecs = 0;
  std::string m_Price;
  std::string m_ShowSavingVS;  // the product that the saving badge compares with; empty: no badge
  std::string m_AppleGoogleId, m_AmazonId;
  std::shared_ptr<const StoreProduct> m_Product;  // attached by the store screen
  std::string m_Icon;
};
