#include "world/Decoration.h"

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
  PopupData question("SellDecorPopupTitle", "SellDecorPopupMsg");
  const auto sell = [self = Ref<Decoration>(this)](const PopupData& data) {
    if (self) self->OnConfirmSale(data);
  };
  question.AddOption("Yes", sell);
  question.AddOption("No");
  queuePopup(std::move(question));
}

void Decoration::OnConfirmSale(const PopupData&) { SellBuilding(); }
