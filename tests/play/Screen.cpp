/*
 * Reads the current menu as a player sees it and turns its elements into pixel positions that
 * tests can touch. Every query starts from the visible layers, front first, and walks their SVG
 * trees, so hidden elements and layers behind a popup are not found. Nothing is cached: each call
 * looks at the menu's present state.
 */
#include "play/Screen.h"

#include <algorithm>

#include "Kiv/Menus/MenuOption.h"
#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/text/SVGText.h"
#include "engine/drawing/Drawing.h"

namespace {

std::vector<MenuLayer*> visibleLayers() {
  std::vector<MenuLayer*> layers;
  const MenuPage* page = MenuRoot::Instance() ? MenuRoot::Instance()->GetCurrentMenu() : nullptr;
  if (!page) return layers;
  // Layer 0 is the front one. While a message box is open, everything behind it is left out.
  const int count = page->HasLayerMessageBox() ? 1 : page->GetNumMenuLayers();  // the newest popup is in front
  for (int i = 0; i < count; i++) {
    MenuLayer* layer = page->GetMenuLayer(i);
    // Layers without a hierarchy are dropped here, so callers can dereference it without a test.
    if (layer->IsActive() && layer->IsVisible() && layer->GetHierarchy()) layers.push_back(layer);
  }
  return layers;
}

bool isDrawn(SVGEntity& entity) { return entity.IsShown() && entity.VisibleForRender(); }

Vector2 centreOf(const SVGEntity::Bounds& bounds) { return (bounds.tl + bounds.br) / 2.f; }

// None for a point beyond the screen's edges.
std::optional<Vector2> toPixels(const MenuLayer& layer, Vector2 point) {
  // The layer gives fractions of the screen. With a width of 1280, a share of .25 becomes pixel
  // 320.
  const Vector2 share = layer.SVGSpaceToScreenSpace(point);
  if (share.x <= 0 || share.x >= 1 || share.y <= 0 || share.y >= 1) return std::nullopt;
  return share * Vector2(float(Drawing::GetWidth()), float(Drawing::GetHeight()));
}

// Searches depth first for a path such as "panel/title". Each further name may lie at any depth
// below the one before it, not only among its direct children.
SVGEntity* findDrawn(SVGEntity& from, std::string_view path) {
  // An invisible entity hides its whole subtree. One that merely is not drawn itself still has its
  // children searched.
  if (!from.IsVisible()) return nullptr;
  const size_t slash = path.find('/');
  if (from.GetName() == path.substr(0, slash) && isDrawn(from)) {
    if (slash == path.npos) return &from;
    // When the rest of the path is not found here, the search goes on to other entities of the
    // same name.
    if (SVGEntity* below = findDrawn(from, path.substr(slash + 1))) return below;
  }
  for (SVGEntity* child = from.FirstChild(); child; child = child->NextSibling())
    if (SVGEntity* found = findDrawn(*child, path)) return found;
  return nullptr;
}

void readAll(SVGEntity& entity, std::vector<std::string>& texts) {
  if (!entity.IsVisible()) return;
  if (auto* text = dynamic_cast<SVGText*>(&entity); text && isDrawn(*text) && !text->GetDisplayString().empty())
    texts.emplace_back(text->GetDisplayString());
  for (SVGEntity* child = entity.FirstChild(); child; child = child->NextSibling()) readAll(*child, texts);
}

}  // namespace

std::vector<Screen::Button> Screen::GetButtons() {
  std::vector<Button> buttons;
  for (MenuLayer* layer : visibleLayers())
    for (int i = 0; layer->HasFocus() && i < layer->GetNumOptions(); i++) {
      MenuOption* option = layer->GetOption(i);
      if (!option->IsActive() || !option->CanBeFocused() || !option->GetEntity() || !isDrawn(*option->GetEntity()))
        continue;
      const auto bounds = option->GetBounds();
      // An option can be scrolled out of its clip box and still count as drawn, so its centre is
      // tested as well.
      if (!bounds || !option->ClipBoxOK(centreOf(*bounds))) continue;
      if (const auto position = toPixels(*layer, centreOf(*bounds)))
        buttons.push_back({layer, option, option->GetMenuEvent(), *position});
    }
  return buttons;
}

std::optional<Vector2> Screen::FindButton(int code) {
  for (const Button& button : GetButtons())
    if (button.code == code) return button.position;
  return std::nullopt;
}

SVGEntity* Screen::Find(std::string_view name) {
  for (MenuLayer* layer : visibleLayers())
    if (SVGEntity* entity = findDrawn(*layer->GetHierarchy(), name)) return entity;
  return nullptr;
}

// Does not use Find, because the conversion to pixels needs the layer too. The first match
// decides, even if it lies off the screen and gives no position.
std::optional<Vector2> Screen::PositionOf(std::string_view name) {
  for (MenuLayer* layer : visibleLayers())
    if (SVGEntity* entity = findDrawn(*layer->GetHierarchy(), name))
      return toPixels(*layer, centreOf(entity->GetBounds()));
  return std::nullopt;
}

// Uses the entity's own origin instead of the centre of its bounds.
std::optional<Vector2> Screen::OriginOf(std::string_view name) {
  for (MenuLayer* layer : visibleLayers())
    if (SVGEntity* entity = findDrawn(*layer->GetHierarchy(), name))
      return toPixels(*layer, Vector2(entity->GetWorldPosition()));
  return std::nullopt;
}

std::string Screen::Read(std::string_view name) {
  // The cast gives null both for a missing entity and for one that is not text, so both read as
  // empty.
  const auto* text = dynamic_cast<SVGText*>(Find(name));
  return text ? std::string(text->GetDisplayString()) : std::string();
}

std::vector<std::string> Screen::ReadAll() {
  std::vector<std::string> texts;
  for (MenuLayer* layer : visibleLayers()) readAll(*layer->GetHierarchy(), texts);
  return texts;
}

// Compares whole texts; a part of a longer one does not count.
bool Screen::Says(std::string_view text) { return std::ranges::count(ReadAll(), text) > 0; }
