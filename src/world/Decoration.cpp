/*
 * Lets the player sell the building from its context menu, but only after answering yes in a
 * popup.
 */
#include "world/Decoration.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/SaleRefund.h"
#include "hud/widgets/Amounts.h"
#include "screens/popups/PopupData.h"

void Decoration::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  if (!IsInBuildOrUpgradeState()) buttons.emplace_back("SellDecor", ContextButton::Icon::Sell, true);
}

void Decoration::OnContextButton(const ContextButton& button) {
  if (button.m_ID == "SellDecor")
    ConfirmSale();
  else
    Building::OnContextButton(button);
}

void Decoration::ConfirmSale() {
  // The refund is worked out here only for the popup's text; the sale itself waits for
  // OnConfirmSale.
  const int refund = getSaleRefund(GetEconomyData());
  // A refund of 0 gets a message without an amount. The answer arrives later, so the callback is
  // bound through whileAlive.
  queueQuestion(
      "SellDecorPopupTitle",
      refund > 0 ? phraseWith("SellDecorPopupMsg", {writeAmount(refund)}) : phrase("SellDecorPopupWorthlessMsg"),
      {{"Yes", whileAlive(this, &Decoration::OnConfirmSale)}, {"No"}});
}

void Decoration::OnConfirmSale(const PopupData&) { SellBuilding(); }
