#pragma once
#include <array>

#include "economy/OwedReward.h"
#include "hud/MenuLayerHUDBase.h"

class SVGParticleSystem;

// Celebrates a new level and shows its reward, which the economy has paid already. On the first press of OK it offers
// an advert that doubles the reward's coins.
class MenuLayerHUDLevelUp : public MenuLayerHUDBase {
 public:
  enum MenuAction { eClose = 701, eShare = 702, eAdvertNoThanks = 703, eAdvertYes = 704 };

  ~MenuLayerHUDLevelUp() override;

  static void SetRewards(const ResourceBundle& rewards) { s_NextRewards = rewards; }  // before the page starts
  static bool IsShowing() { return m_IsShowing; }

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  enum AnimPlayer { eScreen = 0, eAdvertBox = 1 };
  static constexpr size_t kSlots = 3;

  void RefreshRewards();
  void ArrangeButtons();
  void PlayFanfare();
  void Play(const char* sequence, AnimPlayer player);
  bool IsAdvertBoxAtRest() { return GetSubAnimationPlayer(eAdvertBox)->Finished(); }

  bool OnMenuEvent(int code) override;
  bool IsTouchCovered() override;
  void OfferAdvertOrClose();
  void Close();
  void PollAdvert();

  static inline ResourceBundle s_NextRewards;
  static inline bool m_IsShowing = false;
  ResourceBundle m_Rewards;
  int m_ShownLevel = 0;

  SVGParticleSystem* m_ParticleSystem = nullptr;
  SVGText* m_LevelText = nullptr;
  SVGEntity *m_FBShare = nullptr, *m_CloseButton = nullptr, *m_RewardsNull = nullptr, *m_AdvertBox = nullptr;
  float m_AdvertBoxRestY = 0;  // below the screen
  std::array<SVGImage*, kSlots> m_RewardImages{};
  std::array<SVGEntity*, kSlots> m_RewardObjects{};
  std::array<SVGText*, kSlots> m_RewardAmounts{}, m_RewardTitles{};

  OwedReward m_AdvertCoins;
  bool m_AdvertAwardToApply = false;  // an advert was watched
  bool m_AdvertBoxOpen = false;
  bool m_AdvertBoxUsed = false;  // the offer was answered and is not made again
};
