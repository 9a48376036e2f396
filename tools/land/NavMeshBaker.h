#pragma once
#include "Island.h"
#include "engine/ground/GroundMap.h"
#include "engine/navigation/NavMeshFile.h"

// A permanent obstacle, such as a tree trunk or a rock.
struct RoundObstacle {
  Vector3 foot;
  float radius;
};

// Builds the island's navigation mesh: dry land that is not too steep, without the obstacles. The map shows the
// streams.
NavMeshFile bakeNavMesh(const Island& island, const GroundMap& map, const std::vector<RoundObstacle>& obstacles);
