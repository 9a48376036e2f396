/*
 * Reads the system time at the first call in a frame and adds the offset at every call, so a
 * changed offset acts at once.
 */
#include "core/framework/time/GameClock.h"

#include <cmath>

#include "core/framework/PlatformUtils.h"
#include "core/framework/config/GameConfig.h"
#include "engine/base/Clock.h"

static constexpr int64_t kDay = 86400;  // seconds

int64_t GameClock::GetGameTime() {
  if (!s_GameTime) s_GameTime = PlatformUtils::GetSystemTime();
  return *s_GameTime + s_TimeOffset;
}

bool GameClock::WasAwaySince(int64_t stamp) {
  return GetSecondsSince(stamp) > GameConfig::SECONDS_TO_ASSUME_NEW_SESSION;
}

int64_t GameClock::GetGameDay() { return (GetGameTime() + PlatformUtils::kEpochStart) / kDay; }

int GameClock::GetTimeLeftCurrentGameDay() {
  const int64_t now = int64_t(std::floor(Clock::GetDate())) + s_TimeOffset;
  // The double remainder keeps times before 1970 in range: -1 gives 86399 and so 1 second left.
  return int(kDay - ((now % kDay) + kDay) % kDay);
}

double GameClock::GetGameDateTime() { return PlatformUtils::GetTime() + double(s_TimeOffset); }
