#pragma once
#include "Island.h"
#include "engine/navigation/NavMeshFile.h"

// Something that grows or lies there for ever and that walkers have to go round.
struct Stump {
  Vector3 foot;
  float radius;
};

// Finds where one can walk on an island: dry land that is not too steep, round all that stands in the way.
NavMeshFile bakeWalking(const Island& island, const std::vector<Stump>& stumps);
