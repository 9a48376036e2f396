#pragma once
#include <memory>
#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/sound/AudioClip.h"

class Voice;

// Plays a clip, either non-positional or from its object's position. Playback time advances even without an audio
// device.
//
// The fields can be changed while it plays, and take effect in the next step. A source pauses while it is disabled or
// its object is inactive.
class AudioSource : public Component {
 public:
  AudioSource();
  ~AudioSource() override;
  static void Describe(ComponentFields<AudioSource>& fields);
  void OnStart() override;
  void OnDestroy() override;

  std::string m_ClipPath;  // for templates: the clip that it starts with
  bool m_PlayOnStart = false;
  bool m_Loop = false, m_Mute = false;
  float m_Volume = 1;
  float m_SpatialBlend = 0;                      // 0 is non-positional, 1 is fully positional
  float m_NearDistance = 8, m_FarDistance = 60;  // the distances of full volume and of silence

  void SetClip(std::shared_ptr<AudioClip> clip);  // stops the current playback
  const std::shared_ptr<AudioClip>& GetClip() const { return m_clip; }
  void Play();  // from the beginning, even while playing
  void Stop();
  bool IsPlaying() const { return m_isPlaying; }

 private:
  friend class SoundDevice;
  void UpdateVoice(
      const Matrix4& toListener);  // called once per step; `toListener` transforms from world to listener space
  void Wait(float seconds);        // called instead while the device cannot start sounds

  std::shared_ptr<AudioClip> m_clip;
  std::unique_ptr<Voice> m_voice;  // while playing; a loop has none out of earshot
  bool m_isPlaying = false;
  float m_waited = 0;  // seconds without a voice since Play
};
