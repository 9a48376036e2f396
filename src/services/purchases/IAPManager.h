#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "services/purchases/IAPProductData.h"
#include "services/purchases/OfferData.h"

class ResourceBundle;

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
  using OfferData = ::OfferData;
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
