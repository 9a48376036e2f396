#include "engine/drawing/Quality.h"

#include <algorithm>

namespace {

// MSAA is too slow in a software rasteriser and would disable the StaticFrameCache, which anti-aliases instead.
constexpr Quality::Level kSoftware[] = {{.5f, 1}, {.75f, 1}, {1, 1}}, kGpu[] = {{.6f, 1}, {.75f, 4}, {1, 4}};
constexpr int kSoftwareStart = 2, kGpuStart = 1;

constexpr size_t kFirstRun = 6, kRun = 30;  // frames per run; a run is judged by its median
constexpr int kWarmUp = 10, kWarmUpLevel = 5;
constexpr int kRunsBeforeRaise = 10, kMaxRunsBeforeRaise = 160;
constexpr float kFastFraction = .3f;                          // below this fraction of the budget, try a higher level
constexpr float kLongestSearch = 5000, kLongestFrame = 1000;  // milliseconds

}  // namespace

Quality::Quality(bool isSoftware, float budget)
    : m_budget(budget),
      m_levels(isSoftware ? std::span<const Level>(kSoftware) : std::span<const Level>(kGpu)),
      m_level(isSoftware ? kSoftwareStart : kGpuStart),
      m_runsBeforeRaise(kRunsBeforeRaise),
      m_skipped(kWarmUp) {}

bool Quality::AddFrameTime(float milliseconds) {
  // The player is waiting, and a computer that needs so long can only play at the lowest level. A single frame does not
  // decide this, because the first one may have to compile shaders.
  if (!m_isSettled && (m_searchTime += std::min(milliseconds, kLongestFrame)) >= kLongestSearch) {
    m_isSettled = true;
    return ChangeLevel(-m_level);
  }
  if (m_skipped > 0) {
    m_skipped--;
    return false;
  }
  m_times.push_back(milliseconds);
  if (m_times.size() < (m_isSettled ? kRun : kFirstRun)) return false;
  const auto middle = m_times.begin() + std::ptrdiff_t(m_times.size() / 2);
  std::nth_element(m_times.begin(), middle, m_times.end());
  const float median = *middle;
  m_times.clear();
  return Evaluate(median);
}

bool Quality::Evaluate(float median) {
  if (median > m_budget) {
    if (m_lastChange > 0) {  // the last increase was too much
      m_isSettled = true;
      m_runsBeforeRaise = std::min(m_runsBeforeRaise * 2, kMaxRunsBeforeRaise);
    }
    return ChangeLevel(-1);
  }
  const bool isFast = median < m_budget * kFastFraction;
  if (!m_isSettled) {
    if (isFast && m_lastChange >= 0) return ChangeLevel(1);
    m_isSettled = true;
    return false;
  }
  m_fastRuns = isFast ? m_fastRuns + 1 : 0;
  return m_fastRuns >= m_runsBeforeRaise && ChangeLevel(1);
}

bool Quality::ChangeLevel(int by) {
  m_fastRuns = 0;
  m_skipped = kWarmUpLevel;
  m_lastChange = by;
  const int to = std::clamp(m_level + by, 0, int(m_levels.size()) - 1);
  if (to == m_level) {
    m_isSettled = true;
    return false;
  }
  m_level = to;
  return true;
}
