#pragma once
#include <list>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/objects/Ref.h"
#include "engine/sound/AudioSource.h"

class Camera;

// Plays all of the game's audio: effects by id, at once or after a delay, one music track at a time, and queued
// narration. Ids are file names under "Audio/"; a missing sound is simply silent.
//
// Each sound has one source. Playing it again restarts it, but never twice within a frame.
class AudioManager {
 public:
  static AudioManager& Instance();
  void Process();  // once a frame

  // ---- effects ----
  // The clip that was started, or null. Without a position it is played where the camera is.
  AudioClip* PlaySFX(const std::string& id, float volume = 1, bool looping = false);
  AudioClip* PlaySFX(const std::string& id, Vector3 position, float volume, bool looping);
  AudioClip* PlaySFX(const std::vector<std::string>& ids, Vector3 position, float volume);  // a random one of them
  void PlayDelayedSX(const std::string& id, float delay, float volume = 1);
  void StopSFX(const std::string& id);
  bool IsSFXPlaying(const std::string& id) const;
  void RestrictClipReplay(const std::string& id, float seconds);

  // The volume of a clip without the master volume; -1 for one that was never played.
  void SetSFXVolume(const AudioClip* clip, float volume);
  float GetSFXVolume(const AudioClip* clip) const;
  void SetSFXMasterVolume(float volume) { m_SFXMasterVolume = volume; }  // for what starts from now on
  void MuteSFX(bool mute) { m_MuteSFX = mute; }                          // sounds that are already playing continue
  bool IsSFXMuted() const { return m_MuteSFX; }
  static void SetCamera(Camera* camera);  // null stands for the main camera

  // ---- music ----
  // Fades in. The track that plays already just goes on.
  void PlayMusic(const std::string& id, float volume, bool loop);
  void StopMusic();
  bool IsMusicPlaying() const { return m_MusicAudioSource && m_MusicAudioSource->IsPlaying(); }
  const std::string& GetCurrentMusic() const { return m_CurrentMusic; }
  void MuteMusic(bool mute);
  bool IsMusicMuted() const { return m_MuteMusic; }
  void SetMasterVolume(float volume) { m_MasterVolume = volume; }

  // ---- narration ----
  void QueueNarration(const std::string& id, float delay);
  void QueuePriorityNarration(const std::string& id, float delay);  // next, without cutting the current one
  void ClearNarrationQueue(bool keepFirst);
  void PauseNarrationQueue(bool pause) { m_NarrationQueuePaused = pause; }
  void StopNarration();
  bool IsPlayingNarration() const { return !m_Narration.empty(); }
  // Makes the id of a translated recording: "{0}" stands for the id.
  void SetLocalisedFormat(const std::string& format) { m_LocalisedFormat = format; }

 private:
  struct AudioClipCache {
    Ref<AudioSource> m_AudioSource;
    float m_ReplayDelay = 0;  // seconds until it may start again
    std::shared_ptr<AudioClip> m_Clip;
    std::string m_Path;
  };
  struct DelayedSFX {
    std::string m_EventName;
    float m_Volume = 1;
    float m_Delay = 0;  // seconds left
  };
  struct Narration {
    std::string m_EventName;
    float m_Delay = 0;       // seconds before it starts
    float m_TimeLeft = 0.5;  // seconds, once it has started
    bool m_Triggered = false;
    AudioClip* m_Clip = nullptr;
  };

  // Loads a sound when it is first used. Returns null if there is none.
  AudioClipCache* FindClip(const std::string& id);
  void ProcessDelayedSFX(float delta);
  void ProcessMusicFade(float delta);
  void ProcessNarration(float delta);

  static inline std::unique_ptr<AudioManager> s_Instance;
  static inline Ref<Camera> s_Camera;

  std::string m_AudioRoot = "Audio/";
  Ref<AudioSource> m_FadingIn, m_MusicAudioSource;
  std::string m_CurrentMusic;
  float m_MasterVolume = 1;
  float m_MaxSFXReplayFrequency = 0.01f;  // seconds
  float m_MusicVolume = 0.2f;
  bool m_MuteMusic = false, m_MuteSFX = false;
  std::unordered_map<std::string, AudioClipCache> m_SFXCache;
  std::vector<DelayedSFX> m_DelayedSFX;
  std::list<Narration> m_Narration;  // the first one is the current one
  bool m_NarrationQueuePaused = false;
  std::string m_LocalisedFormat = "{0}";
  float m_SFXMasterVolume = 1;
};
