#include "services/audio/AudioManager.h"

#include <algorithm>

#include "core/framework/debug/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

AudioManager& AudioManager::Instance() {
  if (!s_Instance) s_Instance = std::make_unique<AudioManager>();
  return *s_Instance;
}

void AudioManager::Process() {
  const float delta = Clock::GetDelta();
  ProcessDelayedSFX(delta);
  for (auto& [id, cache] : m_SFXCache)
    if (cache.m_ReplayDelay > 0) cache.m_ReplayDelay -= delta;
  ProcessMusicFade(delta);
  ProcessNarration(delta);
}

// ---- effects ----

AudioManager::AudioClipCache* AudioManager::FindClip(const std::string& id) {
  if (const auto found = m_SFXCache.find(id); found != m_SFXCache.end() && found->second.m_AudioSource)
    return &found->second;
  std::shared_ptr<AudioClip> clip = Resources::LoadSound(m_AudioRoot + id);
  Kiv::Debug::Assert(clip || id.empty(), "There is no sound ", id);
  if (!clip) return nullptr;
  SceneObject& object = Scenes::CreateObject("Audio:" + id);
  object.KeepAcrossScenes();
  AudioSource& source = object.AddComponent<AudioSource>();
  source.SetClip(clip);
  return &(m_SFXCache[id] = {&source, 0, std::move(clip), id});
}

AudioClip* AudioManager::PlaySFX(const std::string& id, float volume, bool looping) {
  if (m_MuteSFX) return nullptr;
  const Camera* camera = s_Camera ? s_Camera.Get() : Camera::GetMain();
  return PlaySFX(id, camera ? camera->GetObject().GetPosition() : Vector3(0), volume, looping);
}

AudioClip* AudioManager::PlaySFX(const std::string& id, Vector3 position, float volume, bool looping) {
  if (m_MuteSFX) return nullptr;
  AudioClipCache* cache = FindClip(id);
  if (!cache || cache->m_ReplayDelay > 0) return nullptr;
  AudioSource& source = *cache->m_AudioSource;
  source.Play();
  source.GetObject().SetPosition(position);
  source.m_Volume = m_SFXMasterVolume * volume;
  source.m_Loop = looping;
  cache->m_ReplayDelay = m_MaxSFXReplayFrequency;
  return cache->m_Clip.get();
}

AudioClip* AudioManager::PlaySFX(const std::vector<std::string>& ids, Vector3 position, float volume) {
  if (m_MuteSFX || ids.empty()) return nullptr;
  return PlaySFX(ids[size_t(Random::Range(0, int(ids.size())))], position, volume, false);
}

void AudioManager::PlayDelayedSX(const std::string& id, float delay, float volume) {
  m_DelayedSFX.push_back({id, volume, delay});
}

void AudioManager::ProcessDelayedSFX(float delta) {
  for (size_t i = m_DelayedSFX.size(); i-- > 0;) {
    m_DelayedSFX[i].m_Delay -= delta;
    if (m_DelayedSFX[i].m_Delay > 0) continue;
    PlaySFX(m_DelayedSFX[i].m_EventName, m_DelayedSFX[i].m_Volume, false);
    m_DelayedSFX.erase(m_DelayedSFX.begin() + ptrdiff_t(i));
  }
}

void AudioManager::StopSFX(const std::string& id) {
  if (AudioClipCache* cache = FindClip(id)) cache->m_AudioSource->Stop();
}

bool AudioManager::IsSFXPlaying(const std::string& id) const {
  const auto found = m_SFXCache.find(id);
  return found != m_SFXCache.end() && found->second.m_AudioSource && found->second.m_AudioSource->IsPlaying();
}

void AudioManager::RestrictClipReplay(const std::string& id, float seconds) {
  if (AudioClipCache* cache = FindClip(id)) cache->m_ReplayDelay = seconds;
}

void AudioManager::SetSFXVolume(const AudioClip* clip, float volume) {
  AudioClipCache* cache = clip ? FindClip(clip->GetName()) : nullptr;
  if (cache) cache->m_AudioSource->m_Volume = m_SFXMasterVolume * volume;
}

float AudioManager::GetSFXVolume(const AudioClip* clip) const {
  const auto found = clip ? m_SFXCache.find(clip->GetName()) : m_SFXCache.end();
  if (found == m_SFXCache.end() || !found->second.m_AudioSource) return -1;
  return m_SFXMasterVolume > 0 ? found->second.m_AudioSource->m_Volume / m_SFXMasterVolume : 0;
}

void AudioManager::SetCamera(Camera* camera) { s_Camera = camera; }

// ---- music ----

void AudioManager::PlayMusic(const std::string& id, float volume, bool loop) {
  if (!m_MusicAudioSource) {
    SceneObject* object = Scenes::Instantiate(m_AudioRoot + "MusicAudioSource");
    if (!object) return;
    object->KeepAcrossScenes();
    m_MusicAudioSource = object->GetComponent<AudioSource>();
    if (!m_MusicAudioSource) return;
  }
  if (IsMusicPlaying()) {
    if (id == m_CurrentMusic) return;
    StopMusic();
  }
  AudioSource& source = *m_MusicAudioSource;
  auto clip = Resources::LoadSound(m_AudioRoot + id);
  Kiv::Debug::Assert(clip || id.empty(), "There is no sound ", id);
  if (clip) source.SetClip(std::move(clip));
  source.m_Loop = loop;
  source.m_SpatialBlend = 0;
  source.SetEnabled(true);
  m_CurrentMusic = id;
  // The fade multiplies by the master volume once more; the music files are mastered for that.
  m_MusicVolume = m_MasterVolume * volume;
  source.Play();
  source.m_Mute = m_MuteMusic;
  m_FadingIn = m_MusicAudioSource;
  source.m_Volume = 0;
}

void AudioManager::StopMusic() {
  if (!m_MusicAudioSource) return;
  m_CurrentMusic.clear();
  m_MusicAudioSource->Stop();
}

void AudioManager::MuteMusic(bool mute) {
  m_MuteMusic = mute;
  if (IsMusicPlaying()) m_MusicAudioSource->m_Mute = mute;
}

void AudioManager::ProcessMusicFade(float delta) {
  if (!m_FadingIn) return;
  const float target = m_MasterVolume * m_MusicVolume;
  float volume = m_FadingIn->m_Volume;
  if (delta < 0.05f) volume += delta;  // a long frame would make it jump
  m_FadingIn->m_Volume = std::min(volume, target);
  if (volume >= target) m_FadingIn = nullptr;
}

// ---- narration ----

void AudioManager::QueueNarration(const std::string& id, float delay) { m_Narration.push_back({id, delay}); }

void AudioManager::QueuePriorityNarration(const std::string& id, float delay) {
  const bool isBusy = !m_Narration.empty() && m_Narration.front().m_Triggered;
  m_Narration.insert(isBusy ? std::next(m_Narration.begin()) : m_Narration.begin(), {id, delay});
}

void AudioManager::ClearNarrationQueue(bool keepFirst) {
  if (!keepFirst)
    m_Narration.clear();
  else if (!m_Narration.empty())
    m_Narration.resize(1);
}

void AudioManager::StopNarration() {
  if (m_Narration.empty()) return;
  StopSFX(m_Narration.front().m_EventName);
  m_Narration.clear();
}

void AudioManager::ProcessNarration(float delta) {
  if (m_Narration.empty()) return;
  if (delta > 0.5f) delta = 0;
  Narration& current = m_Narration.front();
  if (current.m_Triggered) {
    current.m_TimeLeft -= delta;
    if (current.m_TimeLeft <= 0) m_Narration.pop_front();
    return;
  }
  if (m_NarrationQueuePaused) return;
  current.m_Delay -= delta;
  if (current.m_Delay > 0) return;

  std::string localised = m_LocalisedFormat;
  if (const size_t hole = localised.find("{0}"); hole != localised.npos)
    localised.replace(hole, 3, current.m_EventName);
  current.m_Clip = PlaySFX(localised, 1, false);
  if (current.m_Clip)
    current.m_EventName = localised;
  else if (m_LocalisedFormat != "{0}")
    current.m_Clip = PlaySFX(current.m_EventName, 1, false);
  if (!current.m_Clip) {
    m_Narration.pop_front();
    return;
  }
  current.m_TimeLeft = current.m_Clip->GetLength();
  current.m_Triggered = true;
}
