#pragma once
#include "Island.h"
#include "engine/navigation/NavMeshFile.h"

// A permanent obstacle, such as a tree trunk or a rock.
struct RoundObstacle {
  Vector3 foot;
  float radius;
};

// Builds the island's navigation mesh: dry land that is not too steep, without the obstacles.
NavMeshFile bakeNavMesh(const Island& island, const std::vector<RoundObstacle>& obstacles);
