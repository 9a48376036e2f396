#include "engine/sound/AudioSource.h"

#include <algorithm>

#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/Voice.h"

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::Describe(ComponentFields<AudioSource>& fields) {
  fields.Add("clip", &AudioSource::m_ClipPath)
      .Add("m_PlayOnStart", &AudioSource::m_PlayOnStart)
      .Add("m_Loop", &AudioSource::m_Loop)
      .Add("m_Mute", &AudioSource::m_Mute)
      .Add("m_Volume", &AudioSource::m_Volume)
      .Add("m_SpatialBlend", &AudioSource::m_SpatialBlend)
      .Add("m_NearDistance", &AudioSource::m_NearDistance)
      .Add("m_FarDistance", &AudioSource::m_FarDistance);
}

void AudioSource::OnStart() {
  if (!m_clip && !m_ClipPath.empty()) m_clip = Resources::LoadSound(m_ClipPath);
  if (m_PlayOnStart && !m_isPlaying) Play();
}

void AudioSource::OnDestroy() { Stop(); }

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip) {
  Stop();
  m_clip = std::move(clip);
}

void AudioSource::Play() {
  Stop();
  if (!m_clip) return;
  m_isPlaying = true;
  m_waited = 0;
  SoundDevice::Add(*this);
}

void AudioSource::Stop() {
  m_voice.reset();
  m_isPlaying = false;
}

void AudioSource::UpdateVoice(const Matrix4& toListener) {
  const bool isPositional = m_SpatialBlend > 0;
  const Vector3 direction = isPositional ? transformPoint(toListener, GetObject().GetPosition()) : Vector3(0);
  const float nearness =
      isPositional ? 1 - clamp01((glm::length(direction) - m_NearDistance) / (m_FarDistance - m_NearDistance)) : 1;
  // A village has many looping sources and the device has few voices, so inaudible loops release theirs.
  if (m_Loop && nearness <= 0) return m_voice.reset();

  // Starts the sound late rather than blocking the game. The silent device waits instead, to keep the order of events.
  if (!m_voice && !m_clip->IsReady() && !SoundDevice::IsSilent()) return;
  if (!m_voice) m_voice = std::make_unique<Voice>(m_clip);
  if (isPositional) m_voice->SetDirection(direction * m_SpatialBlend, m_NearDistance);
  m_voice->SetGain(m_Mute ? 0 : std::max(m_Volume, 0.f) * lerp(1, nearness * nearness, m_SpatialBlend));
  m_voice->SetLooping(m_Loop);
  if (!IsActive())
    m_voice->Pause();
  else if (!m_voice->Play() && !SoundDevice::IsLost())
    Stop();
}

// A sound that would have ended by now is skipped. Otherwise all sounds of a long wait would start at once after it.
void AudioSource::Wait(float seconds) {
  if (!m_isPlaying || m_voice || m_Loop || !IsActive()) return;
  m_waited += seconds;
  if (m_waited >= m_clip->GetLength()) Stop();
}
