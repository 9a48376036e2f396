#pragma once
#include <atomic>
#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <string>

#include "engine/objects/ComponentTypes.h"

class Texture;

// What the game asks of the device: built-in resources, the date, a stopwatch. The main scene holds one for its
// settings.
//
// All times of the game count from 1970-01-01 08:00 UTC.
class PlatformUtils : public Component {
 public:
  static constexpr int64_t kEpochStart = 8 * 3600;  // seconds since 1970-01-01 00:00 UTC

  // Loads the built-in text or texture at this path. A texture may also be stored as PNG bytes; `nonreadable` frees its
  // pixels after the upload to the GPU.
  static std::optional<std::string> LoadResource(const std::string& name);
  static std::shared_ptr<Texture> LoadTexture(const std::string& name, bool nonreadable = true);

  static bool DeleteFile(const std::string& path);
  static bool HasInternetReachability();

  // The device's time, corrected by a trusted source if one was queried; seconds since 1970-01-01 00:00 UTC.
  static double GetTime();
  static int64_t GetEpochStart() { return kEpochStart; }
  // Whole seconds of game time, before the developer's offset.
  static int64_t GetSystemTime();
  // Seconds on a stopwatch that runs since the start, for measuring work.
  static double GetDebugTime();

  // ---- trusted time; the game itself trusts the device and asks nobody else ----
  static bool IsTimeTrused() { return s_IsTimeTrused; }
  static void UnTrustTime() { s_IsTimeTrused = false; }
  static void TrustSystemTime();
  // Queries the deployment's time sources in the background; the result is true when one answered.
  static std::future<bool> SyncTimeWithWebService();
  static std::future<bool> SyncTimeWithNTPServer();

  void OnStart() override;
  static void Describe(ComponentFields<PlatformUtils>& fields);

 private:
  static bool Trust(std::optional<double> networkTime);

  static std::atomic<double> s_trustedTimeOffset;  // seconds ahead of the device
  static std::atomic<bool> s_IsTimeTrused;

  bool m_AutorotateToLandscapeLeft = true, m_AutorotateToLandscapeRight = true;
  bool m_AutorotateToPortrait = false, m_AutorotateToPortraitUpsideDown = false;
};
