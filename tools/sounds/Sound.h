#pragma once
#include <vector>

#include "synthesis/Stage.h"

// What sounds of one kind have in common.
struct SoundKind {
  bool mono;
  double loudness;  // to the ear, in LUFS
  double ceiling;   // highest peak, in dBFS
  double quality;   // of the encoder, 0 to 1
};

// A sound is a function that fills a stage, and the name by which the game asks for it.
struct Sound {
  const char* id;
  const SoundKind& kind;
  Stage (*make)();
};

// All sounds of this program. Each family has a program of its own, so that a new thunder doesn't render the music
// again.
extern const std::vector<Sound> kSounds;
