#pragma once
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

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

  // The bar over a building that is busy. The building fills it.
  struct ProgressBar {
    SVGEntity* m_BarAnimationScaleNull = nullptr;  // its x scale shows the share that is done
    SVGImage* m_Icon = nullptr;
    SVGText* m_TimeVal = nullptr;
    std::string m_CurrentIcon;
    void SetIcon(const std::string& path);  // only when it differs
  };

  // The bubble over a building that has something to collect.
  struct HarvestItem {
    SVGText* m_Label = nullptr;
    SVGText* m_Number = nullptr;
    SVGImage* m_Icon = nullptr;
    SVGPanel* m_BG = nullptr;
    std::string m_CurrentIcon;
    void SetIcon(const std::string& path);
    void RefreshBG();  // fits the background to the label, or hides it
    static void RefreshBG(SVGText* text, SVGPanel* panel);
  };

  // A building's name, held by the building until it gives it back.
  struct BuildingLabel {
    Vector3 m_WorldPos{0};
    Ref<Building> m_Building;
    SVGText* m_Label = nullptr;
    SVGPanel* m_BG = nullptr;
    SVGEntity* m_Root = nullptr;
  };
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
