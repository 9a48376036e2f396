/*
 * Drives the camp status panel as a player would, by touches and keys on the EarlyGame village,
 * then compares the screen with the villagers and buildings behind it. The panel is reached from
 * the shelter, from the campfire or through the people list, and a damaged shelter puts the repair
 * question in between. From its rows the name popup changes names and looks, which have to survive
 * a confirm, a restart or a new language, and to be dropped otherwise. Villagers are looked up by
 * list index, and some random remarks depend on a seed set just before the panel opens.
 */
#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/PeopleManager.h"
#include "hud/MenuLayerHUD.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "play/MenuPlayer.h"
#include "quests/QuestManager.h"
#include "screens/MenuLayerGetPeople.h"
#include "screens/popups/MenuLayerNamePopup.h"
#include "villagers/characters/AICharacter.h"
#include "world/VillageSign.h"

namespace {

using Panel = MenuLayerHUDCampStatus;
using NamePopup = MenuLayerNamePopup;

class CampStatusPanel : public MenuPlayer {
 protected:
  void SetUp() override {
    MenuPlayer::SetUp();
    LoadVillage("EarlyGame");
  }
  // A failed assertion leaves only this helper, so the calling test still goes on to its next
  // step.
  void OpenPeopleTab() {
    TapBuilding("Shelter1");
    ASSERT_TRUE(WaitForPage(Page::CampStatus));
  }
  // The window has to be on the screen, since its position is read without a check. Each drag
  // moves the finger 200 up, so six of them scroll by about 1200, and the pause lets the list
  // settle.
  void ScrollToEnd(std::string_view window) {
    const Vector2 middle = *Screen::PositionOf(window);
    for (int i = 0; i < 6; i++) Drag(middle - Vector2(0, 100), middle + Vector2(0, 100));
    Pass(2);
  }
  // Needs the name popup to be open. Fifteen backspaces empty even the longest camp name.
  void Retype(const std::string& text) {
    Press(NamePopup::eOpenKeyboard);
    for (int i = 0; i < 15; i++) PressKey("Backspace");
    Input::TypeText(text);
    Pass(.1);
  }
  // Looks the villager up anew at each call, so it still works after a restart has replaced the
  // people.
  static PeopleManager::Person& Villager(size_t index) { return *World().GetPeopleManager().GetAllPeople()[index]; }
};

TEST_F(CampStatusPanel, SwitchesTabsAndReopensWithItsWellbeingCard) {
  OpenPeopleTab();
  Screenshot("camp-people");
  EXPECT_EQ(Screen::Read("Person1/Name"), Villager(1).Name());
  EXPECT_FALSE(Screen::Shows("VAR_Wellbeing"));
  Press(Panel::eCampTab);
  Pass(.5);
  Screenshot("camp-stats");
  ScrollToEnd("Stats_ScrollArea");
  Screenshot("camp-stats-end");
  EXPECT_TRUE(Screen::Says(phrase("StatName_WeatherEventComplete")));
  Press(Panel::ePeopleTab);
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));

  // The people tab was the last one in use, yet from the campfire the wellbeing value has to show
  // without a press on a tab.
  TapBuilding("CampFire");
  PressContextButton("CampStatus");
  ASSERT_TRUE(WaitForPage(Page::CampStatus));
  EXPECT_TRUE(Screen::Read("VAR_Wellbeing").ends_with("%"));
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(CampStatusPanel, KeepsAStoryLineThatIsToldOnlyOnceInTheList) {
  const std::string line = '"' + phrase("MSG_Story_2") + '"';
  Random::Seed(2);  // with which a villager tells it at the first visit
  OpenPeopleTab();
  ASSERT_TRUE(QuestManager::Instance().HasMessageBeenSeen("MSG_Story_2"));
  // The row with the line may be in view before or after the scroll, so the first look has to be
  // taken now.
  const bool isAtTop = Screen::Says(line);
  ScrollToEnd("People_ScrollArea");
  EXPECT_TRUE(isAtTop || Screen::Says(line));
}

TEST_F(CampStatusPanel, ShowsTheFireBesideItsTabHoweverFarTheShelterIs) {
  OpenPeopleTab();
  World().FindBuildingByID("Shelter1")->GetObject().SetPosition({-20, 3.7f, 8});
  Press(Panel::eCampTab);
  Pass(5);
  Screenshot("camp-far-shelter");
  // Dividing by the drawing size gives shares of the screen: at 1600 by 900, a fire at (400, 450)
  // is at (.25, .5).
  const Vector2 fire = OnScreen(World().FindBuildingByID("CampFire")->GetPosition()) / Drawing::GetSize();
  EXPECT_LT(glm::distance(fire, Vector2(.25f, .5f)), .08f);
}

// The question covers the panel while that still slides in. A player who refuses wants the panel.
TEST_F(CampStatusPanel, OpensAfterTheRepairOfItsBuildingWasRefused) {
  const Ref<Building> shelter = World().FindBuildingByID("Shelter1");
  // Without this damage no repair question would come between the people list and the panel.
  shelter->ApplyDamage(shelter->GetMaxHP() / 2);
  Press(MenuLayerHUD::ePeople);
  ASSERT_TRUE(WaitForPage(Page::GetPeople));
  Random::Seed(2);  // with which the first villagers in the list have something to say
  Press(MenuLayerGetPeople::eExit);
  ASSERT_TRUE(WaitForPage(Page::Repair));
  EXPECT_FALSE(QuestManager::Instance().HasMessageBeenSeen("MSG_Story_2")) << "told behind the question";
  Press(MenuLayerHUDRepair::eExit);
  ASSERT_TRUE(WaitForPage(Page::CampStatus));
  EXPECT_EQ(Screen::Read("Person1/Name"), Villager(1).Name());
  EXPECT_EQ(World().GetSelectedBuilding(), shelter);
}

TEST_F(CampStatusPanel, FollowsAndRenamesTheVillagerOfARecycledRow) {
  OpenPeopleTab();
  ScrollToEnd("People_ScrollArea");
  Screenshot("camp-people-end");
  // Six row widgets are reused while the list scrolls, so villager 8 appears in row 8 % 6 = 2 and
  // is reached by that row's buttons.
  constexpr int kLast = 8, kSlot = kLast % 6;
  Press(Panel::eFollowPerson0 + kSlot);
  EXPECT_EQ(findLayer<Panel>()->GetCurrentFollowCharacter(), Villager(kLast).GetAICharacter());

  Press(Panel::eRenamePerson0 + kSlot);
  ASSERT_TRUE(WaitForPopup(Popup::CharacterName));
  // A copy is needed because the look changes on the villager before the confirm. Space switches
  // looks while the keyboard is closed, so this loop has to run before Retype opens it.
  const std::string oldLook = Villager(kLast).m_CharacterAssetID;
  while (Villager(kLast).m_CharacterAssetID == oldLook) PressKey("Space");
  Retype("\u0632\u064A\u0646\u0629");
  EXPECT_LT(Screen::PositionOf("Caret")->x, Screen::PositionOf("Var:Text")->x) << "Arabic is written to the left";
  // The island is left out and the rest is cut to 12 characters, "Zoë von Über". The backspace
  // then takes the r.
  Retype("Zoë 🏝️von Überall");
  PressKey("Backspace");
  Screenshot("name-villager");
  Press(NamePopup::eConfirm);
  ASSERT_TRUE(WaitForPage(Page::CampStatus));
  EXPECT_EQ(Villager(kLast).Name(), "Zoë von Übe");
  EXPECT_NE(Villager(kLast).m_CharacterAssetID, oldLook);
  EXPECT_TRUE(Screen::Says("Zoë von Übe"));
  EXPECT_FALSE(Input::GetTextEntry().isOpen);
}

TEST_F(CampStatusPanel, AnUnconfirmedNameAndLookAreDroppedOnEveryWayOut) {
  OpenPeopleTab();
  const std::string name = Villager(0).Name(), look = Villager(0).m_CharacterAssetID;
  const std::function<void()> waysOut[] = {[&] { Press(NamePopup::eCancel); },
                                           [&] { PressBack(), PressBack(); },  // the first closes the keyboard
                                           [&] { startPage(Page::HUD); }};
  // Each round needs the rename button of the open panel, so the way out that leaves for the HUD
  // has to come last.
  for (const auto& leave : waysOut) {
    Press(Panel::eRenamePerson0);
    ASSERT_TRUE(WaitForPopup(Popup::CharacterName));
    while (Villager(0).m_CharacterAssetID == look) PressKey("Space");
    // With the keyboard open, a space belongs to the text and must leave this look alone.
    const std::string tried = Villager(0).m_CharacterAssetID;
    Retype("Nobody");
    PressKey("Space");
    EXPECT_EQ(Villager(0).m_CharacterAssetID, tried) << "a space in the name changed the look";
    leave();
    Pass(1);
    EXPECT_FALSE(isPopupShown());
    EXPECT_FALSE(Input::GetTextEntry().isOpen);
    EXPECT_EQ(Villager(0).Name(), name);
    EXPECT_EQ(Villager(0).m_CharacterAssetID, look);
  }
}

TEST_F(CampStatusPanel, OnlyTypedNamesStayWhenTheLanguageChanges) {
  constexpr int kNewLook = 0, kTyped = 1;
  const std::string number = std::to_string(Villager(kNewLook).m_AutoNameId);
  ASSERT_EQ(Villager(kNewLook).Name(), "Villager " + number);
  OpenPeopleTab();
  for (const int villager : {kNewLook, kTyped}) {
    const std::string look = Villager(villager).m_CharacterAssetID;
    Press(Panel::eRenamePerson0 + villager);
    ASSERT_TRUE(WaitForPopup(Popup::CharacterName));
    while (Villager(villager).m_CharacterAssetID == look) PressKey("Space");
    // The other villager is confirmed with a new look but no typing, which must not turn the
    // automatic name into a typed one.
    if (villager == kTyped) Retype("Villager Ada");
    Press(NamePopup::eConfirm);
    ASSERT_TRUE(WaitForPage(Page::CampStatus));
    EXPECT_NE(Villager(villager).m_CharacterAssetID, look);
  }

  // An automatic name follows the language at once, and the restart below shows that the save
  // keeps it automatic.
  PlayerProfile::Instance().SetLangauge(PlayerProfile::eGerman);
  EXPECT_EQ(Villager(kNewLook).Name(), "Bewohner " + number);
  ASSERT_TRUE(Restart());
  Settle();
  EXPECT_EQ(Villager(kNewLook).Name(), "Bewohner " + number);
  EXPECT_EQ(Villager(kTyped).Name(), "Villager Ada");

  Json record = Json::Object();
  // An English or Russian automatic name with the villager's number is recognised on loading and
  // shown in German.
  for (const std::string& name : {"Villager " + number, "\u0416\u0438\u0442\u0435\u043B\u044C " + number}) {
    Villager(kNewLook).DeSerialize(record.Set("CharName", name));  // older saves contain automatic names
    EXPECT_EQ(Villager(kNewLook).Name(), "Bewohner " + number);
  }
}

TEST_F(CampStatusPanel, TheCampsNameIsWrittenInUpperCaseNeverBlankAndKept) {
  // The sign is looked up at each call because the restart replaces the village.
  const auto campName = [] { return dynamic_cast<VillageSign&>(*World().FindBuildingByID("VillageSign")).Name(); };
  const std::string oldName = campName();
  TapBuilding("VillageSign");
  PressContextButton("NameCamp");
  ASSERT_TRUE(WaitForPopup(Popup::CampName));
  // Blanks alone are refused, and the old name returns to the text field.
  Retype("   ");
  PressKey("Return");
  EXPECT_EQ(Screen::Read("Var:Text"), oldName);

  // The camp's name holds 15 characters, so the cut comes right after the 5 and drops the comma
  // and "Meer".
  Retype("Möwe и чайка №5, Meer");
  Screenshot("name-camp");
  Press(NamePopup::eConfirm);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  Screenshot("name-camp-sign");
  ASSERT_TRUE(Restart());
  EXPECT_EQ(campName(), "MÖWE И ЧАЙКА №5");
}

}  // namespace
