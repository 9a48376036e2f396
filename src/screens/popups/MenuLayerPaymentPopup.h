#pragma once
#include <string>

#include "Kiv/Menus/MenuLayerMessageBox.h"

class AnalyticsEvent;

// The base of the popups that ask for a price in pearls and, when the advert rules allow it, accept a watched advert
// instead.
class MenuLayerPaymentPopup : public MenuLayerMessageBox {
 public:
  void EnterPage() override;
  void Process() override;

  bool m_AdvertOptionEnabled = true;  // the advert button is shown

 protected:
  void BindButtons(std::string_view payButton);
  // Shows or hides the advert button. The pay button stands opposite it, or in the centre when it is alone.
  void SetAdvertOption(bool isEnabled);
  bool IsListening() const;  // it has the focus, and no advert covers it
  void ShowAdvert();
  bool ClaimAdvertReward();  // true once after an advert has been watched to its end

  static AnalyticsEvent MakeSkipEvent(const std::string& action, bool adWatched, int price);

 private:
  SVGEntity *m_SpeedUpButton = nullptr, *m_AdvertButton = nullptr;
  bool m_HasStartedAdvert = false;  // its reward counts even if the offer is withdrawn while it plays
};
