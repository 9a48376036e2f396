#pragma once
#include <string>
#include <vector>

#include "Kiv/Menus/MenuOption.h"

class SVGText;

// One statistic in the camp status panel: its name and its value.
class MenuOptionCampStatRow : public MenuOption {
 public:
  struct RowData {
    std::string m_Title0, m_Value0;
  };
  static void SetData(const std::vector<RowData>* data) { s_Data = data; }  // borrowed; null for none

  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;

 private:
  static inline const std::vector<RowData>* s_Data = nullptr;
  SVGText *m_Title0 = nullptr, *m_Value0 = nullptr;
};
