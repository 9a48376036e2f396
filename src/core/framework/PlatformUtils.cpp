#include "core/framework/PlatformUtils.h"

#include <chrono>
#include <cmath>

#include "core/framework/TextureUtils.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"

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
