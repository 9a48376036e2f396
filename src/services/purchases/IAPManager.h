#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class ResourceBundle;

// One product that can be bought with money.
struct IAPProductData {
  std::string m_ProductId;
  int m_PremiumReward = 0;  // 0: a crate
};

class IAPDatabase {
 public:
  static void LoadDatabase();
};
class CoinPackDatabase {
 public:
  static void LoadDatabase();
};

// Times in which some products give more.
class OffersDatabase {
 public:
  struct OfferData {
    int m_DelayDays = 0, m_AvailableDays = 0;
    std::vector<std::pair<std::string, int>> m_BonusPercentages;  // product id, percent
  };
  static OffersDatabase& Instance();
  static void LoadDatabase();
  const std::vector<OfferData>& GetOfferData() const { return m_offers; }

 private:
  std::vector<OfferData> m_offers;
};

// Purchases with money, through the platform's store.
class IAPManager {
 public:
  static IAPManager& Instance();
  void InitializeProducts();
  std::string GetCurrencyLocale() const;
  std::shared_ptr<ResourceBundle> GetIAPCrate();  // makes one when none waits
  void ClearIAPCrate();

 private:
  std::shared_ptr<ResourceBundle> m_crate;
};
