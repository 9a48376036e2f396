#include "services/purchases/IAPDatabase.h"

IAPProductData* IAPDatabase::GetProductData(std::string_view productId) {
  const auto found = m_Products.find(productId);
  return found == m_Products.end() ? nullptr : &found->second;
}

void IAPDatabase::ParseRow(const CSVRow& entry) {
  IAPProductData product;
  product.m_ProductId = entry.GetString("ID");
  product.m_PremiumReward = entry.GetInteger("PremiumReward");
  product.m_SunshineSecs = entry.GetInteger("SunshineSecs");
  product.m_Price = entry.GetString("Price");
  product.m_BadgePhrase = entry.GetString("BadgePhrase");
  product.m_AppleGoogleId = entry.GetString("AppleGoogleID");
  product.m_AmazonId = entry.GetString("AmazonID");
  product.m_Icon = entry.GetString("Icon");
  product.m_ShowSavingVS = entry.GetString("ShowSavingVS");
  m_ProductIds.push_back(product.m_ProductId);
  m_Products[m_ProductIds.back()] = std::move(product);
}
