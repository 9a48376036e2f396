#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerIAPCratePopup {
 public:
  using OnClaimed = std::function<void()>;
  static void SetData(std::shared_ptr<const ResourceBundle> reward, OnClaimed callback);
};
