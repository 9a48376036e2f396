#include "services/purchases/CoinPackDatabase.h"

void CoinPackDatabase::ParseRow(const CSVRow& entry) {
  m_CoinPackData.push_back({.m_ProductId = entry.GetString("ID"),
                            .m_BonusTag = entry.GetString("BonusTag"),
                            .m_PremiumCost = entry.GetInteger("PremiumCost"),
                            .m_NumCoins = entry.GetInteger("NumCoins"),
                            .m_BonusPercent = entry.GetInteger("BonusPercent")});
}
