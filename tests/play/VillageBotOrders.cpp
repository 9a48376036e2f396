// How VillageBot carries out each kind of order.
#include <algorithm>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "hud/panels/MenuOptionStoreRow.h"
#include "play/Screen.h"
#include "play/VillageBot.h"
#include "play/VisibleTargets.h"
#include "quests/types/QuestType.h"
#include "screens/MenuLayerGetPeople.h"
#include "screens/Pages.h"
#include "screens/wheel/MenuLayerCasino.h"
#include "villagers/jobs/CraftingBuilding.h"

namespace {

GameWorld& world() { return *GameWorld::GetInstance(); }
Vector2 screenSize() { return Drawing::GetSize(); }

// Gives the position of the first match, or nothing when the value is absent. The projection picks
// the field to compare, so recipes can be searched by their m_Id.
template <class List, class Value, class Projection = std::identity>
std::optional<int> indexOf(const List& list, const Value& value, Projection projection = {}) {
  const auto found = std::ranges::find(list, value, projection);
  return found == list.end() ? std::nullopt : std::optional(int(found - list.begin()));
}

}  // namespace

// Most kinds open the page they need themselves, but Claim expects the quest board to be open
// already, so the page is opened here first. A kind without a case falls through to false, which
// means that the order did not come about.
bool VillageBot::CarryOut(const Order& order) {
  const Ref<Building>& building = order.building;
  switch (order.kind) {
    case Order::eClaim:
      return OpenPage(building, Page::Quests) && Claim(order.id);
    case Order::eRepair:
      return Repair(building);
    case Order::eBuild:
      return Build(order.id);
    case Order::eUpgrade:
      return Upgrade(building);
    case Order::eHire:
      return Hire(building);
    case Order::eHarvest:
      // The amount counts from one and the choice from zero: an order for 2 passes 1, and SendCrew
      // then presses eOne + 1.
      return SendCrew(building, order.id, order.amount - 1);
    case Order::eCraft:
      return Craft(building, order.id);
    case Order::eSearch:
      return StartJob(building, "Scavenge");
    case Order::eClear:
      return StartJob(building, "Remove");
    case Order::eSail:
      return SendCrew(building, "Expedition", 0);
    case Order::eDiscard:
      return Discard(building, order.id, order.amount);
  }
  return false;
}

// Needs the quest board on the screen, because the layer is used without a check.
bool VillageBot::Claim(const std::string& wishId) {
  using Board = MenuLayerHUDQuestBoard;
  Board& board = *findLayer<Board>();
  // The row found below decides which button is pressed, so the search first gives cards that are
  // about to be removed time to leave the list.
  const auto isSettled = [&] {
    return board.IsFullyOpen() && std::ranges::none_of(Board::GetSortedQuests(), &Board::Card::m_ToBeRemoved);
  };
  WaitFor(isSettled, 100);
  const auto row =
      indexOf(Board::GetSortedQuests(), wishId, [](const auto& card) { return card->m_QuestData->Data().m_Id; });
  if (!row) return false;
  // Holds the card itself instead of asking for the row again, so that the last condition still
  // concerns this quest when the list changes.
  const auto card = Board::GetSortedQuests()[size_t(*row)];
  const int button = Board::eClaim0 + *row;
  return ScrollTo(board, "Quests_Null", *row, [&] { return Screen::FindButton(button).has_value(); }) &&
         PressUntil(button, [&] { return card->m_ToBeRemoved; });
}

// Most buildings offer their repair when they are selected; the context menu has it in any case.
bool VillageBot::Repair(const Ref<Building>& building) {
  // A building that needs no repair counts as done without a touch. After Choose, either the
  // repair page is open or the repair has already come about, and both let the order go on.
  const auto isRepaired = [&] { return !building->ShouldShowRepairOption(); };
  return isRepaired() || (Choose(building, "Repair", [&] { return isOnPage(Page::Repair) || isRepaired(); }) &&
                          PressUntil(MenuLayerHUDRepair::eStartRepair, isRepaired));
}

// Opens the build menu, switches to the tab that holds the building and scrolls to its card. The
// name comes from FindCard at the end, so a card that did not come well into sight gives "".
std::string VillageBot::ShowCard(const std::string& buildingId) {
  using Menu = MenuLayerHUDBuildMenu;
  Menu& menu = *Menu::GetInstance();
  if (!PressUntil(Menu::eOpen, Menu::IsOpen)) return "";
  Rest(.5);
  const int tab = menu.FindTab(buildingId);
  PressUntil(tab == Menu::eBuildings ? Menu::eTabBG1 : Menu::eTabBG2, [&] { return menu.GetCurrentCategory() == tab; });
  Rest(.5);
  // The index refers to the current category only, so the tab has to be switched before this
  // search.
  if (const auto index = indexOf(Menu::GetCurrentCategoryData(), buildingId))
    ScrollTo(menu, "Objects_Scroll_NULL", *index, [&] { return !VisibleTargets::FindCard(buildingId).empty(); });
  Rest(.5);
  return VisibleTargets::FindCard(buildingId);
}

// Leaves a path around the building, so that it hides no other.
bool VillageBot::Build(const std::string& buildingId) {
  // The search for a site goes at most this many cells from the campfire in each direction.
  constexpr int kWholeIsland = 55;  // cells
  const Vector3 camp = world().FindBuildingByID("CampFire")->GetPosition();
  std::optional<Vector3> site;
  // The first pass asks for two more cells each way and the second for the bare size: a building
  // of 3 by 3 looks for 5 by 5, then settles for 3 by 3. A site from the first pass is kept.
  for (const float path : {2.f, 0.f})
    if (!site)
      site = VisibleTargets::FindFreeGround(VisibleTargets::GetGridSize(buildingId) + path, camp, kWholeIsland);
  if (!site || !ReturnToIsland()) return false;
  // The island is moved before the menu opens, so that the site is near the middle of the screen
  // when the card is dropped on it.
  BringIntoView(*site, .1f);
  const auto card = Screen::PositionOf(ShowCard(buildingId) + "/ItemImage");
  if (!card) return false;
  DragCard(*card, *site);
  Rest(.5);
  // Finding the building is not enough, as it must also have been placed.
  const Building* building = world().FindBuildingByID(buildingId);
  return building && building->HasBeenPlaced();
}

// Upgrades start from the building's card in the build menu, not from its context menu. The order
// has succeeded once the building enters its upgrade state, long before the work is done.
bool VillageBot::Upgrade(const Ref<Building>& building) {
  if (!ReturnToIsland()) return false;
  const std::string button = ShowCard(building->GetDatabaseID()) + "/UpgradeButton_NULL";
  return TapUntil([&] { return Screen::PositionOf(button); }, [] { return isOnPage(Page::Upgrade); }) &&
         PressUntil(MenuLayerHUDUpgrade::eUpgrade, [&] { return building->IsInBuildOrUpgradeState(); });
}

bool VillageBot::Hire(const Ref<Building>& shelter) {
  const PeopleManager& people = world().GetPeopleManager();
  // Noted before buying, so that only a real newcomer counts as success.
  const int population = people.GetPopulationCount();
  return OpenPage(shelter, Page::CampStatus, "People") &&
         PressUntil(MenuLayerHUDCampStatus::eAddSettler, [] { return isOnPage(Page::GetPeople); }) &&
         PressUntil(MenuLayerGetPeople::eBuy, [&] { return people.GetPopulationCount() > population; });
}

// The choice is added to the panel's first button, so 0 presses eOne. Harvest is pressed only
// after somebody has been selected.
bool VillageBot::SendCrew(const Ref<Building>& building, const std::string& option, int choice) {
  using Panel = MenuLayerHUDHarvest;
  return OpenPage(building, Page::Harvest, option) &&
         PressUntil(Panel::eOne + choice, [] { return findLayer<Panel>()->GetPeopleSelected() > 0; }) &&
         PressUntil(Panel::eHarvest, [&] { return building->HasInProgressAction(); });
}

// Scrolls to the recipe, then drags its icon onto the queue. It succeeds when the workshop has
// more tasks than before the drag.
bool VillageBot::Craft(const Ref<Building>& workshop, const std::string& recipeId) {
  using Panel = MenuLayerHUDCrafting;
  if (!OpenPage(workshop, Page::Crafting)) return false;
  Panel& panel = *findLayer<Panel>();
  const auto index = indexOf(Panel::GetRecipes(), recipeId, &CraftingData::m_Id);
  if (!index) return false;
  const MenuScrollPanel& list = *panel.FindScrollPanel("Recipes");
  // The list reuses its few rows for all recipes. With 5 rows, recipe 7 appears in slot 7 % 5 = 2,
  // which also serves recipe 2.
  const int slot = *index % list.GetNumMenuOptions();
  const MenuOption& row = *list.GetMenuOption(slot);
  WaitFor([&] { return panel.IsFullyOpen(); }, 100);
  // The slot alone does not prove that the right recipe is shown, so its virtual index must match
  // as well as its place inside the window.
  const auto isInSight = [&] {
    return list.GetVirtualIndex(slot) == *index && row.ClipBoxOK(Vector2(row.GetEntity()->GetWorldPosition()));
  };
  if (!ScrollTo(panel, "Recipes", *index, isInSight)) return false;
  const auto icon = Screen::PositionOf(row.GetName() + "/RecipeIcon");
  if (!icon) return false;

  const auto& tasks = static_cast<CraftingBuilding*>(workshop.Get())->GetCraftingTasks();
  const size_t queued = tasks.size();
  // The finger stays down while the queue comes to rest, and is lifted even if it never does, so
  // that no touch is left over for the next order.
  Touch(FingerTouch::eBegan, *icon);
  if (const auto queue = WaitUntilStill([] { return Screen::PositionOf("Queue"); })) Slide(*queue, 3);
  Touch(FingerTouch::eEnded, m_at);
  return WaitFor([&] { return tasks.size() > queued; }, 10);
}

bool VillageBot::StartJob(const Ref<Building>& building, const std::string& option) {
  // Clearing can make the building disappear, which counts as success. That test comes first, so
  // an empty reference is never followed.
  return Choose(building, option, [&] { return !building || building->HasInProgressAction(); });
}

// Opens no page itself: the wheel must already be showing. The three states have to be seen in
// this order, with far more frames allowed for the turning wheel.
bool VillageBot::Spin() {
  using Wheel = MenuLayerCasino;
  // The inner function keeps its own copy of the state, because it is called after the outer one
  // has returned.
  const auto isIn = [](Wheel::State state) { return [state] { return findLayer<Wheel>()->GetState() == state; }; };
  return WaitFor(isIn(Wheel::eIdle), 200) && PressUntil(Wheel::eSpin, isIn(Wheel::eSpinning)) &&
         WaitFor(isIn(Wheel::eRevealingPrize), 1200);
}

bool VillageBot::Discard(const Ref<Building>& store, const std::string& resource, int amount) {
  using Panel = MenuLayerHUDStoreHouse;
  if (!OpenPage(store, Page::StoreHouse)) return false;
  Panel& panel = *findLayer<Panel>();
  WaitFor([&] { return panel.IsFullyOpen(); }, 60);
  const auto index = indexOf(Panel::GetReourcesStored(), resource);
  if (!index) return false;
  // Several items share a row and the list scrolls by rows: with 4 to a row, item 9 would be in
  // row 2.
  const int row = *index / MenuOptionStoreRow::ITEMS_PER_ROW;
  const MenuScrollPanel& list = *panel.FindScrollPanel("Items");
  // Looked up anew on each call, because the card moves with the list. The card's centre must lie
  // inside the window of the list, and is then turned from a share of the screen into a screen
  // position.
  const auto findCell = [&]() -> std::optional<Vector2> {
    SVGEntity* card = panel.GetResourceCard(resource);
    const Vector2 centre = card ? (card->GetBounds().tl + card->GetBounds().br) / 2.f : Vector2(0);
    if (!card || !list.GetMenuOption(0)->ClipBoxOK(centre)) return std::nullopt;
    return panel.SVGSpaceToScreenSpace(centre) * screenSize();
  };
  if (!ScrollTo(panel, "Items", row, [&] { return findCell().has_value(); }) ||
      !TapUntil(findCell, [&] { return panel.IsShowingRecyclePopout(); }))
    return false;
  Rest(.5);
  const auto plus = Screen::PositionOf("ButtonPlus_NULL");
  // The count is taken to stand at 1 when the popout opens, so an amount of 4 needs three taps and
  // an amount of 1 none.
  for (int count = 1; plus && count < amount; count++) {
    QuickTap(*plus);
    NextFrame();  // or the next tap counts as holding the button
  }
  Rest(.1);
  // Any drop below this stock after confirming counts as success, whatever the amount.
  const int stock = Economy::Instance().GetResourceAmount(resource);
  return PressUntil(Panel::eRecycleConfirm, [&] { return Economy::Instance().GetResourceAmount(resource) < stock; });
}
