#pragma once
#include <gtest/gtest.h>

#include "core/shell/PlayerProfile.h"
#include "play/ErrorWatch.h"
#include "play/WholeGame.h"

// The whole game for a test, which fails when the game logs an error that the test did not expect.
class Village : public testing::Test, public WholeGame {
 protected:
  // Errors that contain this text are part of the test.
  void ExpectError(std::string text) { m_errors.Allow(std::move(text)); }

  // Ends the program in an orderly way, as far as the game can tell, and starts it anew `away` seconds later.
  bool Restart(double away = 0) {
    Scenes::Pause(true);
    Scenes::Clear();
    Clock::Advance(away);
    return StartWithLessons();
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

 private:
  ErrorWatch m_errors;
};
