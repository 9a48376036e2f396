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
  const int refund = getSaleRefund(GetEconomyData());
  PopupData question("SellDecorPopupTitle", refund > 0 ? phraseWith("SellDecorPopupMsg", {writeAmount(refund)})
                                                       : phrase("SellDecorPopupWorthlessMsg"));
  const auto sell = [self = Ref<Decoration>(this)](const PopupData& data) {
    if (self) self->OnConfirmSale(data);
  };
  question.AddOption("Yes", sell);
  question.AddOption("No");
  queuePopup(std::move(question));
}

void Decoration::OnConfirmSale(const PopupData&) { SellBuilding(); }
