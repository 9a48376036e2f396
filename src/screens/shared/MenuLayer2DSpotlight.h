#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

// The light on the thing that a lesson speaks of, and the bars above and below.
class MenuLayer2DSpotlight {
 public:
  static MenuLayer2DSpotlight* GetInstance();
  bool IsSpotVisible() const;
  bool IsLetterboxVisible() const;
  float GetLetterboxInterpRatio() const;
};
