#include "services/purchases/IAPManager.h"

#include <algorithm>
#include <charconv>
#include <exception>

#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/ResourceBundle.h"
#include "economy/SettingsDatabase.h"
#include "engine/files/Json.h"
#include "services/platform/MobilePlatform.h"
#include "services/purchases/IAPDatabase.h"

using Kiv::Debug;

namespace {

constexpr const char* kStoreNames[] = {"AppleAppStore", "GooglePlay", "AmazonApps"};
constexpr std::string_view kCurrenciesWithoutMinorUnit[] = {
    "BIF", "BYR", "CLP", "CVE", "DJF", "GNF", "ISK", "JPY", "KMF", "KRW", "PYG",
    "RWF", "THB", "TWD", "UGX", "UYI", "VND", "VUV", "XAF", "XAG", "XAU", "XBA",
    "XBB", "XBC", "XBD", "XDR", "XOF", "XPD", "XPF", "XPT", "XSU", "XTS", "XUA"};

PurchaseService& store() { return *OutsideServices::Get().purchases; }

std::vector<ProductDefinition> defineProducts() {
  IAPDatabase& table = IAPDatabase::Instance();
  std::vector<ProductDefinition> products;
  for (const std::string& id : table.GetProductIds()) {
    ProductDefinition& product = products.emplace_back();
    product.id = id;
    for (const char* storeName : kStoreNames)
      product.storeIds.emplace_back(storeName, table.GetProductData(id)->m_AppleGoogleId);
  }
  return products;
}

// Multiplies a decimal number by ten to the power of `places` and drops the fraction. It works on the digits, because
// 19.99 times 100 is just below 1999 in binary floating point.
int64_t shiftDecimalPoint(std::string_view number, size_t places) {
  const size_t point = number.find('.');
  std::string fraction(point == number.npos ? "" : number.substr(point + 1));
  fraction.resize(places, '0');
  const std::string digits = std::string(number.substr(0, point)) + fraction;
  int64_t result = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), result);
  return result;
}

}  // namespace

// ---- connecting ----

bool IAPManager::IsStorePresent() { return store().IsPresent(); }

void IAPManager::InitializeProducts() {
  if (IsInitialized()) {
    Debug::LogWarning("IAPManager: Attempted to InitializeProducts when already initialized");
    return;
  }
  store().Start(defineProducts(), {.ready = [this](const auto& catalogue) { OnInitialized(catalogue); },
                                   .notReady = OnInitializeFailed,
                                   .paid = [this](const StorePurchase& purchase) { return ProcessPurchase(purchase); },
                                   .failed = OnPurchaseFailed});
}

void IAPManager::OnInitialized(const std::vector<StoreProduct>& catalogue) {
  Debug::Log("IAPManager: Initialized correctly");
  m_Catalogue.emplace();
  for (const StoreProduct& product : catalogue) m_Catalogue->push_back(std::make_shared<StoreProduct>(product));
  if (catalogue.empty()) return;
  m_CurrencyCode = catalogue.front().currency;
  Debug::Log("IAPManager: CURRENCY LOCALE: ", m_CurrencyCode);
}

void IAPManager::OnInitializeFailed(const std::string& reason) {
  Debug::LogError("IAPManager: Initialization failed. ", reason);
}

void IAPManager::Shutdown() {
  m_Catalogue.reset();
  m_CurrencyCode.clear();
  ClearIAPCrate();
}

std::shared_ptr<const StoreProduct> IAPManager::GetProductById(std::string_view productGameId) const {
  if (!IsInitialized()) {
    Debug::LogError("IAPManager: Attempted to GetProductById when not initialized");
    return nullptr;
  }
  const auto found = std::ranges::find(*m_Catalogue, productGameId, &StoreProduct::id);
  return found == m_Catalogue->end() ? nullptr : *found;
}

// ---- buying ----

void IAPManager::PurchaseById(const std::string& productGameId) {
  if (!IsInitialized()) {
    Debug::LogError("IAPManager: Attempted to PurchaseById when not initialized");
    return;
  }
  const auto product = GetProductById(productGameId);
  if (!product) {
    Debug::LogError("IAPManager: PurchaseById FAILED. Product not found ", productGameId);
    return;
  }
  if (!product->available) {
    Debug::LogError("IAPManager: PurchaseById FAILED. Product not available for purchase ", product->storeId);
    return;
  }
  Debug::Log("IAPManager: Attempting purchase of ", product->storeId);
  try {
    store().Buy(productGameId);
  } catch (const std::exception& exception) {
    Debug::LogError("IAPManager: PurchaseById FAILED due to exception ", exception.what());
  }
}

// What cannot be granted now stays pending, so that the store delivers it again and the player's money is not lost.
PurchaseService::Outcome IAPManager::ProcessPurchase(const StorePurchase& purchase) {
  Debug::Log("IAPManager: Purchase successful. Product: '", purchase.product.storeId, "', Type: 'Consumable'");
  const IAPProductData* product = IAPDatabase::Instance().GetProductData(purchase.product.id);
  if (!product) {
    Debug::LogError("IAPManager: Could not find product data for successful purchase of ", purchase.product.id);
    return PurchaseService::Outcome::ePending;
  }
  GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return PurchaseService::Outcome::ePending;

  const bool hasId = !purchase.transactionId.empty();
  bool isSaved = false;
  if (hasId && !m_GrantedTransactions.insert(purchase.transactionId).second) {
    isSaved = world->ForceSaveNow();  // the save after the grant may have failed
  } else {
    isSaved = Economy::Instance().AwardPurchase(product);
    EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_IAP_SUCCESS);
  }
  // Without an id, a second delivery could not be recognised and would be granted again.
  return isSaved || !hasId ? PurchaseService::Outcome::eComplete : PurchaseService::Outcome::ePending;
}

void IAPManager::OnPurchaseFailed(const StoreProduct& product, const std::string& reason) {
  Debug::LogError("IAPManager: Purchased FAILED. Product: '", product.storeId, "', PurchaseFailureReason: ", reason);
}

void IAPManager::RestorePurchases() {
  if (!IsInitialized()) {
    Debug::LogWarning("IAPManager: Attempted to RestorePurchases when not initialized");
    return;
  }
  if (MobilePlatform::GetCurrentVendor() != MobilePlatform::eApple) {
    Debug::LogWarning("IAPManager: RestorePurcahses is only available on iOS");
    return;
  }
  store().Restore([](bool success) {
    Debug::Log("IAPManager: RestorePurchases continuing. ", success ? "True" : "False",
               ". If no further messages, no purchases available to restore.");
  });
}

int64_t IAPManager::GetCurrencySpentAmount(const StoreProduct& product) {
  if (std::ranges::count(kCurrenciesWithoutMinorUnit, product.currency) > 0) {
    Debug::Log("IAPManager: Detected currency without a minor denomination (", product.currency,
               "). No conversion performed for amount ", product.price);
    return shiftDecimalPoint(product.price, 0);
  }
  const int64_t amount = shiftDecimalPoint(product.price, 2);
  Debug::Log("IAPManager: Detected currency with a minor denomination (", product.currency, ").Converting amount ",
             product.price, " to ", amount);
  return amount;
}

// ---- saving ----

void IAPManager::Serialize(Json& object) const {
  if (m_GrantedTransactions.empty()) return;
  Json ids = Json::Array();
  for (const std::string& id : m_GrantedTransactions) ids.Add(id);
  object.Set("Granted", std::move(ids));
}

void IAPManager::DeSerialize(const Json& section) {
  if (!section.IsObject()) return;
  m_GrantedTransactions.clear();
  for (const auto& [name, id] : section["Granted"].Members()) m_GrantedTransactions.insert(id.AsText());
}

// ---- the crate ----

std::shared_ptr<ResourceBundle> IAPManager::GetIAPCrate() {
  GenerateIAPCrate(false);
  return m_Crate;
}

void IAPManager::GenerateIAPCrate(bool force) {
  if (m_Crate && !force) return;
  m_Crate = std::make_shared<ResourceBundle>();
  m_Crate->GenerateItemsOfValue(SettingsDatabase::Instance().GetIntSetting("IAP_CRATE_PREMIUM_VALUE"));
}
