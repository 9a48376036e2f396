/*
 * Measures the CPU time, drawing time and draw counts of frames and saves their spread as JSON.
 * Begin and Stepped store clock readings that Stepped, Drawn and End subtract from later ones, so
 * a call out of order measures from a stale start. Frames that are not rendered add to the frame
 * and step lists only, which can thus be longer than the others.
 */
#include "engine/app/FrameCosts.h"

#include <algorithm>
#include <fstream>
#include <sys/resource.h>
#include <time.h>
#include <unistd.h>

#include "engine/drawing/Drawing.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"

namespace {

double milliseconds(clockid_t clock) {
  timespec now{};
  clock_gettime(clock, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) * 1e-6;
}

// Works on a copy, since quantiles need sorted values and the lists stay in frame order.
Json summary(std::vector<float> values) {
  std::sort(values.begin(), values.end());
  const auto quantile = [&](double part) {
    // With 4 values, .5 picks index 2, and 1 gives index 4, which is capped to 3. An empty list
    // yields 0.
    return values.empty() ? 0.f : values[std::min(values.size() - 1, size_t(part * double(values.size())))];
  };
  return Json::Object()
      .Set("median", quantile(.5))
      .Set("p95", quantile(.95))
      .Set("p99", quantile(.99))
      .Set("max", quantile(1));
}

Json memory() {
  constexpr double kMegabyte = 1 << 20;
  int64_t pages = 0, resident = 0;
  // The second number is the resident size in pages.
  std::ifstream("/proc/self/statm") >> pages >> resident;
  // Linux gives ru_maxrss in kilobytes, hence the factor 1024 below.
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return Json::Object()
      .Set("current", int(double(resident) * double(sysconf(_SC_PAGESIZE)) / kMegabyte))
      .Set("max", int(double(usage.ru_maxrss) * 1024 / kMegabyte));
}

}  // namespace

void FrameCosts::Begin() {
  if (!m_isWanted) return;
  m_processStart = milliseconds(CLOCK_PROCESS_CPUTIME_ID);
  // Counts only the calling thread, so Stepped must run on the same one.
  m_threadStart = milliseconds(CLOCK_THREAD_CPUTIME_ID);
}

void FrameCosts::Stepped() {
  if (!m_isWanted) return;
  m_steps.push_back(float(milliseconds(CLOCK_THREAD_CPUTIME_ID) - m_threadStart));
  // Real time, because a wait for the GPU would hardly show up as CPU time.
  m_drawingStart = milliseconds(CLOCK_MONOTONIC);
}

void FrameCosts::Drawn() {
  if (!m_isWanted) return;
  m_renderTimes.push_back(float(milliseconds(CLOCK_MONOTONIC) - m_drawingStart));
  const FrameStatistics& drawn = Drawing::GetStatistics();
  m_draws.push_back(float(drawn.draws));
  m_triangles.push_back(float(drawn.triangles));
  m_sprites.push_back(float(drawn.sprites));
}

void FrameCosts::End() {
  if (m_isWanted) m_frames.push_back(float(milliseconds(CLOCK_PROCESS_CPUTIME_ID) - m_processStart));
}

bool FrameCosts::Save(const std::string& path) const {
  return files::replace(path, Json::Object()
                                  .Set("frames", int64_t(m_frames.size()))
                                  .Set("renderedFrames", int64_t(m_renderTimes.size()))
                                  .Set("cpuMilliseconds", summary(m_frames))
                                  .Set("stepMilliseconds", summary(m_steps))
                                  .Set("renderMilliseconds", summary(m_renderTimes))
                                  .Set("draws", summary(m_draws))
                                  .Set("triangles", summary(m_triangles))
                                  .Set("sprites", summary(m_sprites))
                                  .Set("memoryMegabytes", memory())
                                  .WriteIndented());
}
