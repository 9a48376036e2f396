#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerHUDCrafting {
 public:
  static void SetHintMenuItem(const std::string& itemId);
  static void TagRefreshNeeded();  // rebuilds its lists at its next step
};
