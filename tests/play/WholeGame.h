#pragma once
#include <filesystem>
#include <string>
#include <unistd.h>

#include "BuildPaths.h"
#include "core/shell/GameComponents.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/files/Resources.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/SoundDevice.h"
#include "quests/QuestManager.h"

// Runs the whole game in the current process for tests and benchmarks. It starts with an empty save folder, a fixed
// date and a fixed random seed, and time advances only in Step.
class WholeGame {
 public:
  WholeGame() : m_saves(std::filesystem::temp_directory_path() / ("Village" + std::to_string(getpid()))) {
    std::filesystem::remove_all(m_saves);
    Resources::SetFolder(dataFolder());
    Device::SetSaveFolder(m_saves);
    Clock::SetManual(true);
    Clock::SetDate(fromCalendar({2024, 6, 1, 12}));
    Random::Seed(1);
    SoundDevice::Open(true);
    addGameComponents();
  }
  ~WholeGame() {
    Scenes::Clear();
    std::filesystem::remove_all(m_saves);
  }

  // Boots a new game, skips the tutorial and the first notices. Returns false when the island does not load.
  static bool Start() {
    if (!StartWithLessons()) return false;
    PlayerProfile::Instance().SetSeenIapWarning();
    PlayerProfile::Instance().OnNotificationPopupSeen();
    QuestManager::Instance().SkipTutorial();
    return true;
  }
  // Boots the game as a player gets it, with the tutorial.
  static bool StartWithLessons() { return Scenes::LoadNow("Main") && WaitForVillage(); }
  static bool WaitForVillage() {
    for (int step = 0; step < 4000; step++) {
      Step();
      if (GameWorld::GetInstance() && GameWorld::GetInstance()->IsFullyLoaded()) return true;
    }
    return false;
  }

  // Runs one frame without drawing it.
  static void Step() {
    StepAnd([] { DrawFrame(false); });
  }
  static void DrawFrame(bool isDrawn) {
    Drawing::RenderFrame(isDrawn);
    Scenes::Gui();
    ImmediateGui::Submit(isDrawn);
    if (isDrawn) Drawing::FinishFrame();
  }
  template <class Show>
  static void StepAnd(const Show& show) {
    Clock::Advance(Clock::kStep);
    Clock::BeginStep(Clock::kStep);
    Input::BeginFrame();
    Scenes::Step();
    show();
    Scenes::EndFrame();
  }

  const std::string m_saves;
};
