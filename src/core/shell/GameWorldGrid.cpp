/*
 * Covers the island with one marker per cell and tints each by whether a building of one cell
 * could stand there. Four developer menu commands drive it. The markers must be loaded before
 * either view can show them, and after each command the menu entries are switched to match. The
 * colours are a snapshot taken when the grid is shown.
 */
#include "core/shell/GameWorldGrid.h"

#include "core/framework/MathUtils.h"
#include "core/shell/GameWorld.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "world/Building.h"

namespace {
constexpr Colour kGood = MathUtils::ColorFromRGBA(126, 255, 0, 255), kBad = MathUtils::ColorFromRGBA(255, 0, 156, 255);
constexpr float kOverlayHeight = 9, kBadAbove = .001f;  // against flickering where two colours meet
}  // namespace

GameWorldGrid::GameWorldGrid(SceneObject& parent) : m_Parent(parent) {
  const auto add = [this](const char* title, void (GameWorldGrid::*command)()) {
    return Kiv::DebugMenu::Instance().AddDebugMenuItem("WORLD/Grid", title, [this, command] {
      (this->*command)();
      RefreshEntries();
    });
  };
  m_DBGLoad = add("Load", &GameWorldGrid::LoadMarkerObjects);
  m_DBGUnload = add("Unload", &GameWorldGrid::UnloadMarkerObjects);
  m_DBGContoured = add("Show Contoured", &GameWorldGrid::ShowOnGround);
  m_DBGOverlay = add("Show Overlay", &GameWorldGrid::ShowAsPlane);
  RefreshEntries();
}

GameWorldGrid::~GameWorldGrid() {
  // The callbacks of these entries hold this object, so they must not outlive it.
  for (const auto& entry : {m_DBGLoad, m_DBGUnload, m_DBGContoured, m_DBGOverlay})
    Kiv::DebugMenu::Instance().RemoveDebugMenuItem(entry);
}

void GameWorldGrid::RefreshEntries() {
  m_DBGLoad->m_IsHidden = IsLoaded();
  m_DBGUnload->m_IsHidden = m_DBGContoured->m_IsHidden = m_DBGOverlay->m_IsHidden = !IsLoaded();
}

void GameWorldGrid::LoadMarkerObjects() {
  const auto source = Resources::LoadTemplate("Prefabs/3DUI/PlotMarker");
  if (IsLoaded() || !source) return;
  // Adds one entry for each cell, 25,000 in all, because ShowGrid finds a cell by its index.
  for (int i = 0; i < GRID_X_SIZE * GRID_Z_SIZE; i++)
    m_Markers.emplace_back(Scenes::Instantiate(*source, &m_Parent).GetComponent<PlotMarker>());
}

void GameWorldGrid::UnloadMarkerObjects() {
  for (const auto& marker : m_Markers)
    if (marker) marker->GetObject().Destroy();
  m_Markers.clear();
}

void GameWorldGrid::ShowGrid(bool followsContours) {
  GameWorld* world = GameWorld::GetInstance();
  if (!world || !IsLoaded()) return;
  const Vector2 cell(1);
  const Vector3 origin = Building::SnapToGrid({-128, 0, 44}, cell);
  // Finishes one column before the next: i = 130 is column 1, row 5, at origin + (1, 0, -5).
  for (int i = 0; i < GRID_X_SIZE * GRID_Z_SIZE; i++) {
    PlotMarker* marker = m_Markers[size_t(i)].Get();
    if (!marker) continue;
    Vector3 position = GameWorld::PutOnTerrain(origin + Vector3(i / GRID_Z_SIZE, 0, -(i % GRID_Z_SIZE)));
    const bool isGood = world->CanPlaceBuilding(position, cell, nullptr, false) == GameWorld::eCanPlace;
    // The flat view changes the height only now, because the placement test above needs the point
    // on the terrain.
    if (!followsContours) position.y = kOverlayHeight;
    if (!isGood) position.y += kBadAbove;
    marker->SetState(position, cell, isGood ? kGood : kBad);
    marker->SetVisible(true);
  }
}
