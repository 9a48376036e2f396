/*
 * Writes small menu lists, loads them and checks the result: which layers and pages exist, which
 * elements are skipped, and how the text of an action is split and run. A list is loaded either at
 * once or piece by piece through calls of PollAdditiveMenuListLoad, and both ways add to the same
 * hierarchy.
 */
#include "Kiv/Menus/MenuAction.h"
#include "Kiv/Menus/MenuOption.h"
#include "MenuTest.h"

namespace {

using MenuListResourceTest = MenuTest;

TEST_F(MenuListResourceTest, AListIsReadOverManyFramesWithItsFragments) {
  WriteList("Boot", "<menulayer name='first'/><menu name='Start' default='yes'/>");
  WriteList("Inner", "<menulayer name='b'/><Fragment file='UI/Innermost.xml'/><menulayer name='d'/>");
  WriteList("Innermost", "<menulayer name='c'/>");
  WriteList("Outer", R"(<menulayer name='a'/><fragment file='UI/Inner.xml'/><MenuLayer name='wrong'/>
    <fragment file='UI/Missing.xml'/><menu name='All'><layer name='a'/><layer name='b'/><layer name='c'/>
    <layer name='d'/><layer name='e'/></menu><menulayer name='e'/>)");
  Boot();
  EXPECT_TRUE(m_menus.PollAdditiveMenuListLoad());
  m_menus.LoadAdditiveMenuList("UI/Outer.xml", true);
  // This request is dropped, since Outer is still being read. The layers of Inner arrive as a
  // fragment of Outer, which does not mark Inner as loaded.
  m_menus.LoadAdditiveMenuList("UI/Inner.xml", true);  // one at a time
  // The three files hold ten elements, not counting the layers named in the page, so the bounds
  // below fit about one element per call. The limit of 100 ends a load that never finishes.
  int frames = 0;
  while (!m_menus.PollAdditiveMenuListLoad() && frames < 100) frames++;
  EXPECT_GT(frames, 8);
  EXPECT_LT(frames, 20);

  std::string layers;
  for (auto& layer : m_menus.GetMenuHierarchy()->GetMenuLayers()) layers += layer->GetName();
  EXPECT_EQ(layers, "firstabcde") << "each once, in the order of reading";
  EXPECT_EQ(m_menus.GetMenu("All")->GetNumMenuLayers(), 4) << "a page contains only layers that were read before it";
  EXPECT_TRUE(m_menus.IsMenuListLoaded("UI/Outer.xml"));
  EXPECT_FALSE(m_menus.IsMenuListLoaded("UI/Inner.xml"));
}

TEST_F(MenuListResourceTest, InvalidElementsAreSkippedAndTheRestIsRead) {
  WriteList("Loop", "<menulayer name='b'/><fragment file='UI/Boot.xml'/>");
  Write("UI/Torn.xml", "<menulist><menulayer name='torn'");
  // Layer a stays although its scene and entities do not exist, while a class that is unknown or
  // is no layer drops the element. A fragment without a file has its content read in place, even
  // from inside another element.
  WriteList("Boot", R"(<menulayer name='a' svgfile='Missing.uit'><option name='Gone'/><scrollpanel name='Gone'/>
      <clone source='Gone' target='Gone'/></menulayer>
    <menulayer name='unknown' class='Unknown'/><menulayer name='noLayer' class='MenuOption'/>
    <fragment file='UI/Torn.xml'/><fragment><any><menulayer name='inline'/></any></fragment>
    <menu name='A' default='true'><layer name='a'/><layer name='unknown'/></menu><fragment file='UI/Loop.xml'/>)");
  Boot();
  Tap({0, 0});
  std::string layers;
  for (auto& layer : Menus::GetMenuLayers()) layers += layer->GetName() + ' ';
  EXPECT_EQ(layers, "a inline b ") << "a fragment that includes itself is not read again";
  EXPECT_EQ(m_menus.GetCurrentMenu()->GetNumMenuLayers(), 1);
  EXPECT_EQ(m_menus.GetCanvasSize(), Vector2(2726, 1536));
}

// Only the text between the first bracket and its partner counts. It is cut at commas outside
// inner brackets, then trimmed, and empty parts are dropped: A(one,, two,) is cut into four parts,
// of which two remain.
TEST(MenuActionTest, ParametersAreSplitAtTopLevelCommas) {
  const struct {
    const char* text;
    std::vector<std::string> parameters;
  } cases[] = {
      {"SetIntProperty( MenuEvent, 601)", {"MenuEvent", "601"}},
      {"NewMenu( HUD )", {"HUD"}},
      {"A(one,, two,)", {"one", "two"}},
      {"List(SetIntProperty(MenuEvent, 5), NewMenu(HUD, again)) rest",
       {"SetIntProperty(MenuEvent, 5)", "NewMenu(HUD, again)"}},
      {"Nothing()", {}},
      {"none", {}},
  };
  for (auto& [text, parameters] : cases) EXPECT_EQ(MenuAction::SplitParams(text), parameters) << text;
}

TEST_F(MenuListResourceTest, ActionsRunOnceAlthoughLaterListsInitialiseThemAgain) {
  // The delimiter xml is needed because the actions contain a bracket followed by a quote, which
  // would end a plain raw string.
  WriteList("Boot", R"xml(<menulayer name="Popup" class="MenuLayerMessageBox"/>
    <menulayer name="buttons">
      <option><input type="select"
        action="List(DisplayMessageBox(Popup, SetIntProperty(MenuEvent, 7), NewMenu(B)))"/></option>
      <option><input type="select" action=" NewMenu(B)"/></option>
    </menulayer>
    <menu name="A" default="true"><layer name="buttons"/></menu><menu name="B"/>)xml");
  WriteList("More", "");
  Boot();
  m_menus.LoadAdditiveMenuList("UI/More.xml", false);
  Step();
  MenuLayer& buttons = Layer("buttons");
  buttons.GetOption(0)->RunAction(0, MenuOption::eInputSelect);
  EXPECT_EQ(m_menus.GetCurrentMenu()->GetNumMenuLayers(), 2);

  // The button that closes a popup belongs to the popup.
  const auto close = MenuAction::CreateMenuAction("RemoveMessageBox(Popup, Select, now)", &Layer("Popup"));
  // Select picks the first action given to the popup, so event 7 is set and the NewMenu(B) beside
  // it does not run.
  close->RunAction(0, 0);
  EXPECT_FALSE(m_menus.IsPopupShown());
  EXPECT_EQ(TakeEvent(), 7) << "the select action";

  buttons.GetOption(1)->RunAction(0, MenuOption::eInputSelect);
  EXPECT_FALSE(m_menus.IsChangingMenu()) << "an action begins with its name";
}

}  // namespace
