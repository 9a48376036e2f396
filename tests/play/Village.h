#pragma once
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

#include "core/shell/GameComponents.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/files/Resources.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/SoundDevice.h"

// The whole game without a picture: it boots as it does for a player who has never played. Time passes only when the
// test says so.
class Village : public testing::Test {
 protected:
  Village() : m_saves(testing::TempDir() + "Village" + std::to_string(getpid())) {
    std::filesystem::remove_all(m_saves);
    Resources::SetFolder(TAVRIN_DATA);
    Device::SetSaveFolder(m_saves);
    Clock::SetManual(true);
    Clock::SetDate(fromCalendar({2024, 6, 1, 12}));
    Random::Seed(1);
    SoundDevice::Open(true);
    addGameComponents();
  }
  ~Village() override {
    Scenes::Clear();
    std::filesystem::remove_all(m_saves);
  }

  // From the splash to the island without a load screen. False when it never comes.
  bool Start() {
    Scenes::LoadNow("Main");
    for (int step = 0; step < 4000; step++) {
      Step();
      if (GameWorld::GetInstance() && GameWorld::GetInstance()->IsFullyLoaded()) return true;
    }
    return false;
  }
  // Ends the program in an orderly way, as far as the game can tell, and starts it anew `away` seconds later.
  bool Restart(double away = 0) {
    Scenes::Pause(true);
    Scenes::Clear();
    Clock::Advance(away);
    return Start();
  }

  void Step() {
    Clock::Advance(Clock::kStep);
    Clock::BeginStep(Clock::kStep);
    Input::BeginFrame();
    Scenes::Step();
    Scenes::Gui();
    Scenes::EndFrame();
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

  const std::string m_saves;
};
