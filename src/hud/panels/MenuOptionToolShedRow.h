#pragma once
#include <string>

#include "Kiv/Menus/MenuOption.h"

class SVGImage;
class SVGText;

// One tool in the tool shed panel's list. It shows either the tool's name or when the tool becomes available.
class MenuOptionToolShedRow : public MenuOption {
 public:
  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;

 private:
  void SetItem(const std::string& id, int amount);
  void SetIntroducedAt(const std::string& id);

  SVGText *m_Title = nullptr, *m_Quantity = nullptr, *m_UnlocksAt = nullptr;
  SVGImage* m_Icon = nullptr;
};
