#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerHUDCampStatus {
 public:
  enum Tab { eCamp = 0, ePeople = 1 };
  static void OpenMenu(Tab defaultTab);
};
