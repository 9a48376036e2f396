#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerCampNamePopup {
 public:
  static void ShowPopup(const Ref<VillageSign>& toEdit);
};
