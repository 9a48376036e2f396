#pragma once
#include <cstdint>
#include <vector>

#include "engine/objects/Ref.h"

class AudioListener;
class AudioSource;

// The audio output: a hardware device, or a silent device that is timed by game steps rather than by real time. Sounds
// end in the same step with either.
class SoundDevice {
 public:
  // Falls back to the silent device when the hardware is missing or busy. The silent device is also used before this
  // call.
  static void Open(bool silent);
  static void Close();
  static bool IsSilent();

  // Call it once per game step, after Scenes::Step. It starts, positions and ends sounds.
  static void Step(float seconds);
  static void SetVolume(float volume);  // of everything, from 0 to 1
  static void SetPaused(bool paused);   // while the program is in the background

  // The interleaved stereo samples that the silent device mixed in the last step; empty with a hardware device.
  static const std::vector<int16_t>& GetLastSamples();

 private:
  friend class AudioClip;
  friend class AudioListener;
  friend class AudioSource;
  static void Add(AudioSource& source);
  static void SetListener(AudioListener* listener);
  static int GetSession();  // counts device sessions; resources are valid only in the session that made them
};
