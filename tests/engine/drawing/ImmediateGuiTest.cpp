/*
 * Checks which button takes a press and how text is measured. nextFrame() submits the interface,
 * advances the clock by one step and then lets Input take in the queued touches, so a touch shows
 * only after it.
 */
#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/files/Resources.h"
#include "engine/input/Input.h"

namespace {

void nextFrame() {
  ImmediateGui::Submit(false);
  Clock::BeginStep(Clock::kStep);
  Input::BeginFrame();
}

TEST(ImmediateGui, APressGoesToTheFirstButtonUnderTheFinger) {
  Drawing::SetSize(200, 100);
  const Rect lower{10, 60, 50, 30}, upper{0, 0, 200, 100};  // from the top left
  const auto press = [&] {
    // Separate declarators fix the order, and the lower button is asked first. As arguments of
    // std::pair the calls could run in either order.
    const bool isLowerPressed = ImmediateGui::DrawButton(lower, "", 10),
               isUpperPressed = ImmediateGui::DrawButton(upper, "", 10);
    return std::pair(isLowerPressed, isUpperPressed);
  };
  // 20 from the bottom is 80 from the top, which is inside both buttons: the lower one spans 60 to
  // 90.
  Input::Touch(1, FingerTouch::eBegan, {20, 20});  // from the bottom left
  nextFrame();
  EXPECT_EQ(press(), std::pair(true, false));
  nextFrame();
  EXPECT_EQ(press(), std::pair(false, false));
  Input::Touch(1, FingerTouch::eEnded, {20, 20});
  Input::Touch(1, FingerTouch::eBegan, {20, 80});
  nextFrame();
  // The same finger ends and begins again, so its new press arrives only in the second frame.
  nextFrame();
  EXPECT_EQ(press(), std::pair(false, true));
}

TEST(ImmediateGui, MeasuresTextWithoutMenus) {
  Resources::SetFolder(dataFolder());
  const Vector2 one = ImmediateGui::MeasureText("Splash", 20),
                two = ImmediateGui::MeasureText("Splash\nSplash Splash", 20);
  EXPECT_GT(one.x, 40);
  EXPECT_LT(one.x, 100);
  EXPECT_EQ(one.y, 20);
  EXPECT_GT(two.x, 2 * one.x);
  // Lines are further apart than the text size, so two lines exceed 40.
  EXPECT_GT(two.y, 2 * one.y);
}

}  // namespace
