#pragma once
#include <string>
#include <string_view>

class SVGEntity;
class SVGImage;
class SVGText;
struct IAPProductData;

// One card of the pearl store: a product with its price, and a stamp for a running offer or for its better value.
class IAPItem {
 public:
  explicit IAPItem(SVGEntity& card);

  void SetProductData(const IAPProductData* product);  // null hides the card
  bool HasValidProduct() const { return m_Product != nullptr; }
  const IAPProductData& Product() const { return *m_Product; }
  int GetBonusOfferPercent() const { return m_BonusOfferPercent; }  // what the stamp promises; 0 without an offer

  SVGEntity& GetRoot() const { return *m_Root; }
  SVGEntity& GetStamp() const { return *m_SaleNull; }

  // By how many percent a pearl of `product` is cheaper than one of `reference`, rounded up. 0 when it is not cheaper
  // or the two cannot be compared.
  static int CalculateSaving(const IAPProductData& product, const IAPProductData& reference);
  static float PriceToFloat(std::string_view input);        // 0 when it is no number
  static std::string ToDigitsOnly(std::string_view input);  // keeps digits and decimal points

 private:
  void RefreshStamp();
  void ShowStamp(int percent, const char* phraseTag, const char* image);

  SVGEntity* m_Root = nullptr;
  SVGImage *m_Icon = nullptr, *m_PremiumIcon = nullptr;
  SVGText *m_Title = nullptr, *m_Price = nullptr, *m_Qty = nullptr;
  SVGEntity *m_QtyFrame = nullptr, *m_Badge = nullptr;
  SVGText* m_BadgeText = nullptr;
  SVGEntity *m_Sunshine = nullptr, *m_SaleNull = nullptr;
  SVGText* m_SaleText = nullptr;
  int m_BonusOfferPercent = 0;
  SVGImage* m_IAP_DealStamp = nullptr;
  const IAPProductData* m_Product = nullptr;
};
