#pragma once
#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "hud/overlay/FloatingUI.h"

class Building;
class OverlayView;
class SceneBinder;
class SVGPanel;
class SVGText;

// A building's name. The building holds it, and keeps its position up to date, until it gives it back.
struct BuildingLabel : FloatingUI {
  void Bind(const SceneBinder& scene);
  void Place(const OverlayView& view, bool isWanted);
  void Refit();  // after its text or the language has changed

  Vector3 m_WorldPos{0};
  Ref<Building> m_Building;
  SVGText* m_Label = nullptr;
  SVGPanel* m_BG = nullptr;
};
