#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Decodes a sound file in chunks.
class SoundReader {
 public:
  explicit SoundReader(const std::string& file);
  // False if the file is missing, damaged or empty, or has more than two channels.
  bool IsGood() const { return m_file != nullptr; }

  int GetChannels() const { return m_channels; }
  int GetRate() const { return m_rate; }          // samples per second, for each channel
  int64_t GetFrames() const { return m_frames; }  // the total number of samples per channel

  // Reads the next chunk, which is shorter than requested at the end of the file and empty after it.
  std::vector<int16_t> Read(int64_t frames);
  void Rewind();

 private:
  std::unique_ptr<void, int (*)(void*)> m_file;
  int m_channels = 0, m_rate = 0;
  int64_t m_frames = 0;
};
