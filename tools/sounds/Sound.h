#pragma once
#include <vector>

#include "synthesis/StereoBuffer.h"

// What sounds of one kind have in common.
struct SoundKind {
  bool mono;
  double loudness;  // in LUFS
  double ceiling;   // highest peak, in dBFS
  double quality;   // of the encoder, 0 to 1
};

// A sound that the game can request by id, and the function that renders it.
struct Sound {
  const char* id;
  const SoundKind& kind;
  StereoBuffer (*make)();
};

// All sounds of this program. There is one program for each family, so that a change renders only one family again.
extern const std::vector<Sound> kSounds;
