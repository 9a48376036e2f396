#include "Kiv/Menus/MenuAction.h"

#include "Kiv/Menus/MenuActions.h"
#include "engine/base/Numbers.h"

namespace {

template <class Action>
std::unique_ptr<MenuAction> make() {
  return std::make_unique<Action>();
}

constexpr struct {
  std::string_view name;
  std::unique_ptr<MenuAction> (*make)();
} kActions[] = {{"SetIntProperty", make<MenuActionSetIntProperty>},
                {"NewMenu", make<MenuActionNewMenu>},
                {"DisplayMessageBox", make<MenuActionDisplayMessageBox>},
                {"RemoveMessageBox", make<MenuActionRemoveMessageBox>},
                {"PlaySubAnimation", make<MenuActionPlaySubAnimation>},
                {"List", make<MenuActionList>},
                {"QuitGame", make<MenuActionQuitGame>}};

std::string_view withoutBlanks(std::string_view text) {
  constexpr std::string_view kBlanks = " \t";
  text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
  return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

}  // namespace

std::unique_ptr<MenuAction> MenuAction::CreateMenuAction(std::string_view text, MenuLayer* layer) {
  const size_t bracket = text.find('(');
  if (bracket == text.npos) return nullptr;
  for (const auto& kind : kActions) {
    if (kind.name != text.substr(0, bracket)) continue;
    auto action = kind.make();
    action->SetMenuLayer(layer);
    action->SetParams(text);
    return action;
  }
  return nullptr;
}

std::vector<std::string> MenuAction::SplitParams(std::string_view text) {
  std::vector<std::string> parameters;
  size_t start = text.find('(');
  if (start == text.npos) return parameters;
  int depth = 0;
  for (size_t i = ++start; i < text.size() && depth >= 0; i++) {
    if (text[i] == '(') depth++;
    if (text[i] == ')') depth--;
    const bool ends = depth < 0 || (depth == 0 && text[i] == ',');
    if (!ends) continue;
    const std::string_view parameter = withoutBlanks(text.substr(start, i - start));
    if (!parameter.empty()) parameters.emplace_back(parameter);
    start = i + 1;
  }
  return parameters;
}

const std::string& MenuAction::GetParam(size_t index) const {
  static const std::string s_none;
  return index < m_ParamList.size() ? m_ParamList[index] : s_none;
}

int MenuAction::GetIntParam(size_t index) const {
  int value = 0;
  readNumber(GetParam(index), value);
  return value;
}
