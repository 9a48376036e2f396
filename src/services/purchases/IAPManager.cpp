#include "services/purchases/IAPManager.h"

#include "economy/ResourceBundle.h"

// STAND-IN: neutral answers until this class is built.
void IAPDatabase::LoadDatabase() {}
void CoinPackDatabase::LoadDatabase() {}
OffersDatabase& OffersDatabase::Instance() {
  static OffersDatabase instance;
  return instance;
}
void OffersDatabase::LoadDatabase() {}
IAPManager& IAPManager::Instance() {
  static IAPManager instance;
  return instance;
}
void IAPManager::InitializeProducts() {}
std::string IAPManager::GetCurrencyLocale() const { return ""; }
std::shared_ptr<ResourceBundle> IAPManager::GetIAPCrate() {
  if (!m_crate) m_crate = std::make_shared<ResourceBundle>();
  return m_crate;
}
void IAPManager::ClearIAPCrate() { m_crate = nullptr; }
