/*
 * Shows the inbox's messages, one card to a row. The row gives its scene entity to the card once,
 * and each Refresh hands over the message at the row's index, which the card turns into texts and
 * a button label.
 */
#include "hud/panels/MenuOptionInboxCard.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "hud/panels/MenuLayerHUDInbox.h"

void InboxCard::SetMenuData(SVGEntity* root) {
  const SceneBinder parts(root);
  parts.Bind(m_Icon, "Message_Icon");
  parts.Bind(m_Title, "Message_Title");
  parts.Bind(m_Body, "Message_Body");
  parts.Bind(m_ClaimText, "Claim");
  parts.Bind(m_ClaimButton, "Claim_Null");
  m_Title->SetTextBoxType(SVGTextBox_Fit);  // a sender's name can be of any length
}

void InboxCard::SetMessageData(const SocialMessage& request) {
  const bool isGift = request.ContainsRandomGift();
  m_Body->SetText(phrase(request.m_Message, ""));  // other users' free text is not shown
  m_ClaimButton->SetVisible(true);
  // A message without a random gift counts as a request, so its button offers to send something
  // instead of claiming it.
  m_ClaimText->SetTextTag(isGift ? "Claim" : "Send");
  m_Title->SetText(phraseWith(isGift ? "Gift" : "Request", {request.m_From}));
  m_Icon->SetTexture("HUD_Icon_Message.png");
}

void MenuOptionInboxCard::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  m_Item.SetMenuData(GetEntity());
}

void MenuOptionInboxCard::Refresh(int row) {
  MenuOption::Refresh(row);
  const std::vector<SocialMessage>& messages = MenuLayerHUDInbox::GetMessages();
  // A row past the end of the list leaves its card as it was.
  if (size_t(row) < messages.size()) m_Item.SetMessageData(messages[size_t(row)]);
}
