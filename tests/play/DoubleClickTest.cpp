#include <gmock/gmock.h>

#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "hud/MenuLayerHUD.h"
#include "play/PanelPlayer.h"
#include "screens/MenuLayerGetPeople.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/popups/PopupData.h"
#include "screens/shop/MenuLayerCoinStore.h"
#include "world/Building.h"

namespace {

// Clicks quickly at one position, by habit or on purpose.
class QuickClicks : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadVillage("MidGame");
  }
  void Click(Vector2 position, double clicksPerSecond) {
    Touch(FingerTouch::eBegan, position);
    Rest(.05);
    Touch(FingerTouch::eEnded, position);
    Rest(1 / clicksPerSecond - .1);  // the two touches take .05 seconds, too
  }
  // What a click may have changed.
  static std::string Describe() {
    const Ref<Building> selected = World().GetSelectedBuilding();
    return "page " + currentPage() + ", popup \"" + MenuRoot::Instance()->GetCurrentMenu()->GetLastMessageBoxName() +
           "\", " + std::to_string(Wallet().Coins()) + " coins, " + std::to_string(Wallet().Premium()) + " pearls, " +
           std::to_string(World().GetPeopleManager().GetPopulationCount()) +
           " villagers, selected: " + (selected ? selected->GetDatabaseID() : "nothing");
  }
  // Describes the game after these clicks, which only a copy of it receives.
  std::string Foresee(Vector2 position, int clicks, double clicksPerSecond) {
    int ends[2];
    if (pipe(ends) != 0) return "";
    const pid_t copy = fork();
    if (copy == 0) {
      for (int i = 0; i < clicks; i++) Click(position, clicksPerSecond);
      Pass(3 - clicks / clicksPerSecond);
      const std::string result = Describe();
      _exit(write(ends[1], result.data(), result.size()) < 0);
    }
    close(ends[1]);
    std::string result(1000, ' ');
    result.resize(size_t(std::max<ssize_t>(read(ends[0], result.data(), result.size()), 0)));
    close(ends[0]);
    waitpid(copy, nullptr, 0);
    return result;
  }
  void ExpectThatNoButtonNoticesADoubleClick(const std::string& screen) {
    int effects = 0;
    for (const Screen::Button& button : Screen::GetButtons()) {
      const std::string once = Foresee(button.position, 1, 4);
      effects += once != Describe();
      EXPECT_EQ(Foresee(button.position, 2, 4), once) << screen << ", button " << button.code;
    }
    EXPECT_GT(effects, 0) << screen;
  }
};

TEST_F(QuickClicks, ADoubleClickNeitherPaysTwiceNorPressesWhatItBringsUp) {
  Wallet().SetPremium(1000);
  World().FindBuildingByID("Shelter1")->SetLevel(6);  // has space for more than one new villager
  const struct {
    int button;
    const char* page;
    int coins;
  } kScreens[] = {{MenuLayerHUD::ePeople, Page::GetPeople, 10000},
                  {MenuLayerHUD::ePeople, Page::GetPeople, 0},
                  {MenuLayerHUD::eCoinStore, Page::CoinStore, 0},
                  {MenuLayerHUD::eTaskMenu, Page::Tasks, 0}};
  for (const auto& [button, page, coins] : kScreens) {
    Wallet().SetCoins(coins);
    Press(button);
    ASSERT_TRUE(WaitForPage(page));
    ExpectThatNoButtonNoticesADoubleClick(page + (" with coins: " + std::to_string(coins)));
    PressBack();
    Settle();
  }
  PressBack();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  ExpectThatNoButtonNoticesADoubleClick("the question whether to quit");
}

TEST_F(QuickClicks, ADoubleClickPaysOnceOnASlowComputerToo) {
  Wallet().SetPremium(1000);
  Press(MenuLayerHUD::eCoinStore);
  ASSERT_TRUE(WaitForPage(Page::CoinStore));
  const int price = std::stoi(Screen::Read("Pack0/Price"));
  const Vector2 pack = Screen::FindButton(MenuLayerCoinStore::eIap0).value_or(Vector2(0));
  // Both clicks arrive while a frame is drawn. The game then handles them in consecutive steps.
  for (int clicks = 0; clicks < 2; clicks++) {
    Touch(FingerTouch::eBegan, pack);
    Touch(FingerTouch::eEnded, pack);
  }
  Pass(2);
  EXPECT_EQ(Wallet().Premium(), 1000 - price);
}

TEST_F(QuickClicks, ADoubleClickLeavesOpenWhatItHasOpened) {
  const auto doubleClick = [this](const std::string& button) {
    const std::optional<Vector2> position = Screen::PositionOf(button);
    ASSERT_TRUE(position) << button;
    for (int clicks = 0; clicks < 2; clicks++) Click(*position, 3);
  };
  doubleClick("Notifications_Button");
  Pass(1);
  doubleClick("Settings_Button");
  EXPECT_TRUE(WaitForPage(Page::Settings));
  EXPECT_FALSE(World().GetSelectedBuilding()) << "the second click went through to the island";
  PressBack();
  Settle();

  ReachLevel(19);
  doubleClick(ShowCard("Loom") + "/UpgradeButton_NULL");
  EXPECT_TRUE(WaitForPage(Page::Upgrade));
}

TEST_F(QuickClicks, RepeatedClicksNeverPayPearls) {
  Wallet().SetPremium(1000);
  Wallet().SetCoins(0);
  Press(MenuLayerHUD::ePeople);
  ASSERT_TRUE(WaitForPage(Page::GetPeople));
  for (const Screen::Button& button : Screen::GetButtons())  // "Invite" and the padlocks lead to prices in pearls
    for (const double speed : {1.5, 2.5, 4.})
      EXPECT_THAT(Foresee(button.position, 5, speed), testing::HasSubstr("1000 pearls")) << "button " << button.code;

  // "Cancel" costs nothing, so it takes such a click. It appears where this padlock was.
  const Vector2 padlock = Screen::FindButton(MenuLayerGetPeople::ePeople + 29).value_or(Vector2(0));
  EXPECT_THAT(Foresee(padlock, 1, 1.5), testing::HasSubstr(Popup::Generic));
  EXPECT_THAT(Foresee(padlock, 2, 1.5), testing::HasSubstr("popup \"\""));

  // A click at another position begins a new series.
  Press(MenuLayerGetPeople::eBuy);
  ASSERT_TRUE(WaitForPopup(Popup::Exchange));
  const Vector2 pay = Screen::FindButton(MenuLayerExchangePopup::eExchange).value_or(Vector2(0));
  Click(pay + Vector2(0, 60), 2);
  Click(pay, 2);
  EXPECT_LT(Wallet().Premium(), 1000);
}

TEST_F(QuickClicks, CloseOneNoticeAfterTheOther) {
  for (const double speed : {3., 6.}) {
    int left = 6;
    const std::function<void()> showNext = [&] {
      if (left-- > 0) queueNotice("QuitTitle", "QuitMessage", showNext);
    };
    showNext();
    ASSERT_TRUE(WaitForPopup(Popup::Generic));
    const Vector2 ok = Screen::FindButton(MenuLayerGenericPopup::eButtonOne).value_or(Vector2(0));
    const double seconds = 2;  // until the sixth of three clicks a second
    for (int clicks = 0; clicks < speed * seconds; clicks++) Click(ok, speed);
    EXPECT_LE(left, 0) << speed << " clicks a second";
    Pass(1);
    EXPECT_FALSE(isPopupShown()) << speed << " clicks a second";
  }
}

}  // namespace
