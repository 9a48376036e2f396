#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerLanguageSelect {
 public:
  static void SetPreviousMenu(const std::string& name);  // where the picker returns to
};
