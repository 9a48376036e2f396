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
  if (!clip->IsStreamed()) clip->Decode();
  return clip;
}

AudioClip::~AudioClip() {
  if (HasBuffer()) alDeleteBuffers(1, &m_buffer);
}

bool AudioClip::IsReady() const {
  if (IsStreamed() || HasBuffer()) return true;
  Decode();
  return m_samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

bool AudioClip::IsStreamed() const { return m_length > kLongestUnpacked; }
bool AudioClip::HasBuffer() const { return m_buffer && m_session == SoundDevice::GetSession(); }

// The samples are discarded after the upload, so another device needs them again.
void AudioClip::Decode() const {
  if (m_samples.valid()) return;
  m_samples = std::async(std::launch::async, [file = m_file] {
    SoundReader whole(file);
    return whole.IsGood() ? whole.Read(whole.GetFrames()) : Samples();
  });
}

uint32_t AudioClip::GetBuffer() const {
  if (HasBuffer()) return m_buffer;
  Decode();
  const Samples samples = m_samples.get();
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
