// The icons of resources. Panels use separate textures; the HUD uses images on the texture pages of the menus.
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "core/framework/PlatformUtils.h"
#include "core/framework/config/EngineConfig.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ProgressionTables.h"
#include "engine/drawing/textures/Texture.h"
#include "hud/build/MenuOptionBuildMenuItem.h"

static constexpr const char* kMissingHudIcon = "SVG/PNG/HUDResourceIcons/HUDResourceIcon_Missing.png";

// A name from the table replaces the whole file name. Without one, "wood" gives
// "SVG/PNG/ResourceIcon_wood".
std::string Economy::GetResourceIconPath(const std::string& resourceId) const {
  const std::string* name = ResourceIconsDatabase::Instance().GetMapping(resourceId);
  return "SVG/PNG/" + (name ? *name : "ResourceIcon_" + resourceId);
}

// Tries the resource's own icon, then the common image for missing icons, and last a plain texture
// made in memory, which needs no file.
std::shared_ptr<Texture> Economy::GetResourceIcon(const std::string& resourceId) {
  const std::string& root = Kiv::EngineConfig::ASSET_MANAGER_ROOT;
  if (auto icon = PlatformUtils::LoadTexture(root + GetResourceIconPath(resourceId))) return icon;
  if (auto missing = PlatformUtils::LoadTexture(root + "SVG/PNG/ResourceIcon_Missing")) return missing;
  // Made on first need and kept, so later failures share one texture.
  if (!m_MissingResourceIcon)
    m_MissingResourceIcon = Texture::Create("MissingResourceIcon", 16, 16, Colour{0, 1, 1, 1});
  return m_MissingResourceIcon;
}

void Economy::SetResourceIcon(SVGImage& image, const std::string& resourceId) {
  image.SetTexture(GetResourceIcon(resourceId), "Custom/SpriteShader", false, Vector2(0));
}

// The name of an icon on a texture page: its path without folder and extension.
static std::string pageKey(const std::string& path) {
  // Without a slash, rfind gives npos, and adding 1 wraps to 0, the start of the path.
  const size_t begin = path.rfind('/') + 1;
  size_t end = path.rfind(".png");
  // An extension found at or before the start of the name does not count. "SVG/PNG/HUDIcon.png"
  // gives "HUDIcon"; a name with neither spelling of the extension is kept whole.
  if (end == std::string::npos || end <= begin) end = path.rfind(".PNG");
  return end == std::string::npos || end <= begin ? path.substr(begin) : path.substr(begin, end - begin);
}

std::string Economy::GetHUDresourceIconPath(const std::string& resourceId) {
  // Holds only paths that were found on a texture page, so a hit needs no new check.
  if (const auto known = m_ValidHUDIconPaths.find(resourceId); known != m_ValidHUDIconPaths.end()) return known->second;
  const std::string* name = ResourceIconsDatabase::Instance().GetMapping(resourceId);
  // The convention adds ".png" here; a name from the table is used as it stands.
  const std::string path = "SVG/PNG/HUDResourceIcons/HUD" + (name ? *name : "ResourceIcon_" + resourceId + ".png");
  const MenuRoot* menus = MenuRoot::Instance();
  const TexturePageLoader* pages = menus ? menus->GetTexturePages() : nullptr;
  // The substitute is not remembered, so an icon asked for before its page is available can still
  // be found by a later call.
  if (!pages || !pages->GetTextureMapping(pageKey(path))) return kMissingHudIcon;
  return m_ValidHUDIconPaths[resourceId] = path;
}

void Economy::SetHUDResourceIcon(SVGImage& image, const std::string& resourceId) {
  image.SetTexture(GetHUDresourceIconPath(resourceId), false, Vector2(0));
}

// Shows the render of the building, or the general fallback image if there is none.
void EconomyLevelData::LoadBuildingRender(SVGImage& image) const {
  if (auto render = MenuOptionBuildMenuItem::GetBuildingRender(m_Id))
    image.SetTexture(render, "Custom/SpriteShader", false, Vector2(0));
  else
    image.SetTextureFromPath(GameConfig::BUILDING_FALLBACK_ICON_PATH, false, Vector2(0));
}
