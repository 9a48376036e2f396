#pragma once
#include "engine/objects/Component.h"

class Json;

// A gift for every day on which the player comes back.
class DailyRewardsManager {
 public:
  static DailyRewardsManager& Instance();
  void Process();
  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);
};

// A gift that stands on the island until it is tapped.
class RewardCrate : public Component {
 public:
  bool OnTap();
};
