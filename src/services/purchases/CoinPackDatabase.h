#pragma once
#include <string>
#include <vector>

#include "core/shell/GameTable.h"

struct CoinPackData {
  std::string m_ProductId;
  std::string m_BonusTag;  // the banner's phrase, whose "{0}" is m_BonusPercent; empty: no banner
  int m_PremiumCost = 0, m_NumCoins = 0, m_BonusPercent = 0;
};

// The packs of coins that are sold for pearls.
class CoinPackDatabase : public GameTable<CoinPackDatabase> {
 public:
  static constexpr const char* kName = "IAP.CoinPacks";

  const std::vector<CoinPackData>& GetProductData() const { return m_CoinPackData; }  // in the coin store's order

 private:
  void ParseRow(const CSVRow& entry) override;

  std::vector<CoinPackData> m_CoinPackData;
};
