#pragma once
#include <deque>
#include <memory>

#include "Kiv/Menus/MenuLayerMessageBox.h"
#include "economy/OwedReward.h"
#include "screens/popups/RewardSlots.h"

class EconomyLevelData;
class SVGParticleSystem;
struct ScavengeRewardData;

// Shows what the player has found or was given, and pays it when the popup is left in any way. Rewards are queued and
// shown one after the other.
class MenuLayerScavengePopup : public MenuLayerMessageBox {
 public:
  enum MenuAction { eExit = 10000 };

  ~MenuLayerScavengePopup() override { s_Waiting.clear(); }

  // Each adds a reward to the queue. The popup opens by itself as soon as no other is shown or queued.
  // One unit of the prize, and experience for the removal time of the object it came from (1 point without one).
  static void SetData(const ScavengeRewardData& reward, const EconomyLevelData* buildingLevelData);
  static void SetData(const ResourceBundle& bundleReward);
  static void ShowWaitingReward();  // once a frame

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  void ShowReward();
  bool OnMenuEvent(int code) override;

  static inline std::deque<OwedReward> s_Waiting;
  OwedReward m_Reward;

  RewardSlots m_Slots;
  SVGEntity* m_SlotsAlignNull = nullptr;
  SVGParticleSystem* m_ParticleSystem = nullptr;
};
