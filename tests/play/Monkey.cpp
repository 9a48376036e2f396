#include "play/Monkey.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "Kiv/Menus/MenuOption.h"
#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/debug/DebugMenu.h"
#include "economy/Economy.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "play/FakeServices.h"
#include "play/Screen.h"
#include "play/VisibleTargets.h"
#include "screens/Pages.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "world/Building.h"

namespace {

Vector2 screenSize() { return Drawing::GetSize(); }

bool isOnScreen(Vector2 position) {
  return position.x > 0 && position.y > 0 && position.x < screenSize().x && position.y < screenSize().y;
}

std::string describePosition(Vector2 position) {
  return "(" + std::to_string(int(position.x)) + ", " + std::to_string(int(position.y)) + ")";
}

std::string describePage() {
  const MenuPage* page = MenuRoot::Instance() ? MenuRoot::Instance()->GetCurrentMenu() : nullptr;
  return currentPage() + (page && isPopupShown() ? "/" + page->GetLastMessageBoxName() : "");
}

}  // namespace

Monkey::Monkey(uint32_t seed, FakeServices* services) : m_random(seed), m_services(services) {
  m_isHasty = true;
  m_beforeAction = [this](const std::string& action) { Note("as a newcomer, " + action); };
}

void Monkey::MakeGesture() {
  struct Gesture {
    int weight;
    void (Monkey::*make)();
  };
  static constexpr Gesture kGestures[] = {
      {120, &Monkey::TapOnce},
      {20, &Monkey::TapRepeatedly},
      {15, &Monkey::TapTwoAtOnce},
      {50, &Monkey::DragOrHold},
      {8, &Monkey::PinchAndTwist},
      {10, &Monkey::TurnWheel},
      {5, &Monkey::DragWithRightButton},
      {35, &Monkey::PressEscape},
      {6, &Monkey::TypeText},
      {35, &Monkey::VisitBuilding},
      {30, &Monkey::ExploreButtons},
      {12, &Monkey::UseBuildMenu},
      {5, &Monkey::UseBell},
      {12, &Monkey::CraftSomething},
      {25, &Monkey::PlaySensibly},
      {3, &Monkey::ReceiveWindfall},
      {8, &Monkey::Wait},
      {10, &Monkey::JumpClock},
      {4, &Monkey::Pause},
      {3, &Monkey::Resize},
      {2, &Monkey::Restart},
      {6, &Monkey::UpsetServices},
  };
  int total = 0;
  for (const Gesture& gesture : kGestures) total += gesture.weight;
  const Gesture* chosen = kGestures;
  for (int lot = Below(total); lot >= chosen->weight; chosen++) lot -= chosen->weight;
  (this->*chosen->make)();
  // The shops and the wheel have few exits, so the monkey would spend most of its time there.
  if (!isOnPage(Page::HUD) && OneIn(8)) PressEscape();

  // The next gesture often comes while the screen is still changing.
  constexpr double kPauses[] = {0, 0, .05, .15, .3, .6, .8};
  Rest(OneOf(kPauses));
  if (Kiv::DebugMenu::Instance().IsOpen()) PressKey("F1");  // its commands break the rules
}

void Monkey::Note(const std::string& gesture) {
  m_gestures.push_back("frame " + std::to_string(Clock::GetFrame()) + ", " + describePage() + ": " + gesture);
  if (!m_isTracing) return;
  std::puts(m_gestures.back().c_str());
  std::fflush(stdout);
}

std::string Monkey::DescribeLastGestures() const {
  std::string text;
  for (size_t i = m_gestures.size() - std::min<size_t>(m_gestures.size(), 20); i < m_gestures.size(); i++)
    text += "  " + m_gestures[i] + "\n";
  return text + "  now on " + describePage();
}

// ---- aiming ----

Monkey::Aim Monkey::ChooseAim() {
  const int lot = Below(10);
  std::optional<Aim> aim;
  if (lot < 5) {
    aim = AimAtButton();
  } else if (lot < 7) {
    aim = AimAtBuilding();
  } else if (lot < 8) {
    if (const auto bubble = VisibleTargets::FindBubble()) aim = Aim{*bubble, "a bubble"};
  }
  return aim ? *aim : AimAnywhere();
}

std::optional<Monkey::Aim> Monkey::AimAtButton() {
  std::vector<Aim> aims;
  for (const Screen::Button& button : Screen::GetButtons())
    aims.push_back(
        {button.position, "button " + std::to_string(button.code) + " " + std::string(button.option->GetName())});
  if (aims.empty()) return std::nullopt;
  // The monkey prefers buttons that it has rarely pressed, so that it also reaches screens behind other screens.
  const auto timesAimedAt = [this](const Aim& aim) -> int& { return m_timesAimedAt[describePage() + aim.name]; };
  Aim chosen = OneOf(aims);
  for (int tries = Below(4); tries > 0; tries--)
    if (const Aim other = OneOf(aims); timesAimedAt(other) < timesAimedAt(chosen)) chosen = other;
  timesAimedAt(chosen)++;
  return chosen;
}

std::optional<Monkey::Aim> Monkey::AimAtBuilding() {
  std::vector<Aim> aims;
  for (const Ref<Building>& building : GameWorld::GetInstance()->GetAllBuildings())
    if (const Vector2 position = OnScreen(building->GetPosition() + Vector3(0, .3f, 0));
        building->CanBeSelected() && isOnScreen(position))
      aims.push_back({position, building->GetDatabaseID()});
  if (aims.empty()) return std::nullopt;
  return OneOf(aims);
}

Monkey::Aim Monkey::ChooseDragTarget() { return OneIn(4) ? ChooseAim() : AimAnywhere(); }

Monkey::Aim Monkey::AimAnywhere() {
  const float x = Between(0, screenSize().x - 1);
  const float y = Between(0, screenSize().y - 1);
  return {{x, y}, describePosition({x, y})};
}

// ---- touches ----

void Monkey::TapOnce() {
  const Aim aim = ChooseAim();
  Note("tap " + aim.name);
  Tap(aim.position);
}

void Monkey::TapRepeatedly() {
  const Aim aim = ChooseAim();
  const int times = 2 + Below(3);
  Note("tap " + aim.name + " " + std::to_string(times) + " times");
  for (int i = 0; i < times; i++) {
    Touch(FingerTouch::eBegan, aim.position);
    Touch(FingerTouch::eEnded, aim.position);
    Rest(Below(4) * double(Clock::kStep));
  }
}

void Monkey::TapTwoAtOnce() {
  const Aim first = ChooseAim();
  const Aim second = ChooseAim();
  Note("tap " + first.name + " and " + second.name + " at once");
  for (const auto phase : {FingerTouch::eBegan, FingerTouch::eEnded}) {
    Input::Touch(0, phase, first.position);
    Rest(Below(3) * double(Clock::kStep));
    Input::Touch(1, phase, second.position);
    Rest(.1);
  }
}

// A long hold picks a building up, and a drag takes a card out of its list.
void Monkey::DragOrHold() {
  constexpr double kHolds[] = {0, 0, .3, 1.5};
  const Aim from = ChooseAim();
  const double hold = OneOf(kHolds);
  Note("hold " + from.name + " for " + std::to_string(int(hold * 1000)) + " ms");
  Touch(FingerTouch::eBegan, from.position);
  Rest(hold);
  for (int moves = Below(3); moves > 0; moves--) {
    const auto queue = Screen::PositionOf("Queue");
    const bool isForQueue = queue && OneIn(2);
    const Aim to = isForQueue ? Aim{*queue, "the queue"} : ChooseDragTarget();
    Note("drag to " + to.name);
    Slide(to.position, 2 + Below(14));
  }
  if (OneIn(6)) Interrupt();
  if (OneIn(2)) Rest(.1);
  Touch(OneIn(20) ? FingerTouch::eCancelled : FingerTouch::eEnded, m_at);
}

void Monkey::Interrupt() {
  constexpr void (Monkey::* kInterruptions[])() = {&Monkey::PressEscape, &Monkey::PressEscape, &Monkey::JumpClock,
                                                   &Monkey::Pause,       &Monkey::TurnWheel,   &Monkey::Resize};
  (this->*OneOf(kInterruptions))();
  Rest(.3);
}

void Monkey::PinchAndTwist() {
  const Vector2 centre = ChooseAim().position;
  const float firstRadius = Between(0, 250);
  const float lastRadius = Between(0, 250);
  const float turn = Between(-3, 3);
  Note("pinch and twist around " + describePosition(centre));
  MoveTwoFingers(centre, 12, [=](float progress) {
    const float angle = turn * progress;
    return Vector2(std::cos(angle), std::sin(angle)) * std::lerp(firstRadius, lastRadius, progress);
  });
}

// ---- mouse and keys ----

void Monkey::TurnWheel() {
  const Aim aim = ChooseAim();
  const int notches = Below(13) - 6;
  Note("turn the wheel by " + std::to_string(notches) + " over " + aim.name);
  Input::MoveMouse(aim.position);
  Input::TurnWheel(float(notches));
  Rest(.1);
}

void Monkey::DragWithRightButton() {
  constexpr int kFrames = 8;
  const Aim from = ChooseAim();
  const Aim to = AimAnywhere();
  Note("drag with the right button from " + from.name + " to " + to.name);
  Input::MoveMouse(from.position);
  Input::PressMouse(1, true);
  for (int frame = 1; frame <= kFrames; frame++) {
    Rest(Clock::kStep);
    Input::MoveMouse(lerp(from.position, to.position, float(frame) / kFrames));
  }
  Input::PressMouse(1, false);
  Rest(Clock::kStep);
}

void Monkey::PressEscape() {
  Note("press Esc");
  PressKey("Escape");
}

void Monkey::TypeText() {
  constexpr const char* kTexts[] = {"Ada",          " ",
                                    "{0}%s\\\"<b>", "Жанна",
                                    "قرية",         "\xF0\x9F\x90\x92",
                                    "\xFF\xC3",     "A name that is much too long for any sign in the village"};
  constexpr const char* kKeys[] = {"Return", "Return", "Backspace", "Space"};
  const std::string text = OneOf(kTexts);
  const std::string key = OneOf(kKeys);
  Note("type \"" + text + "\" and " + key);
  Input::TypeText(text);
  PressKey(key);
}

// ---- sensible actions ----

// Random drags seldom bring a particular building into view, and most of what can be selected is trees and rocks.
void Monkey::VisitBuilding() {
  GameWorld& world = *GameWorld::GetInstance();
  if (!isOnPage(Page::HUD) || isPopupShown()) return PressEscape();
  const GameWorld::Buildings& buildings = OneIn(2) ? world.GetDamageableBuildings() : world.GetAllBuildings();
  if (buildings.empty()) return;
  TapBuilding(OneOf(buildings));
  if (!OneIn(4)) ExploreButtons();
}

void Monkey::TapBuilding(const Ref<Building>& building) {
  if (!building->CanBeSelected() || GameWorld::GetInstance()->IsUnderFog(building->GetPosition())) return;
  Note("visit " + building->GetDatabaseID());
  LookAt(building->GetPosition());
  if (building) Tap(OnScreen(building->GetPosition() + Vector3(0, .3f, 0)));
}

void Monkey::CraftSomething() {
  GameWorld::Buildings workshops = GameWorld::GetInstance()->GetAllBuildings();
  std::erase_if(workshops, [](const auto& building) { return !dynamic_cast<CraftingBuilding*>(building.Get()); });
  if (workshops.empty() || !isOnPage(Page::HUD) || isPopupShown()) return PressEscape();
  TapBuilding(OneOf(workshops));
  Rest(1.2);
  for (int recipes = 1 + Below(3); recipes > 0; recipes--) {
    const auto icon = Screen::PositionOf(numbered("Recipe#/RecipeIcon", Below(4)));
    if (!icon) continue;
    Note("drag a recipe to the queue");
    Tap(*icon);
    Rest(.5);
    Drag(*icon, Screen::PositionOf("Queue").value_or(*icon));
  }
  ExploreButtons();
}

void Monkey::UseBell() {
  constexpr const char* kButtons[] = {"Inbox_Button", "Achievements_Button", "Settings_Button"};
  for (const std::string name : {"Notifications_Button", OneOf(kButtons)}) {
    const auto position = Screen::PositionOf(name);
    if (!position) return;
    Note("tap " + name);
    Tap(*position);
    Rest(.7);
  }
  ExploreButtons();
}

void Monkey::ExploreButtons() {
  for (int presses = 1 + Below(5); presses > 0; presses--) {
    Rest(.7);
    const std::optional<Aim> aim = AimAtButton();
    if (!aim) return;
    Note("tap " + aim->name);
    Tap(aim->position);
  }
}

// Drags whatever lies at some point of the tray onto free ground.
void Monkey::UseBuildMenu() {
  const auto button = Screen::FindButton(MenuLayerHUDBuildMenu::eOpen);
  if (!button) return PressEscape();
  Note("use the build menu");
  if (!MenuLayerHUDBuildMenu::IsOpen()) Tap(*button);
  Rest(.7);
  const Vector2 card = screenSize().y * Vector2(.3f, Between(.1f, .85f));
  Input::MoveMouse(card);
  Input::TurnWheel(float(Below(9) - 5));
  Rest(.5);
  if (OneIn(2)) return ExploreButtons();
  Touch(FingerTouch::eBegan, card);
  Slide({screenSize().x * .8f, card.y}, 10);
  if (const auto ground = VisibleTargets::FindFreeGround({4, 4}); ground && isOnScreen(OnScreen(*ground)))
    Slide(OnScreen(*ground), 10);
  if (OneIn(4)) Interrupt();
  Touch(FingerTouch::eEnded, m_at);
}

// Pearls and coins let it buy and speed up things, and experience brings a level-up at an awkward moment.
void Monkey::ReceiveWindfall() {
  if (!QuestManager::Instance().IsTutorialComplete()) return;
  Note("receive a windfall");
  Economy& economy = Economy::Instance();
  economy.SetPremium(economy.Premium() + Below(200));
  economy.SetCoins(economy.Coins() + Below(2000));
  if (OneIn(2)) economy.AwardXP(economy.XpToNextLevel());
}

void Monkey::PlaySensibly() {
  for (int actions = 1 + Below(3); actions > 0; actions--) Act();
}

// ---- time, the window and the world outside ----

void Monkey::Wait() {
  const int seconds = 1 + Below(6);
  Note("wait " + std::to_string(seconds) + " s");
  Rest(seconds);
}

double Monkey::ChooseTimeAway() {
  constexpr double kHour = 3600, kDay = 24 * kHour;
  constexpr double kTimes[] = {5, 30, 120, 120, 900, 900, 3 * kHour, kDay, 9 * kDay, -60, -2 * kHour, -3 * kDay};
  return OneOf(kTimes);
}

void Monkey::JumpClock() {
  const double seconds = ChooseTimeAway();
  Note("move the clock by " + std::to_string(int(seconds)) + " s");
  Clock::SetDate(Clock::GetDate() + seconds);
  Rest(Clock::kStep);
}

void Monkey::Pause() {
  const double seconds = ChooseTimeAway();
  Note("pause for " + std::to_string(int(seconds)) + " s");
  Scenes::Pause(true);
  Clock::SetDate(Clock::GetDate() + seconds);
  Input::ClearTouches();
  Scenes::Pause(false);
  Rest(Clock::kStep);
}

void Monkey::Resize() {
  constexpr std::pair<int, int> kSizes[] = {{1280, 720}, {1024, 768}, {1600, 720}, {1920, 1080}, {800, 500}};
  const auto [width, height] = OneOf(kSizes);
  Note("resize to " + std::to_string(width) + "x" + std::to_string(height));
  Drawing::SetSize(width, height);
  Input::SetScreen(width, height);
  Rest(Clock::kStep);
}

void Monkey::Restart() {
  const double seconds = ChooseTimeAway();
  const bool isOrderly = !OneIn(3);
  Note((isOrderly ? "quit" : "lose power") + (", and restart after " + std::to_string(int(seconds)) + " s"));
  if (isOrderly) Scenes::Pause(true);
  Scenes::Clear();
  Clock::SetDate(Clock::GetDate() + seconds);
  if (!WholeGame::StartWithLessons()) throw std::runtime_error("The village does not load.\n" + DescribeLastGestures());
}

void Monkey::UpsetServices() {
  if (!m_services) return;
  constexpr FakeAnswer kAnswers[] = {FakeAnswer::eSucceed, FakeAnswer::eSucceed, FakeAnswer::eFail, FakeAnswer::eCancel,
                                     FakeAnswer::eSucceedTwice};
  Note("change how the services answer");
  const auto upset = [&](auto& service) {
    service.answer = OneOf(kAnswers);
    service.isHoldingAnswers = OneIn(5);
  };
  upset(m_services->adverts);
  upset(m_services->store);
  upset(m_services->social);
  m_services->adverts.hasVideo = !OneIn(4);
  m_services->adverts.hasOfferWall = OneIn(2);
  if (OneIn(2)) m_services->social.ReceiveGift("Ada");
  if (OneIn(3)) m_services->social.ReceiveRequest("Ben");
}
