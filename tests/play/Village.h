#pragma once
#include <gtest/gtest.h>

#include "core/shell/PlayerProfile.h"
#include "play/ErrorWatch.h"
#include "play/WholeGame.h"

// Test fixture with the whole game. A test fails when the game logs an error that was not announced with ExpectError.
class Village : public testing::Test, public WholeGame {
 protected:
  // Allows logged errors that contain this text.
  void ExpectError(std::string text) { m_errors.Allow(std::move(text)); }

  // Closes the game as the program does on exit, and boots it again `away` seconds later.
  bool Restart(double away = 0) {
    Scenes::Pause(true);
    Scenes::Clear();
    Clock::Advance(away);
    return StartWithLessons();
  }

  void Pass(double seconds) {
    for (int steps = int(seconds / double(Clock::kStep) + .5); steps > 0; steps--) Step();
  }
  // Advances the clock as if the game had been closed, and then runs a few frames.
  void Skip(double seconds) {
    Clock::Advance(seconds);
    Pass(.5);
  }

  static GameWorld& World() { return *GameWorld::GetInstance(); }

 private:
  ErrorWatch m_errors;
};
