#pragma once
#include "engine/app/ProgramOptions.h"

// Opens window, sound and input, runs the frames and closes everything again.
//
// A frame: input, then steps of 1/40 s each (a late picture is preceded by up to 13 of them), then drawing. A slow
// machine shows fewer pictures but never a slower game.
class GameLoop {
 public:
  // `begin` makes the first scene. Returns the program's exit status: 0 only if the run ended as asked.
  static int Run(const ProgramOptions& options, void (*begin)());
};
