#include "hud/overlay/HealthBar.h"

#include "Kiv/Menus/SceneBinder.h"
#include "core/framework/MathUtils.h"
#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "world/Building.h"

bool isRuin(const Building& building) { return building.IsDestroyed() && !building.IsInBuildOrUpgradeState(); }

void HealthBar::Bind(const SceneBinder& scene) {
  scene.Bind(m_BarAnimationScaleNull, "HealthBarAnimationScaleNull");
  scene.Bind(m_DamagedIcon, "DamagedIcon");
  scene.Bind(m_BarBG, "HealthBarBG");
  scene.Get("HealthBarFill").SetColour(MathUtils::ColorFromRGBA(255, 103, 0, 255));
}

void HealthBar::Fill(Building& building, bool isContextMenuOpen) {
  m_Building = &building;
  const bool showsBar = !building.IsDestroyed() && !building.IsBeingRepaired();
  if (showsBar) m_BarAnimationScaleNull->SetScale(Vector4(building.GetHealthBarPercent(), 1, 1, 1));
  m_BarAnimationScaleNull->SetVisible(showsBar);
  m_BarBG->SetVisible(showsBar);
  m_DamagedIcon->SetVisible(isRuin(building) && !building.IsBeingRepaired() && !isContextMenuOpen);
  constexpr float kIconY = -60, kIconAboveProgressBarY = -220;
  m_DamagedIcon->SetPositionY(building.HasInProgressAction() ? kIconAboveProgressBarY : kIconY);
}

bool HealthBar::HandleTap(Vector2 point) {
  if (!m_Building || !m_DamagedIcon->IsVisible() || !m_DamagedIcon->HitTest(point)) return false;
  // When nobody is free to repair it, the player has to stop the work in it first. Selecting the building leads there.
  GameWorld& world = *GameWorld::GetInstance();
  const bool hasJob = m_Building->HasInProgressAction() || m_Building->HasHarvestAction();
  if (hasJob && world.GetPeopleManager().GetAvailablePeopleCount() == 0)
    world.SelectBuilding(m_Building, true);
  else
    m_Building->AttemptRepair();
  return true;
}
