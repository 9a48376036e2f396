/*
 * Reads menu lists from XML into layers, pages and button actions. Open parses a file and pushes a
 * cursor to its first element; PollLoading takes one element from the top cursor, and ParseElement
 * builds a layer or a page from it or opens a fragment. Load repeats this at once or leaves it to
 * the caller. Names are looked up while reading, so a layer or an action has to be read before
 * something refers to it. Errors are logged, and reading goes on with the next element.
 */
#include "Kiv/Menus/MenuListResource.h"

#include <algorithm>

#include "Kiv/Menus/FindByName.h"
#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "core/framework/data/XMLHelper.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

namespace {

void cloneContent(MenuLayer& layer, const pugi::xml_node& element) {
  const SVGResource* scene = layer.GetSVGResource();
  const char *from = element.attribute("source").value(), *to = element.attribute("target").value();
  SVGGroup* source = scene ? scene->FindGroup(from) : nullptr;
  // Without a scene both groups are null, which ends in the same error as a wrong name.
  SVGGroup* target = scene ? scene->FindGroup(to) : nullptr;
  if (source && target)
    target->CopyChildren(source);
  else
    logError(std::string("Menulayer SVG Clone , Invalid source or target ") + from + " -> " + to);
}

}  // namespace

MenuListResource::MenuListResource(const std::string& fileName) {
  Load(fileName, false);
  // Load reports its errors to the log alone, so this is set even if the list could not be read.
  m_Loaded = true;
}

MenuListResource::~MenuListResource() = default;

// ---- reading ----

void MenuListResource::Load(const std::string& fileName, bool spreadOverFrames) {
  // Lists opened earlier may still wait on the stack. With 2 cursors waiting, the loop below stops
  // when the size is 2 again and leaves those lists where they were.
  const size_t openFiles = m_cursors.size();
  Open(fileName, nullptr);
  while (!spreadOverFrames && m_cursors.size() > openFiles) PollLoading();
}

void MenuListResource::Open(const std::string& fileName, const std::shared_ptr<const File>& within) {
  const auto fail = [&](const std::string& reason) {
    logError("** XML ERROR parsing file " + fileName + " **\n" + reason);
  };
  // Walks up the chain of including files. A file that includes itself, directly or through
  // others, would otherwise be opened without end. Including one file twice side by side is fine.
  for (const File* outer = within.get(); outer; outer = outer->within.get())
    if (outer->name == fileName) return fail("it is a fragment of itself");
  const auto text = Resources::LoadText(fileName);
  if (!text) return fail("there is no such file");

  const auto file = std::make_shared<File>();
  file->name = fileName;
  file->within = within;
  if (std::string error; !readXml(*text, file->document, &error)) return fail(error);
  OpenChildren(file, file->document.document_element());
}

void MenuListResource::OpenChildren(std::shared_ptr<const File> file, const pugi::xml_node& parent) {
  // An element without child elements pushes nothing, so a cursor on the stack has an element to
  // read, as PollLoading expects. The node points into the document, which the shared file keeps
  // alive.
  if (const pugi::xml_node first = XMLHelper::FirstChildElement(parent)) m_cursors.push_back({std::move(file), first});
}

bool MenuListResource::PollLoading() {
  if (m_cursors.empty()) return true;
  // The cursor is copied and the stack moved on before parsing, because ParseElement may push a
  // fragment. That can reallocate the vector, and the fragment has to lie above the rest of this
  // file. If this was the last element, the copy still holds the document.
  const Cursor cursor = m_cursors.back();
  m_cursors.back().next = XMLHelper::NextSiblingElement(cursor.next);
  if (!m_cursors.back().next) m_cursors.pop_back();
  ParseElement(cursor);
  return m_cursors.empty();
}

// Opening a fragment puts it on top of the stack, so it is read before the rest of the file that includes it. Elements
// with other names are skipped.
void MenuListResource::ParseElement(const Cursor& cursor) {
  const pugi::xml_node& element = cursor.next;
  const std::string_view kind = element.name();
  if (kind == "menulayer") {
    ParseMenuLayer(element);
  } else if (kind == "menu") {
    ParseMenu(element, cursor.file->name);
  } else if (isSameWord(kind, "fragment")) {
    const std::string fileName = element.attribute("file").value();
    // Without a file name, the elements come from this same document: those inside the fragment's
    // first child element.
    if (fileName.empty()) return OpenChildren(cursor.file, XMLHelper::FirstChildElement(element));
    // The log leaves out the extension. Without one, rfind gives npos and the whole name is kept.
    Kiv::Debug::Log("Load:", std::string_view(fileName).substr(0, fileName.rfind(".xml")));
    Open(fileName, cursor.file);
  }
}

void MenuListResource::ParseMenuLayer(const pugi::xml_node& element) {
  const std::string className = element.attribute("class").value();
  auto layer = className.empty() ? std::make_unique<MenuLayer>() : MenuClasses::Make<MenuLayer>(className);
  if (!layer) {
    logError("MenuListResource::ParseFile - Unknown MenuLayer class type " + className);
    // ParseMenu looks here, so a page that names this layer does not log a second error.
    m_SkippedLayers.push_back(element.attribute("name").value());
    return;
  }
  layer->SetName(element.attribute("name").value());
  layer->SetMenuListResource(this);
  // The scene has to be set first: ChooseAnimation asks it for its animation, and ParseLayer
  // passes it to the options.
  if (const char* scene = element.attribute("svgfile").value(); *scene) layer->SetSVGFile(scene);
  ChooseAnimation(*layer, element.attribute("animation").value());
  layer->Bind();
  if (const char* group = element.attribute("rendergroup").value(); *group) layer->SetRenderGroupName(group);
  layer->SetExtraData(element);
  ParseLayer(*layer, element, nullptr);
  m_MenuLayers.push_back(std::move(layer));
}

// Uses the file that the list names, or else the animation within the scene file. A layer class may have set its own.
void MenuListResource::ChooseAnimation(MenuLayer& layer, const std::string& fileName) {
  // This pointer belongs to the scene. The shared pointer made from it below has an empty owner
  // and deletes nothing, so the scene has to outlive its use.
  SVGAnimationResource* sceneAnimation =
      layer.GetSVGResource() ? layer.GetSVGResource()->GetAnimationResource() : nullptr;
  // When the layer and the scene both have an animation, the layer keeps its own and the file name
  // is ignored.
  if (layer.GetSVGAnimationResource() && sceneAnimation) return;
  if (!fileName.empty())
    layer.SetAnimationResource(GetAnimation(fileName));
  else if (sceneAnimation)  // the scene keeps the ownership
    layer.SetAnimationResource(std::shared_ptr<SVGAnimationResource>(std::shared_ptr<void>(), sceneAnimation));
}

// Buttons inside a scrolling list become its rows, and are buttons of the layer as well.
void MenuListResource::ParseLayer(MenuLayer& layer, const pugi::xml_node& element, MenuScrollPanel* panel) {
  // Children are handled in document order, so options that follow a clone find a scene that
  // already has the copies.
  for (const pugi::xml_node& child : element.children()) {
    const std::string_view kind = child.name();
    if (isSameWord(kind, "option")) {
      MenuOption& option = layer.AddOption(layer.GetSVGResource(), child);
      if (panel) panel->AddMenuOption(option);
    } else if (isSameWord(kind, "scrollpanel")) {
      // The panel is passed down, so an option belongs to the innermost list around it.
      ParseLayer(layer, child, &layer.AddScrollPanel(layer.GetSVGResource(), child));
    } else if (isSameWord(kind, "clone")) {
      cloneContent(layer, child);
    }
  }
}

void MenuListResource::ParseMenu(const pugi::xml_node& element, const std::string& fileName) {
  auto page = std::make_unique<MenuPage>();
  page->SetName(element.attribute("name").value());
  page->SetDefault(beginsWithOneOf("tTyY", element, "default"));
  for (const pugi::xml_node& child : element.children("layer")) {
    const std::string name = child.attribute("name").value();
    if (MenuLayer* layer = FindMenuLayer(name))
      page->AddLayer(layer);
    else if (std::find(m_SkippedLayers.begin(), m_SkippedLayers.end(), name) == m_SkippedLayers.end())
      logError("MenuListResource " + fileName + " : Invalid layer name " + name);
  }
  m_MenuPages.push_back(std::move(page));
}

// ---- finding ----

MenuLayer* MenuListResource::FindMenuLayer(std::string_view name) const { return findByName(m_MenuLayers, name); }
MenuPage* MenuListResource::FindMenu(std::string_view name) const { return findByName(m_MenuPages, name); }

MenuAction& MenuListResource::AddMenuAction(std::unique_ptr<MenuAction> action) {
  // The action lives on the heap, so the reference, and the pointers that buttons keep, stay valid
  // when the vector grows.
  return *m_MenuActions.emplace_back(std::move(action));
}

MenuAction* MenuListResource::FindMenuAction(std::string_view name) const { return findByName(m_MenuActions, name); }

void MenuListResource::InitializeActions() {
  // ReadAction does not call Initialize and leaves it to this pass, whereas a button made by code
  // initializes its own action. Initialize must not add actions here, as a growing vector would
  // break the loop.
  for (auto& action : m_MenuActions) action->Initialize();
}

const std::shared_ptr<SVGAnimationResource>& MenuListResource::GetAnimation(const std::string& fileName) {
  auto& animation = m_Animations[fileName];
  // The entry is filled before loading and stays even if that fails, so a bad file is not tried
  // again.
  if (!animation) {
    animation = std::make_shared<SVGAnimationResource>();
    animation->Load(fileName);
  }
  return animation;
}
