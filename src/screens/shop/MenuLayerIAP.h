#pragma once
#include <vector>

#include "screens/shop/IAPItem.h"
#include "screens/shop/MenuLayerShop.h"

struct PopupData;

// The page on which the player buys pearls and the crate with money. It closes by itself once a purchase has arrived.
// When the platform's store cannot be used, it shows only a notice.
//
// With GameConfig::IAP_ENABLED off it is a developer's store, in which everything is granted after a confirmation.
class MenuLayerIAP : public MenuLayerShop {
 public:
  enum BlurbAction { eIap0Blurb = 1120, eIap5Blurb = 1125 };

  ~MenuLayerIAP() override { s_LastPressedButtonLocation = Vector2(0); }
  static Vector2 GetLastPressedButtonPosition() { return s_LastPressedButtonLocation; }  // bought pearls fly from here

  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  bool ScalePopBlocked() override { return isPopupShown(); }
  static void AttachStoreProducts();
  void RefreshItems();
  void QueuePops();
  void ShowUnavailableNotice();
  static void OnStoreUnavailable();

  bool OnMenuEvent(int code) override;
  const IAPItem* FindItem(int slot) const;  // null unless that card shows a product
  void Buy(const IAPItem& item);
  void ShowDetails(const IAPItem& item);
  void OnPurchaseSuccess() { m_ShouldClose = true; }

  // The developer's store.
  void ShowConnectingPopup();
  void FetchDataUpdate(PopupData& popup);
  static void FetchDataCancel(PopupData& popup);
  void AskToConfirmPurchase();
  void ConfirmPurchase();

  static inline Vector2 s_LastPressedButtonLocation{0};
  std::vector<IAPItem> m_Items;
  const IAPProductData* m_Product = nullptr;  // the one that a popup is about
  float m_FakeIAPTimer = 0;                   // seconds
  bool m_ShouldClose = false;
  bool m_IsStoreAvailable = false;
};
