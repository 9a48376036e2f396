#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "core/framework/Singleton.h"

class Json;

// The game's gateway to rewarded video adverts. It counts the adverts seen, decides when one may replace a payment in
// pearls, and holds the rewards of finished videos until a screen claims them.
//
// A screen shows its advert button while AreRewardedAdvertsAvailable() holds and calls AttemptToShowAdvert() on a tap.
// In every later frame it looks at GetNumUnclaimedRewards(); above 0, it resets the count and grants its own reward.
class AdvertisingManager : public Singleton<AdvertisingManager> {
 public:
  void InitAdNetwork();
  void Process();
  void OnGui();
  void OnPause(bool paused);

  // Whether this build has an advert network at all. Without one, screens show no advert button, not even a dimmed one.
  static bool IsNetworkPresent();
  bool AreRewardedAdvertsAvailable() const;  // a video is ready; the daily limit does not apply
  bool CanAdvertBeUsedToSpeedUp(int premiumCost) const;

  // True when an advert has started. Otherwise `showPopup` tells the player that there is none.
  bool AttemptToShowAdvert(bool showPopup, int recurses = 0);
  bool IsShowingAdvert() const { return m_ShowingFakeAdvert; }
  int GetNumUnclaimedRewards() const { return m_NumUnclaimedRewards; }
  void ResetUnclaimedRewards() { m_NumUnclaimedRewards = 0; }

  // An advert counts as seen when it starts.
  int GetNumAdvertsSeenToday() const { return m_NumAdvertsSeenToday; }
  int GetNumAdvertsSeenAllTime() const { return m_NumAdvertsSeenAllTime; }

  bool IsOfferWallAvailable() const;
  void ShowOfferWall();
  void PollOfferWallRewards(bool force);

  // For developers: a countdown on a black screen stands in when the network has no video.
  void SetAllowFakeAdverts(bool allow) { m_AllowFakeAdverts = allow; }
  bool GetAllowFakeAdverts() const { return m_AllowFakeAdverts; }

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);

 private:
  friend Singleton;
  AdvertisingManager();

  bool ShowRewardedVideo(std::function<void()> onCompleted = {}, std::function<void()> onShowFailed = {});
  void OnRewarded(int amount);
  void OnShowFailed(int code, const std::string& description);
  void ProcessFakeAdvert();

  int m_NumAdvertsSeenAllTime = 0, m_NumAdvertsSeenToday = 0;
  int m_AdvertGameDay = -1;  // the day that m_NumAdvertsSeenToday counts
  int m_NumUnclaimedRewards = 0;
  bool m_IsAwaitingVideo = false;  // only the first answer to a video counts
  std::function<void()> m_OnRewardedVideoAdCompleted, m_OnRewardedVideoAdShowFailed;
  int64_t m_lastOFferWallPollTime = -1;  // game time

  bool m_AllowFakeAdverts = false, m_ShowingFakeAdvert = false;
  float m_FakeAdvertTimeLeft = 0;  // seconds
};
