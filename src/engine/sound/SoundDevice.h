#pragma once
#include <cstdint>
#include <vector>

#include "engine/objects/Ref.h"

class AudioListener;
class AudioSource;

// The audio output: a hardware device, or a silent device that is timed by game steps rather than by real time. Sounds
// end in the same step with either.
//
// The silent device also stands in for hardware that is missing, busy or lost, for example because the sound server has
// stopped. Once the hardware is found again, what plays starts over on it.
class SoundDevice {
 public:
  // Before this call, the silent device is used. Hardware opens in the background, and sounds start once it has opened.
  static void Open(bool silent);
  // Returns false if the sound server hangs. A thread still waits for it then, so the program must end with std::_Exit.
  static bool Close();
  static bool IsSilent();  // as opened; false while the silent device only stands in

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
  friend class Voice;
  static void Add(AudioSource& source);
  static void SetListener(AudioListener* listener);
  static int GetSession();  // counts device sessions; resources are valid only in the session that made them
  static bool IsLost();     // true if hardware has stopped working, which ends its voices
  static void FollowHardware(float seconds);
};
