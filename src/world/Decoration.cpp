#include "world/Decoration.h"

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
  MenuLayerGenericPopup::PopupData question;
  question.m_Title = "SellDecorPopupTitle";
  question.m_Message = "SellDecorPopupMsg";
  const auto sell = [self = Ref<Decoration>(this)](const MenuLayerGenericPopup::PopupData& data) {
    if (self) self->OnConfirmSale(data);
  };
  question.AddOption("Yes", sell, "SVG/PNG/Lozenge_Button.png");
  question.AddOption("No", nullptr, "SVG/PNG/Lozenge_Button.png");
  MenuLayerGenericPopup::QueuePopup(std::move(question));
}

void Decoration::OnConfirmSale(const MenuLayerGenericPopup::PopupData&) { SellBuilding(); }
