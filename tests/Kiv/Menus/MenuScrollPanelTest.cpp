/*
 * Scrolls a list of 20 entries, shown by five recycled rows, by touch and by index, and checks
 * where the entries stand. The offset is 0 at the start and falls as the list moves up: at 20
 * units an entry, entry 8 reaches the top of the window at -160. Each Row records the entry it was
 * last given, and Seen turns the rows into text that the tests compare.
 */
#include "Kiv/Menus/MenuScrollPanel.h"
#include "MenuTest.h"

namespace {

constexpr auto kBegan = FingerTouch::eBegan, kMoved = FingerTouch::eMoved, kEnded = FingerTouch::eEnded;

struct Row : MenuOption {
  int shown = -1, empty = -1;  // entries
  void Refresh(int index) override {
    shown = index;
    // Nothing here shows the row again; the panel does so when the row gets another entry.
    if (index == empty) GetEntity()->SetVisible(false);
  }
};

// A window of 100 x 60 with five rows, each 18 high with a gap of 2.
class MenuScrollPanelTest : public MenuTest {
 protected:
  MenuScrollPanelTest() {
    MenuClasses::Add<Row>("Row");
    std::string rows, options;
    for (int i = 0; i < 5; i++) {
      const std::string name = "'Row" + std::to_string(i) + "'";
      rows += "<image id=" + name + " dx='0' dy='" + std::to_string(i * 20) + "' width='100' height='18'/>";
      options += "<option class='Row' name=" + name +
                 " clipbox='Window' FocusScaleTint='true'><input type='select' action='SetIntProperty(MenuEvent, " +
                 std::to_string(i + 1) + ")'/></option>";
    }
    WriteScene("List", "<image id='Window' dx='-50' dy='-30' width='100' height='60'/><g id='Rows' dx='-50' dy='-30'>" +
                           rows + "</g>");
    WriteList("Boot",
              "<menulayer name='list' svgfile='List.uit'><scrollpanel name='Rows' vertical='true' "
              "clipbox='Window' recycling='true'>" +
                  options + "</scrollpanel></menulayer><menu name='A' default='true'><layer name='list'/></menu>");
    Boot();
    Step();
    m_panel = Layer("list").FindScrollPanel("Rows");
    // The five rows now stand for 20 entries; RefreshItems tells each row which one it shows.
    m_panel->SetVirtualSize(20);
    m_panel->RefreshItems();
  }
  float Offset() { return m_panel->GetScrollOffset().y; }
  // The entries in the window from the top, each with its position in it.
  std::string Seen() {
    std::string seen;
    // Recycled rows are not in the order of their positions, so the search goes by entry.
    for (int entry = 0; entry < 30; entry++)
      for (Row* row : m_panel->GetMenuOptions<Row>()) {
        // The window begins at y = -30, so adding 30 measures from its top. A row 18 high is at
        // least partly inside while this lies between -18 and 60.
        const float top = row->GetBounds()->tl.y + 30;
        if (row->shown == entry && row->GetEntity()->IsVisible() && top > -18 && top < 60)
          seen += std::to_string(entry) + ":" + std::to_string(int(std::round(top))) + " ";
      }
    return seen;
  }
  MenuScrollPanel* m_panel;
};

TEST_F(MenuScrollPanelTest, AFewRowsShowALongList) {
  EXPECT_EQ(Seen(), "0:0 1:20 2:40 ");
  m_panel->ScrollToIndex(8);
  Step();
  EXPECT_GT(Offset(), -80) << "it scrolls smoothly";
  Step(40);
  EXPECT_EQ(Seen(), "8:0 9:20 10:40 ");
  // Entries are dealt out to the five rows in turn, so row 0 shows 0, 5 and now 10.
  EXPECT_EQ(m_panel->GetVirtualIndex(0), 10);
  m_panel->ScrollToIndex(100);
  Step(60);
  // Index 100 is held to the end of the list. Entry 19 ends at 28 + 18 = 46, which leaves 14 of
  // the window's 60 units free.
  EXPECT_EQ(Seen(), "17:-12 18:8 19:28 ") << "the last entry stands clear of the window's end";
  Step(5);
  m_panel->Reset();
  m_panel->RefreshItems();
  EXPECT_EQ(Seen(), "0:0 1:20 2:40 ");
}

TEST_F(MenuScrollPanelTest, TheListFollowsTheFingerAndKeepsGliding) {
  Touch(kBegan, {0, 25});
  Touch(kMoved, {30, 5});
  // The finger went up by 20 and the list with it; the 30 units sideways do not count.
  EXPECT_FLOAT_EQ(Offset(), -20);
  Touch(kMoved, {30, -45});
  EXPECT_FLOAT_EQ(Offset(), -70);
  Touch(kEnded, {30, -45});
  EXPECT_LT(Offset(), -100) << "with the speed that the finger had";
  EXPECT_EQ(TakeEvent(), 0) << "a drag presses no row";
  Step(100);
  const float offset = Offset();
  Step(10);
  EXPECT_NEAR(Offset(), offset, .1f);
}

TEST_F(MenuScrollPanelTest, EqualFlicksGlideEquallyFarWhereverInAStepTheFingerLifts) {
  // Moves the finger by 10, 10 and lastDistance, and returns how far the list goes on after the
  // release. A last move of 1 or 5 must not shorten the glide, so the speed cannot come from that
  // move alone.
  const auto glideAfter = [this](float lastDistance) {
    m_panel->Reset();
    Touch(kBegan, {0, 25});
    Touch(kMoved, {0, 15});
    Touch(kMoved, {0, 5});
    Touch(kMoved, {0, 5 - lastDistance});
    const float offset = Offset();
    Touch(kEnded, {0, 5 - lastDistance});
    Step(100);
    return offset - Offset();
  };
  const float usual = glideAfter(10);
  EXPECT_GT(usual, 50);
  for (const float lastDistance : {1.f, 5.f}) EXPECT_NEAR(glideAfter(lastDistance), usual, 1) << lastDistance;
}

TEST_F(MenuScrollPanelTest, AListInTheHandStopsWhenAnotherWindowTakesTheFocus) {
  Touch(kBegan, {0, 25});
  Touch(kMoved, {0, 5});
  Touch(kMoved, {0, -15});
  const float offset = Offset();
  // Unlike a release, a cancelled touch starts no glide.
  Input::CancelTouches();
  Step(10);
  EXPECT_EQ(Offset(), offset);
}

TEST_F(MenuScrollPanelTest, ARowMayLeaveTheWindowWhileItIsPressed) {
  Touch(kBegan, {0, -20});
  // The row at the top moves to -17, so that 1 of its 18 units is still inside.
  Touch(kMoved, {0, -37});
  EXPECT_EQ(Seen(), "0:-17 1:3 2:23 3:43 ") << "a pressed row is smaller, but keeps its position";
  Touch(kEnded, {0, -37});
}

TEST_F(MenuScrollPanelTest, AFingerThatMovesWhileTheListIsLockedHasNoEffect) {
  Touch(kBegan, {0, 0});
  m_panel->ScrollToIndex(8);
  Touch(kMoved, {0, -25});
  Step(60);
  // Exactly 8 x 20: the 25 units of the finger are not added.
  EXPECT_FLOAT_EQ(Offset(), -160);
  Touch(kEnded, {0, -25});
}

TEST_F(MenuScrollPanelTest, ADragThatTurnsOutToMeanSomethingElseIsUndone) {
  m_panel->ScrollToIndex(3);
  Step(60);
  Touch(kBegan, {0, 25});
  Touch(kMoved, {10, 15});
  EXPECT_FLOAT_EQ(Offset(), -70);
  m_panel->SetProcessEnabled(false);
  EXPECT_FLOAT_EQ(Offset(), -60);
  Touch(kMoved, {40, -10});
  m_panel->SetProcessEnabled(true);
  // This move is ignored as well, although the panel is enabled again: the touch as a whole no
  // longer drags the list.
  Touch(kMoved, {45, -25});
  Touch(kEnded, {45, -25});
  Step(5);
  EXPECT_FLOAT_EQ(Offset(), -60) << "the finger's way during the pause is no movement of the list either";
}

TEST_F(MenuScrollPanelTest, TheListSpringsBackAtItsEnds) {
  Touch(kBegan, {0, -20});
  Touch(kMoved, {0, 20});
  EXPECT_FLOAT_EQ(Offset(), 20) << "half as far as the finger";
  Touch(kEnded, {0, 20});
  Step();
  EXPECT_LT(Offset(), 17);
  Step(30);
  EXPECT_NEAR(Offset(), 0, .1f);
}

TEST_F(MenuScrollPanelTest, TheListSpringsBackEvenWhenTheFingerWasReturning) {
  for (const float way : {1.f, -1.f}) {
    m_panel->ScrollToIndex(way > 0 ? 0 : 20);
    Step(60);
    const float end = Offset();
    Touch(kBegan, {0, -20 * way});
    Touch(kMoved, {0, 45 * way});
    // The finger turns back by 1 just before it lifts, so its speed points into the list while the
    // list is still beyond its end. For the far end way mirrors the movement, and the product
    // below is the distance that remains beyond the end.
    Touch(kMoved, {0, 44 * way});
    Touch(kEnded, {0, 44 * way});
    Step(40);
    EXPECT_LT((Offset() - end) * way, .1f) << way;
  }
}

TEST_F(MenuScrollPanelTest, ARowThatHidesItselfStaysHidden) {
  for (Row* row : m_panel->GetMenuOptions<Row>()) row->empty = 2;
  m_panel->RefreshItems();
  EXPECT_EQ(Seen(), "0:0 1:20 ");
  // The second argument adds half an entry: 1.5 x 20 = 30, which puts entry 1 at -10.
  m_panel->ScrollToIndex(1, .5f);
  Step(40);
  EXPECT_EQ(Seen(), "1:-10 3:30 4:50 ") << "also when another one is moved";
  // The row that hid itself for entry 2 now gets entry 7 and must be visible again.
  m_panel->ScrollToIndex(6);
  Step(40);
  EXPECT_EQ(Seen(), "6:0 7:20 8:40 ") << "until it shows another entry";
}

TEST_F(MenuScrollPanelTest, AListMayShrinkWhileItIsScrolled) {
  m_panel->ScrollToIndex(12);
  Step(60);
  m_panel->SetVirtualSize(2);
  m_panel->RefreshItems();
  // The offset is still near -240, so both remaining entries stand above the window until the list
  // has moved back.
  EXPECT_EQ(Seen(), "");
  Step(60);
  EXPECT_EQ(Seen(), "0:0 1:20 ");
  EXPECT_NEAR(Offset(), 0, .01f);
  m_panel->Reset();
  Step();
  EXPECT_EQ(Offset(), 0) << "a short list stays at its start";
}

TEST_F(MenuScrollPanelTest, VeryShortAndVeryLongFramesDoNotMoveTheListWrongly) {
  // Runs the panel alone for one frame of a chosen length.
  const auto process = [&](float seconds) {
    KIVNode::g_PollRate = seconds;
    m_panel->Process();
  };
  Touch(kBegan, {0, 25});
  Touch(kMoved, {0, 22});
  // A frame without length must leave the offset finite and where the finger put it, 25 - 22 = 3
  // units up.
  process(0);
  EXPECT_FLOAT_EQ(Offset(), -3);
  Touch(kEnded, {0, 22});
  process(.6f);
  const float offset = Offset();
  Step(5);
  EXPECT_EQ(Offset(), offset) << "a long frame ends the glide and does not reverse it";
}

}  // namespace
