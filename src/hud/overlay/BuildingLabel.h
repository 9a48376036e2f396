#pragma once
#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "hud/overlay/FloatingUI.h"

class Building;
class OverlayView;
class SceneBinder;
class SVGPanel;
class SVGText;

// A building's name. The building allocates it, updates its position every frame, and releases it.
struct BuildingLabel : FloatingUI {
  void Bind(const SceneBinder& scene);
  void Place(const OverlayView& view, bool isWanted);
  void Refit();  // after its text or the language has changed

  Vector3 m_WorldPos{0};
  Ref<Building> m_Building;
  SVGText* m_Label = nullptr;
  SVGPanel* m_BG = nullptr;
};
