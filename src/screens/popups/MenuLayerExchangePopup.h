#pragma once
#include <array>
#include <memory>
#include <string>

#include "economy/ResourceBundle.h"
#include "screens/popups/MenuLayerPaymentPopup.h"

// Lists what the player lacks for a purchase and offers to make up for it with pearls. Paying spends what the player
// has of each item, plus the pearls. Economy::SpendResources opens it.
class MenuLayerExchangePopup : public MenuLayerPaymentPopup {
 public:
  using SpendResourcesDelegate = ResourceBundle::SpendResourcesDelegate;
  enum MenuAction { eExit = 10000, eExchange, eAdvert, eItem0 = 10010, eItem1, eItem2, eItem3, eItem4 };

  ~MenuLayerExchangePopup() override { s_NextPurchase = {}; }

  // The purchase for the next opening. Exactly one of the callbacks runs before the popup is gone.
  static void SetData(std::shared_ptr<const ResourceBundle> costs, SpendResourcesDelegate onConversion,
                      SpendResourcesDelegate onCancel);
  const ResourceBundle* GetCosts() const { return m_Purchase.m_Costs.get(); }  // null while the popup is closed
  void UpdateItems();

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  struct Purchase {
    std::shared_ptr<const ResourceBundle> m_Costs;
    SpendResourcesDelegate m_OnConversion, m_OnCancel;
  };

  // One row: an item, how many are missing, and their price.
  struct ExchangeResource {
    void Bind(const SceneBinder& scene, const std::string& name);
    void Show(const std::string& item, int quantity, int premiumCost);
    void SetEnabaled(bool enabled);  // a disabled row keeps its faint frames
    bool IsEnabaled() const { return m_IsEnabled; }

    SVGText *m_Title = nullptr, *m_Quantity = nullptr, *m_Cost = nullptr;
    SVGImage *m_Icon = nullptr, *m_CurrencyIcon = nullptr;
    SVGEntity *m_SmallFrame = nullptr, *m_LargeFrame = nullptr;
    bool m_IsEnabled = false;
  };

  bool AddRow(const std::string& item, int quantity, int premiumCost);  // false when every row is in use
  void AddShortfall(const std::string& item, int missing, int premiumCost);
  int GetOwnPremium() const;  // the pearls that the purchase costs in any case
  int GetPremiumDue() const { return m_TotalPremium + GetOwnPremium(); }

  bool OnMenuEvent(int code) override;
  bool IsCostly(int code) const override { return code == eExchange; }
  void PerformConversion(bool fromAdvert);

  static inline Purchase s_NextPurchase;
  Purchase m_Purchase;
  int m_TotalPremium = 0;  // the price of the listed shortfalls
  std::array<ExchangeResource, 5> m_Items;
  SVGText *m_Exchange = nullptr, *m_TotalCost = nullptr;
};
