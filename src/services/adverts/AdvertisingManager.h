#pragma once

class Json;

// Films that the player may watch for a reward.
class AdvertisingManager {
 public:
  static AdvertisingManager& Instance();
  void InitAdNetwork();
  void Process();
  void OnGui();
  void PollOfferWallRewards(bool force);
  bool IsOfferWallAvailable() const;
  void ShowOfferWall();
  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);
};
