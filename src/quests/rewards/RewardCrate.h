#pragma once
#include "engine/objects/SceneObject.h"

class Renderer;

// A gift crate on the island. The scene holds one of each size, which is there only while the player has such a crate
// to open.
class RewardCrate : public Component {
 public:
  enum CrateType { eRewardSmall = 0, eRewardLarge = 1 };

  static void Describe(ComponentFields<RewardCrate>& fields);
  void OnStart() override;
  void OnStep() override;

  void FocusOnCrate();
  bool OnTap();  // opens it; false when it is not there

 private:
  void SetShown(bool shown);

  CrateType m_CrateType = eRewardLarge;
  Ref<Renderer> m_Renderer;
  bool m_Enabled = false;
};
