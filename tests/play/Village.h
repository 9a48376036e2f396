#pragma once
#include <gtest/gtest.h>

#include "core/shell/PlayerProfile.h"
#include "play/WholeGame.h"

// The whole game without a picture, for a test.
class Village : public testing::Test, public WholeGame {
 protected:
  // Ends the program in an orderly way, as far as the game can tell, and starts it anew `away` seconds later.
  bool Restart(double away = 0) {
    Scenes::Pause(true);
    Scenes::Clear();
    Clock::Advance(away);
    return Start();
  }

  void Pass(double seconds) {
    for (int steps = int(seconds / double(Clock::kStep) + .5); steps > 0; steps--) Step();
  }
  // The player's clock moves on, but the game gets only a few frames.
  void Skip(double seconds) {
    Clock::Advance(seconds);
    Pass(.5);
  }

  static GameWorld& World() { return *GameWorld::GetInstance(); }
};
