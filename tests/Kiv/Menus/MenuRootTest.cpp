/*
 * Checks the tree of menus as a whole: the order in which layers are drawn, how scenes fit the
 * screen, when nodes are set up, and how pages begin and end. Small subclasses of layers or of the
 * tree record or steer the calls made to them. The menu list is reached through static functions
 * of Menus, so a root and its successor share it.
 */
#include "Kiv/SVG/formats/SVGResource.h"
#include "MenuTest.h"

namespace {

using MenuRootTest = MenuTest;

// Records in which order layers are drawn.
struct Drawn : MenuLayer {
  static inline std::string s_order;
  void Render(float) override { s_order += GetName() + ' '; }
};

struct Topmost : Drawn {
  // The list names no rendergroup for this class, so the group set here remains.
  Topmost() { SetRenderGroupName("top4"); }
};

TEST_F(MenuRootTest, LayersAreDrawnByGroupThenAsTheyWereLoaded) {
  MenuClasses::Add<Drawn>("Drawn");
  MenuClasses::Add<Topmost>("Topmost");
  std::string layers = "<menulayer name='own' class='Topmost'/>", page = "<layer name='own'/>";
  for (const std::string group : {"loading", "top2", "", "elsewhere", "top4", "vignette"}) {
    layers += "<menulayer name='[" + group + "]' class='Drawn' rendergroup='" + group + "'/>";
    // Entries are put in front, so the page names its layers in another order than they are
    // loaded. The layer own is loaded first and stands last in the page, yet it is drawn before
    // [top4].
    page.insert(0, "<layer name='[" + group + "]'/>");
  }
  WriteList("Boot", layers + "<menu name='A' default='true'>" + page + "</menu>");
  Boot();
  Drawn inner;
  inner.SetName("inner");
  // An attached layer is drawn straight after its parent, although the page does not name it.
  Layer("[top2]").AttachNode(inner);
  Step();
  EXPECT_EQ(Drawn::s_order, "[vignette] [] [top2] inner own [top4] [loading] ");

  Drawn::s_order.clear();
  m_menus.SetVisible(false);
  Step();
  EXPECT_EQ(Drawn::s_order, "");
}

TEST_F(MenuRootTest, ScenesFillTheHeightOfAWideScreenAndReachItsEdges) {
  // The scene's height of 100 fills the 200 pixels, so 600 pixels of width show 300 units, from
  // -150 to 150. At 300 pixels, further down, it is 150 units, from -75 to 75.
  Drawing::SetSize(600, 200);
  WriteScene("Wide", R"(<g id="Top:Left:Both" dy="7"><g id="Right:Within"/></g>
    <g id="Any"><g id="Right:Purse"/><g id="Bot:Bar"/></g>)");
  WriteList("Boot", "<menulayer name='wide' svgfile='Wide.uit'/><menu name='A'/>");
  Boot();
  const MenuLayer& layer = Layer("wide");
  const auto position = [&](const char* name) { return Vector2(layer.GetSVGResource()->Find(name)->GetPosition()); };
  EXPECT_EQ(position("Top:Left:Both"), Vector2(-150, 7)) << "one edge only";
  EXPECT_EQ(position("Right:Within"), Vector2(0, 0)) << "it moves with its parent";
  EXPECT_EQ(position("Right:Purse"), Vector2(150, 0));
  EXPECT_EQ(position("Bot:Bar"), Vector2(0, 50));
  // -400 lies beyond the left edge and is held at 0. Height counts from the bottom: 25 is a
  // quarter of 100 away from the lower edge at 50.
  EXPECT_EQ(layer.SVGSpaceToScreenSpace({-400, 25}), Vector2(0, .25f));

  Drawing::SetSize(300, 200);
  Step();
  EXPECT_EQ(position("Right:Purse"), Vector2(75, 0)) << "entities follow the edges when the window is resized";
  EXPECT_EQ(MenuLayer::GetLeftX(), -75);
}

TEST_F(MenuRootTest, ANodeWhoseSetUpFailedIsRetriedAfterTheNextList) {
  struct Slow : MenuLayer {
    int asked = 0;
    // Only the second call succeeds, so a node that is asked again after its success would fail.
    bool Instance() override { return ++asked == 2; }
  };
  MenuClasses::Add<Slow>("Slow");
  WriteList("Boot", "<menulayer name='slow' class='Slow'/><menu name='A'/>");
  WriteList("More", "");
  Boot();
  EXPECT_FALSE(Layer("slow").IsInstanced());
  m_menus.LoadAdditiveMenuList("UI/More.xml", false);
  EXPECT_TRUE(MenuRoot::InstanceTraversal(*m_menus.GetMenuHierarchy()));
  EXPECT_EQ(static_cast<Slow&>(Layer("slow")).asked, 2);
}

TEST_F(MenuRootTest, DestroyingTheOldRootKeepsTheMenusOfTheNewOne) {
  WriteList("Boot", "<menulayer name='one'/><menu name='A' default='true'><layer name='one'/></menu>");
  Boot();
  Step();
  m_menus.GetObject().Destroy();  // it is destroyed at the end of the frame
  MenuRoot& next = Scenes::CreateObject("Interface").AddComponent<MenuRoot>();
  next.BootStrapInit("UI/Boot.xml");
  // The old root goes only now, after the new one has read its list, and must not clear that list
  // on its way out.
  Scenes::EndFrame();
  ASSERT_TRUE(next.GetMenuLayer("one"));
  Step();
  EXPECT_EQ(next.GetCurrentMenuName(), "A");

  Scenes::Clear();
  EXPECT_FALSE(Menus::GetMenuList());
}

TEST_F(MenuRootTest, ADerivedTreeIsCalledWhenPagesChange) {
  struct Tree : Menus {
    std::string calls;
    bool mayLeave = false;
    // It is called twice for a page: with true before the page is entered, and with false once
    // GetCurrentMenu returns it.
    void EnterPage(bool before) override { calls += before ? "<" : GetCurrentMenu()->GetName() + ">"; }
    bool ExitPage() override { return mayLeave; }
    void SceneWillTerminate() override { calls += "end"; }
  } tree;
  EXPECT_FALSE(MenuRoot::InstanceTraversal(tree)) << "there is no list yet";
  WriteList("Boot", "<menu name='A' default='true'/>");
  Menus::AddToMenuList("UI/Boot.xml", true);
  ASSERT_TRUE(MenuRoot::InstanceTraversal(tree) && MenuRoot::InitializeTraversal(tree));
  tree.Process();
  tree.TerminateSceneWhenFinished();
  tree.StartMenu("null", eAction_Cancel, false);
  // ExitPage still refuses, so the scene does not end yet; the next Process asks again.
  tree.Process();
  EXPECT_EQ(tree.calls, "<A>");
  tree.mayLeave = true;
  tree.Process();
  EXPECT_EQ(tree.calls, "<A>end");
}

}  // namespace
