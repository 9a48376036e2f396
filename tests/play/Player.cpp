/*
 * Lets a test play the game as a person would: find a target on the screen, wait for it to stand
 * still, touch it, and wait for the page or popup that follows. Setting up opens the screen first,
 * then starts the game and clears away greeting popups until the HUD is there. Waiting advances
 * the game step by step, so time limits are in game time. When a target or page is missing, the
 * failure message describes the current screen.
 */
#include "play/Player.h"

#include <cstdio>
#include <cstdlib>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/Menus.h"
#include "engine/drawing/backends/GlesGraphics.h"
#include "engine/files/Files.h"
#include "world/Building.h"

namespace {

constexpr double kInAnimation = .6;  // seconds; the longest of any page or popup

// Null when the variable is unset, which also serves as the switch for opening a window and
// drawing.
const char* screenshotFolder() { return std::getenv("TAVRIN_SHOTS"); }

std::string describeScreen() {
  const MenuPage* page = MenuRoot::Instance()->GetCurrentMenu();
  std::string text =
      "page \"" + currentPage() + "\", popup \"" + (page ? page->GetLastMessageBoxName() : "") + "\", buttons";
  for (const Screen::Button& button : Screen::GetButtons()) text += " " + std::to_string(button.code);
  return text;
}

}  // namespace

void Player::SetUp() {
  OpenScreen();
  ASSERT_TRUE(Start());
  Settle();
}

void Player::OpenScreen() {
  int width = 1280, height = 720;
  // Text that does not parse keeps the defaults: "800" changes the width alone and leaves the
  // height at 720.
  if (const char* size = std::getenv("TAVRIN_SIZE")) std::sscanf(size, "%dx%d", &width, &height);
  // Has to be set before Start(), so that the game finds it when it starts.
  if (const char* language = std::getenv("TAVRIN_LANGUAGE")) setenv("LC_ALL", language, 1);
  if (screenshotFolder()) {
    std::string error;
    ASSERT_TRUE(m_window.Open(width, height, true, true, error)) << error;
    Drawing::SetGraphics(std::make_unique<GlesGraphics>());
  }
  SetScreenSize(width, height);
  if (screenshotFolder()) LODManager::Instance().SetRenderBufferScale(1);
}

void Player::LoadVillage(const std::string& name) {
  World().LoadWorldFromResources("Levels/" + name);
  // Loading must still be under way here; otherwise the wait below could be satisfied by the
  // village that was there before.
  ASSERT_FALSE(World().IsFullyLoaded());
  ASSERT_TRUE(WaitForVillage());
  Settle();
}

void Player::Settle() {
  ASSERT_TRUE(WaitUntil([] { return MenuLayerLoadScreen::GetInstance()->IsFullyHidden(); }, 20));
  Pass(1.5);
  // Popups may follow one another, so each is closed with the back key and given time to go; the
  // limit of ten keeps an endless series from hanging the test.
  for (int closed = 0; closed < 10 && isPopupShown(); closed++) {
    PressBack();
    Pass(1.5);
  }
  ASSERT_TRUE(WaitForPage(Page::HUD));
}

// ---- acting ----

std::optional<Vector2> Player::Await(const std::function<std::optional<Vector2>()>& find, const std::string& what) {
  // A player waits until the target has stopped moving.
  std::optional<Vector2> position;
  // Compares the positions from two successive looks, so the first look can never succeed. A
  // target that moves 3 pixels per step keeps the player waiting; one that moves less than half a
  // pixel counts as still.
  const auto standsStill = [&] {
    const auto before = std::exchange(position, find());
    return before && position && glm::length(*position - *before) < .5f;
  };
  // A target that is visible but still moving after two seconds is used at its latest position;
  // only one that cannot be seen fails the test.
  if (!WaitUntil(standsStill, 2) && !position) ADD_FAILURE() << "Cannot see " << what << " on " << describeScreen();
  return position;
}

void Player::Press(int code) {
  if (const auto at = Await([&] { return Screen::FindButton(code); }, "button " + std::to_string(code))) Tap(*at);
}

void Player::Press(std::string_view name) {
  if (const auto at = Await([&] { return Screen::PositionOf(name); }, std::string(name))) Tap(*at);
}

// The target may appear only once the drag has begun.
void Player::DragEntity(std::string_view from, std::string_view to) {
  const auto start = Await([&] { return Screen::PositionOf(from); }, std::string(from));
  if (!start) return;
  Touch(FingerTouch::eBegan, *start);
  // The target is looked for while the finger is down. If it is not found, the failure is recorded
  // and the finger is lifted where it started.
  Slide(Await([&] { return Screen::PositionOf(to); }, std::string(to)).value_or(*start));
  Pass(.1);
  Touch(FingerTouch::eEnded, m_at);
  Pass(.1);
}

Ref<Building> Player::TapBuilding(std::string_view databaseId) {
  const Ref<Building> building = World().FindBuildingByID(databaseId);
  if (building)
    TapBuilding(building);
  else
    ADD_FAILURE() << "The village has no " << databaseId;
  return building;
}

void Player::TapBuilding(const Ref<Building>& building) {
  LookAt(building->GetPosition());
  const auto target = [&] { return OnScreen(building->GetPosition() + Vector3(0, .3f, 0)); };
  // A villager's chatter bubble would take the tap, so the player lets it drift by.
  const auto isClear = [&] {
    const auto bubble = Screen::PositionOf("MessageBubble");
    // Keeps a tenth of the screen height between bubble and tap, 72 pixels at a height of 720.
    return !bubble || glm::distance(*bubble, target()) > float(Drawing::GetHeight()) / 10;
  };
  EXPECT_TRUE(WaitUntil(isClear, 120));
  Tap(target());
}

// ---- waiting ----

bool Player::WaitUntil(const std::function<bool()>& condition, double seconds) {
  // The condition is checked before the first step and again after the last, so one that already
  // holds costs no time. Room for 3 steps means up to 4 checks.
  for (int steps = int(seconds / double(Clock::kStep)); !condition(); steps--) {
    if (steps <= 0) return false;
    Step();
  }
  return true;
}

testing::AssertionResult Player::WaitForPage(std::string_view page) {
  const auto isThere = [&] {
    return isOnPage(page) && !isPopupShown() && MenuRoot::Instance()->GetMenuHierarchy()->IsIdle();
  };
  if (WaitUntil(isThere)) Pass(kInAnimation);
  // Only the page itself is asked for here, so a popup that opens during the extra wait does not
  // fail this.
  if (isOnPage(page)) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "waited for " << page << " on " << describeScreen();
}

testing::AssertionResult Player::WaitForPopup(std::string_view popup) {
  const auto isThere = [&] {
    return isPopupShown(popup) && !MenuRoot::Instance()->GetCurrentMenu()->IsMessageBoxRemoving();
  };
  if (WaitUntil(isThere)) Pass(kInAnimation);
  // Asked again after the animation, so a popup that has closed in the meantime is a failure.
  if (isThere()) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "waited for " << popup << " on " << describeScreen();
}

void Player::Screenshot(const std::string& name) {
  const char* folder = screenshotFolder();
  StepAnd([&] {
    Drawing::SetTakingScreenshot(true);
    // The frame step runs without a folder too; only drawing and writing the picture depend on it.
    DrawFrame(folder != nullptr);
    if (!folder) return;
    files::makeFolder(folder);
    EXPECT_TRUE(Drawing::SavePng(std::string(folder) + "/" + name + ".png"));
  });
}
