/*
 * Runs the load screen frame by frame above a layer with one button, and checks when it counts as
 * visible, what it shows and which touches it keeps from that button. The callbacks of MenuHost
 * take the place of the game: a test counts the calls or chooses the answers. After Boot the
 * screen is already up, without a call of SetLoadScreen(true).
 */
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/text/SVGText.h"
#include "MenuTest.h"

namespace {

class MenuLayerLoadScreenTest : public MenuTest {
 protected:
  MenuLayerLoadScreenTest() {
    WriteScene("Load", R"(<g id="Loading_NULL"><image id="loadingSplash"/><image id="TavrinLogo"/>
      <g id="LoadingBar"><box9 id="LoadFill" width="100" height="10" split="0.3,0.3,0.6,0.6"/></g>
      <g id="LoadingSpinner"/><text id="StatusText" textTag="Wait"/></g>)");
    WriteList("Boot", R"(<menulayer name="MenuLayerLoadScreen" class="MenuLayerLoadScreen" svgfile="Load.uit"/>
      <menulayer name="below" svgfile="Below.uit">
        <option name="Shop"><input type="select" action='SetIntProperty(MenuEvent, 106)'/></option></menulayer>
      <menu name="A" default="true"><layer name="MenuLayerLoadScreen"/><layer name="below"/></menu>)");
    WriteScene("Below", "<image id='Shop' dx='-50' dy='-20' width='100' height='40'/>");
    MenuHost::Get().holdTouch = [this] { m_touchesHeld++; };
    Boot();
    Step();
  }
  // The callbacks capture the fixture or a test's locals, and the shared MenuHost outlives both,
  // so they are cleared here.
  ~MenuLayerLoadScreenTest() override { MenuHost::Get() = {}; }
  SVGEntity& Entity(const std::string& name) { return *Layer("MenuLayerLoadScreen").GetSVGResource()->Find(name); }
  MenuLayerLoadScreen& Screen() { return *MenuLayerLoadScreen::GetInstance(); }
  int m_touchesHeld = 0;
};

TEST_F(MenuLayerLoadScreenTest, IsFullyVisibleOnlyAfterTheLogoAnimation) {
  EXPECT_TRUE(Screen().SetLoadScreen(true));
  Step(100);
  EXPECT_FALSE(Screen().IsFullyVisible()) << "the logo is not enabled yet";
  Screen().EnableLogo();
  // Counted from EnableLogo, the animation ends after more than 90 and at most 93 steps, and the
  // spinner appears only then.
  Step(90);
  EXPECT_FALSE(Screen().IsFullyVisible());
  EXPECT_FALSE(Entity("LoadingSpinner").IsVisible());
  Step(3);
  EXPECT_TRUE(Screen().IsFullyVisible());
  EXPECT_TRUE(Entity("LoadingSpinner").IsVisible());

  m_touchesHeld = 0;
  Step();
  EXPECT_EQ(m_touchesHeld, 1);
  EXPECT_FALSE(Screen().SetLoadScreen(false));
  Step(10);
  EXPECT_EQ(m_touchesHeld, 1) << "touches reach the world while the screen still fades";
  // Ten steps bring the opacity to one half, so the whole fade takes about twenty.
  EXPECT_NEAR(Entity("Loading_NULL").GetOpacity(), .5f, .01f);
  Step(11);
  EXPECT_TRUE(Screen().IsFullyHidden());
  EXPECT_FALSE(Entity("TavrinLogo").IsVisible());
}

TEST_F(MenuLayerLoadScreenTest, ButtonsBelowItCannotBePressed) {
  Tap({0, 0});
  EXPECT_EQ(TakeEvent(), 0);
  Touch(FingerTouch::eBegan, {0, 0});
  Screen().SetLoadScreen(false);
  Touch(FingerTouch::eEnded, {0, 0});
  EXPECT_EQ(TakeEvent(), 0) << "the touch began on the load screen";
  // The test does not step through the fade: once SetLoadScreen(false) is called, a new touch
  // reaches the button.
  Tap({0, 0});
  EXPECT_EQ(TakeEvent(), 106);
}

TEST_F(MenuLayerLoadScreenTest, TheBarWaitsForNewTables) {
  bool isReady = false;
  MenuHost::Get().areTablesReady = [&] { return isReady; };
  // The download state stays the same throughout, so the change further down comes from isReady
  // alone.
  MenuHost::Get().getDownload = [] { return int(MenuHost::eDownloadingUpdates); };
  Screen().AddTasks(1000);
  Screen().CompleteTasks(250);
  Step();
  EXPECT_FALSE(Entity("LoadingBar").IsVisible());
  EXPECT_EQ(static_cast<SVGText&>(Entity("StatusText")).GetText(), "DownloadingUpdates");
  isReady = true;
  Step(25);
  EXPECT_TRUE(Entity("LoadingBar").IsVisible());
  EXPECT_EQ(static_cast<SVGText&>(Entity("StatusText")).GetText(), "");
}

}  // namespace
