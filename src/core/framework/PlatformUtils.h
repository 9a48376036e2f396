#pragma once
#include <atomic>
#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <string>

#include "engine/objects/SceneObject.h"

class Texture;

// Access to the device: built-in resources, the date and a stopwatch. The main scene contains one of these components,
// which sets the screen orientation.
//
// Game times count from 1970-01-01 08:00 UTC.
class PlatformUtils : public Component {
 public:
  static constexpr int64_t kEpochStart = 8 * 3600;  // seconds since 1970-01-01 00:00 UTC

  // Loads the built-in text or texture at this path. A texture may also be stored as PNG bytes; `nonreadable` frees its
  // pixels after the upload to the GPU.
  static std::optional<std::string> LoadResource(const std::string& name);
  static std::shared_ptr<Texture> LoadTexture(const std::string& name, bool nonreadable = true);

  static bool DeleteFile(const std::string& path);
  static bool HasInternetReachability();

  // Seconds since 1970-01-01 00:00 UTC by the device's clock, corrected if a time server was queried.
  static double GetTime();
  static int64_t GetEpochStart() { return kEpochStart; }
  // Game time in whole seconds, without the offset that developers can set.
  static int64_t GetSystemTime();
  // A stopwatch in seconds, for performance measurements.
  static double GetDebugTime();

  // ---- trusted time; the game itself does not use it ----
  static bool IsTimeTrused() { return s_IsTimeTrused; }
  static void UnTrustTime() { s_IsTimeTrused = false; }
  static void TrustSystemTime();
  // Query the time servers of the deployment on a background thread. The result tells whether one answered.
  static std::future<bool> SyncTimeWithWebService();
  static std::future<bool> SyncTimeWithNTPServer();

  void OnStart() override;
  static void Describe(ComponentFields<PlatformUtils>& fields);

 private:
  static bool Trust(std::optional<double> networkTime);

  static std::atomic<double> s_trustedTimeOffset;  // seconds by which network time is ahead of the device
  static std::atomic<bool> s_IsTimeTrused;

  bool m_AutorotateToLandscapeLeft = true, m_AutorotateToLandscapeRight = true;
  bool m_AutorotateToPortrait = false, m_AutorotateToPortraitUpsideDown = false;
};
