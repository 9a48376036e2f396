#pragma once
#include <cstdint>
#include <future>
#include <memory>
#include <string>
#include <vector>

// A sound that sources play. Short clips are decoded in the background after loading; long ones are streamed from their
// file.
class AudioClip {
 public:
  static std::shared_ptr<AudioClip> Load(const std::string& file);  // null for a missing or damaged file
  ~AudioClip();

  const std::string& GetName() const { return m_name; }  // the file name without folder and extension
  float GetLength() const { return m_length; }           // seconds
  bool IsReady() const;                                  // true when playing it would not block

 private:
  friend class Voice;
  using Samples = std::vector<int16_t>;
  AudioClip() = default;
  bool IsStreamed() const;
  bool HasBuffer() const;
  void Decode() const;
  uint32_t GetBuffer() const;  // on the sound device, made at first use

  std::string m_name, m_file;
  float m_length = 0;
  int m_channels = 1, m_rate = 44100;
  mutable std::future<Samples> m_samples;
  mutable uint32_t m_buffer = 0;
  mutable int m_session = 0;  // identifies the device session that owns the buffer
};
