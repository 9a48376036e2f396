#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/Menus/MenuOption.h"
#include "economy/Person.h"

class SVGImage;
class SVGText;

// One villager in the camp status panel: portrait, name, what they are doing, and sometimes a line of chatter.
class MenuOptionPeopleStatusRow : public MenuOption {
 public:
  // Raised on the event bus when a name or a look has changed.
  static constexpr std::string_view REFRESH_NAME_EVENT_ID = "MenuOptionPeopleStatusRowRefresh";

  struct RowData {
    PersonPtr m_Person;
    std::string m_PeopleStatusMessage;
  };
  static void SetData(const std::vector<RowData>* data) { s_Data = data; }  // borrowed; null for none

  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;

 private:
  void RefreshNameCallBack();

  static inline const std::vector<RowData>* s_Data = nullptr;
  PersonPtr m_Person;
  SVGText *m_Name = nullptr, *m_Message = nullptr, *m_Status = nullptr;
  SVGImage *m_Portrait = nullptr, *m_ActionIcon = nullptr;
  SVGEntity* m_ActionIconFrame = nullptr;
};
