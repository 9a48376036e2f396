#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerHUDLevelUp {
 public:
  static void SetRewards(const ResourceBundle& rewards);  // before the page "LevelUp" starts
  static bool IsShowing();
};
