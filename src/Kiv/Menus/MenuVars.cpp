#include "Kiv/Menus/MenuVars.h"

bool MenuVars::SetIntProperty(std::string_view name, int value) {
  static constexpr struct {
    std::string_view name;
    void (MenuVars::*set)(int);
  } kProperties[] = {{"MenuEvent", &MenuVars::SetMenuEvent},
                     {"HUDMenuEvent", &MenuVars::SetHUDMenuEvent},
                     {"StoreSubMenu", &MenuVars::SetStoreSubMenu},
                     {"CoalitionBadge", &MenuVars::SetCoalitionBadge}};
  for (const auto& property : kProperties) {
    if (property.name != name) continue;
    (this->*property.set)(value);
    return true;
  }
  return false;
}
