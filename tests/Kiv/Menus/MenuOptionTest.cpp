/*
 * Sends touches to the buttons of a small scene and reads back which action ran. Apart from the
 * one that opens a popup, the actions set MenuEvent to numbers of their own, so TakeEvent tells
 * which button or focus change fired, and 0 means that none did. Sounds are collected through
 * MenuHost. A press takes a few frames to finish, so the tests step on before they begin the next
 * one.
 */
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuOption.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "MenuTest.h"
#include "core/framework/input/InputManager.h"

namespace {

constexpr auto kBegan = FingerTouch::eBegan, kMoved = FingerTouch::eMoved, kEnded = FingerTouch::eEnded;

// Buttons of 20 x 20 side by side: a plain one, one that repeats, one with a smaller hit box, one behind the first, and
// a tab with two faces.
class MenuOptionTest : public MenuTest {
 protected:
  // Touches use the coordinates of the scene. Plain covers x from -80 to -60 and Behind from -90
  // to -70, so a touch at -85 meets only Behind.
  MenuOptionTest() {
    WriteScene("Buttons", R"(<image id="Plain" dx="-80" dy="0" width="20" height="20"/>
      <image id="Repeats" dx="-40" dy="0" width="20" height="20"/>
      <g id="Boxed" dx="0" dy="0"><image id="Wide" width="20" height="20"/><image id="Hit" width="10" height="10"/></g>
      <image id="Behind" dx="-90" dy="0" width="20" height="20"/>
      <g id="Tab" dx="40" dy="-40"><image id="Up" width="20" height="20"/><image id="Down" width="20" height="20"/></g>)");
    WriteList("Boot", R"xml(<menulayer name="buttons" svgfile="Buttons.uit">
        <option name="Plain" FocusScaleTint="true"><input type="select" action="SetIntProperty(MenuEvent, 1)"/></option>
        <option name="Repeats" touch="down" autorepeatfirst="0.49" autorepeat="0.09">
          <input type="Select" action="SetIntProperty(MenuEvent, 2)"/></option>
        <option name="Boxed" hitbox="Hit" audio="no"><input type="select" action="SetIntProperty(MenuEvent, 3)"/></option>
        <option name="Behind"><input type="select" action="SetIntProperty(MenuEvent, 4)"/></option>
        <option name="Tab" NodeSwap="true" UpNode="Up" DownNode="Down" blockOnSelect="1">
          <input type="select" action="DisplayMessageBox(Popup)"/>
          <GotFocus action="SetIntProperty(MenuEvent, 5)"/><losefocus action="SetIntProperty(MenuEvent, 6)"/></option>
      </menulayer>
      <menulayer name="below" svgfile="Buttons.uit">
        <option name="Tab" audio="no"><input type="select" action="SetIntProperty(MenuEvent, 7)"/></option></menulayer>
      <menulayer name="Popup" class="MenuLayerMessageBox"/>
      <menu name="A" default="true"><layer name="buttons"/><layer name="below"/></menu>)xml");
    MenuHost::Get().playSound = [this](const std::string& sound) { m_sounds += sound + ' '; };
    Boot();
    Step();
  }
  // playSound captures the fixture, so the shared host must not keep it.
  ~MenuOptionTest() override { MenuHost::Get() = {}; }
  float Scale() { return Layer("buttons").GetSVGResource()->Find("Plain")->GetScale().x; }
  std::string m_sounds;
};

TEST_F(MenuOptionTest, ATouchMustBeginAndEndOnTheButton) {
  Tap({-70, 10});
  EXPECT_EQ(TakeEvent(), 1);
  EXPECT_EQ(m_sounds, "SFX_ButtonTouchDown SFX_ButtonPress ");
  EXPECT_EQ(MenuOption::s_LastMenuOptionPressedName, "Plain");
  EXPECT_TRUE(InputManager::Instance().IsInputConsumed()) << "the touch must not reach the world";
  // Lets the press finish: right after the release the button is still shrunk, and three steps
  // later it is restored.
  Step(3);

  Touch(kBegan, {-70, 10});
  Touch(kMoved, {50, 40});
  Touch(kMoved, {-65, 12});
  Touch(kEnded, {-65, 12});
  EXPECT_EQ(TakeEvent(), 1) << "the finger may leave the button in between";
  Step(3);

  Touch(kBegan, {-70, 10});
  Touch(kMoved, {50, 40});
  Touch(kEnded, {50, 40});
  EXPECT_EQ(TakeEvent(), 0);
  Step(3);
  Touch(kBegan, {50, 40});
  Touch(kMoved, {-70, 10});
  Touch(kEnded, {-70, 10});
  EXPECT_EQ(TakeEvent(), 0);
  Step(3);

  Tap({-85, 10});
  EXPECT_EQ(TakeEvent(), 4) << "the button behind takes only touches beside the first one";
  Step(3);
  // The point lies on Wide, which ends at 20, but outside Hit, which ends at 10.
  Tap({15, 15});
  EXPECT_EQ(TakeEvent(), 0) << "beside the hit box";
  Step(3);
  m_sounds.clear();
  Tap({5, 5});
  EXPECT_EQ(TakeEvent(), 3);
  EXPECT_EQ(m_sounds, "");
  Step(3);
  // Wide is still visible under the finger, but it does not take the place of the hit box.
  Layer("buttons").GetSVGResource()->Find("Hit")->SetVisible(false);
  Tap({5, 5});
  EXPECT_EQ(TakeEvent(), 0) << "a hidden hit box";
}

TEST_F(MenuOptionTest, APressedButtonShrinksAndIsRestored) {
  Touch(kBegan, {-70, 10});
  EXPECT_FLOAT_EQ(Scale(), .9f);
  Touch(kEnded, {-70, 10});
  EXPECT_FLOAT_EQ(Scale(), .9f);
  Step(3);
  EXPECT_EQ(Scale(), 1);

  Touch(kBegan, {-70, 10});
  // The release must not simply write back the scale from before the press, which was 1.
  Layer("buttons").GetSVGResource()->Find("Plain")->SetScale(Vector4(2));
  Touch(kEnded, {-70, 10});
  Step(3);
  EXPECT_EQ(Scale(), 2) << "a scale that other code sets during the press is kept";

  SVGEntity& button = *Layer("buttons").GetSVGResource()->Find("Plain");
  button.SetOpacity(.5f);
  Touch(kBegan, {-70, 10});
  // The press takes a fifth off the opacity: .5 x .8 = .4.
  EXPECT_FLOAT_EQ(button.GetOpacity(), .4f);
  Touch(kEnded, {-70, 10});
  Step(3);
  EXPECT_EQ(button.GetOpacity(), .5f) << "a half transparent button keeps its opacity";

  // This press begins at half opacity and is released at full, so restoring what was changed at
  // its start is not enough; the colour must end at its default too.
  Touch(kBegan, {-70, 10});
  button.SetOpacity(1);
  Touch(kEnded, {-70, 10});
  Step(3);
  EXPECT_EQ(button.GetColour(), Colour()) << "a button that becomes opaque during the press does not stay dark";
}

TEST_F(MenuOptionTest, AButtonCanRepeatWhileItIsHeld) {
  std::string fired;
  Touch(kBegan, {-30, 10});
  // TakeEvent is asked before each Step, so step 0 is the touch itself. At 25 ms a step, the 0.49
  // s have passed after 20 steps and the 0.09 s after 4 more each time, which gives 20, 24 and 28.
  // The next would be 32, where the loop has ended.
  for (int step = 0; step < 32; step++, Step())
    if (TakeEvent()) fired += std::to_string(step) + ' ';
  EXPECT_EQ(fired, "0 20 24 28 ") << "at once, after half a second, then faster";
}

TEST_F(MenuOptionTest, AButtonThatOpenedAPopupIsNotPressedAgainWhenThePopupCloses) {
  const auto isDown = [&] { return Layer("buttons").GetSVGResource()->Find("Down")->IsVisible(); };
  EXPECT_FALSE(isDown());
  Touch(kBegan, {50, -30});
  EXPECT_TRUE(isDown());
  EXPECT_EQ(TakeEvent(), 5);
  Touch(kEnded, {50, -30});
  Step(5);
  ASSERT_TRUE(m_menus.IsPopupShown("Popup"));
  // Event 5 came with the press, and 6 comes once the button loses the focus after the release.
  EXPECT_EQ(TakeEvent(), 6);

  m_sounds.clear();
  m_menus.RemovePopup();
  // Each frame is checked on its own, because a second press might show the Down face only
  // briefly.
  for (int step = 0; step < 5; step++) {
    Step();
    EXPECT_FALSE(isDown());
  }
  EXPECT_FALSE(m_menus.IsPopupShown());
  EXPECT_EQ(m_sounds, "");
}

TEST_F(MenuOptionTest, AButtonCanBlockOtherActionsInTheSameFrame) {
  MenuOption& other = *Layer("below").GetOption(0);
  // This action opens a popup and sets no event, so the 0 below means that the other button was
  // held back. Both are run directly and not by touch, so the popup does not stop the second
  // attempt.
  Layer("buttons").FindOption("Tab")->RunAction(0, MenuOption::eInputSelect);
  other.RunAction(0, MenuOption::eInputSelect);
  EXPECT_EQ(TakeEvent(), 0);
  Step();
  other.RunAction(0, MenuOption::eInputSelect);
  EXPECT_EQ(TakeEvent(), 7);
}

TEST_F(MenuOptionTest, ButtonsNeedTheFocusOfTheirLayer) {
  Layer("buttons").SetFocus(false);
  Tap({-70, 10});
  EXPECT_EQ(TakeEvent(), 0);
  Layer("buttons").SetFocus(true);
  // This block is set by a static call and not on a layer, so the test has to lift it again
  // itself.
  MenuControllers::BlockMenuInput(true);
  Tap({-70, 10});
  MenuControllers::BlockMenuInput(false);
  EXPECT_EQ(TakeEvent(), 0);
}

}  // namespace
