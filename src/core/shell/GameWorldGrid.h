#pragma once
#include <vector>

#include "core/framework/debug/DebugMenu.h"
#include "engine/objects/SceneObject.h"
#include "world/PlotMarker.h"

// Colours each cell of the island by whether it can be built on. In the developer menu under "WORLD/Grid".
class GameWorldGrid {
 public:
  static constexpr int GRID_X_SIZE = 200, GRID_Z_SIZE = 125;

  explicit GameWorldGrid(SceneObject& parent);
  ~GameWorldGrid();

  void LoadMarkerObjects();
  void UnloadMarkerObjects();
  bool IsLoaded() const { return !m_Markers.empty(); }
  // Shows the grid on the terrain or as a flat plane above it.
  void ShowGrid(bool followsContours);

 private:
  void ShowOnGround() { ShowGrid(true); }
  void ShowAsPlane() { ShowGrid(false); }
  void RefreshEntries();
  SceneObject& m_Parent;
  std::vector<Ref<PlotMarker>> m_Markers;  // column by column
  Kiv::DebugMenu::Entry m_DBGLoad, m_DBGUnload, m_DBGContoured, m_DBGOverlay;
};
