#pragma once
#include <memory>

#include "engine/base/Maths.h"
#include "engine/sound/SoundReader.h"

class AudioClip;

// One playing sound on the device. A short sound is a single buffer; a long one is streamed in chunks.
class Voice {
 public:
  explicit Voice(std::shared_ptr<const AudioClip> clip);
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  void SetGain(float gain);
  void SetLooping(bool looping);
  // Sets the direction in listener space: right, up, forward. Within `nearness` the sound is not directional.
  void SetDirection(Vector3 direction, float nearness);

  // Starts or resumes playback and refills stream buffers; returns false once the sound has ended.
  bool Play();
  void Pause();

 private:
  void AddChunk();
  void Feed(uint32_t buffer);
  int Get(int property) const;

  const int m_session;  // identifies the device session that owns the OpenAL source and buffers
  std::shared_ptr<const AudioClip> m_clip;
  std::unique_ptr<SoundReader> m_stream;
  std::vector<uint32_t> m_streamBuffers;
  uint32_t m_source = 0;
  float m_gain = -1;
  bool m_isLooping = false, m_hasEnded = false, m_isPlaying = false;
};
