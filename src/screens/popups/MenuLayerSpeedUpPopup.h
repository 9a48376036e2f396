#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "screens/popups/SpeedUpCallbacks.h"

class Building;
class ResourceBundle;
class VillageSign;

class MenuLayerSpeedUpPopup {
 public:
  using SpeedUpConfirmDelegate = ::SpeedUpConfirmDelegate;
  using SpeedUpActionTimeLeftDelegate = ::SpeedUpActionTimeLeftDelegate;
  static void SetData(SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeft, std::string messageTag);
};
