#pragma once
#include "Kiv/Menus/MenuOption.h"

class SocialMessage;
class SVGImage;
class SVGText;

// Shows one message: who sent it, its text, and a button that claims the gift or answers the request.
class InboxCard {
 public:
  void SetMenuData(SVGEntity* root);
  void SetMessageData(const SocialMessage& request);

 private:
  SVGImage* m_Icon = nullptr;
  SVGText *m_Title = nullptr, *m_Body = nullptr, *m_ClaimText = nullptr;
  SVGEntity* m_ClaimButton = nullptr;
};

// One row of the inbox's scrolling list.
class MenuOptionInboxCard : public MenuOption {
 public:
  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int row) override;

 private:
  InboxCard m_Item;
};
