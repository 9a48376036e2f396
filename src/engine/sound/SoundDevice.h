#pragma once
#include <cstdint>
#include <vector>

#include "engine/objects/Ref.h"

class AudioListener;
class AudioSource;

// The way out for all sounds: a sound card, or a silent device whose time follows the game's steps and not the clock on
// the wall. Sounds end in the same step everywhere, with or without a card.
class SoundDevice {
 public:
  // A card that is missing or busy gives the silent device as well. Until this is called the silent one serves.
  static void Open(bool silent);
  static void Close();
  static bool IsSilent();

  // Once a step of the game, after the scenes' own step: starts, moves and ends sounds.
  static void Step(float seconds);
  static void SetVolume(float volume);  // of everything, from 0 to 1
  static void SetPaused(bool paused);   // while the program is in the background

  // What the silent device would have sounded like in the last step, left and right in turn; empty with a card.
  static const std::vector<int16_t>& GetLastSamples();

 private:
  friend class AudioClip;
  friend class AudioListener;
  friend class AudioSource;
  static void Add(AudioSource& source);
  static void SetListener(AudioListener* listener);
  static int GetOpening();  // how often it was opened: what was made on a device goes with it
};
