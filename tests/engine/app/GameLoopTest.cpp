/*
 * Runs the game loop headless and checks its exit code and the calls that a component sees. run()
 * starts the loop with one RecordingComponent, which appends to s_seen and calls s_thirdStep in
 * frame 3, where a test raises a signal, quits or reads the clock. Nothing here resets these two
 * statics, so the exact comparisons need a fresh process for each test.
 */
#include <csignal>
#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "engine/app/Device.h"
#include "engine/app/GameLoop.h"
#include "engine/base/Clock.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "engine/objects/Scenes.h"

namespace {

// Records the calls that a component gets, and runs an action in the third step.
class RecordingComponent : public Component {
 public:
  static inline std::string s_seen;
  // A plain function pointer, so the lambdas of the tests cannot capture and have to pass values
  // through statics.
  static inline void (*s_thirdStep)() = [] {};

  void OnStep() override {
    s_seen += '.';
    if (Clock::GetFrame() == 3) s_thirdStep();
  }
  void OnPause(bool paused) override { s_seen += paused ? " paused" : " resumed"; }
  void OnDestroy() override { s_seen += " destroyed"; }
};

int run(ProgramOptions options) {
  options.headless = options.fixedStep = true;
  options.data = dataFolder();
  return GameLoop::Run(options, [] { Scenes::CreateObject("RecordingComponent").AddComponent<RecordingComponent>(); });
}

TEST(GameLoop, PausesTheGameBeforeItExits) {
  EXPECT_EQ(run({.frames = 5}), 0);
  EXPECT_EQ(RecordingComponent::s_seen, "..... paused destroyed");
}

TEST(GameLoop, ExitsCleanlyOnSIGTERM) {
  RecordingComponent::s_thirdStep = [] { std::raise(SIGTERM); };
  EXPECT_EQ(run({}), 0);
  // The signal does not cut the loop short at once: one more step follows the third, which gives
  // four dots. Device::Quit() below stops after three.
  EXPECT_EQ(RecordingComponent::s_seen, ".... paused destroyed");
}

TEST(GameLoop, ExitsCleanlyOnSIGHUP) {
  // A process started with nohup inherits an ignored SIGHUP. Setting the default action makes the
  // test independent of how it was started.
  std::signal(SIGHUP, SIG_DFL);
  RecordingComponent::s_thirdStep = [] { std::raise(SIGHUP); };
  EXPECT_EQ(run({}), 0);
  EXPECT_EQ(RecordingComponent::s_seen, ".... paused destroyed");
}

// With a frame count, an early signal makes the exit code nonzero, while Quit() still counts as
// success.
TEST(GameLoop, FailsWhenItIsTerminatedBeforeTheRequestedFrame) {
  RecordingComponent::s_thirdStep = [] { std::raise(SIGTERM); };
  EXPECT_NE(run({.frames = 100}), 0);
}

TEST(GameLoop, LetsThePlayerQuit) {
  RecordingComponent::s_thirdStep = [] { Device::Quit(); };
  EXPECT_EQ(run({.frames = 100}), 0);
  EXPECT_EQ(RecordingComponent::s_seen, "... paused destroyed");
}

TEST(GameLoop, AdvancesAllClocksByOneStepPerFrame) {
  static double s_date, s_time;
  RecordingComponent::s_thirdStep = [] { s_date = Clock::GetDate(), s_time = Clock::GetRealTime(); };
  EXPECT_EQ(run({.frames = 43, .date = 1000000}), 0);
  EXPECT_NEAR(s_date, 1000000 + 3 * double(Clock::kStep), 1e-4);
  // Frame 43 is 40 steps after frame 3, and 40 steps of .025 seconds make 1 second.
  EXPECT_NEAR(Clock::GetRealTime() - s_time, 1, 1e-4);
}

TEST(GameLoop, WritesScreenshotsAndStatistics) {
  const std::string folder = ::testing::TempDir();
  ProgramOptions options{.width = 64, .height = 48, .frames = 4, .stats = folder + "stats.json"};
  // Frame -1 stands for the last frame, here the fourth.
  options.screenshots = {{folder + "second.png", 2}, {folder + "last.png", -1}};
  EXPECT_EQ(run(options), 0);
  EXPECT_TRUE(files::exists(folder + "second.png") && files::exists(folder + "last.png"));
  const Json stats = Json::Parse(files::read(folder + "stats.json").value_or(""));
  EXPECT_EQ(stats["renderedFrames"].AsInt(), 4);
  EXPECT_GT(stats["cpuMilliseconds"]["max"].AsFloat(), 0);
  EXPECT_GT(stats["memoryMegabytes"]["max"].AsInt(), 0);
}

TEST(GameLoop, FailsWhenAScreenshotWasNotTaken) {
  ProgramOptions options{.frames = 4};
  options.screenshots = {{::testing::TempDir() + "late.png", 5}};
  EXPECT_NE(run(options), 0);
}

}  // namespace
