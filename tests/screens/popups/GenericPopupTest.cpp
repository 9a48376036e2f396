#include "engine/app/Device.h"
#include "play/Player.h"
#include "screens/popups/MenuLayerGenericPopup.h"

namespace {

using GenericPopup = Player;

TEST_F(GenericPopup, AnAnswerGoesToTheQuestionThatIsShown) {
  std::string answers;
  queueQuestion("First", "?", {{"No"}, {"Yes", [&](PopupData&) { answers += "first "; }}});
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  queueQuestion("Second", "?", {{"No"}, {"Yes", [&](PopupData&) { answers += "second "; }}});
  Pass(.5);
  EXPECT_EQ(Screen::Read("Var:Title"), "First");
  EXPECT_TRUE(Screen::Shows("TitleBoard"));
  Press(MenuLayerGenericPopup::eButtonTwo);
  ASSERT_TRUE(WaitUntil([] { return Screen::Read("Var:Title") == "Second"; }));
  Press(MenuLayerGenericPopup::eButtonOne);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(answers, "first ");
}

TEST_F(GenericPopup, AnUpdateCallbackRewritesItAndClosesIt) {
  int secondsLeft = 2;
  PopupData countdown("Wait", "");
  countdown.m_UpdateCallback = [&](PopupData& data) {
    data.m_Message = std::to_string(secondsLeft);
    data.m_ForceClosed = secondsLeft == 0;
  };
  MenuLayerGenericPopup::ForceShowPopup(countdown);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_EQ(Screen::Read("Var:Message"), "2");
  EXPECT_TRUE(Screen::GetButtons().empty());
  secondsLeft = 0;
  EXPECT_TRUE(WaitUntil([] { return !isPopupShown(); }));
}

TEST_F(GenericPopup, TheBackKeyAsksBeforeItQuits) {
  PressBack();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("quit");
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_FALSE(Device::IsQuitting());

  PressBack();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonOne);
  EXPECT_TRUE(Device::IsQuitting());
}

}  // namespace
