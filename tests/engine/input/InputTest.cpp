/*
 * Feeds scripted events into the static Input interface and compares what the following frames
 * report. In the table test, play turns words into Input calls, BeginFrame takes waiting events
 * into the frame, and seen writes the touches back in the same notation, so that events and
 * expectations are both plain strings. Events have to be sent before the BeginFrame that is to
 * show them. Input keeps its state from one case to the next, so the table test releases Ctrl and
 * clears the touches after each.
 */
#include <gtest/gtest.h>
#include <sstream>

#include "engine/base/Clock.h"
#include "engine/input/Input.h"

namespace {

// Plays events written as words: "+5@10,20" device 5 touches down, ">" moves, "-" lifts, "x" is cancelled. "M" is the
// mouse: "M+", "M-", "M>30,40". "R+" and "R-" are its right button, "C+" and "C-" the Ctrl key. At "F" another window
// takes the focus.
void play(const std::string& events) {
  std::istringstream words(events);
  for (std::string word; words >> word;) {
    int device = 0;
    float x = 0, y = 0;
    char comma;
    if (word[0] == 'F') {
      Input::CancelTouches();
    } else if (word[0] == 'R') {
      Input::PressMouse(1, word[1] == '+');
    } else if (word[0] == 'C') {
      Input::PressKey("Ctrl", word[1] == '+');
    } else if (word[0] == 'M') {
      std::istringstream position(word.substr(2));
      // For "M+" and "M-" the rest of the word is empty. It is read after '>' alone, so that
      // presses and releases reach the other branch.
      if (word[1] == '>' && position >> x >> comma >> y)
        Input::MoveMouse({x, y});
      else
        Input::PressMouse(0, word[1] == '+');
    } else {
      std::istringstream rest(word.substr(1));
      // One variable swallows both separators: "5@10,20" gives device 5, then '@', x = 10, then
      // ',' and y = 20.
      rest >> device >> comma >> x >> comma >> y;
      const auto phase = word[0] == '+'   ? FingerTouch::eBegan
                         : word[0] == '>' ? FingerTouch::eMoved
                         : word[0] == '-' ? FingerTouch::eEnded
                                          : FingerTouch::eCancelled;
      Input::Touch(device, phase, {x, y});
    }
  }
}

// The touches of a frame in the same notation, such as "+0@10,20". "=" is a finger that has not moved.
std::string seen() {
  std::ostringstream text;
  // The phase is an index into "+>=-x", so the notation depends on the order of the values in
  // FingerTouch. tellp() is 0 before the first touch, which therefore gets no leading space.
  for (const FingerTouch& touch : Input::GetTouches())
    text << (text.tellp() ? " " : "") << "+>=-x"[touch.phase] << touch.finger << '@' << touch.position.x << ','
         << touch.position.y;
  return text.str();
}

TEST(Input, EachFingerHasTheLowestFreeNumberAndOnePhasePerFrame) {
  struct Frame {
    std::string events, seen;
    // Passed to BeginFrame, which spreads waiting movements over this many frames, the current one
    // included. In the case with six movements, the press takes the frame with 5 left, the frames
    // with 4, 3 and 2 left take two movements each, and the lift takes the last.
    int framesLeft = 1;
  };
  // The frames of a case build on each other, so their order matters. The Ctrl cases expect the
  // second finger mirrored at the point 640,360: a mouse at 400,300 gives 1280 - 400 = 880 and 720
  // - 300 = 420.
  const std::pair<std::string, std::vector<Frame>> cases[] = {
      {"a drag",
       {{"+70@1,2", "+0@1,2"}, {">70@3,4 >70@5,6", ">0@5,6"}, {"", "=0@5,6"}, {"-70@7,8", "-0@7,8"}, {"", ""}}},
      {"a tap within one frame takes two", {{"+70@1,2 -70@1,2", "+0@1,2"}, {"", "-0@1,2"}, {"", ""}}},
      {"a double tap within one frame takes four, with the same number",
       {{"+70@1,2 -70@1,2 +71@3,4 -71@3,4", "+0@1,2"}, {"", "-0@1,2"}, {"", "+0@3,4"}, {"", "-0@3,4"}, {"", ""}}},
      {"the lowest free number is used again",
       {{"+70@1,1 +71@2,2 +72@3,3", "+0@1,1 +1@2,2 +2@3,3"},
        {"-71@2,2", "=0@1,1 -1@2,2 =2@3,3"},
        {"+73@4,4", "=0@1,1 =2@3,3 +1@4,4"}}},
      {"a press that moves at once keeps its first position", {{"+70@1,2 >70@9,9", "+0@1,2"}, {"", ">0@9,9"}}},
      {"a finger whose lift was lost lifts before it comes back",
       {{"+70@1,2", "+0@1,2"}, {"+70@5,5", "-0@1,2"}, {"", "+0@5,5"}}},
      {"a cancelled finger is gone", {{"+70@1,2", "+0@1,2"}, {"x70@1,2", "x0@1,2"}, {"", ""}}},
      {"moves and lifts of unknown fingers are ignored", {{">70@1,2 -71@1,1", ""}}},
      {"the mouse is a finger only while its button is down",
       {{"M>10,20", ""}, {"M+", "+0@10,20"}, {"M>30,20", ">0@30,20"}, {"M-", "-0@30,20"}, {"M>1,1", ""}}},
      {"Ctrl puts a second finger opposite the middle",
       {{"M>500,360 C+ M+", "+0@500,360 +1@780,360"},
        {"M>400,300", ">0@400,300 >1@880,420"},
        {"C-", "=0@400,300 -1@880,420"},
        {"M-", "-0@400,300"}}},
      {"a drag is spread over the frames that are left, and its lift gets the last one",
       {{"+70@0,0 >70@1,0 >70@2,0 >70@3,0 >70@4,0 >70@5,0 >70@6,0 -70@6,0", "+0@0,0", 5},
        {"", ">0@2,0", 4},
        {"", ">0@4,0", 3},
        {"", ">0@6,0", 2},
        {"", "-0@6,0", 1}}},
      {"a finger that rested before it lifted still rests",
       {{"+70@0,0 >70@1,0", "+0@0,0", 2},
        {"", ">0@1,0", 1},
        {"-70@1,0", "=0@1,0", 4},
        {"", "=0@1,0", 3},
        {"", "-0@1,0", 2}}},
      {"a finger that is down when another window takes the focus does not lift",
       {{"+70@1,2", "+0@1,2"}, {">70@3,4 F >70@5,6 -70@5,6", ""}, {"M>1,2 M+", "+0@1,2"}, {"F M-", ""}}},
      {"the next press waits until the lost touch is gone",
       {{"+70@1,2", "+0@1,2"}, {"F -70@1,2 +71@3,4", ""}, {"", "+0@3,4"}}},
      {"a finger that lifted before is still reported",
       {{"+70@1,2", "+0@1,2"}, {">70@3,4 -70@3,4 F +71@5,6", ">0@3,4", 2}, {"", "-0@3,4"}, {"", "+0@5,6"}}},
      {"a click takes effect at once", {{"M>1,1 M>2,2 M>3,3 M+ M-", "+0@3,3", 9}, {"", "-0@3,3", 8}, {"", "", 7}}},
      {"a mouse click ends the touch of a resting finger, whose later movements and lift are ignored",
       {{"+70@1,2", "+0@1,2"},
        {"M>5,6 M+", "x0@1,2"},
        {">70@9,9", "+0@5,6"},
        {"M>7,8 -70@9,9", ">0@7,8"},
        {"M-", "-0@7,8"}}},
      {"a right click does so, too",
       {{"+70@1,2 +71@3,4", "+0@1,2 +1@3,4"}, {"R+ R-", "x0@1,2 x1@3,4"}, {"+72@5,6", "+0@5,6"}}},
      {"a finger that lifted before the click has tapped",
       {{"+70@1,2 -70@1,2 M>5,6 M+", "+0@1,2"}, {"", "-0@1,2"}, {"M-", "+0@5,6"}, {"", "-0@5,6"}}},
      {"both fingers lift together",
       {{"M>500,360 C+ M+", "+0@500,360 +1@780,360"}, {"M-", "-0@500,360 -1@780,360"}, {"", ""}}},
  };
  for (const auto& [name, frames] : cases) {
    SCOPED_TRACE(name);
    for (const Frame& frame : frames) {
      play(frame.events);
      Input::BeginFrame(frame.framesLeft);
      EXPECT_EQ(seen(), frame.seen);
    }
    // The last case leaves Ctrl down, and the one about the lowest free number ends with three
    // fingers down. Without these two calls the next case would start with them.
    play("C-");
    Input::ClearTouches();
  }
}

// The right button turns the view by the way that the mouse goes while it is down.
TEST(Input, TheMouseMovesBetweenThePressAndTheReleaseOfAnyButton) {
  Input::MoveMouse({10, 20});
  Input::PressMouse(1, true);
  Input::MoveMouse({30, 20});
  Input::MoveMouse({50, 20});
  Input::PressMouse(1, false);
  // Five events make three frames. The first stops at the press, so its position is still 10; the
  // second merges both movements and reaches 50 with the button down; the release has to wait for
  // the third. Were it taken together with the movements, the way from 10 to 50 would not be seen
  // as a drag.
  for (const auto& [x, isDown] : {std::pair{10, true}, {50, true}, {50, false}}) {
    Input::BeginFrame();
    EXPECT_EQ(Input::GetMousePosition().x, x);
    EXPECT_EQ(Input::IsMouseDown(1), isDown);
  }
}

// The lift takes effect some frames after the movement, and frames are much shorter than the time between two readings.
TEST(Input, AFlickIsAsFastOnASlowComputer) {
  Clock::SetManual(true);
  for (const int frames : {1, 2, 5, 13}) {
    Vector2 flick(0);
    const auto read = [&](const std::string& events) {
      // The manual clock advances before the events are played, by as much time as the frames
      // drawn since the last reading.
      Clock::Advance(frames * double(Clock::kStep));
      play(events);
      for (int left = frames; left > 0; left--) {
        Input::BeginFrame(left);
        // Keeps the value of the last frame that had a touch, which is the one with the lift.
        // Later frames without touches leave it alone.
        if (!Input::GetTouches().empty()) flick = Input::GetTouches()[0].flick;
      }
    };
    // The mouse moves 10 units per drawn frame, whatever the number of frames between readings.
    // With 40 frames in a second that is the expected speed of 400.
    const auto to = [&](float drawings) { return std::to_string(100 + 10 * drawings * float(frames)); };
    read("M>100,100 M+");
    read("M>" + to(1) + ",100");
    read("M>" + to(2) + ",100");
    read("M>" + to(2.25f) + ",100 M-");
    // The last movement and the lift need a frame each. With one frame per reading, the lift is
    // still waiting here.
    if (frames == 1) read("");
    EXPECT_NEAR(flick.x, 400, 1) << frames;
    read("");
  }
}

TEST(Input, ForgetsFingersThatWereDownBeforeAPause) {
  play("+70@1,2");
  Input::BeginFrame();
  play(">70@3,4");
  // Drops the finger and its waiting movement. Device 70 is unknown from here on, so its later
  // events are ignored and device 71 gets number 0.
  Input::ClearTouches();
  play(">70@5,6 -70@5,6 +71@7,8");
  Input::BeginFrame();
  EXPECT_EQ(seen(), "+0@7,8");
}

TEST(Input, KeepsTheMousePositionWithinTheWindow) {
  Input::SetScreen(800, 600);
  EXPECT_EQ(Input::GetMousePosition(), Vector2(400, 300));
  Input::MoveMouse({-5, 700});
  Input::TurnWheel(1);
  Input::TurnWheel(.5f);
  Input::BeginFrame();
  // The largest coordinate is one less than the size: 700 becomes 599 in a window 600 high, and -5
  // becomes 0.
  EXPECT_EQ(Input::GetMousePosition(), Vector2(0, 599));
  // Turns of the wheel add up until a frame takes them, 1 + .5 here, and the next frame starts
  // from 0 again.
  EXPECT_EQ(Input::GetWheel(), 1.5f);
  Input::BeginFrame();
  EXPECT_EQ(Input::GetWheel(), 0);
}

TEST(Input, ReportsEachTapOfAKeyAlthoughTheyArriveTogether) {
  for (const bool down : {true, false, true, false}) Input::PressKey("F1", down);
  for (int tap = 0; tap < 2; tap++) {
    Input::BeginFrame();
    // Each frame takes one press with its release, and the key counts as held in that frame
    // although it is already up again.
    EXPECT_TRUE(Input::WasKeyPressed("F1") && Input::IsKeyHeld("F1") && Input::WasKeyReleased("F1"));
  }
  Input::BeginFrame();
  EXPECT_FALSE(Input::WasKeyPressed("F1") || Input::IsKeyHeld("F1") || Input::WasKeyReleased("F1"));
}

TEST(Input, KeysTypedIntoATextAreNotReportedAsPressed) {
  const auto press = [](const char* key) {
    Input::PressKey(key, true);
    Input::PressKey(key, false);
  };
  // Backspace has to remove the whole "ñ", which is two bytes long in UTF-8. The key "r" adds no
  // letter by itself; letters come from TypeText, where the tab is dropped. So "Añ" becomes "A"
  // and then "Arü".
  Input::OpenTextEntry("Añ");
  press("Backspace");
  press("r");
  Input::TypeText("r\tü");
  Input::BeginFrame();
  EXPECT_EQ(Input::GetTextEntry().text, "Arü");
  EXPECT_FALSE(Input::WasKeyPressed("r") || Input::WasKeyReleased("r"));

  // Escape closes the text entry. Its key repeat must not also count as the back key.
  Input::PressKey("Escape", true);
  Input::PressKey("Escape", true);
  Input::BeginFrame();
  EXPECT_FALSE(Input::GetTextEntry().isOpen || Input::GetTextEntry().isConfirmed || Input::WasKeyPressed("Escape"));
  // The release ends the key repeat, so that the next press is a new one and is reported.
  Input::PressKey("Escape", false);
  press("Escape");
  Input::BeginFrame();
  EXPECT_TRUE(Input::WasKeyPressed("Escape"));

  Input::OpenTextEntry("Bo");
  Input::TypeText("b");
  press("Return");
  // Arrives after Return has closed the entry, so it must not change the confirmed text.
  Input::TypeText("!");
  Input::BeginFrame();
  EXPECT_TRUE(Input::GetTextEntry().isConfirmed && !Input::GetTextEntry().isOpen && !Input::WasKeyPressed("Return"));
  EXPECT_EQ(Input::GetTextEntry().text, "Bob");
}

}  // namespace
