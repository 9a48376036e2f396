#pragma once
#include <vector>

#include "screens/shop/MenuLayerShop.h"

struct CoinPackData;

// The page on which the player buys coins with pearls.
class MenuLayerCoinStore : public MenuLayerShop {
 public:
  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  struct PackItem {
    void Show(const CoinPackData* pack);  // null hides the card

    SVGEntity* m_Root = nullptr;
    SVGText *m_Title = nullptr, *m_Price = nullptr;
    SVGEntity* m_Banner = nullptr;
    SVGText* m_BannerText = nullptr;
    int m_PremiumCost = 0, m_CoinReward = 0;
  };

  void RefreshItems();
  bool OnMenuEvent(int code) override;
  static void Buy(const PackItem& item);
  static void GoToStorePopup();

  std::vector<PackItem> m_Items;
};
