#pragma once
#include <cstdint>
#include <optional>

// The time that jobs, seasons, offers and reminders wait for: whole seconds since 1970-01-01 08:00 UTC, moving on while
// the game is closed. Everybody sees the same second during a frame.
class GameClock {
 public:
  static int64_t GetGameTime();
  // Returns 0 for a timestamp in the future, as left by a clock that was set ahead.
  static int64_t GetSecondsSince(int64_t stamp) { return stamp < GetGameTime() ? GetGameTime() - stamp : 0; }
  // Whole days since 1970-01-01 00:00 UTC. A game day turns at midnight UTC.
  static int64_t GetGameDay();
  static int GetTimeLeftCurrentGameDay();  // seconds to the next midnight, 1 to 86400; read anew at each call
  static double GetGameDateTime();         // seconds since 1970-01-01 00:00 UTC

  // How far developers have moved the clock, in seconds. Saved with the player's profile.
  static int64_t GetTimeOffset() { return s_TimeOffset; }
  static void SetTimeOffset(int64_t seconds) { s_TimeOffset = seconds; }
  static void FastForwardTime(int64_t seconds) { s_TimeOffset += seconds; }

  // Clears the time cached for this frame. It is called last in each frame.
  static void EndFrame() { s_GameTime.reset(); }

 private:
  static inline std::optional<int64_t> s_GameTime;
  static inline int64_t s_TimeOffset = 0;
};
