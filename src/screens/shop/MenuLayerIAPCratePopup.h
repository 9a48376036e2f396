#pragma once
#include <functional>
#include <memory>

#include "Kiv/Menus/MenuLayerMessageBox.h"
#include "screens/popups/RewardSlots.h"

class SVGParticleSystem;

// Lets the player open a bought crate and collect what it holds. Leaving the popup in any way collects. Until then the
// crate stays in the economy's saved list of unclaimed crates, so it comes again after a crash or an exit.
class MenuLayerIAPCratePopup : public MenuLayerMessageBox {
 public:
  enum MenuAction { eExit = 10000, eCrate = 10001 };
  enum AnimPlayer { eHUD = 0 };
  using OnClaimed = std::function<void()>;

  ~MenuLayerIAPCratePopup() override { SetData(nullptr, nullptr); }
  static void SetData(std::shared_ptr<const ResourceBundle> bundleReward, OnClaimed callback);

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  void PlayThenLoop(const char* once, const char* loop);
  bool OnMenuEvent(int code) override;
  void Open();
  static void Collect();

  static inline std::shared_ptr<const ResourceBundle> m_BundleReward;  // null once it is collected
  static inline OnClaimed m_OnClaimed;

  RewardSlots m_Slots;
  SVGEntity* m_SlotsAlignNull = nullptr;
  SVGParticleSystem *m_ParticleSystem = nullptr, *m_IdleParticleSystem = nullptr;
  bool m_CrateOpened = false, m_PlayedOpenVFX = false;
  float m_VFXTimer = 0;  // seconds from the opening to the burst of sparks
};
