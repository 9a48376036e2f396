/*
 * Fills numbers into entity names and logs the names that a scene lacks.
 */
#include "Kiv/Menus/SceneBinder.h"

#include "core/framework/debug/Debug.h"

std::string numbered(std::string_view pattern, int number) {
  std::string name;
  for (const char letter : pattern) {
    // Each # takes the whole number: "A#_#" with 12 is "A12_12".
    if (letter == '#')
      name += std::to_string(number);
    else
      name += letter;
  }
  return name;
}

void SceneBinder::ReportMissing(std::string_view name) const {
  Kiv::Debug::LogError("There is no entity ", name, " of the required type in ", m_Scope ? m_Scope->GetName() : "");
}
