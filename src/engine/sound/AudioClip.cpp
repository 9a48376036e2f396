#include "engine/sound/AudioClip.h"

#include <AL/al.h>
#include <chrono>
#include <filesystem>

#include "engine/files/ResourceCache.h"
#include "engine/files/Resources.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundReader.h"

constexpr float kLongestUnpacked = 15;  // seconds; a minute of music takes 10 MB

std::shared_ptr<AudioClip> AudioClip::Load(const std::string& file) {
  const SoundReader reader(file);
  if (!reader.IsGood()) return nullptr;
  std::shared_ptr<AudioClip> clip(new AudioClip);
  clip->m_name = std::filesystem::path(file).stem();
  clip->m_file = file;
  clip->m_channels = reader.GetChannels();
  clip->m_rate = reader.GetRate();
  clip->m_length = float(double(reader.GetFrames()) / reader.GetRate());
  if (!clip->IsStreamed())
    clip->m_samples = std::async(std::launch::async, [file] {
      SoundReader whole(file);
      return whole.IsGood() ? whole.Read(whole.GetFrames()) : Samples();
    });
  return clip;
}

AudioClip::~AudioClip() {
  if (m_buffer && m_session == SoundDevice::GetSession()) alDeleteBuffers(1, &m_buffer);
}

bool AudioClip::IsReady() const {
  return !m_samples.valid() || m_samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

bool AudioClip::IsStreamed() const { return m_length > kLongestUnpacked; }

uint32_t AudioClip::GetBuffer() const {
  if (m_buffer && m_session == SoundDevice::GetSession()) return m_buffer;
  // Closing a device freed its buffers, and the decoded samples were discarded after the upload.
  const Samples samples =
      m_samples.valid() ? m_samples.get() : SoundReader(m_file).Read(int64_t(m_length * m_rate) + 1);
  alGenBuffers(1, &m_buffer);
  alBufferData(m_buffer, m_channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
               ALsizei(samples.size() * sizeof samples[0]), m_rate);
  m_session = SoundDevice::GetSession();
  return m_buffer;
}

std::shared_ptr<AudioClip> Resources::LoadSound(const std::string& path) {
  static ResourceCache<AudioClip> cache({".ogg", ".wav"}, cache.eUntilReleased);
  return cache.Get(path, AudioClip::Load);
}
