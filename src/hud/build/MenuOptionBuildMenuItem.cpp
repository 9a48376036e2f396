#include "hud/build/MenuOptionBuildMenuItem.h"

#include "engine/files/Resources.h"

// STAND-IN: neutral answers until this class is built.
std::shared_ptr<Texture> MenuOptionBuildMenuItem::GetBuildingRender(const std::string& databaseId) {
  for (std::string id = databaseId; !id.empty(); id.pop_back())
    if (auto picture = Resources::LoadTexture("AssetManager/SVG/PNG/BuildingRenders/" + id)) return picture;
  return nullptr;
}
