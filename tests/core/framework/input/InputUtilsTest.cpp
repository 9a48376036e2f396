#include <gtest/gtest.h>

#include "core/framework/debug/DebugMenu.h"
#include "core/framework/input/InputUtils.h"
#include "core/framework/input/Keyboard.h"
#include "engine/input/Input.h"

namespace {

using Phase = FingerTouch::Phase;

struct InputUtilsTest : testing::Test {
  TouchData m_slots[2];

  // Plays one frame with these touches and returns how many fingers are down.
  int Frame(std::initializer_list<std::pair<int, Phase>> touches = {}) {
    for (const auto& [device, phase] : touches) Input::Touch(device, phase, {float(10 * ++m_x), 5});
    Input::BeginFrame();
    return InputUtils::PollTouchData(m_slots);
  }
  int m_x = 0;
};

TEST_F(InputUtilsTest, ReportsTouchMoveAndRelease) {
  EXPECT_EQ(Frame({{7, Phase::eBegan}}), 1);
  EXPECT_TRUE(m_slots[0].touchDown && m_slots[0].touchThisFrame && !m_slots[0].releaseThisFrame);
  EXPECT_EQ(Frame({{7, Phase::eMoved}}), 1);
  EXPECT_TRUE(m_slots[0].touchDown && !m_slots[0].touchThisFrame);
  EXPECT_EQ(m_slots[0].position, Vector3(20, 5, 0));
  EXPECT_EQ(Frame({{7, Phase::eEnded}}), 0);
  EXPECT_TRUE(!m_slots[0].touchDown && m_slots[0].releaseThisFrame);
  EXPECT_EQ(m_slots[0].position, Vector3(20, 5, 0));
  Frame();
  EXPECT_FALSE(m_slots[0].releaseThisFrame);
}

TEST_F(InputUtilsTest, ACancelledTouchIsGoneWithoutARelease) {
  Frame({{7, Phase::eBegan}});
  EXPECT_EQ(Frame({{7, Phase::eCancelled}}), 0);
  EXPECT_FALSE(m_slots[0].touchDown || m_slots[0].releaseThisFrame);
}

TEST_F(InputUtilsTest, TheSecondFingerNeverGetsTheFirstSlot) {
  Input::Touch(7, Phase::eBegan, {0, 0});
  Input::BeginFrame();  // a frame without a poll
  Frame({{8, Phase::eBegan}});
  Frame({{7, Phase::eEnded}, {8, Phase::eEnded}});
  Frame({{7, Phase::eBegan}});
  EXPECT_TRUE(m_slots[0].touchThisFrame);
}

TEST_F(InputUtilsTest, ATouchThatBeganBetweenPollsIsIgnored) {
  Input::Touch(7, Phase::eBegan, {0, 0});
  Input::BeginFrame();  // a frame without a poll
  EXPECT_EQ(Frame({{7, Phase::eMoved}}), 0);
  EXPECT_EQ(Frame({{7, Phase::eEnded}}), 0);
  EXPECT_FALSE(m_slots[0].releaseThisFrame);
}

TEST_F(InputUtilsTest, ATouchThatEndedBetweenPollsIsNotDownAnyMore) {
  Frame({{7, Phase::eBegan}});
  Input::Touch(7, Phase::eEnded, {0, 0});
  Input::BeginFrame();  // a frame without a poll
  EXPECT_EQ(Frame(), 0);
  EXPECT_FALSE(m_slots[0].touchDown || m_slots[0].releaseThisFrame);
}

TEST_F(InputUtilsTest, FingersKeepTheirSlotsAndExtraOnesAreIgnored) {
  EXPECT_EQ(Frame({{1, Phase::eBegan}, {2, Phase::eBegan}, {3, Phase::eBegan}}), 2);
  EXPECT_EQ(Frame({{1, Phase::eEnded}}), 1);
  Frame();
  EXPECT_EQ(Frame({{9, Phase::eBegan}}), 2);  // the lowest free finger number again
  EXPECT_EQ(m_slots[0].fingerId, 0);
  EXPECT_TRUE(m_slots[0].touchThisFrame);
}

TEST_F(InputUtilsTest, TheDeveloperMenuBlocksAllTouches) {
  Frame({{1, Phase::eBegan}});
  auto& menu = Kiv::DebugMenu::Instance();
  menu.Open();
  menu.Update();
  EXPECT_EQ(Frame(), 0);
  EXPECT_EQ(m_slots[0].fingerId, -1);
  Frame({{1, Phase::eEnded}});

  menu.Close();
  for (int step = 0; step < 5; ++step) {
    EXPECT_EQ(Frame({{1, step % 2 ? Phase::eEnded : Phase::eBegan}}), 0) << step;
    menu.Update();
  }
  Frame({{1, Phase::eEnded}});
  EXPECT_EQ(Frame({{1, Phase::eBegan}}), 1);
}

TEST(Keyboard, ReturnsTheTypedTextUntilItIsConfirmed) {
  Kiv::Keyboard keyboard;
  EXPECT_FALSE(keyboard.IsActive() || keyboard.IsDone());
  keyboard.Open("Rob", false, false);
  Input::BeginFrame();
  Input::TypeText("in");
  Input::BeginFrame();
  EXPECT_TRUE(keyboard.IsActive());
  EXPECT_EQ(keyboard.GetInputString(), "Robin");
  Input::PressKey("Return", true);
  Input::BeginFrame();
  EXPECT_TRUE(!keyboard.IsActive() && keyboard.IsDone());
}

}  // namespace
