#include "screens/shop/IAPItem.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "hud/widgets/Amounts.h"
#include "services/purchases/IAPDatabase.h"
#include "services/purchases/OfferData.h"

IAPItem::IAPItem(SVGEntity& card) : m_Root(&card) {
  const SceneBinder parts(&card);
  parts.Bind(m_Icon, "IAP_Icon");
  parts.Bind(m_PremiumIcon, "IAP_Icon_Copy");
  parts.Bind(m_Title, "IAP_Title");
  parts.Bind(m_Price, "IAP_Price");
  parts.Bind(m_Qty, "IAP_Qty");
  parts.Bind(m_QtyFrame, "HUD_MedMeterFrame");
  parts.Bind(m_Badge, "IAP_Badge");
  parts.Bind(m_BadgeText, "IAP_BadgeText");
  parts.Bind(m_Sunshine, "IAP_Sunshine");
  parts.Bind(m_SaleNull, "IAP_SALE");
  parts.Bind(m_SaleText, "IAPSaleBadge");
  parts.Bind(m_IAP_DealStamp, "IAP_DealStamp");
  m_BadgeText->SetTextBoxType(SVGTextBox_Fit);
  m_SaleText->SetAutoFontSize(m_SaleText->GetTextBoxSize(), 24, 44);
  SetProductData(nullptr);
}

void IAPItem::SetProductData(const IAPProductData* product) {
  m_Product = product;
  m_Root->SetVisible(product != nullptr);
  if (!product) return;
  m_Icon->SetTextureFromPath("SVG/PNG/IAP_Icons/" + product->m_Icon);
  m_Title->SetText(product->GetTitle());
  m_Price->SetText(product->GetPrice());
  m_Qty->SetText(writeAmount(product->m_PremiumReward));
  m_Badge->SetVisible(!product->m_BadgePhrase.empty());
  m_BadgeText->SetTextTag(product->m_BadgePhrase);
  m_Sunshine->SetVisible(false);

  const bool isPack = product->m_PremiumReward > 0;
  m_Qty->SetVisible(isPack);
  m_QtyFrame->SetVisible(isPack);
  m_PremiumIcon->SetVisible(isPack);
  m_BonusOfferPercent = 0;
  m_SaleNull->SetVisible(false);
  if (isPack) RefreshStamp();
}

// While an offer runs, no card shows a saving, not even those that the offer leaves out.
void IAPItem::RefreshStamp() {
  if (const OfferData* offer = Economy::Instance().GetCurrentOffers()) {
    for (const auto& [productId, percent] : offer->m_BonusPercentages)
      if (productId == m_Product->m_ProductId) m_BonusOfferPercent = std::max(percent, 0);
    ShowStamp(m_BonusOfferPercent, "IAPSaleBadge", "SVG/PNG/IAP_DealStamp.png");
  } else if (const IAPProductData* reference = IAPDatabase::Instance().GetProductData(m_Product->m_ShowSavingVS)) {
    ShowStamp(CalculateSaving(*m_Product, *reference), "IAPSaving", "SVG/PNG/IAP_SavingStamp.png");
  }
}

void IAPItem::ShowStamp(int percent, const char* phraseTag, const char* image) {
  if (percent <= 0) return;
  m_SaleNull->SetVisible(true);
  m_SaleText->SetText(phraseWith(phraseTag, {std::to_string(percent)}));
  m_IAP_DealStamp->SetTexture(image);
}

int IAPItem::CalculateSaving(const IAPProductData& product, const IAPProductData& reference) {
  const float price = PriceToFloat(product.GetPrice()), reward = float(product.m_PremiumReward);
  const float referencePrice = PriceToFloat(reference.GetPrice());
  if (price <= 0 || reward <= 0 || referencePrice <= 0 || reference.m_PremiumReward <= 0) return 0;
  const float referenceRate = referencePrice / float(reference.m_PremiumReward);
  if (referenceRate <= price / reward) return 0;
  const float saving = std::ceil((1 - price / (referenceRate * reward)) * 100);
  return std::isfinite(saving) ? int(saving) : 0;
}

float IAPItem::PriceToFloat(std::string_view input) {
  const std::string digits = ToDigitsOnly(input);
  const char* end = digits.data() + digits.size();
  float price = 0;
  return std::from_chars(digits.data(), end, price).ptr == end ? price : 0;
}

std::string IAPItem::ToDigitsOnly(std::string_view input) {
  std::string digits;
  std::ranges::copy_if(input, std::back_inserter(digits), [](char c) { return (c >= '0' && c <= '9') || c == '.'; });
  return digits;
}
