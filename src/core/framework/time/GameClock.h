#pragma once
#include <cstdint>
#include <optional>

// The clock for jobs, seasons, offers and reminders: whole seconds since 1970-01-01 08:00 UTC. It continues while the
// game is closed, and its value is constant during a frame.
class GameClock {
 public:
  static int64_t GetGameTime();
  // Returns 0 for a timestamp in the future, which is possible after the device clock was set back.
  static int64_t GetSecondsSince(int64_t stamp) { return stamp < GetGameTime() ? GetGameTime() - stamp : 0; }
  // Whether the player has been away since the last frame, which was at `stamp`: the game was minimised or closed, or
  // the computer was suspended. Shorter gaps can also come from a slow computer.
  static bool WasAwaySince(int64_t stamp);
  // Whole days since 1970-01-01 00:00 UTC. A game day turns at midnight UTC.
  static int64_t GetGameDay();
  static int GetTimeLeftCurrentGameDay();  // seconds to the next midnight, 1 to 86400; not constant during a frame
  static double GetGameDateTime();         // seconds since 1970-01-01 00:00 UTC

  // How far developers have moved the clock, in seconds. Saved with the player's profile.
  static int64_t GetTimeOffset() { return s_TimeOffset; }
  static void SetTimeOffset(int64_t seconds) { s_TimeOffset = seconds; }
  static void FastForwardTime(int64_t seconds) { s_TimeOffset += seconds; }

  // Clears the cached time. Called at the end of each frame.
  static void EndFrame() { s_GameTime.reset(); }

 private:
  static inline std::optional<int64_t> s_GameTime;
  static inline int64_t s_TimeOffset = 0;
};
