#pragma once
#include <memory>

#include "engine/base/Maths.h"
#include "engine/sound/SoundReader.h"

class AudioClip;

// One sound on its way out of the device: a short one as a whole, a long one in stretches that follow each other.
class Voice {
 public:
  explicit Voice(std::shared_ptr<const AudioClip> clip);
  ~Voice();
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  void SetGain(float gain);
  void SetLooping(bool looping);
  // Where it comes from, as the ears see it: right, up, forward. Within `nearness` it is all around.
  void SetDirection(Vector3 direction, float nearness);

  // Plays, or goes on after a pause, and keeps long sounds supplied; false once it has ended.
  bool Play();
  void Pause();

 private:
  void Feed(uint32_t buffer);
  int Get(int property) const;

  std::shared_ptr<const AudioClip> m_clip;
  std::unique_ptr<SoundReader> m_stream;
  std::vector<uint32_t> m_stretches;  // buffers of the stream
  uint32_t m_source = 0;
  float m_gain = -1;
  bool m_isLooping = false, m_hasEnded = false, m_isPlaying = false;
};
