// Renders a family of the island's sounds as Ogg Vorbis.
//
//   PROGRAM FOLDER          all of them, as FOLDER/ID.ogg
//   PROGRAM FOLDER ID...    only these
//
// Each sound is normalised to the loudness of its kind and limited. The program prints its length, loudness and peak.

#include <cstdio>
#include <exception>
#include <filesystem>
#include <future>
#include <string>

#include "Sound.h"
#include "synthesis/Loudness.h"
#include "synthesis/SoundFile.h"

namespace {

// Fades the end out.
void fadeOut(StereoBuffer& buffer) {
  const size_t size = buffer.left.size(), fade = std::min(size / 5, size_t(frames(0.8)));
  for (size_t i = 0; i < fade; ++i) {
    const float level = float(0.5 - 0.5 * std::cos(kTau / 2 * double(i) / double(fade)));
    buffer.left[size - 1 - i] *= level;
    buffer.right[size - 1 - i] *= level;
  }
}

void master(StereoBuffer& buffer, const SoundKind& kind) {
  applyFilter(buffer, [] { return [rumble = Filter(32, 0.7)](double x) mutable { return rumble.HighPass(x); }; });
  if (kind.mono)
    for (size_t i = 0; i < buffer.left.size(); ++i)
      buffer.left[i] = buffer.right[i] = (buffer.left[i] + buffer.right[i]) / 2;
  if (!buffer.span.loops) fadeOut(buffer);
  for (int round = 0; round < 3; ++round) {  // limiting lowers the loudness, so the gain is corrected again
    const double gain = decibels(kind.loudness - loudness(buffer, kind.mono));
    for (Signal* channel : {&buffer.left, &buffer.right})
      for (float& x : *channel) x *= float(gain);
    limit(buffer, decibels(kind.ceiling));
  }
}

std::string produce(const Sound& sound, const std::string& folder) {
  StereoBuffer buffer = sound.make();
  master(buffer, sound.kind);
  const std::string path = folder + "/" + sound.id + ".ogg";
  save(buffer, sound.kind.mono, sound.kind.quality, path);
  float peak = 0;
  for (const Signal* channel : {&buffer.left, &buffer.right})
    for (const float x : *channel) peak = std::max(peak, std::abs(x));
  char report[120];
  std::snprintf(report, sizeof report, "%-19s %5.2f s  %5.1f LUFS  %5.1f dBFS  %4d KB", sound.id, buffer.Seconds(),
                loudness(buffer, sound.kind.mono), 20 * std::log10(peak), int(std::filesystem::file_size(path) / 1024));
  return report;
}

}  // namespace

int main(int count, char** words) try {
  if (count < 2) {
    std::fprintf(stderr, "%s FOLDER [ID...]\n", words[0]);
    return 2;
  }
  const std::vector<std::string> wanted(words + 2, words + count);
  std::filesystem::create_directories(words[1]);
  std::vector<std::future<std::string>> reports;
  for (const Sound& sound : kSounds)
    if (wanted.empty() || std::find(wanted.begin(), wanted.end(), sound.id) != wanted.end())
      reports.push_back(std::async(std::launch::async, produce, std::cref(sound), std::string(words[1])));
  for (auto& report : reports) std::puts(report.get().c_str());
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
