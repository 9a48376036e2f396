#pragma once
#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class SVGEntity;
class SVGPanel;
class SVGText;

// A building's name, held by the building until it gives it back.
struct BuildingLabel {
  Vector3 m_WorldPos{0};
  Ref<Building> m_Building;
  SVGText* m_Label = nullptr;
  SVGPanel* m_BG = nullptr;
  SVGEntity* m_Root = nullptr;
};
