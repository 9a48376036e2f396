#pragma once
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "hud/overlay/BuildingLabel.h"
#include "hud/overlay/HarvestItem.h"
#include "hud/overlay/ProgressBar.h"

class Building;
class SVGEntity;
class SVGImage;
class SVGPanel;
class SVGText;

// Everything that hangs over the island: bars, bubbles, names, floating words and flying icons. All of it is pooled; a
// request that finds its pool empty is dropped.
class MenuLayerHUDProgressIndicators {
 public:
  enum FloatAwayStyle { eErrorMessage = 0, eXP = 1 };

  using ProgressBar = ::ProgressBar;

  using HarvestItem = ::HarvestItem;

  using BuildingLabel = ::BuildingLabel;
  static BuildingLabel* AllocateBuildingLabel();  // null when the pool is empty
  static void ReleaseBuildingLabel(BuildingLabel* label);

  static void ShowFloatAwayText(const Ref<Building>& building, const std::string& text, FloatAwayStyle style);
  static void ShowFloatAwayText(Vector3 worldPosition, const std::string& text, FloatAwayStyle style);
  static void ShowFloatAwayTextTag(const Ref<Building>& building, const std::string& tag, FloatAwayStyle style);
  static void ShowFloatAwayIcon(const Ref<Building>& building, const std::string& resource, int amount);
  // Sums of one frame are shown as one text for each kind of building.
  static void CacheAutoSellFloatAwayText(const Ref<Building>& building, int amount);

  // Carries nothing: the stock is changed already.
  static void TriggerResourceFlyToStore(Vector3 from, const std::string& resource);
  // Credits the experience when the icon arrives, or at once when none is free.
  static void TriggerXPFlyToHUD(Vector3 from, int amount);
};
