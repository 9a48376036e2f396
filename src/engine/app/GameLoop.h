#pragma once
#include "engine/app/ProgramOptions.h"

// Opens window, sound and input, runs the frames and closes everything again.
//
// Each frame reads input, runs fixed steps of 1/40 s (up to 13 to catch up) and renders. A slow computer therefore
// drops frames instead of slowing the game down.
class GameLoop {
 public:
  // `begin` creates the first scene. Returns the program's exit status, which is 0 if the run did everything that the
  // options asked for.
  static int Run(const ProgramOptions& options, void (*begin)());
};
