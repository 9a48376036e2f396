#pragma once
#include <memory>
#include <string>

class Texture;

// A card of the build menu.
class MenuOptionBuildMenuItem {
 public:
  // The picture of a building; ids are shortened from the end until one has a picture. Null when none has.
  static std::shared_ptr<Texture> GetBuildingRender(const std::string& databaseId);
};
