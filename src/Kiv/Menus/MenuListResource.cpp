#include "Kiv/Menus/MenuListResource.h"

#include <algorithm>

#include "Kiv/Menus/FindByName.h"
#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/XmlValues.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

namespace {

constexpr size_t kMaxOpenFiles = 16;  // a file that names itself must end, too

pugi::xml_node elementFrom(pugi::xml_node node) {
  while (node && node.type() != pugi::node_element) node = node.next_sibling();
  return node;
}

void cloneContent(MenuLayer& layer, const pugi::xml_node& element) {
  const SVGResource* scene = layer.GetSVGResource();
  const char *from = element.attribute("source").value(), *to = element.attribute("target").value();
  SVGGroup* source = scene ? scene->FindGroup(from) : nullptr;
  SVGGroup* target = scene ? scene->FindGroup(to) : nullptr;
  if (source && target)
    target->CopyChildren(source);
  else
    logError(layer.GetName() + " cannot copy " + from + " to " + to);
}

}  // namespace

MenuListResource::MenuListResource() = default;
MenuListResource::~MenuListResource() = default;

// ---- reading ----

void MenuListResource::Load(const std::string& fileName, bool spreadOverFrames) {
  const size_t openFiles = m_cursors.size();
  Open(fileName);
  while (!spreadOverFrames && m_cursors.size() > openFiles) PollLoading();
}

void MenuListResource::Open(const std::string& fileName) {
  const auto text = Resources::LoadText(fileName);
  auto document = std::make_shared<pugi::xml_document>();
  std::string error = "no such file";
  if (m_cursors.size() >= kMaxOpenFiles || !text || !readXml(*text, *document, &error)) {
    logError("Menu list " + fileName + ": " + error);
    return;
  }
  const pugi::xml_node first = elementFrom(document->document_element().first_child());
  if (first) m_cursors.push_back({std::move(document), first});
}

bool MenuListResource::PollLoading() {
  if (m_cursors.empty()) return true;
  // What is read may open a file that comes before the rest of this one.
  const Cursor cursor = m_cursors.back();
  const size_t place = m_cursors.size() - 1;
  m_cursors[place].next = elementFrom(cursor.next.next_sibling());
  ReadElement(cursor.next);
  if (!m_cursors[place].next) m_cursors.erase(m_cursors.begin() + ptrdiff_t(place));
  return m_cursors.empty();
}

void MenuListResource::ReadElement(const pugi::xml_node& element) {
  const std::string_view kind = element.name();
  if (kind == "menulayer")
    ReadLayer(element);
  else if (kind == "menu")
    ReadPage(element);
  else if (isSameWord(kind, "fragment"))
    Open(element.attribute("file").value());
}

void MenuListResource::ReadLayer(const pugi::xml_node& element) {
  const std::string className = element.attribute("class").value();
  auto layer = MenuClasses::Make<MenuLayer>(className.empty() ? "MenuLayer" : className);
  if (!layer && MenuClasses::s_UsePlainLayers) layer = std::make_unique<MenuLayer>();
  if (!layer) {
    logError("There is no layer class " + className);
    m_leftOut.push_back(element.attribute("name").value());
    return;
  }
  layer->SetName(element.attribute("name").value());
  layer->SetMenuListResource(this);
  if (const char* scene = element.attribute("svgfile").value(); *scene) layer->SetSVGFile(scene);

  const char* animation = element.attribute("animation").value();
  SVGAnimationResource* own = layer->GetSVGResource() ? layer->GetSVGResource()->GetAnimationResource() : nullptr;
  const bool hasChosen = layer->GetSVGAnimationResource() != nullptr;  // the class itself
  if (*animation && !(hasChosen && own))
    layer->SetAnimationResource(GetAnimation(animation));
  else if (own && !hasChosen)
    layer->SetAnimationResource(std::shared_ptr<SVGAnimationResource>(std::shared_ptr<void>(), own));
  layer->Bind();

  layer->SetRenderGroupName(element.attribute("rendergroup").value());
  layer->SetExtraData(element);
  ReadLayerContent(*layer, element, nullptr);
  m_MenuLayers.push_back(std::move(layer));
}

// Buttons within a scrolling list are its rows; they belong to the layer all the same.
void MenuListResource::ReadLayerContent(MenuLayer& layer, const pugi::xml_node& element, MenuScrollPanel* panel) {
  for (const pugi::xml_node& child : element.children()) {
    const std::string_view kind = child.name();
    if (isSameWord(kind, "option")) {
      MenuOption& option = layer.AddOption(child);
      if (panel) panel->AddMenuOption(option);
    } else if (isSameWord(kind, "scrollpanel")) {
      ReadLayerContent(layer, child, &layer.AddScrollPanel(child));
    } else if (isSameWord(kind, "clone")) {
      cloneContent(layer, child);
    }
  }
}

void MenuListResource::ReadPage(const pugi::xml_node& element) {
  auto page = std::make_unique<MenuPage>();
  page->SetName(element.attribute("name").value());
  page->SetDefault(beginsWithOneOf("tTyY", element, "default"));
  for (const pugi::xml_node& child : element.children("layer")) {
    const std::string name = child.attribute("name").value();
    if (MenuLayer* layer = FindMenuLayer(name))
      page->AddLayer(layer);
    else if (std::find(m_leftOut.begin(), m_leftOut.end(), name) == m_leftOut.end())
      logError("Page " + page->GetName() + ": there is no layer " + name + " so far");
  }
  m_MenuPages.push_back(std::move(page));
}

// ---- finding ----

MenuLayer* MenuListResource::FindMenuLayer(std::string_view name) const { return findByName(m_MenuLayers, name); }
MenuPage* MenuListResource::FindMenu(std::string_view name) const { return findByName(m_MenuPages, name); }

MenuAction& MenuListResource::AddMenuAction(std::unique_ptr<MenuAction> action) {
  return *m_MenuActions.emplace_back(std::move(action));
}

MenuAction* MenuListResource::FindMenuAction(std::string_view name) const { return findByName(m_MenuActions, name); }

void MenuListResource::InitializeActions() {
  for (auto& action : m_MenuActions) action->Initialize();
}

const std::shared_ptr<SVGAnimationResource>& MenuListResource::GetAnimation(const std::string& fileName) {
  auto& animation = m_Animations[fileName];
  if (!animation) {
    animation = std::make_shared<SVGAnimationResource>();
    animation->Load(fileName);
  }
  return animation;
}
