#include "MenuLists.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "ToolFiles.h"

namespace screens {

std::string quoted(const std::string& text) {
  std::string out = "\"";
  for (char c : text)
    if (c == '&')
      out += "&amp;";
    else if (c == '<')
      out += "&lt;";
    else if (c == '"')
      out += "&quot;";
    else
      out += c;
  return out + '"';
}

namespace {

// Writes the options and scroll panels of one layer. The game gives a touch to the first option it hits, so options are
// written from front to back, and the buttons on the rows of a list come before the list.
class LayerWriter {
 public:
  LayerWriter(const Screen& screen, std::ostream& out) : m_screen(screen), m_out(out) { CountNames(screen.entities); }

  void Write() {
    auto& name = m_screen.name;
    m_out << "  <menulayer name=" << quoted(name) << " class=" << quoted(name) << " svgfile=" << quoted(name + ".svg");
    if (!m_screen.sequences.empty()) m_out << " animation=" << quoted(name + ".xml");
    if (const std::string& group = m_screen.renderGroup; !group.empty() && group != "bottom")
      m_out << " rendergroup=" << quoted(group);  // "bottom" is the default
    for (auto& [key, value] : m_screen.attributes) m_out << ' ' << key << '=' << quoted(value);
    m_out << ">\n";
    WriteChildren(m_screen.entities);
    m_out << "  </menulayer>\n";
  }

 private:
  void CountNames(const std::vector<Entity>& entities) {
    for (auto& entity : entities) {
      m_names[entity.name]++;
      CountNames(entity.children);
    }
  }

  void WriteChildren(const std::vector<Entity>& entities) {
    for (auto entity = entities.rbegin(); entity != entities.rend(); ++entity) {
      m_above.push_back(&*entity);
      if (entity->scroll)
        WriteScrollPanel(*entity);
      else
        WriteChildren(entity->children);
      m_above.pop_back();
      if (entity->button && entity->button->rowClass.empty()) WriteOption(*entity, "    ");
    }
  }

  void WriteScrollPanel(const Entity& panel) {
    m_window = panel.scroll->window;
    for (auto& row : panel.children) {
      m_above.push_back(&row);
      WriteChildren(row.children);
      m_above.pop_back();
    }
    m_out << "    <scrollpanel name=" << quoted(panel.name) << " vertical=\"true\" clipbox=" << quoted(m_window)
          << " recycling=" << (panel.scroll->recycling ? "\"true\"" : "\"false\"") << ">\n";
    for (auto& row : panel.children) WriteOption(row, "      ");
    m_out << "    </scrollpanel>\n";
    m_window.clear();
  }

  // A unique name is sufficient. Other entities are found below the nearest ancestor with a unique name.
  void WriteName(const Entity& entity) {
    m_out << " name=";
    if (m_names[entity.name] == 1) {
      m_out << quoted(entity.name);
      return;
    }
    auto group = std::find_if(m_above.rbegin(), m_above.rend(), [&](auto above) { return m_names[above->name] == 1; });
    if (group == m_above.rend())
      throw SourceError(m_screen.file, entity.line,
                        "several buttons are called \"" + entity.name + "\" and no group above tells them apart");
    m_out << quoted((*group)->name) << " subentity=" << quoted(entity.name);
  }

  void WriteOption(const Entity& entity, const char* indent) {
    auto& button = *entity.button;
    m_out << indent << "<option";
    if (!button.rowClass.empty()) m_out << " class=" << quoted(button.rowClass);
    WriteName(entity);
    if (!button.touch.empty()) m_out << " hitbox=" << quoted(button.touch);
    if (!m_window.empty()) m_out << " clipbox=" << quoted(m_window);
    const bool hasPressAnimation =
        std::any_of(entity.children.begin(), entity.children.end(), [](auto& child) { return child.name == "Press"; });
    if (hasPressAnimation)
      m_out << " animation=\"ButtonPress.xml\"";
    else if (button.rowClass.empty() && (entity.kind == Kind::Group || entity.kind == Kind::Image))
      m_out << " FocusScaleTint=\"true\"";  // a panel is the background of a drawer and does not react
    const std::string action = ActionOf(button);
    if (action.empty())
      m_out << "/>\n";
    else
      m_out << "><input type=\"select\" action=" << quoted(action) << "/></option>\n";
  }

  static std::string ActionOf(const Button& button) {
    if (!button.code) return button.action;
    const std::string event = "SetIntProperty(MenuEvent, " + std::to_string(*button.code) + ")";
    return button.action.empty() ? event : "List(" + event + ", " + button.action + ")";
  }

  const Screen& m_screen;
  std::ostream& m_out;
  std::map<std::string, int> m_names;
  std::vector<const Entity*> m_above;
  std::string m_window;
};

}  // namespace

MenuLists::MenuLists(const std::string& path) : m_path(path) {
  std::map<std::string, std::vector<std::string>> sets;
  for (auto& line : readSourceFile(path)) {
    const std::string& name = line.Argument(0, "a name");
    std::vector<std::string> layers;
    for (size_t i = 1; i < line.arguments.size(); i++) {
      auto set = sets.find(line.arguments[i]);
      if (set == sets.end())
        layers.push_back(line.arguments[i]);
      else
        layers.insert(layers.end(), set->second.begin(), set->second.end());
    }
    if (line.word == "layers")
      sets[name] = layers;
    else if (line.word == "list" && !m_lists.empty() && m_lists.back().name == name)
      m_lists.back().layers.insert(m_lists.back().layers.end(), layers.begin(), layers.end());
    else if (line.word == "list")
      m_lists.push_back({name, layers, line});
    else if (line.word == "page")
      m_pages.push_back({name, line.Get("start") == "1", layers, line});
    else
      throw SourceError(line, "\"" + line.word + "\" is not allowed here; expected list, layers or page");
  }
}

std::vector<std::vector<const MenuLists::Page*>> MenuLists::AssignPages(const std::vector<Screen>& screens) const {
  std::map<std::string, size_t> listOf;  // by layer
  for (size_t i = 0; i < m_lists.size(); i++)
    for (auto& layer : m_lists[i].layers)
      if (!listOf.emplace(layer, i).second) throw SourceError(m_lists[i].line, layer + " is already in a list above");
  for (auto& screen : screens)
    if (!screen.entities.empty() && !listOf.count(screen.name))
      throw SourceError(m_path, 0, screen.name + " is in no list");

  std::vector<std::vector<const Page*>> pages(m_lists.size());
  for (auto& page : m_pages) {
    size_t last = 0;
    for (auto& layer : page.layers) {
      auto list = listOf.find(layer);
      if (list == listOf.end()) throw SourceError(page.line, "no layer is called \"" + layer + "\"");
      last = std::max(last, list->second);
    }
    pages[last].push_back(&page);
  }
  return pages;
}

void MenuLists::Write(const std::vector<Screen>& screens, const std::string& folder) const {
  const auto pages = AssignPages(screens);
  for (size_t i = 0; i < m_lists.size(); i++) {
    std::ostringstream out;
    out << "<menulist>\n";
    for (auto& layer : m_lists[i].layers) {
      auto screen = std::find_if(screens.begin(), screens.end(), [&](auto& one) { return one.name == layer; });
      if (screen == screens.end()) throw SourceError(m_lists[i].line, "no screen is called \"" + layer + "\"");
      LayerWriter(*screen, out).Write();
    }
    for (auto page : pages[i]) {
      out << "  <menu name=" << quoted(page->name) << (page->start ? " default=\"true\"" : "") << ">\n";
      for (auto& layer : page->layers) out << "    <layer name=" << quoted(layer) << "/>\n";
      out << "  </menu>\n";
    }
    out << "</menulist>\n";
    writeCompiled(folder + "/" + m_lists[i].name + ".xml", out.str());
  }
}

}  // namespace screens
