#include "play/MenuPlayer.h"

#include "economy/Economy.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "play/VisibleTargets.h"
#include "world/Building.h"

using BuildMenu = MenuLayerHUDBuildMenu;

void MenuPlayer::ReachLevel(int level) {
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(level));
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  PressBack();
  Settle();
}

// ---- the context menu ----

bool MenuPlayer::HasContextButton(std::string_view label) {
  const MenuLayerHUDContext* menu = findLayer<MenuLayerHUDContext>();
  return menu->IsFullyOpen() && menu->FindContextButton(label);
}

void MenuPlayer::PressContextButton(std::string_view label) {
  ASSERT_TRUE(WaitUntil([&] { return HasContextButton(label); })) << "The context menu does not offer " << label;
  Press(std::string(findLayer<MenuLayerHUDContext>()->FindContextButton(label)->GetName()) + "Image");
}

// ---- the build menu ----

void MenuPlayer::OpenBuildMenu() {
  if (!BuildMenu::IsOpen()) {
    Pass(.3);  // a tray that is still closing ignores the button
    Press(BuildMenu::eOpen);
  }
  ASSERT_TRUE(BuildMenu::IsOpen());
  Pass(.5);
}

std::string MenuPlayer::ShowCard(const std::string& databaseId) {
  OpenBuildMenu();
  BuildMenu& menu = *BuildMenu::GetInstance();
  const int tab = menu.FindTab(databaseId);
  if (tab != menu.GetCurrentCategory()) Press(tab == BuildMenu::eBuildings ? BuildMenu::eTabBG1 : BuildMenu::eTabBG2);

  constexpr int kDragsThroughList = 12;
  const Vector2 middle = Screen::PositionOf("BuildMenuBackground").value_or(Vector2(0));
  const Vector2 reach(0, Drawing::GetSize().y / 5);
  for (int drags = 0; drags < 2 * kDragsThroughList; drags++) {
    if (std::string card = VisibleTargets::FindCard(databaseId); !card.empty()) return card;
    const float direction = drags < kDragsThroughList ? 1 : -1;
    Drag(middle - direction * reach, middle + direction * reach);
    Pass(.5);
  }
  ADD_FAILURE() << "The build menu has no card for " << databaseId;
  return "";
}

Ref<Building> MenuPlayer::TakeOutCard(const std::string& databaseId) {
  const auto start = Screen::PositionOf(ShowCard(databaseId) + "/ItemImage");
  if (!start) return {};
  Touch(FingerTouch::eBegan, *start);
  Slide({Drawing::GetSize().x * .7f, start->y});
  const Ref<Building> building = World().GetDraggingBuilding();
  EXPECT_TRUE(building) << "The card of " << databaseId << " cannot be dragged out";
  return building;
}

void MenuPlayer::SlideTo(Vector3 position) {
  Slide(OnScreen(position));
  Touch(FingerTouch::eMoved, OnScreen(position));  // the camera has scrolled if the finger came near an edge
}

Ref<Building> MenuPlayer::DragCardTo(const std::string& databaseId, Vector3 position) {
  const Ref<Building> building = TakeOutCard(databaseId);
  SlideTo(position);
  Pass(.1);
  Touch(FingerTouch::eEnded, m_at);
  Pass(.1);
  return building;
}

Ref<Building> MenuPlayer::PlaceBuilding(const std::string& databaseId) {
  return DragCardTo(databaseId, FindFreeGround());
}

Vector3 MenuPlayer::FindFreeGround(Vector2 gridSize) {
  const std::optional<Vector3> ground = VisibleTargets::FindFreeGround(gridSize);
  EXPECT_TRUE(ground) << "There is no free ground in sight";
  return ground.value_or(Vector3(0));
}

void MenuPlayer::BuildCampFire() {
  Economy::Instance().SetResourceAmount("Wood", 20);
  const Ref<Building> fire = PlaceBuilding("CampFire");
  ASSERT_TRUE(fire && WaitUntil([&] { return fire->HasHarvestAction(); }, 120));
  Tap(OnScreen(fire->GetPosition()));
  ASSERT_EQ(fire->GetBuildState(), Building::eBuildState_Idle);
  Pass(3);
  PressBack();
  Settle();
}

void MenuPlayer::OpenUpgradePanel(const std::string& databaseId) {
  Press(ShowCard(databaseId) + "/UpgradeButton_NULL");
  ASSERT_TRUE(WaitForPage(Page::Upgrade));
}

// ---- the bell ----

void MenuPlayer::OpenFromBell(std::string_view page) {
  Press("Notifications_Button");
  Press(std::string(page) + "_Button");
  ASSERT_TRUE(WaitForPage(page));
}
