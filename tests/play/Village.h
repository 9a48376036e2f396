#pragma once
#include <functional>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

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

  // Plays in a process that then ends as if it had been killed, and boots the game from what that process saved.
  bool RestartAfterKill(const std::function<void()>& play) {
    const pid_t game = fork();
    if (game == 0) {
      play();
      _exit(HasFailure());
    }
    int status = 0;
    waitpid(game, &status, 0);
    Scenes::Clear();
    return status == 0 && StartWithLessons();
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
