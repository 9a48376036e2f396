#include "play/VillageBot.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/Screen.h"
#include "screens/Pages.h"
#include "world/Building.h"
#include "world/Store.h"

namespace {

constexpr float kClearOfHud = .3f;  // screens from the middle
constexpr float kStill = 4;         // pixels a frame

GameWorld& world() { return *GameWorld::GetInstance(); }
Vector2 screenSize() { return Drawing::GetSize(); }

bool isNearMiddle(Vector2 position, float margin) {
  const Vector2 offset = glm::abs(position / screenSize() - .5f);
  return std::max(offset.x, offset.y) < margin;
}

// One that has faded in completely: a tap goes through a bubble that is fading out.
std::optional<Vector2> findBubble() {
  SVGEntity* bubbles = Screen::Find("HarvestItems/Anchor");
  for (SVGEntity* bubble = bubbles ? bubbles->FirstChild() : nullptr; bubble; bubble = bubble->NextSibling()) {
    if (!bubble->IsVisible() || bubble->GetOpacity() < 1) continue;
    const auto position = Screen::PositionOf(std::string(bubble->GetName()) + "/Button");
    if (position && isNearMiddle(*position, kClearOfHud + .08f)) return position;
  }
  return std::nullopt;
}

// Where something waits to be collected.
std::vector<Vector3> findReadyPlaces() {
  std::vector<Vector3> places;
  const bool hasSpace = !Economy::Instance().IsStoreFull();
  for (const Ref<Building>& building : world().GetAllBuildings())
    if (building->HasHarvestAction() && !building->IsDestroyed() && (hasSpace || building->HasFinishedAction()))
      places.push_back(building->GetPosition());
  if (const Store* store = Store::GetInstance(); hasSpace && !store->GetPendingResources().IsEmpty())
    places.push_back(store->GetPosition());
  return places;
}

// The points of a building's body that nothing else on the island hides.
std::vector<Vector2> findTapPoints(const Building& building) {
  std::vector<Vector2> points;
  const Vector3 reach(building.GetGridSize().x * .35f, 0, building.GetGridSize().y * .35f);
  for (const float height : {.3f, 1.5f})
    for (const Vector3 side : {Vector3(0), {1, 0, -1}, {-1, 0, -1}, {1, 0, 1}, {-1, 0, 1}}) {
      const Vector2 point = InputDriver::OnScreen(building.GetPosition() + side * reach + Vector3(0, height, 0));
      if (InputDriver::Eye().RayCastPick(point) == &building) points.push_back(point);
    }
  return points;
}

}  // namespace

// ---- a visit ----

bool VillageBot::PayVisit() {
  // After a short absence the carriers have reached the store, which saves watching them walk.
  for (int absences = 0; absences < 2; absences++) {
    Rest(.1);
    Clock::Advance(40);
  }
  Rest(.1);
  if (!ReturnToIsland()) return false;
  ZoomOut();

  std::set<std::string> failed;  // not tried again during this visit
  for (int rounds = 0; rounds < 4; rounds++) {
    CollectAll();
    if (!ReturnToIsland()) return false;
    bool needsNewPlan = false;
    for (const Order& order : BotPlanner::Plan()) {
      const std::string description = order.Describe();
      if (failed.contains(description)) continue;
      Announce(description);
      if (CarryOut(order)) {
        m_done[order.kind]++;
        needsNewPlan |= order.kind == Order::eDiscard || order.kind == Order::eHire;
      } else {
        Announce("fail to " + description);
        failed.insert(description);
        m_failed++;
      }
    }
    if (!needsNewPlan) break;
  }
  return ReturnToIsland();
}

int VillageBot::CountOrders() const { return std::accumulate(m_done.begin(), m_done.end(), 0); }

// Deals with whatever the screen shows until only the island and the HUD are left.
bool VillageBot::ReturnToIsland() {
  for (int steps = 0; steps < 4000; steps++) {
    if (!FollowScreen()) {
      if (MenuLayerHUDBuildMenu::IsOpen())
        PressKey("Escape");
      else if (world().GetDraggingBuilding())  // dropped on invalid ground; a tap elsewhere cancels it
        Tap(screenSize() * Vector2(.5f, .97f));
      else
        return true;
    }
    Rest(.05);
  }
  return false;
}

// Accepts a repair, a free spin and the upgrade that a lesson insists on, and leaves every other panel.
bool VillageBot::UsePage() {
  // A lesson that comes late opens the quest board and needs a moment until it points at something there.
  if (isOnPage(Page::HUD) || isOnPage(Page::LevelUp) || isOnPage(Page::Quests) ||
      !QuestManager::Instance().IsTutorialComplete())
    return TutorialBot::UsePage();
  const std::string page = currentPage();
  const auto hasLeft = [&] { return !isOnPage(page) || isChangingPage(); };
  if (page == Page::Repair && world().GetPeopleManager().GetAvailablePeopleCount() > 0 &&
      PressUntil(MenuLayerHUDRepair::eStartRepair, hasLeft))
    return true;
  if (page == Page::Upgrade && findLayer<MenuLayerHUDUpgrade>()->HasMenuActionWhitelist() &&
      PressUntil(MenuLayerHUDUpgrade::eUpgrade, hasLeft))
    return true;
  if (page == Page::Casino && Economy::Instance().CasinoSpins() > 0 && Spin()) m_spins++;
  PressKey("Escape");
  return true;
}

void VillageBot::ZoomOut() {
  constexpr float kWideEnough = 40;  // units of ground across the screen
  const auto groundAt = [](float x) { return world().GetTerrainPosUnderTouch(screenSize() * Vector2(x, .5f)); };
  if (glm::distance(groundAt(.45f), groundAt(.55f)) * 10 > kWideEnough) return;
  MoveTwoFingers(screenSize() / 2.f, 10,
                 [](float progress) { return Vector2(screenSize().x * lerp(.25f, .05f, progress), 0); });
  Rest(.5);
}

// The camera stays with a selected building, and its context menu hides bubbles and takes taps.
void VillageBot::Deselect() {
  if (world().GetSelectedBuilding()) Swipe(screenSize() * Vector2(.7f, .25f), screenSize() * Vector2(.7f, .26f));
}

void VillageBot::CollectAll() {
  for (int taps = 0, misses = 0; taps < 60 && misses < 4 && ReturnToIsland(); taps++) {
    const std::vector<Vector3> places = findReadyPlaces();
    if (places.empty()) return;
    Deselect();
    if (!findBubble() || taps % 4 == 3) BringIntoView(places[size_t(misses) % places.size()], kClearOfHud / 2);
    std::optional<Vector2> bubble;
    if (WaitFor([&] { return (bubble = findBubble()).has_value(); }, 20)) {
      Announce("collect");
      QuickTap(*bubble);
      NextFrame();
    } else {
      Announce("find nothing to collect");
      misses++;
    }
  }
}

// ---- steps of an order ----

bool VillageBot::Select(const Ref<Building>& building) {
  for (size_t tries = 0; tries < 8 && ReturnToIsland() && building; tries++) {
    Deselect();
    BringIntoView(building->GetPosition(), tries == 0 ? kClearOfHud : kClearOfHud / 2);
    if (!building) break;
    const std::vector<Vector2> points = findTapPoints(*building);
    if (!points.empty()) QuickTap(points[tries % points.size()]);
    if (WaitFor([&] { return world().GetSelectedBuilding() == building; }, 2)) return bool(building);
    Announce("miss the building");
    if ((points.empty() || tries % 3 == 2) && ReturnToIsland()) Twist();
  }
  return false;
}

bool VillageBot::Choose(const Ref<Building>& building, const std::string& option, const Condition& isDone) {
  const auto findOption = [&]() -> std::optional<Vector2> {
    const MenuLayerHUDContext& menu = *findLayer<MenuLayerHUDContext>();
    const SVGEntity* button = menu.IsFullyOpen() && !option.empty() ? menu.FindContextButton(option) : nullptr;
    return button ? Screen::PositionOf(std::string(button->GetName()) + "Image") : std::nullopt;
  };
  return Select(building) && TapUntil(findOption, isDone);
}

bool VillageBot::OpenPage(const Ref<Building>& building, const char* page, const std::string& option) {
  const auto isOpen = [&] { return isOnPage(page) && !isChangingPage() && !isPopupShown(); };
  if (isOpen() && world().GetSelectedBuilding() == building) return true;
  // A damaged building offers its repair first.
  for (int tries = 0; tries < 2; tries++)
    if (Choose(building, option, [&] { return isOpen() || isOnPage(Page::Repair); }) && isOpen()) return true;
  return false;
}

bool VillageBot::ScrollTo(MenuLayer& layer, const char* listName, int index, const Condition& isInSight) {
  const MenuScrollPanel& list = *layer.FindScrollPanel(listName);
  if (WaitFor(isInSight, 30)) return true;
  for (int swipes = 0; swipes < 30 && !isPopupShown() && layer.HasFocus(); swipes++) {
    const SVGEntity::Bounds window = list.GetClipBounds();
    const Vector2 middle = (window.tl + window.br) / 2.f;
    const int slot = index % list.GetNumMenuOptions(), shown = list.GetVirtualIndex(slot);
    const bool isBelow =
        shown == index ? list.GetMenuOption(slot)->GetEntity()->GetWorldPosition().y > middle.y : shown < index;
    const Vector2 from = layer.SVGSpaceToScreenSpace(middle) * screenSize();
    Swipe(from, from + Vector2(0, screenSize().y * (isBelow ? .2f : -.2f)));
    if (WaitFor(isInSight, 2)) return true;
  }
  return false;
}

void VillageBot::BringIntoView(Vector3 position, float margin) {
  const Vector2 middle = screenSize() / 2.f;
  for (int swipes = 0; swipes < 12; swipes++) {
    // Points far away may lie behind the camera, so the way is taken in stages.
    constexpr float kStage = 14;
    const Vector3 ground = world().GetTerrainPosUnderTouch(middle), way = position - ground;
    if (glm::length(way) < 2 * kStage && isNearMiddle(OnScreen(position), margin)) return;
    const Vector2 offset = OnScreen(ground + normalised(way) * std::min(glm::length(way), kStage)) - middle;
    const Vector2 reach = normalised(offset) * std::min(glm::length(offset), screenSize().y * .6f) / 2.f;
    Swipe(middle + reach, middle - reach);
    WaitUntilStill([&] { return OnScreen(ground); });
  }
}

// ---- touches ----

bool VillageBot::WaitFor(const Condition& condition, int frames) {
  for (; !condition(); NextFrame())
    if (frames-- == 0) return false;
  return true;
}

std::optional<Vector2> VillageBot::WaitUntilStill(const Target& target) {
  std::optional<Vector2> position = target();
  for (int frames = 0; frames < 40; frames++) {
    NextFrame();
    const std::optional<Vector2> before = std::exchange(position, target());
    if (before && position && glm::distance(*before, *position) < kStill) break;
  }
  return position;
}

// Taps the target whenever it stands still, and reads the messages of a lesson that comes between.
bool VillageBot::TapUntil(const Target& target, const Condition& isDone) {
  constexpr int kPatience = 100, kFramesBetweenTaps = 12;
  std::optional<Vector2> before;
  for (int frames = 0, idle = 0; !isDone(); frames++) {
    if (idle > kPatience || frames > 20 * kPatience || isPopupShown() || isOnPage(Page::LevelUp)) return false;
    const std::optional<Vector2> position = target();
    if (ReadMessage()) {
      NextFrame();
    } else if (position && before && glm::distance(*position, *before) < kStill) {
      QuickTap(*position);
      WaitFor([&] { return isDone() || isChangingPage(); }, kFramesBetweenTaps);
      WaitFor([&] { return isDone() || !isChangingPage(); }, kPatience);
      idle += kFramesBetweenTaps;
    } else {
      NextFrame();
      idle++;
    }
    before = position;
  }
  return true;
}

bool VillageBot::PressUntil(int code, const Condition& isDone) {
  return TapUntil([code] { return Screen::FindButton(code); }, isDone);
}

void VillageBot::QuickTap(Vector2 position) {
  Touch(FingerTouch::eBegan, position);
  Touch(FingerTouch::eEnded, position);
}

// The first move is only there to make it a drag; the finger rests before it lifts, so that nothing glides on.
void VillageBot::Swipe(Vector2 from, Vector2 to) {
  constexpr float kDragBegins = 55;  // pixels
  const Vector2 lead = normalised(to - from) * kDragBegins;
  Touch(FingerTouch::eBegan, from);
  Touch(FingerTouch::eMoved, from + lead);
  Slide(to + lead, 2);
  Rest(.1);
  Touch(FingerTouch::eEnded, m_at);
  NextFrame();
}
