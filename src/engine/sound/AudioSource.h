#pragma once
#include <memory>
#include <string>

#include "engine/objects/ComponentTypes.h"

// A sound that sources play. Long ones are read from the disk while they play.
class AudioClip {
 public:
  static std::shared_ptr<AudioClip> Load(const std::string& file);  // null for a missing or damaged file
  const std::string& GetName() const { return m_name; }
  float GetLength() const { return m_length; }  // seconds

 private:
  friend class SoundDevice;
  std::string m_name, m_file;
  float m_length = 0;
  int m_channels = 1, m_rate = 44100;
  mutable uint32_t m_buffer = 0;
};

// Plays a clip at its object's place, or flat. Without a sound card sources keep time all the same.
class AudioSource : public Component {
 public:
  static void Describe(ComponentFields<AudioSource>& fields);
  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;

  std::string m_ClipPath;      // for templates: loaded at the start
  bool m_PlayOnStart = false;
  bool m_Loop = false, m_Mute = false;
  float m_Volume = 1;
  float m_SpatialBlend = 0;    // 0: flat, equally loud everywhere; 1: placed
  float m_NearDistance = 8, m_FarDistance = 60;

  void SetClip(std::shared_ptr<AudioClip> clip);
  const std::shared_ptr<AudioClip>& GetClip() const { return m_clip; }
  void Play();  // from the beginning, even while playing
  void Stop();
  bool IsPlaying() const;
  float GetTime() const;

 private:
  std::shared_ptr<AudioClip> m_clip;
  uint32_t m_voice = 0;
};

// The ears. One is enough; the last one made counts.
class AudioListener : public Component {
 public:
  void OnLateStep() override;
  void OnCreate() override;
};

// The way out: a sound card, or a silent device whose time follows the game's steps.
class SoundDevice {
 public:
  static void Open(bool silent);
  static void Close();
  static void Step(float seconds);
  static void SetVolume(float volume);  // of everything
  static void SetPaused(bool paused);
};
