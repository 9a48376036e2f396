// Opens every page and popup with real contents and checks its texts, once in each language. With TAVRIN_SHOTS it also
// writes the contact sheets of `./check screens`.
#include <cstdlib>
#include <optional>
#include <set>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/SettingsDatabase.h"
#include "hud/MenuLayerHUD.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDAchievements.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDInbox.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "hud/panels/MenuLayerHUDSettings.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "hud/panels/MenuLayerHUDToolShed.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/ContactSheet.h"
#include "play/FakeServices.h"
#include "play/PanelPlayer.h"
#include "play/TextFaults.h"
#include "screens/MenuLayerTaskMenu.h"
#include "screens/popups/MenuLayerDailyRewardsPopup.h"
#include "screens/popups/MenuLayerNamePopup.h"
#include "screens/popups/MenuLayerRateAppPopup.h"
#include "screens/popups/MenuLayerRecyclePopup.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "screens/shared/MenuLayerMessage.h"
#include "screens/shop/MenuLayerIAP.h"
#include "screens/shop/MenuLayerIAPCratePopup.h"
#include "screens/wheel/MenuLayerCasino.h"
#include "world/WeatherManager.h"

namespace {

// In seconds, so 86400.
constexpr double kDay = 24 * 3600;

// The test's parameter is a language code, and the game gets it through the environment. The Visit
// methods share one running game. Each expects to begin on the bare island and must leave it so
// for the next one, apart from the first, which starts the game, and the last.
class LongScreenTour : public PanelPlayer, public testing::WithParamInterface<const char*> {
 protected:
  void SetUp() override {
    // The final 1 replaces a value that the environment already has. Otherwise a developer's own
    // LC_ALL would stay in force in each of the nine runs. It is set before the screen opens and
    // the game starts, so that start-up code already finds it.
    setenv("LC_ALL", GetParam(), 1);
    OpenScreen();
  }
  void TearDown() override {
    // The variable is removed, not put back to the value it had before the test.
    unsetenv("LC_ALL");
    // getenv returns null for an unset variable, and then no sheets are written. A variable set to
    // nothing still counts as a folder.
    if (const char* folder = std::getenv("TAVRIN_SHOTS")) {
      EXPECT_TRUE(writeContactSheets(folder, m_shots));
    }
  }

  void VisitOpening();
  void VisitBuildingScreens();
  void VisitJobScreens();
  void VisitCampScreens();
  void VisitMenus();
  void VisitRewards();
  void VisitLateVillage();
  void VisitServiceScreens();

 private:
  void CheckTexts(const std::string& screen) {
    // A fault names its entity, its content and what is wrong, so the same text on a later screen
    // gives the same string and is skipped. The screen in the failure is therefore the first on
    // which it was seen. ADD_FAILURE does not end the test, so one run collects the faults of the
    // whole tour.
    for (const std::string& fault : findTextFaults())
      if (m_faults.insert(fault).second) ADD_FAILURE() << screen << ": " << fault;
  }
  void Capture(const std::string& title) {
    CheckTexts(title);
    // The number is the count of earlier shots plus one, padded to two digits: the first shot
    // becomes "01-LoadScreen", the ninth begins with "09" and the tenth with "10". Sorted by name,
    // they stay in the order of the visit.
    m_shots.push_back((m_shots.size() < 9 ? "0" : "") + std::to_string(m_shots.size() + 1) + "-" + title);
    Screenshot(m_shots.back());
  }
  // `name` is the page or popup that must be showing; `variant` tells several views of it apart.
  void See(const std::string& name, const std::string& variant = "") {
    const bool isPopup = name.starts_with(kPopupPrefix);
    EXPECT_TRUE(isPopup ? WaitForPopup(name) : WaitForPage(name)) << variant;
    Pass(.6);
    // Cuts the prefix from a popup's name but leaves a page's name whole. "MenuLayerX" with the
    // variant "sell" is captured as "X-sell".
    Capture(name.substr(isPopup ? kPopupPrefix.size() : 0) + (variant.empty() ? "" : "-" + variant));
  }
  // Scrolls that list to its end and back, and checks the texts of all rows.
  template <class Layer>
  void ReadList(std::string_view name) {
    // Both results are dereferenced at once, so call this only while the page with that list is
    // open.
    MenuLayer& layer = *findLayer<Layer>();
    const MenuScrollPanel& list = *layer.FindScrollPanel(name);
    Pass(1);  // it may still be gliding to the row with which it opens
    const SVGEntity::Bounds window = list.GetClipBounds();
    // The window is in scene units, and touches are in pixels. The drags pass through its middle,
    // so that they start on the list and not on something beside it.
    const Vector2 middle = layer.SVGSpaceToScreenSpace((window.tl + window.br) / 2.f) * Drawing::GetSize();
    const Vector2 upwards(0, Drawing::GetSize().y / 6);
    constexpr float kAtEnd = 10;  // scene units by which a drag still moves the list there
    // On a screen 720 pixels high, each drag goes from 120 pixels below the middle to 120 above
    // it, which brings up later rows. The negated reach then drags downwards, back to the first
    // rows.
    for (const Vector2 reach : {upwards, -upwards}) {
      float before = 0;
      // Each direction gets at least one drag, so a list that fits its window is checked too. A
      // drag that moves the offset from 300 to 280 is followed by another; one that moves it from
      // 300 to 295 is the last.
      do {
        before = list.GetScrollOffset().y;
        Drag(middle - reach, middle + reach);
        CheckTexts(layer.GetName());
        Pass(.3);
      } while (std::abs(list.GetScrollOffset().y - before) > kAtEnd);
    }
  }
  void Back() {
    PressBack();
    Pass(1);
  }
  void BackToIsland() {
    // The condition is tested before each press because back on the bare island opens the popup
    // that asks about quitting, as VisitMenus shows. The limit of eight ends the loop when a
    // screen refuses to close; the next See then reports it.
    for (int i = 0; i < 8 && (isPopupShown() || !isOnPage(Page::HUD) || MenuLayerHUDBuildMenu::IsOpen()); i++) Back();
    // A building can still be selected when no page is open, and the next visit should start
    // without its context buttons.
    World().CancelCurrentSelection();
    Pass(.5);
  }
  // Closes other popups until this one appears.
  void AwaitPopup(const char* popup) {
    while (WaitUntil([] { return isPopupShown(); }, 15) && !isPopupShown(popup)) Pass(1), Back();
  }
  // The tap may open the wheel directly. If the page has not come within a second, the building's
  // context button is used. Either way this returns when the wheel is idle, or with a failure
  // after the wait in AwaitWheel.
  void OpenWheel() {
    TapBuilding("PrizeWheel");
    if (!WaitUntil([] { return isOnPage(Page::Casino); }, 1)) PressContextButton("PlaySpinner");
    AwaitWheel(MenuLayerCasino::eIdle);
  }
  // The page is tested first, so the layer is asked for its state only while the wheel is open.
  // Running out of the 45 seconds is a failure that does not stop the tour.
  void AwaitWheel(MenuLayerCasino::State state) {
    EXPECT_TRUE(
        WaitUntil([&] { return isOnPage(Page::Casino) && findLayer<MenuLayerCasino>()->GetState() == state; }, 45));
  }
  // Asks for more than the player owns, which brings up the exchange popup. With 500 coins and 3
  // planks, the cost is 620 coins and 5 planks, so 120 coins and 2 planks are lacking. With an
  // empty list only coins are short.
  void FallShortOfResources(std::initializer_list<const char*> ids) {
    const auto cost = std::make_shared<ResourceBundle>();
    cost->m_Coins = Wallet().Coins() + 120;
    for (const char* id : ids) cost->SetResource(id, Stock(id) + 2);
    Wallet().SpendResources(cost);
  }

  static constexpr std::string_view kPopupPrefix = "MenuLayer";
  // Empty until VisitServiceScreens, so the earlier visits see the game without a store or
  // adverts. Once created, it lives as long as the fixture.
  std::optional<FakeServices> m_services;
  std::vector<std::string> m_shots;
  std::set<std::string> m_faults;  // each is reported once
};

// Must come first, because it starts the game. The load screen is captured without See, directly
// after the start, before Settle lets the game run on.
void LongScreenTour::VisitOpening() {
  ASSERT_TRUE(Start());
  Capture("LoadScreen");
  Settle();
  See(Page::HUD, "new");
  // The first element is spelled out as a pair so that the compiler can deduce the list's type;
  // the second then needs only braces.
  for (const auto& [message, variant] :
       {std::pair("Story1_1:nar", "narrator"), {"TutorialHarvestWood:left", "lesson"}}) {
    MenuLayerMessage::ParseAndQueueMessage(message);
    Pass(8);
    See(Page::HUD, variant);
    // Without this the first message would still be queued when the second is shown, and could
    // appear in its picture.
    MenuLayerMessage::ClearAllMessages();
    Pass(1);
  }
  LoadIdleVillage("MidGame");
}

void LongScreenTour::VisitBuildingScreens() {
  OpenBuildMenu();
  See(Page::HUD, "buildings");
  ReadList<MenuLayerHUDBuildMenu>("Objects_Scroll_NULL");
  Press(MenuLayerHUDBuildMenu::eTabBG2);
  Pass(.5);
  // The finger stays down while the picture is taken, to show what holding a card displays. If the
  // card is not drawn, the corner of the screen is touched instead and the tour goes on.
  Touch(FingerTouch::eBegan, Screen::PositionOf("Card1/ItemImage").value_or(Vector2(0)));
  See(Page::HUD, "decorations");
  // The finger has to be lifted before ReadList, whose drags begin with touches of their own.
  Touch(FingerTouch::eEnded, m_at);
  ReadList<MenuLayerHUDBuildMenu>("Objects_Scroll_NULL");
  BackToIsland();

  const Ref<Building> kitchen = World().FindBuildingByID("Kitchen");
  // Takes 70 of 100 points, for example. Tapping a damaged building leads to the repair page.
  kitchen->ApplyDamage(kitchen->GetMaxHP() * .7f);
  TapBuilding(kitchen);
  See(Page::Repair);
  BackToIsland();
  // Otherwise damaged buildings could show the repair page in later visits instead of their own
  // panels.
  Building::RepairAllBuildings();

  TapBuilding("Bench");
  See(Page::HUD, "context");
  PressContextButton("SellDecor");
  See(Popup::Generic, "sell");
  BackToIsland();

  FallShortOfResources({"Plank", "Rope", "CoconutCake"});
  See(Popup::Exchange);
  BackToIsland();
}

void LongScreenTour::VisitJobScreens() {
  // Sets the stock instead of adding to it, so that the job below does not depend on what the
  // saved village happens to own.
  Wallet().SetResourceAmount("Grass", 10);
  OpenWorkshop();
  See(Page::Crafting);
  DragRecipeToQueue("MakeRope");
  See(Page::Crafting, "running");
  // Opens the popup of the job that was queued above, so that job must still be running.
  Press(MenuLayerHUDCrafting::eQueue0);
  See(Popup::Generic, "job");
  Back();
  ReadList<MenuLayerHUDCrafting>("Recipes");
  BackToIsland();

  OpenHarvestPanel("SunnyField", "Corn");
  Press(MenuLayerHUDHarvest::eTwo);
  See(Page::Harvest);
  BackToIsland();
  FinishExpedition();
  OpenHarvestPanel("BoatHouse", "Expedition");
  Press(MenuLayerHUDHarvest::eFive);
  See(Page::Harvest, "expedition");
  BackToIsland();

  // SendCrew returns the building at which the crew works. Tapping it while they are busy offers
  // the button that speeds the work up.
  TapBuilding(SendCrew("Forest", "Wood", 3));
  See(Page::HUD, "working");
  PressContextButton("SpeedUp");
  See(Popup::SpeedUp);
  BackToIsland();
}

void LongScreenTour::VisitCampScreens() {
  using CampStatus = MenuLayerHUDCampStatus;
  TapBuilding("Shelter1");
  See(Page::CampStatus, "people");
  ReadList<MenuLayerHUDCampStatus>("People_Scroll_NULL");
  Press(CampStatus::eRenamePerson0);
  See(Popup::CharacterName);
  // Closes just the popup. The page beneath has to stay open, since the next press is on one of
  // its tabs.
  Press(MenuLayerNamePopup::eCancel);
  Pass(1);
  Press(CampStatus::eCampTab);
  See(Page::CampStatus, "camp");
  ReadList<MenuLayerHUDCampStatus>("Stats_Scroll_NULL");
  BackToIsland();

  Press(MenuLayerHUD::ePeople);
  See(Page::GetPeople);
  BackToIsland();

  TapBuilding("VillageSign");
  PressContextButton("NameCamp");
  See(Popup::CampName);
  BackToIsland();

  TapBuilding("CampFire");
  See(Page::Quests);
  // The codes of these buttons follow one another, so adding 1 picks the second quest.
  Press(MenuLayerHUDQuestBoard::eDiscard0 + 1);
  See(Popup::Generic, "discard");
  BackToIsland();

  TapBuilding("ToolShed");
  See(Page::ToolShed);
  ReadList<MenuLayerHUDToolShed>("Tools_Null");
  BackToIsland();
}

void LongScreenTour::VisitMenus() {
  Press("Notifications_Button");
  See(Page::HUD, "bell");
  Press("Inbox_Button");
  See(Page::Inbox);
  BackToIsland();

  OpenFromBell(Page::Settings);
  See(Page::Settings);
  Press(MenuLayerHUDSettings::eLanguageSelect);
  See(Page::LanguageSelect);
  // Returns to the settings, where the button for the credits is.
  Back();
  Press(MenuLayerHUDSettings::eCredits);
  Pass(12);
  See(Page::Credits);
  BackToIsland();

  Press(MenuLayerHUD::eCoinStore);
  See(Page::CoinStore);
  BackToIsland();
  // No store exists yet, so the button leads to a plain notice. In VisitServiceScreens the same
  // button opens the shop, which is why that visit must come later.
  Press(MenuLayerHUD::eIAP);
  See(Popup::Generic, "no-store");
  BackToIsland();
  PressBack();
  See(Popup::Generic, "quit");
  BackToIsland();
}

void LongScreenTour::VisitRewards() {
  // One spin lets the wheel turn at once. With none, the page looks different, and
  // VisitServiceScreens captures that as "advert".
  Wallet().SetCasinoSpins(1);
  OpenWheel();
  See(Page::Casino);
  Press(MenuLayerCasino::eSpin);
  AwaitWheel(MenuLayerCasino::eRemovingPrize);
  See(Page::Casino, "prize");
  BackToIsland();

  ResourceBundle find;
  find.m_Coins = 70;
  for (const char* id : {"Rope", "CeremonialDress"}) find.SetResource(id, 2);
  // No call to show the popup follows; it is expected to appear once it has its contents.
  MenuLayerScavengePopup::SetData(find);
  See(Popup::Scavenge);
  BackToIsland();

  // Awards exactly what is missing: if the next level is 60 points away, 60 are given, which gains
  // one level.
  Wallet().AwardXP(Wallet().XpToNextLevel());
  See(Page::LevelUp);
  BackToIsland();
  Pass(30);                  // until the story of the new level has ended
  OpenUpgradePanel("Loom");  // unlocked by the new level
  See(Page::Upgrade);
  Press(MenuLayerHUDUpgrade::eIngredient0);
  See(Popup::Generic, "source");
  BackToIsland();

  WeatherManager::Instance().SetSeasonAutumn();
  Skip(3 * kDay);
  // Other popups may come first after three skipped days, so they are closed until the wanted one
  // shows.
  AwaitPopup(Popup::SeasonChanged);
  See(Popup::SeasonChanged);
  Back();
  Settle();
  Skip(kDay);
  AwaitPopup(Popup::DailyRewards);
  See(Popup::DailyRewards);
  Back();
  Settle();
}

// The late village has long lists and large numbers.
void LongScreenTour::VisitLateVillage() {
  LoadVillage("LateGame");
  See(Page::HUD, "late");
  OpenBuildMenu();
  ReadList<MenuLayerHUDBuildMenu>("Objects_Scroll_NULL");
  BackToIsland();

  Press(MenuLayerHUD::eTaskMenu);
  See(Page::Tasks);
  ReadList<MenuLayerTaskMenu>("Scroll_Null");
  BackToIsland();

  OpenFromBell(Page::Achievements);
  See(Page::Achievements);
  ReadList<MenuLayerHUDAchievements>("Scroll_Null");
  BackToIsland();

  // Selected through the world and not by a tap, so it does not matter where the camera looks or
  // what covers the building.
  World().SelectBuilding(World().FindBuildingByID("CampFire"), true);
  See(Page::Quests, "late");
  ReadList<MenuLayerHUDQuestBoard>("Quests_Null");
  BackToIsland();

  Building::RepairAllBuildings();
  std::set<std::string> kinds;
  // Loops over a copy, because the game keeps running inside the loop and may change its own list.
  for (const Ref<Building>& building : std::vector(World().GetAllBuildings())) {
    // One building of each kind is enough. With three shelters of the same ID, the second and
    // third are skipped.
    if (!kinds.insert(building->GetDatabaseID()).second) continue;
    World().SelectBuilding(building, true);
    Pass(.7);
    CheckTexts(building->GetDatabaseID());
    if (isOnPage(Page::Crafting)) ReadList<MenuLayerHUDCrafting>("Recipes");
    BackToIsland();
  }

  TapBuilding("Store");
  See(Page::StoreHouse);
  ReadList<MenuLayerHUDStoreHouse>("Items");
  Press("Row0/Item1");
  See(Page::StoreHouse, "discard");
  // The popup needs its resource before it is shown.
  findLayer<MenuLayerRecyclePopup>()->SetInventoryResource("Wood");
  showPopup(Popup::Recycle);  // no button opens this popup
  See(Popup::Recycle);
  BackToIsland();
}

// Screens that need a store, adverts, a social network or a rating address, or that look different with them.
void LongScreenTour::VisitServiceScreens() {
  LoadIdleVillage("MidGame");
  // The services and their messages must exist before the restart, so that the game finds them
  // while it starts.
  m_services.emplace();
  m_services->adverts.hasOfferWall = true;
  m_services->social.ReceiveGift("Mara");
  // The second name is long and has a letter outside ASCII, to test both the boxes and the font.
  for (const char* name : {"Tom", "Zoë Featherstonehaugh"}) m_services->social.ReceiveRequest(name);
  ASSERT_TRUE(Restart());
  Settle();
  // Skips single days until the shop has an offer, and gives up after ten.
  for (int day = 0; day < 10 && !Wallet().GetCurrentOffers(); day++) Skip(kDay), Settle();
  Building::RepairAllBuildings();
  See(Page::HUD, "sale");

  Press(MenuLayerHUD::eIAP);
  See(Page::IAP);
  Press(MenuLayerShop::eIap0);
  See(Popup::IAPCrate);
  Press(MenuLayerIAPCratePopup::eCrate);
  Pass(2);
  See(Popup::IAPCrate, "open");
  BackToIsland();

  OpenFromBell(Page::Inbox);
  See(Page::Inbox, "signed-out");
  Press(MenuLayerHUDInbox::eFBLogin);
  See(Page::Inbox, "messages");
  BackToIsland();
  OpenFromBell(Page::Settings);
  See(Page::Settings, "online");
  BackToIsland();

  FallShortOfResources({});
  See(Popup::Exchange, "advert");
  BackToIsland();
  // No real task is running. The first callback does nothing when the task is completed, and the
  // second answers 60 each time, so the popup's remaining time does not run down.
  Wallet().SpeedUpTask([] {}, [] { return 60; }, "SpeedUpExpedition");
  See(Popup::SpeedUp, "advert");
  BackToIsland();
  Wallet().SetCasinoSpins(0);
  OpenWheel();
  See(Page::Casino, "advert");
  BackToIsland();

  Skip(kDay);
  AwaitPopup(Popup::DailyRewards);
  Pass(1);
  Press(MenuLayerDailyRewardsPopup::eClaim);
  See(Popup::DailyRewards, "advert");
  Back();
  Settle();

  SettingsDatabase::Instance().SetSetting("RATE_APP_URL_OTHER", "https://example.org/rate");
  PlayerProfile::Instance().RequestRateApp();
  AwaitPopup(Popup::RateApp);
  // A rating is chosen before the picture is taken; submitting five stars then leads to the
  // invitation.
  Press(MenuLayerRateAppPopup::eStar5);
  See(Popup::RateApp);
  Press(MenuLayerRateAppPopup::eSubmit);
  See(Popup::RateApp, "invitation");
  BackToIsland();

  Wallet().AwardXP(Wallet().XpToNextLevel());
  See(Page::LevelUp, "share");
  // Here closing the page does not leave it but brings its offer of an advert. The tour ends on
  // this view, so nothing returns to the island.
  Press(MenuLayerHUDLevelUp::eClose);
  See(Page::LevelUp, "advert");
}

TEST_P(LongScreenTour, EveryTextIsTranslatedAndStaysInItsBox) {
  // An ASSERT in a helper only leaves that helper. This wrapper also ends the test, since no other
  // visit can work without a running game.
  ASSERT_NO_FATAL_FAILURE(VisitOpening());
  VisitBuildingScreens();
  VisitJobScreens();
  VisitCampScreens();
  VisitMenus();
  VisitRewards();
  VisitLateVillage();
  VisitServiceScreens();
}

// The prefix is left empty, and the function names each run after its language, so a single one
// can be filtered by a name that ends in "/fr" and not by an index.
INSTANTIATE_TEST_SUITE_P(, LongScreenTour, testing::Values("en", "fr", "it", "de", "es", "pt", "tr", "ru", "ar"),
                         [](const auto& language) { return std::string(language.param); });

using LargeAmounts = PanelPlayer;

TEST_F(LargeAmounts, AreNeverBrokenInTheMiddle) {
  // Unlike the tour, this reports a fault again on each screen that shows it.
  const auto check = [&](const std::string& screen) {
    Pass(.6);
    Screenshot("large-" + screen);
    for (const std::string& fault : findTextFaults()) ADD_FAILURE() << screen << ": " << fault;
  };
  LoadIdleVillage("MidGame");
  ReachLevel(19);
  Pass(30);  // until the story of that level has ended
  Wallet().SetCoins(1'234'567);
  for (const std::string& id : Wallet().GetAllResourceIDs())
    if (!SettingsDatabase::Instance().IsItemATool(id)) Wallet().SetResourceAmount(id, 12'345);

  Touch(FingerTouch::eBegan, Screen::PositionOf(ShowCard("StoneWall") + "/ItemImage").value_or(Vector2(0)));
  check("materials");
  Touch(FingerTouch::eEnded, m_at);
  OpenUpgradePanel("Loom");
  check("upgrade");
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  PressBack();
  OpenHarvestPanel("SunnyField", "Corn");
  Press(MenuLayerHUDHarvest::eFive);  // the crew's size decides how much water they need
  check("harvest");
  PressBack();
  OpenWorkshop();
  check("crafting");
  PressBack();
  TapBuilding("Store");
  ASSERT_TRUE(WaitForPage(Page::StoreHouse));
  Press("Row0/Item1");
  check("store");
}

// Checks that findFault detects each kind of fault, so that the tour cannot pass by finding nothing.
using TextFaults = Player;

TEST_F(TextFaults, AreFoundInATextOfTheGame) {
  PressBack();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  // The untouched popup must have no faults, so that the counts below come from the altered text
  // alone.
  EXPECT_EQ(findTextFaults(), std::vector<std::string>());

  auto* text = dynamic_cast<SVGText*>(Screen::Find("Var:Message"));
  ASSERT_TRUE(text);
  // A font that adapts itself could shrink to fit the box and hide the fault. At size 50 the
  // permitted overhang is .6 * 50 = 30, so a box of 220 by 60 accepts text up to 250 by 90. In the
  // box of 100 by 60 the limit is 130, and a fitted text counts as squeezed when its natural width
  // exceeds 130 / .6, about 217.
  text->DisableAutoFontSize(50);
  const struct {
    const char* words;
    SVGTextBoxType type;
    Vector2 box;
    const char* fault;
  } kCases[] = {{"Two words", SVGTextBox_Wrap, {600, 60}, ""},
                {"Two words", SVGTextBox_Wrap, {220, 60}, "is higher than its box"},
                {"Lighthouse", SVGTextBox_Wrap, {200, 200}, "is broken within a word"},
                {"Lighthouse", SVGTextBox_Fit, {100, 60}, "is squeezed"},
                {"Level {0}", SVGTextBox_Wrap, {600, 60}, "has a value that was not filled in"},
                {"Shelter1", SVGTextBox_Wrap, {600, 60}, "shows a tag"},
                {"Get UI_Missing", SVGTextBox_Wrap, {600, 60}, "shows a tag"}};
  for (const auto& one : kCases) {
    text->SetText(one.words);
    text->SetTextBox(one.type, Vector2(0), one.box);
    EXPECT_EQ(findFault(*text), one.fault) << one.words;
    // The first character of an empty string is zero, so cases without a fault expect an empty
    // list. The others expect exactly one entry, which shows that the search of the page finds the
    // text too.
    EXPECT_EQ(findTextFaults().size(), *one.fault ? 1u : 0u) << one.words;
  }
}

}  // namespace
