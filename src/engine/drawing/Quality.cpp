#include "engine/drawing/Quality.h"

#include <algorithm>

namespace {

// MSAA is too slow in a software rasteriser and would disable the StaticFrameCache, which anti-aliases instead.
constexpr Quality::Level kSoftware[] = {{.5f, 1}, {.75f, 1}, {1, 1}}, kGpu[] = {{.6f, 1}, {.75f, 4}, {1, 4}};
constexpr int kSoftwareStart = 2, kGpuStart = 1;

constexpr size_t kFirstRun = 6, kRun = 30;  // frames per run; a run is judged by its median
constexpr int kWarmUp = 10, kWarmUpLevel = 5;
constexpr int kPatience = 10, kMaxPatience = 160;  // runs
constexpr float kPlenty = .3f;                     // below this fraction of the budget, try a higher level

}  // namespace

Quality::Quality(bool isSoftware, float budget)
    : m_budget(budget),
      m_levels(isSoftware ? std::span<const Level>(kSoftware) : std::span<const Level>(kGpu)),
      m_level(isSoftware ? kSoftwareStart : kGpuStart),
      m_patience(kPatience),
      m_skipped(kWarmUp) {}

bool Quality::Took(float milliseconds) {
  if (m_skipped > 0) return m_skipped--, false;
  m_times.push_back(milliseconds);
  if (m_times.size() < (m_isSettled ? kRun : kFirstRun)) return false;
  const auto middle = m_times.begin() + std::ptrdiff_t(m_times.size() / 2);
  std::nth_element(m_times.begin(), middle, m_times.end());
  const float usual = *middle;
  m_times.clear();
  return Judge(usual);
}

bool Quality::Judge(float usual) {
  if (usual > m_budget) {
    if (m_lastStep > 0) {  // the last increase was too much
      m_isSettled = true;
      m_patience = std::min(m_patience * 2, kMaxPatience);
    }
    return Move(-1);
  }
  const bool hasPlenty = usual < m_budget * kPlenty;
  if (!m_isSettled) {
    if (hasPlenty && m_lastStep >= 0) return Move(1);
    m_isSettled = true;
    return false;
  }
  m_quietRuns = hasPlenty ? m_quietRuns + 1 : 0;
  return m_quietRuns >= m_patience && Move(1);
}

bool Quality::Move(int by) {
  m_quietRuns = 0;
  m_skipped = kWarmUpLevel;
  m_lastStep = by;
  const int to = std::clamp(m_level + by, 0, int(m_levels.size()) - 1);
  if (to == m_level) {
    m_isSettled = true;
    return false;
  }
  m_level = to;
  return true;
}
