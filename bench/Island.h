#pragma once
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <memory>
#include <unistd.h>

#include "core/shell/Game.h"
#include "core/shell/GameComponents.h"
#include "core/shell/GameWorld.h"
#include "engine/app/Device.h"
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/GlesGraphics.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/files/Resources.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/SoundDevice.h"

// A window that nobody sees, with nothing in it but its first picture: what every program of this kind costs.
struct EmptyWindow {
  EmptyWindow() {
    std::string error;
    if (!window.Open(1280, 720, true, true, error)) std::abort();
    Drawing::SetGraphics(std::make_unique<GlesGraphics>());
    Drawing::SetSize(1280, 720);
    Draw();
  }
  ~EmptyWindow() { Drawing::SetGraphics(nullptr); }
  void Draw() {
    Drawing::RenderFrame(true);
    Scenes::Gui();
    ImmediateGui::Submit(true);
    Drawing::FinishFrame();
    window.Finish();
  }
  Window window;
};

// The whole game, whose time passes as fast as it can.
struct Island {
  Island() : saves("/tmp/island" + std::to_string(getpid())) {
    Resources::SetFolder(TAVRIN_DATA);
    Device::SetSaveFolder(saves);
    Clock::SetManual(true);
    Random::Seed(1);
    SoundDevice::Open(true);
    addGameComponents();
    if (!Scenes::LoadNow("Main")) std::abort();
  }
  ~Island() {
    Scenes::Clear();
    std::filesystem::remove_all(saves);
  }
  static void Step(EmptyWindow* drawnInto = nullptr) {
    Clock::Advance(Clock::kStep);
    Clock::BeginStep(Clock::kStep);
    Input::BeginFrame();
    Scenes::Step();
    SoundDevice::Step(Clock::kStep);
    if (drawnInto) {
      drawnInto->Draw();
    } else {
      Drawing::RenderFrame(false);
      Scenes::Gui();
      ImmediateGui::Submit(false);
    }
    Scenes::EndFrame();
  }
  static bool IsPlayable() {
    return Game::Instance()->GetState() == Game::eInScene && !Game::Instance()->ShouldLoadScreenBeVisible();
  }
  const std::string saves;
};

// Seconds that the processor has worked for this process: others on the machine do not count.
inline double workTime() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
