/*
 * Drives the debug menu as a player would, with simulated touches and keys, and reads the outcome
 * from a log of the commands that ran. Input reaches the menu only when a frame is run, so each
 * touch or key change is followed by one. The screen has a fixed size because the presses aim at
 * calculated positions. The frame rate counter is tested by itself at the end.
 */
#include <gtest/gtest.h>

#include "core/framework/debug/DebugMenu.h"
#include "core/framework/debug/DebugMenuCategory.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/input/Input.h"

namespace {

using Phase = FingerTouch::Phase;

struct DebugMenuTest : testing::Test {
  DebugMenuTest() {
    Drawing::SetSize(1000, 1000);
    // Has to follow SetSize, since the layout depends on the size of the screen.
    m_menu.RefreshSizes();
  }

  void Frame(float seconds = Clock::kStep) {
    Clock::BeginStep(seconds);
    Input::BeginFrame();
    m_menu.Update();
    m_menu.RenderOnGUI();
  }
  // Presses the button in a row of the column of that tier. Row 0 of the first column is "CLOSE".
  void Press(int tier, int row) {
    // Touches count y from the bottom, rows from the top: row 3 lies 20 + 65 · 3 = 215 below the
    // top edge, at y = 785. The second column starts at 235 and later ones 220 further on each.
    const float x = tier == 0 ? 20 : 235 + 220 * float(tier - 1);
    Input::Touch(1, Phase::eBegan, {x, 1000 - (20 + 65 * float(row))});
    Frame();
    // The finger lifts away from the button, so the press counts by where it began.
    Input::Touch(1, Phase::eEnded, {x, 0});
    Frame();
  }
  void Add(const std::string& path, const std::string& name) {
    m_menu.AddDebugMenuItem(path, name, [this, name] { m_pressed += name + " "; });
  }
  // Empties the log as well, so each check sees just the presses since the previous one.
  std::string Pressed() { return std::exchange(m_pressed, ""); }

  Kiv::DebugMenu& m_menu = Kiv::DebugMenu::Instance();
  std::string m_pressed;
};

TEST_F(DebugMenuTest, PathsBecomeColumnsOfButtons) {
  Add("A/B", "deep");
  Add("A", "flat");
  Add("", "top");
  m_menu.Open();
  Frame();
  Press(0, 3);  // below "CLOSE", "PERFORMANCE" and "A"
  EXPECT_EQ(Pressed(), "top ");
  Press(0, 2);  // opens A, where B comes before the commands
  Press(1, 1);
  EXPECT_EQ(Pressed(), "flat ");
  Press(1, 0);
  Press(2, 0);
  EXPECT_EQ(Pressed(), "deep ");

  Add("", "new");  // closes all categories
  Frame();
  // The column that held "deep" is gone, so this press must hit nothing.
  Press(2, 0);
  EXPECT_EQ(Pressed(), "");
  Press(0, 0);
  EXPECT_FALSE(m_menu.IsOpen());
}

TEST_F(DebugMenuTest, LongColumnsHavePages) {
  for (int i = 0; i < 12; ++i) Add("Many", std::to_string(i));
  m_menu.Open();
  Frame();
  Press(0, 2);
  // A page has ten rows, and row 10 turns it. The second page holds 10 and 11, which leaves row 2
  // empty there.
  Press(1, 9);
  Press(1, 10);  // "PAGE:1/2"
  Press(1, 0);
  Press(1, 2);   // empty
  Press(1, 10);  // back to the first
  Press(1, 0);
  EXPECT_EQ(Pressed(), "9 10 0 ");
}

TEST_F(DebugMenuTest, ACommandMayRemoveItself) {
  Kiv::DebugMenu::Entry entry;
  entry = m_menu.AddDebugMenuItem("", "once", [&] {
    m_pressed += entry->m_Title;
    m_menu.RemoveDebugMenuItem(entry);
    // Drops the test's own reference while the command is still running. The line after it uses a
    // captured value, so the menu has to keep the function alive until it returns.
    entry.reset();
    m_pressed += "!";
  });
  m_menu.Open();
  Frame();
  Press(0, 2);
  Press(0, 2);
  EXPECT_EQ(Pressed(), "once!");
}

TEST_F(DebugMenuTest, IsToggledByF1AndHidesTheInterface) {
  std::string shown;
  // Opening the menu hides the interface and closing it shows it again, hence "-+".
  Kiv::DebugMenu::s_SetMenuRootVisible = [&](bool visible) { shown += visible ? "+" : "-"; };
  for (int i = 0; i < 2; ++i) {
    Input::PressKey("F1", true);
    Frame();
    Input::PressKey("F1", false);
    Frame();
    EXPECT_EQ(m_menu.IsOpen(), i == 0);
  }
  EXPECT_EQ(shown, "-+");
  // The callback refers to a local variable and must not outlive this test.
  Kiv::DebugMenu::s_SetMenuRootVisible = nullptr;
}

// One finger holds the bottom left corner, another taps the top left one.
TEST_F(DebugMenuTest, OpensByFiveQuickTapsInTheCorner) {
  const struct {
    const char* what;
    float pauses[5];  // seconds after each tap
    int lifted;       // the tap after which the holding finger lifts for a moment
    bool opens;
  } cases[] = {{"five quick taps", {0.5f, 0.5f, 0.5f, 0.5f, 0}, -1, true},
               {"a pause after the second", {0.5f, 1.2f, 0.5f, 0.5f, 0}, -1, false},
               {"the other finger lifted", {0, 0, 0, 0, 0}, 2, false}};
  for (const auto& [what, pauses, lifted, opens] : cases) {
    m_menu.Close();
    // Lets the taps of the previous case expire, so they do not count towards this one.
    for (int i = 0; i < 60; ++i) Frame();
    Input::Touch(1, Phase::eBegan, {10, 10});
    Frame();
    for (int tap = 0; tap < 5; ++tap) {
      Input::Touch(2, Phase::eBegan, {10, 990});
      // No time passes in this frame, so the pauses in the table alone decide how far apart the
      // taps are.
      Frame(0);
      Input::Touch(2, Phase::eEnded, {10, 990});
      // Both fingers lift in the same frame, and the holding one returns before the next tap.
      if (tap == lifted) Input::Touch(1, Phase::eEnded, {10, 10});
      Frame(pauses[tap]);
      if (tap == lifted) Input::Touch(1, Phase::eBegan, {10, 10});
      Frame(0);
    }
    Input::Touch(1, Phase::eEnded, {10, 10});
    Frame();
    EXPECT_EQ(m_menu.IsOpen(), opens) << what;
  }
}

TEST(FrameRateCounter, AveragesSixteenFrames) {
  // Values below 100 show at most one decimal and no zero before the point: 1 / 0.0253 is about
  // 39.53 and appears as 39.5, and 1 / 3 as .3.
  const std::pair<double, const char*> cases[] = {
      {0.025, "FPS:40\nMS:25"}, {0.0253, "FPS:39.5\nMS:25.3"}, {0.0001, "FPS:10000\nMS:.1"}, {3, "FPS:.3\nMS:3000"}};
  for (const auto& [seconds, text] : cases) {
    FrameRateCounter counter;
    // The text stays without numbers until the sixteenth frame completes the average.
    for (int i = 0; i < 15; ++i) EXPECT_FALSE(counter.AddFrame(seconds));
    EXPECT_EQ(counter.GetText(), "FPS:");
    EXPECT_TRUE(counter.AddFrame(seconds));
    EXPECT_EQ(counter.GetText(), text);
  }
}

}  // namespace
