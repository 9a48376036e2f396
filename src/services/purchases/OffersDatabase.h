#pragma once
#include <vector>

#include "core/shell/GameTable.h"
#include "services/purchases/OfferData.h"

// The offers in which packs of pearls give more. The economy runs them one after another.
class OffersDatabase : public GameTable<OffersDatabase> {
 public:
  using OfferData = ::OfferData;
  static constexpr const char* kName = "IAP.Offers";

  const std::vector<OfferData>& GetOfferData() const { return m_OfferData; }

 private:
  void ParseRow(const CSVRow& entry) override;

  std::vector<OfferData> m_OfferData;
};
