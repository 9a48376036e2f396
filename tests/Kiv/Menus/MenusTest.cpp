/*
 * Page changes and popups are tested frame by frame on two small pages whose layers have known
 * animation times. The fixture writes the scenes and the menu list, boots from them and lets page
 * A finish entering. Each test then asks m_menus for a change, advances time with Step() and reads
 * the state back through Layer(), PanelX() or Popups(). As leaving takes ten steps for the sliding
 * scene and none for the still one, the step counts decide whether a test looks into a change or
 * behind it.
 */
#include "Kiv/SVG/formats/SVGResource.h"
#include "MenuTest.h"

namespace {

// Records when layers are entered and left.
struct RecordingLayer : MenuLayer {
  // Static, so that the entries of both layers stand in one text, in the order in which they
  // happened.
  static inline std::string s_text;
  void EnterPage() override {
    s_text += "+" + GetName();
    MenuLayer::EnterPage();
  }
  // The base class reports whether the layer has really left. Recording only then gives a single
  // "-a", although the way out takes ten steps.
  bool ExitPage(eMenuAction action) override {
    const bool hasLeft = MenuLayer::ExitPage(action);
    if (hasLeft) s_text += "-" + GetName();
    return hasLeft;
  }
};

// Pages A and B with one layer each. The animations of A's layer take 10 steps each; B's layer has none.
class MenusTest : public MenuTest {
 protected:
  MenusTest() {
    // The class must be registered before Boot(), because the menu list refers to it by this name.
    MenuClasses::Add<RecordingLayer>("RecordingLayer");
    // Ten frames across 100 units move the panel by 10 a step: in from -100 to 0, out from 0 to
    // 100.
    WriteScene("Sliding", R"(<g id="Panel" dx="0" dy="0"/><animations fps="40">
      <anim name="In" length="10"><e name="Panel"><k t="0" dx="-100" dy="0"/><k t="10" dx="0" dy="0"/></e></anim>
      <anim name="Out" length="10"><e name="Panel"><k t="0" dx="0" dy="0"/><k t="10" dx="100" dy="0"/></e></anim>
      </animations>)");
    WriteScene("Still", "<g id='Panel'/>");
    WriteList("Boot", R"(
      <menulayer name="a" class="RecordingLayer" svgfile="Sliding.uit"/>
      <menulayer name="b" class="RecordingLayer" svgfile="Still.uit"/>
      <menulayer name="Question" class="MenuLayerMessageBox" svgfile="Sliding.uit"/>
      <menulayer name="Answer" class="MenuLayerMessageBox" svgfile="Sliding.uit"/>
      <menulayer name="Plain" svgfile="Still.uit"/>
      <menu name="A" default="true"><layer name="a"/></menu>
      <menu name="B"><layer name="b"/></menu>)");
    Boot();
    // More than the ten steps of "In", so tests start with A's panel at rest at 0.
    Step(20);
  }
  float PanelX(const std::string& layer) { return Layer(layer).GetSVGResource()->FindGroup("Panel")->GetPosition().x; }
  // The names of the shown popups, the newest last. The one with the focus is in brackets.
  std::string Popups() {
    std::string popups;
    const MenuPage& page = *m_menus.GetCurrentMenu();
    // Popups stand before the page's own layers, the newest at index 0. Starting at the count
    // minus 2 skips the single layer of A or B. With Answer, Question and a, the loop visits 1 and
    // 0 and gives "Question[Answer]".
    for (int i = page.GetNumMenuLayers() - 2; i >= 0; i--) {
      const MenuLayer& layer = *page.GetMenuLayer(i);
      popups += layer.HasFocus() ? "[" + layer.GetName() + "]" : layer.GetName();
    }
    return popups;
  }
};

TEST_F(MenusTest, ANewPageWaitsUntilTheOldOneHasLeft) {
  EXPECT_EQ(m_menus.GetCurrentMenuName(), "A");
  EXPECT_EQ(PanelX("a"), 0);
  EXPECT_TRUE(m_menus.StartMenu("B"));
  EXPECT_TRUE(m_menus.IsChangingMenu());
  EXPECT_FALSE(Layer("a").HasFocus());
  Step(6);
  // Six of ten steps have passed. The tolerance accepts 40 to 60, so it does not matter in which
  // step the animation starts.
  EXPECT_NEAR(PanelX("a"), 50, 11);
  EXPECT_EQ(m_menus.GetCurrentMenuName(), "A");
  m_menus.StartMenu("A");  // A is still the current menu, so this does not cancel the change to B
  Step(8);
  EXPECT_EQ(m_menus.GetCurrentMenuName(), "B");
  EXPECT_FALSE(m_menus.IsChangingMenu());
  EXPECT_FALSE(Layer("a").IsActive());
  EXPECT_TRUE(Layer("b").HasFocus());
  EXPECT_EQ(RecordingLayer::s_text, "+a-a+b");

  m_menus.StartMenu("B", true);
  Step();
  EXPECT_EQ(RecordingLayer::s_text, "+a-a+b-b+b") << "entered anew on request";
  EXPECT_FALSE(m_menus.StartMenu("Nowhere"));
  Step(2);
  EXPECT_EQ(m_menus.GetCurrentMenuName(), "B") << "an unknown page changes nothing";
}

TEST_F(MenusTest, ATransitionLoadsWhatTheNextPageNeeds) {
  // Only c is defined here. Layer a comes from the boot list and is left and entered again during
  // the change.
  WriteList("More", "<menulayer name='c'/><menu name='C'><layer name='c'/><layer name='a'/></menu>");
  m_menus.MenuLoadTransition("C", "UI/More.xml");
  Step(15);
  EXPECT_EQ(m_menus.GetCurrentMenuName(), "C");
  EXPECT_TRUE(m_menus.IsMenuListLoaded("UI/More.xml"));
  EXPECT_TRUE(Layer("a").IsActive()) << "layers may stand on several pages";
}

TEST_F(MenusTest, OnlyTheNewestPopupTakesTouches) {
  m_menus.ShowPopup("Question");
  EXPECT_FALSE(Layer("a").HasFocus());
  m_menus.ShowPopup("Answer");
  m_menus.ShowPopup("Answer");
  EXPECT_EQ(Popups(), "Question[Answer]") << "shown once, however often it is asked for";
  Step(3);
  EXPECT_FALSE(Layer("Answer").IsVisible());
  Step();
  EXPECT_TRUE(Layer("Answer").IsVisible()) << "from its fourth step on";

  EXPECT_TRUE(m_menus.RemovePopup("Question"));
  EXPECT_EQ(Popups(), "[Answer]") << "a popup below the newest one closes at once";
  Step(10);
  EXPECT_TRUE(m_menus.RemovePopup());
  // Two steps are well within Answer's way out of ten, so it still counts as shown and blocks the
  // next popup.
  Step(2);
  EXPECT_EQ(m_menus.ShowPopup("Question"), nullptr) << "no popup opens while another one closes";
  EXPECT_TRUE(m_menus.IsPopupShown("Answer"));
  Step(12);
  EXPECT_FALSE(m_menus.IsPopupShown());
  EXPECT_TRUE(Layer("a").HasFocus());
  EXPECT_FALSE(m_menus.RemovePopup());

  m_menus.ShowPopup("Plain");
  m_menus.RemovePopup("Plain");
  Step();
  EXPECT_FALSE(m_menus.IsPopupShown()) << "any layer can be a popup";
}

TEST_F(MenusTest, LeavingAPageClosesItsPopups) {
  m_menus.ShowPopup("Question");
  m_menus.StartMenu("B");
  Step(20);
  EXPECT_FALSE(Layer("Question").IsActive());
  m_menus.StartMenu("A");
  // B's layer has no animation to wait for, so two steps are enough to be back on A.
  Step(2);
  EXPECT_FALSE(m_menus.IsPopupShown());
}

TEST_F(MenusTest, AQueuedPopupWaitsForItsTurn) {
  m_menus.ShowPopup("Question");
  m_menus.QueuePopup("Plain");
  m_menus.QueuePopup("Answer");
  Step(15);
  EXPECT_EQ(Popups(), "[Question]");
  m_menus.RemovePopup();
  Step(12);
  EXPECT_EQ(Popups(), "[Answer]") << "of several queued popups only the last one opens";
  EXPECT_FALSE(m_menus.IsPopupQueued());

  m_menus.StartMenu("B");
  m_menus.QueuePopup("Plain");
  // The change takes at least the ten steps of A's way out, so it is still running after five.
  Step(5);
  EXPECT_TRUE(m_menus.IsPopupQueued()) << "it does not open during a page change";
  Step(15);
  EXPECT_EQ(Popups(), "[Plain]");
}

}  // namespace
