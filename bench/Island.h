#pragma once
#include <cstdlib>
#include <ctime>
#include <memory>

#include "core/shell/Game.h"
#include "engine/app/Window.h"
#include "engine/base/Heap.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "play/WholeGame.h"

// An off-screen window with a single empty frame. It shows the minimum cost of any program with this renderer.
struct EmptyWindow {
  EmptyWindow() {
    returnLargeBlocks();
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
    window.WaitForGpu();
  }
  Window window;
};

// The whole game with its sound, at the first frame of its boot.
struct Island : WholeGame {
  Island() {
    if (!Scenes::LoadNow("Main")) std::abort();
  }
  static void Step(EmptyWindow* drawnInto = nullptr) {
    StepAnd([&] {
      SoundDevice::Step(Clock::kStep);
      if (drawnInto) return drawnInto->Draw();
      Drawing::RenderFrame(false);
      Scenes::Gui();
      ImmediateGui::Submit(false);
    });
  }
  static bool IsPlayable() {
    return Game::Instance()->GetState() == Game::eInScene && !Game::Instance()->ShouldLoadScreenBeVisible();
  }
};

// The CPU time of this process, or of the calling thread, in seconds. Unlike wall time, it does not include other
// processes.
inline double workTime(clockid_t clock = CLOCK_PROCESS_CPUTIME_ID) {
  timespec time{};
  clock_gettime(clock, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
