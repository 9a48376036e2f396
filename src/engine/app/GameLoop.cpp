#include "engine/app/GameLoop.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <exception>
#include <random>
#include <thread>

#include "engine/app/Device.h"
#include "engine/app/FrameCosts.h"
#include "engine/app/InputScript.h"
#include "engine/app/Window.h"
#include "engine/base/Clock.h"
#include "engine/base/Heap.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/Scenes.h"
#include "engine/services/DesktopReminders.h"
#include "engine/services/OutsideServices.h"
#include "engine/sound/SoundDevice.h"

namespace {

constexpr int kMaxSteps = 13;               // catch-up limit per rendered frame
constexpr int kUnfocusedFrameInterval = 4;  // a window without focus renders every fourth frame

// Computes how many fixed steps are due.
class StepTimer {
 public:
  static double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
  }
  void Restart() {
    m_last = Now();
    m_due = 0;
  }

  // Waits until at least one step is due.
  void Wait() {
    AddElapsedTime();
    while (m_due < Clock::kStep) {
      std::this_thread::sleep_for(std::chrono::duration<double>(Clock::kStep - m_due));
      AddElapsedTime();
    }
  }

  int CountSteps() {
    Wait();
    const int steps = std::min(int(m_due / Clock::kStep), kMaxSteps);
    m_due = steps < kMaxSteps ? m_due - steps * double(Clock::kStep) : 0;  // drop the backlog beyond the limit
    return steps;
  }

 private:
  void AddElapsedTime() {
    const double now = Now();
    m_due += now - m_last;
    m_last = now;
  }

  double m_last = Now(), m_due = 0;
};

// One run of the program, from opening the window to the last frame.
class Session {
 public:
  explicit Session(const ProgramOptions& options) : m_options(options), m_costs(!options.stats.empty()) {
    m_isInteractive = !options.headless && !options.fixedStep;
    m_needsRendering = m_isInteractive || !options.stats.empty() || !options.screenshots.empty();
  }

  ~Session() { Drawing::SetGraphics(nullptr); }  // the GL context must outlive the backend

  bool Open();
  void Play();
  void Close();
  // Returns whether the run did everything that the options asked for, and logs what it did not do.
  bool HasSucceeded() const;

 private:
  void SetPaused(bool paused);
  void PlayLoadingSteps();
  void PlayFrame(bool isLastStep, int stepsLeft = 1);
  void DrawFrame(bool isLastStep);
  bool IsWanted(const ProgramOptions::Screenshot& screenshot) const {
    return screenshot.frame == m_frame || (screenshot.frame < 0 && m_isOver);
  }

  const ProgramOptions& m_options;
  bool m_isInteractive, m_needsRendering;
  InputScript m_script;
  Window m_window;
  FrameCosts m_costs;
  int64_t m_frame = 0;  // the first is 1
  int64_t m_unfocusedFrames = 0;
  bool m_isPaused = false, m_isNextStepImmediate = false, m_isOver = false;
  size_t m_screenshots = 0;
};

bool Session::Open() {
  if (!m_options.input.empty()) m_script.Read(m_options.input);
  std::string error;
  if (!m_window.Open(m_options.width, m_options.height, m_options.headless, m_needsRendering, error)) {
    Device::Abort("Cannot open a window: " + error);
    return false;
  }
  if (m_needsRendering) {
    Drawing::SetGraphics(std::make_unique<GlesGraphics>(m_options.gpuPath));
    if (Graphics::Get().IsSoftware()) m_window.DropExtraPixels();
  }
  m_window.SetIcon(Resources::GetFolder() + "/Icon.png");
  Drawing::SetSize(m_window.GetWidth(), m_window.GetHeight());
  SoundDevice::Open(m_options.headless || m_options.fixedStep);
  if (m_isInteractive)
    OutsideServices::Get().reminders = std::make_unique<DesktopReminders>(DesktopReminders::FindSessionBus());
  return true;
}

void Session::Play() {
  StepTimer timer;
  while (!m_isOver) {
    // The wait comes before the events, so that equal times pass between two readings and a drag moves evenly.
    if (!m_isPaused && !m_options.fixedStep && !m_isNextStepImmediate) timer.Wait();
    m_window.ReadEvents();
    Drawing::SetSize(m_window.GetWidth(), m_window.GetHeight());
    if (m_window.IsHidden() != m_isPaused) {
      SetPaused(m_window.IsHidden());
      timer.Restart();
    }
    if (m_isPaused) {
      if (m_window.IsClosing()) return;
      OutsideServices::Get().reminders->SendDue();
      m_window.WaitForEvent();
      continue;
    }
    if (m_options.fixedStep) {
      PlayFrame(true);
    } else if (m_isNextStepImmediate) {
      PlayLoadingSteps();
      timer.Restart();
    } else {
      const bool isShown = m_window.HasFocus() || ++m_unfocusedFrames % kUnfocusedFrameInterval == 0;
      for (int steps = timer.CountSteps(); steps > 0 && !m_isOver; steps--) PlayFrame(isShown && steps == 1, steps);
    }
  }
}

// Runs as many steps as fit into the duration of one, so that the load screen keeps its frame rate.
void Session::PlayLoadingSteps() {
  const double end = StepTimer::Now() + double(Clock::kStep);
  for (bool isLast = false; !isLast && m_isNextStepImmediate && !m_isOver;) {
    isLast = StepTimer::Now() >= end;
    PlayFrame(isLast);
  }
}

void Session::PlayFrame(bool isLastStep, int stepsLeft) {
  m_frame++;
  m_costs.Begin();
  if (m_options.fixedStep) Clock::Advance(Clock::kStep);
  Clock::BeginStep(Clock::kStep);
  m_script.Play(m_frame);
  Input::BeginFrame(stepsLeft);

  Scenes::Step();
  m_isNextStepImmediate = Device::TakeImmediateStepRequest();
  SoundDevice::Step(Clock::kStep);
  m_costs.Stepped();
  m_isOver = m_frame == m_options.frames || m_window.IsClosing() || Device::IsQuitting();
  DrawFrame(isLastStep);
  Scenes::EndFrame();
  m_costs.End();
}

// Renders only if the frame is needed: for the player, for statistics or for a screenshot.
void Session::DrawFrame(bool isLastStep) {
  const bool isCaptured = std::any_of(m_options.screenshots.begin(), m_options.screenshots.end(),
                                      [this](const auto& screenshot) { return IsWanted(screenshot); });
  const bool isDrawn = isCaptured || (isLastStep && (m_isInteractive || !m_options.stats.empty()));
  const double start = StepTimer::Now();
  Drawing::SetTakingScreenshot(isCaptured);
  Drawing::RenderFrame(isDrawn);
  Scenes::Gui();  // buttons take input even in frames that are not rendered
  ImmediateGui::Submit(isDrawn);
  if (!isDrawn) return;
  Drawing::FinishFrame();
  if (m_isInteractive || !m_options.stats.empty()) m_window.WaitForGpu();
  if (m_isInteractive) Drawing::SetFrameTime(float((StepTimer::Now() - start) * 1000));
  if (!m_options.stats.empty()) m_costs.Drawn();
  for (const auto& screenshot : m_options.screenshots)
    if (IsWanted(screenshot)) m_screenshots += Drawing::SavePng(screenshot.file);
  m_window.Present();
}

void Session::SetPaused(bool paused) {
  m_isPaused = paused;
  if (!paused) Input::ClearTouches();  // a release may have been missed during the pause
  Scenes::Pause(paused);
  SoundDevice::SetPaused(paused);
}

void Session::Close() {
  if (!m_isPaused) SetPaused(true);  // the game saves itself when it is paused
  Scenes::Clear();
  SoundDevice::Close();
  Resources::ReleaseUnused();
}

bool Session::HasSucceeded() const {
  bool succeeded = true;
  const auto fail = [&](const std::string& what) {
    logError(what);
    succeeded = false;
  };
  if (m_frame < m_options.frames && !Device::IsQuitting())
    fail("ended in frame " + std::to_string(m_frame) + " of " + std::to_string(m_options.frames));
  if (m_screenshots < m_options.screenshots.size())
    fail(std::to_string(m_options.screenshots.size() - m_screenshots) + " screenshots could not be taken");
  if (!m_options.stats.empty() && !m_costs.Save(m_options.stats)) fail("cannot write " + m_options.stats);
  return succeeded;
}

// Returns whether the run did everything that the options asked for. Device holds the failure that the player must see.
bool play(const ProgramOptions& options, void (*begin)()) {
  if (!Device::ClaimSaveFolder()) {
    Device::Abort("Tavrin is already running with the saves in " + Device::GetSaveFolder() + ".");
    return false;
  }
  Session session(options);
  if (!session.Open()) return false;
  if (options.scene.empty())
    begin();
  else if (!Scenes::LoadNow(options.scene))
    Device::Abort("There is no scene " + options.scene + ".");
  if (!Device::IsQuitting()) session.Play();
  session.Close();
  return session.HasSucceeded();
}

}  // namespace

int GameLoop::Run(const ProgramOptions& options, void (*begin)()) {
  returnLargeBlocks();
  if (!options.data.empty()) Resources::SetFolder(options.data);
  if (!options.saves.empty()) Device::SetSaveFolder(options.saves);
  Random::Seed(options.seed ? uint64_t(*options.seed) : std::random_device()());
  Clock::SetManual(options.fixedStep);
  if (options.date) Clock::SetDate(*options.date);
  addEngineComponents();

  bool hasSucceeded = false;
  try {
    hasSucceeded = play(options, begin);
  } catch (const std::exception& error) {
    Device::Abort(error.what());
  }
  Device::ReleaseSaveFolder();
  if (!Device::GetFailure().empty()) {
    hasSucceeded = false;
    logError(Device::GetFailure());
    if (!options.headless) Window::ShowError(Device::GetFailure());
  }
  const int status = hasSucceeded ? 0 : 1;
  if (!SoundDevice::Close()) std::_Exit(status);  // a thread still waits for the sound server
  return status;
}
