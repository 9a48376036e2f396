#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

// Coins and pearls that fly to their counters and are credited on arrival.
class MenuLayerParticles {
 public:
  static MenuLayerParticles* GetInstance();
  void AwardPremium(int amount, Vector2 from, float spawnRadius);
  void AwardCoins(int amount, Vector2 from, float spawnRadius);
  int GetPendingCoins() const;
  int GetPendingPremium() const;
};
