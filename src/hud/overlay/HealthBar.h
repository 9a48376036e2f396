#pragma once
#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "hud/overlay/FloatingUI.h"

class Building;
class SceneBinder;

// Whether the building has to be repaired before anything else can happen to it. Building work repairs it on the way.
bool isRuin(const Building& building);

// The health of a damaged building. Over a destroyed one it shows an icon instead, which starts the repair when tapped.
struct HealthBar : FloatingUI {
  void Bind(const SceneBinder& scene);
  void Fill(Building& building, bool isContextMenuOpen);
  bool HandleTap(Vector2 point);

  Ref<Building> m_Building;
  SVGEntity *m_BarAnimationScaleNull = nullptr, *m_DamagedIcon = nullptr, *m_BarBG = nullptr;
  Vector3 m_WorldPos{0};
};
