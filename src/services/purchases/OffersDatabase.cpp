/*
 * Turns each CSV row into one OfferData, in row order, with five product and percent pairs read
 * from columns such as PercentFreePremium1.
 */
#include "services/purchases/OffersDatabase.h"

#include <string>

void OffersDatabase::ParseRow(const CSVRow& entry) {
  OfferData& offer = m_OfferData.emplace_back();
  offer.m_DelayDays = entry.GetInteger("DelayDays");
  offer.m_AvailableDays = entry.GetInteger("AvailableDays");
  for (const std::string productId : {"Premium1", "Premium2", "Premium3", "Premium4", "Premium5"})
    offer.m_BonusPercentages.emplace_back(productId, entry.GetInteger("PercentFree" + productId));
}
