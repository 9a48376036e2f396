#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

// Offers to pay what is missing in pearls.
class MenuLayerExchangePopup {
 public:
  static void SetData(std::shared_ptr<const ResourceBundle> costs, std::function<void()> onConversion,
                      std::function<void()> onCancel);
};
