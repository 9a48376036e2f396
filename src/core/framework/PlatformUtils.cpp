#include "core/framework/PlatformUtils.h"

#include <chrono>
#include <cmath>

#include "core/framework/TextureUtils.h"
#include "core/framework/config/Deployment.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/time/NetworkTime.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"

std::atomic<double> PlatformUtils::s_trustedTimeOffset = 0;
std::atomic<bool> PlatformUtils::s_IsTimeTrused = false;

std::optional<std::string> PlatformUtils::LoadResource(const std::string& name) { return Resources::LoadText(name); }

std::shared_ptr<Texture> PlatformUtils::LoadTexture(const std::string& name, bool nonreadable) {
  auto texture = Resources::LoadTexture(name);
  return texture ? texture : TextureUtils::LoadTextureFromPNGBytes(name + ".png", nonreadable);
}

bool PlatformUtils::DeleteFile(const std::string& path) { return files::remove(path); }
bool PlatformUtils::HasInternetReachability() { return Device::HasNetwork(); }

double PlatformUtils::GetTime() { return Clock::GetDate() + s_trustedTimeOffset; }
int64_t PlatformUtils::GetSystemTime() { return int64_t(std::trunc(GetTime() - double(kEpochStart))); }

double PlatformUtils::GetDebugTime() {
  using Stopwatch = std::chrono::steady_clock;
  static const auto s_start = Stopwatch::now();
  return std::chrono::duration<double>(Stopwatch::now() - s_start).count();
}

void PlatformUtils::TrustSystemTime() {
  s_trustedTimeOffset = 0;
  s_IsTimeTrused = true;
}

bool PlatformUtils::Trust(std::optional<double> networkTime) {
  if (networkTime) {
    s_trustedTimeOffset = *networkTime - Clock::GetDate();
    Kiv::Debug::Log("Trusted Time Sync Offset : ", s_trustedTimeOffset.load());
  }
  s_IsTimeTrused = networkTime.has_value();
  return s_IsTimeTrused;
}

std::future<bool> PlatformUtils::SyncTimeWithWebService() {
  return std::async(std::launch::async,
                    [url = Deployment::Get().webTimeService] { return Trust(networkTime::askWebService(url)); });
}

std::future<bool> PlatformUtils::SyncTimeWithNTPServer() {
  // Picks two servers at random to spread the load.
  std::vector<std::string> servers = Deployment::Get().daytimeServers;
  while (servers.size() > 2) servers.erase(servers.begin() + Random::Range(0, int(servers.size())));
  if (servers.size() == 2 && Random::Chance(0.5f)) std::swap(servers[0], servers[1]);

  return std::async(std::launch::async, [servers] {
    std::optional<double> time;
    for (size_t i = 0; i < servers.size() && !time; ++i) time = networkTime::askDaytimeServer(servers[i]);
    return Trust(time);
  });
}

void PlatformUtils::OnStart() {
  std::string orientations;
  if (m_AutorotateToLandscapeLeft) orientations += "LandscapeLeft ";
  if (m_AutorotateToLandscapeRight) orientations += "LandscapeRight ";
  if (m_AutorotateToPortrait) orientations += "Portrait ";
  if (m_AutorotateToPortraitUpsideDown) orientations += "PortraitUpsideDown ";
  Device::AllowOrientations(orientations);
}

void PlatformUtils::Describe(ComponentFields<PlatformUtils>& fields) {
  fields.Add("m_AutorotateToLandscapeLeft", &PlatformUtils::m_AutorotateToLandscapeLeft)
      .Add("m_AutorotateToLandscapeRight", &PlatformUtils::m_AutorotateToLandscapeRight)
      .Add("m_AutorotateToPortrait", &PlatformUtils::m_AutorotateToPortrait)
      .Add("m_AutorotateToPortraitUpsideDown", &PlatformUtils::m_AutorotateToPortraitUpsideDown);
}
