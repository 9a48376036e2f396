/*
 * Turns the source file of the menus and the parsed screens into one XML document for each list.
 * The constructor reads the source into m_lists and m_pages. Write then has AssignPages check the
 * layers and choose a list for each page, lets a LayerWriter add one screen after another to the
 * document, and puts the pages behind them. A LayerWriter counts the names in its screen before it
 * walks the tree; on the way, m_above and m_window tell which entities and which list window
 * enclose the option being written.
 */
#include "MenuLists.h"

#include <algorithm>
#include <map>
#include <pugixml.hpp>

#include "ToolFiles.h"

namespace screens {

namespace {

// Appends without looking for an attribute of that name, so a second call for the same one writes
// it twice.
void set(pugi::xml_node element, const char* attribute, const std::string& value) {
  element.append_attribute(attribute).set_value(value.c_str());
}

// Writes the options and scroll panels of one layer. The game gives a touch to the first option it hits, so options are
// written from front to back, and the buttons on the rows of a list come before the list.
class LayerWriter {
 public:
  // The names are counted before Write runs, because WriteName must know of duplicates anywhere in
  // the screen, also among entities that are no buttons.
  LayerWriter(const Screen& screen, pugi::xml_node list) : m_screen(screen), m_layer(list.append_child("menulayer")) {
    CountNames(screen.entities);
  }

  void Write() {
    auto& name = m_screen.name;
    set(m_layer, "name", name);
    set(m_layer, "class", name);
    set(m_layer, "svgfile", name + ".svg");
    if (!m_screen.sequences.empty()) set(m_layer, "animation", name + ".xml");
    if (const std::string& group = m_screen.renderGroup; !group.empty() && group != "bottom")
      set(m_layer, "rendergroup", group);  // "bottom" is the default
    for (auto& [key, value] : m_screen.attributes) set(m_layer, key.c_str(), value);
    WriteChildren(m_screen.entities);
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
      // Comes after the children, since they lie in front of their parent. A button with a
      // rowClass gets no option in the layer itself.
      if (entity->button && entity->button->rowClass.empty()) WriteOption(*entity, m_layer);
    }
  }

  void WriteScrollPanel(const Entity& entity) {
    // While this is set, WriteOption clips what it writes to the window: first the buttons on the
    // rows, then the rows themselves. It is cleared at the end so that the options behind the list
    // are not clipped.
    m_window = entity.scroll->window;
    for (auto& row : entity.children) {
      m_above.push_back(&row);
      WriteChildren(row.children);
      m_above.pop_back();
    }
    pugi::xml_node panel = m_layer.append_child("scrollpanel");
    set(panel, "name", entity.name);
    set(panel, "vertical", "true");
    set(panel, "clipbox", m_window);
    set(panel, "recycling", entity.scroll->recycling ? "true" : "false");
    // The list is still in m_above here, so its name can serve for rows whose own name is not
    // unique. Each row must have a button, which WriteOption dereferences.
    for (auto& row : entity.children) WriteOption(row, panel);
    m_window.clear();
  }

  // A unique name is sufficient. Other entities are found below the nearest ancestor with a unique name.
  void WriteName(const Entity& entity, pugi::xml_node option) {
    if (m_names[entity.name] == 1) return set(option, "name", entity.name);
    // Two buttons called Buy in the groups Gold and Gems, whose names occur once, become name Gold
    // with subentity Buy and name Gems with subentity Buy.
    auto group = std::find_if(m_above.rbegin(), m_above.rend(), [&](auto above) { return m_names[above->name] == 1; });
    if (group == m_above.rend())
      throw SourceError(m_screen.file, entity.line,
                        "several buttons are called \"" + entity.name + "\" and no group above tells them apart");
    set(option, "name", (*group)->name);
    set(option, "subentity", entity.name);
  }

  void WriteOption(const Entity& entity, pugi::xml_node parent) {
    auto& button = *entity.button;
    pugi::xml_node option = parent.append_child("option");
    if (!button.rowClass.empty()) set(option, "class", button.rowClass);
    WriteName(entity, option);
    if (!button.touch.empty()) set(option, "hitbox", button.touch);
    if (!m_window.empty()) set(option, "clipbox", m_window);
    // Looks at direct children only; a Press further down does not count.
    const bool hasPressAnimation =
        std::any_of(entity.children.begin(), entity.children.end(), [](auto& child) { return child.name == "Press"; });
    if (hasPressAnimation)
      set(option, "animation", "ButtonPress.xml");
    else if (button.rowClass.empty() && (entity.kind == Kind::Group || entity.kind == Kind::Image))
      set(option, "FocusScaleTint", "true");  // a panel is the background of a drawer and does not react
    const std::string action = ActionOf(button);
    // The option stays without an input, but it is still in the layer and can be hit.
    if (action.empty()) return;
    pugi::xml_node input = option.append_child("input");
    set(input, "type", "select");
    set(input, "action", action);
  }

  // Tests whether there is a code, so code 0 sends an event too. Code 7 and the action Close give
  // List(SetIntProperty(MenuEvent, 7), Close), with the event first; without both the result is
  // empty.
  static std::string ActionOf(const Button& button) {
    if (!button.code) return button.action;
    const std::string event = "SetIntProperty(MenuEvent, " + std::to_string(*button.code) + ")";
    return button.action.empty() ? event : "List(" + event + ", " + button.action + ")";
  }

  const Screen& m_screen;
  pugi::xml_node m_layer;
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
      // A set is replaced by its layers while reading, so it must stand above the lines that use
      // it; a name that is no set yet counts as a layer. After "layers Bars Top Bottom", the line
      // "page Shop Bars Goods" holds Top, Bottom and Goods.
      auto set = sets.find(line.arguments[i]);
      if (set == sets.end())
        layers.push_back(line.arguments[i]);
      else
        layers.insert(layers.end(), set->second.begin(), set->second.end());
    }
    // A list line with the same name as the list before it continues that list, and errors keep
    // pointing to its first line. Page lines in between make no difference.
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

// The returned pointers lead into m_pages, so they hold only as long as this object is unchanged.
// A layer may occur once in all lists together.
std::vector<std::vector<const MenuLists::Page*>> MenuLists::AssignPages(const std::vector<Screen>& screens) const {
  std::map<std::string, size_t> listOf;  // by layer
  for (size_t i = 0; i < m_lists.size(); i++)
    for (auto& layer : m_lists[i].layers)
      if (!listOf.emplace(layer, i).second) throw SourceError(m_lists[i].line, layer + " is already in a list above");
  // A screen without entities, which may hold just sequences, can be left out of the lists.
  for (auto& screen : screens)
    if (!screen.entities.empty() && !listOf.count(screen.name))
      throw SourceError(m_path, 0, screen.name + " is in no list");

  std::vector<std::vector<const Page*>> pages(m_lists.size());
  for (auto& page : m_pages) {
    // The highest list index wins: layers in lists 0 and 2 put the page into list 2. A page
    // without layers stays in list 0.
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
  // Runs before the first file is written, so its errors leave the folder as it was.
  const auto pages = AssignPages(screens);
  for (size_t i = 0; i < m_lists.size(); i++) {
    pugi::xml_document document;
    pugi::xml_node list = document.append_child("menulist");
    for (auto& layer : m_lists[i].layers) {
      auto screen = std::find_if(screens.begin(), screens.end(), [&](auto& one) { return one.name == layer; });
      if (screen == screens.end()) throw SourceError(m_lists[i].line, "no screen is called \"" + layer + "\"");
      LayerWriter(*screen, list).Write();
    }
    for (auto page : pages[i]) {
      pugi::xml_node menu = list.append_child("menu");
      set(menu, "name", page->name);
      if (page->start) set(menu, "default", "true");
      for (auto& layer : page->layers) set(menu.append_child("layer"), "name", layer);
    }
    writeCompiled(folder + "/" + m_lists[i].name + ".xml", document);
  }
}

}  // namespace screens
