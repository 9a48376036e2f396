#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/Singleton.h"
#include "engine/services/OutsideServices.h"

class Json;
class ResourceBundle;

// Sells the products of IAPDatabase through the platform's store, and hands each paid one to the economy exactly once.
// Failures are only logged; the store screen stays as it was.
class IAPManager : public Singleton<IAPManager> {
 public:
  // Whether this build has a store at all. Without one, nothing in the game may advertise a sale.
  static bool IsStorePresent();

  void InitializeProducts();  // the store answers in a later frame; a failure is not retried
  bool IsInitialized() const { return m_Catalogue.has_value(); }
  void Shutdown();  // forgets the connection, when the game ends

  std::shared_ptr<const StoreProduct> GetProductById(std::string_view productGameId) const;  // null when not sold
  const std::string& GetCurrencyLocale() const { return m_CurrencyCode; }  // ISO 4217; empty until it is known
  void PurchaseById(const std::string& productGameId);
  void RestorePurchases();

  // The contents of the crate on offer. They are drawn once and kept until a purchase takes them.
  std::shared_ptr<ResourceBundle> GetIAPCrate();
  void GenerateIAPCrate(bool force);
  void ClearIAPCrate() { m_Crate = nullptr; }

  // The ids of the granted purchases lie in the village's save, beside what they paid for. If the game dies before the
  // store has noted that a purchase is complete, the store delivers it again at the next start.
  void Serialize(Json& object) const;     // writes nothing when there are none
  void DeSerialize(const Json& section);  // a missing section changes nothing

  // The price in the currency's smallest unit, rounded down: 4.99 dollars are 499, and 120 yen are 120.
  static int64_t GetCurrencySpentAmount(const StoreProduct& product);

 private:
  friend Singleton;
  IAPManager() = default;

  void OnInitialized(const std::vector<StoreProduct>& catalogue);
  static void OnInitializeFailed(const std::string& reason);
  PurchaseService::Outcome ProcessPurchase(const StorePurchase& purchase);
  static void OnPurchaseFailed(const StoreProduct& product, const std::string& reason);

  std::optional<std::vector<std::shared_ptr<const StoreProduct>>> m_Catalogue;
  std::string m_CurrencyCode;
  std::shared_ptr<ResourceBundle> m_Crate;
  std::set<std::string> m_GrantedTransactions;
};
