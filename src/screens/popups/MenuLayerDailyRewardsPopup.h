#pragma once
#include <array>
#include <optional>

#include "Kiv/Menus/MenuLayerMessageBox.h"
#include "quests/rewards/DailyRewardDatabase.h"

class SVGParticleSystem;

// Shows today's gift and those of the next six days. When an advert is ready, a claim first offers to double the gift.
// The gift stays due until it is paid, so a popup that is removed in any other way comes back.
class MenuLayerDailyRewardsPopup : public MenuLayerMessageBox {
 public:
  enum MenuAction { eClose = 10000, eClaim = 10001, eNoThanks = 10002, eWatch = 10003 };

  bool Instance() override;
  void EnterPage() override;
  void Process() override;
  // What the claim button and the back key do. While the advert offer is open, it declines the offer.
  void Claim();

 private:
  // One day of the strip.
  struct DailyRewardItem {
    void Bind(const SceneBinder& slot);
    void Show(int day, const char* icon, int amount, bool isToday) const;

    SVGText *m_DayCount = nullptr, *m_Amount = nullptr;
    SVGImage* m_Icon = nullptr;
    SVGEntity *m_Tick = nullptr, *m_ClaimButton = nullptr, *m_Claimed_NULL = nullptr, *m_RewardFrame = nullptr;
  };

  void ShowDay(int day, const DailyRewardItem& item, bool isToday);
  bool OnMenuEvent(int code) override;
  SVGSubAnimationPlayer& GetOfferPlayer() { return *GetSubAnimationPlayer(0); }
  void DeclineOffer();
  void ProcessOffer();
  void AwardPrize();
  void PlayBurst();
  int PayPrize();
  void Dismiss();

  SVGParticleSystem* m_ParticleSystem = nullptr;
  SVGImage* m_RewardIconExitAnim = nullptr;
  std::array<DailyRewardItem, 7> m_DailyRewardItems;
  std::optional<DailyRewardData> m_Prize;
  int m_PeopleToAward = 0;
  bool m_AdvertAwardToApply = false;  // the advert was watched to its end
  bool m_AdvertBoxOpen = false;
  bool m_AdvertBoxUsed = false;  // the offer was answered
  SVGText* m_ClaimedRewardCountText = nullptr;
};
