#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerHUDStoreHouse {
 public:
  enum Display { eInventory = 1, eTools = 2 };
  static void SetMode(Display display);
};
