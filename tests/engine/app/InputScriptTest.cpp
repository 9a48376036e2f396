/*
 * Plays small scripts into Input and Clock and checks what the game then sees. Read() throws a
 * SourceError for a bad line. Play() hands over the events of one frame, and Input::BeginFrame()
 * must follow before touches, keys and the wheel show them. A clock event already acts in Play().
 */
#include <gtest/gtest.h>

#include "engine/app/InputScript.h"
#include "engine/base/Clock.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Files.h"

namespace {

std::string file(std::string_view text) {
  const std::string path = ::testing::TempDir() + "script.txt";
  files::replace(path, text);
  return path;
}

TEST(InputScript, PlaysEventsInTheirFrames) {
  InputScript script;
  script.Read(
      file("2 touch 0 ended 10 20   # lines may stand in any order\n"
           "1 touch 0 began 10 20\n"
           "2 text Robin Hood\n"
           "2 key =\n"
           "2 wheel -1.5 30 40\n"
           "3 clock +3600\n"));
  // With a manual clock the date stands still between the calls, so it can be compared exactly.
  Clock::SetManual(true);
  Input::OpenTextEntry("");
  const double date = Clock::GetDate();

  script.Play(1);
  Input::BeginFrame();
  ASSERT_EQ(Input::GetTouches().size(), 1u);
  EXPECT_EQ(Input::GetTouches()[0].phase, FingerTouch::eBegan);

  Input::CloseTextEntry();
  script.Play(2);
  Input::BeginFrame();
  EXPECT_EQ(Input::GetTouches()[0].phase, FingerTouch::eEnded);
  EXPECT_TRUE(Input::WasKeyPressed("="));
  EXPECT_EQ(Input::GetWheel(), -1.5f);
  EXPECT_EQ(Input::GetMousePosition(), Vector2(30, 40));

  EXPECT_EQ(Clock::GetDate(), date);
  script.Play(3);
  EXPECT_EQ(Clock::GetDate(), date + 3600);
}

TEST(InputScript, ReportsTheLineOfAnError) {
  for (const char* text : {"soon key a", "0 key a", "1", "1 dance", "1 touch 0 hovered 1 2", "1 touch 0 began 1",
                           "1 key", "1 clock noon"}) {
    InputScript script;
    try {
      script.Read(file(std::string("\n") + text));
      ADD_FAILURE() << text;
    } catch (const SourceError& error) {
      EXPECT_NE(std::string(error.what()).find("script.txt:2: "), std::string::npos) << error.what();
    }
  }
}

}  // namespace
