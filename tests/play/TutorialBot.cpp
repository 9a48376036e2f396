/*
 * Plays the tutorial by reacting to what is on the screen. Each Act first lets FollowScreen try
 * its steps in a fixed order: message, popup, gesture, page. The first step that returns true uses
 * up the turn, and only when none does are the chores done. Returning true can also mean that
 * waiting is the right thing to do. NextFrame keeps the bot's clock and records the messages, so
 * all waiting has to pass through it.
 */
#include "play/TutorialBot.h"

#include <algorithm>
#include <cmath>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/PeopleManager.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/Screen.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerMessage.h"
#include "world/CampFire.h"

static bool isBannerInUse() {
  // The menu root is tested first, as this also runs in frames before the menus exist.
  if (!MenuRoot::Instance() || MenuLayerMessage::GetMessageQueueCount() == 0) return false;
  const MenuLayerMessage* banner = findLayer<MenuLayerMessage>();
  return banner->IsActive() && banner->IsVisible();
}

// The banner also shows over popups, where Screen does not look.
static SVGText* findBannerText() {
  if (!isBannerInUse()) return nullptr;
  const SceneBinder banner(findLayer<MenuLayerMessage>()->GetHierarchy());
  // The banner has several text entities for its layouts; the one being drawn holds the current
  // message.
  for (const char* name : {"VAR:MsgBtm", "VAR:MsgLeft", "VAR:MsgRight", "VAR:MsgNar", "VAR:MsgObj"})
    if (SVGText& text = banner.Get<SVGText>(name); text.IsShown() && text.VisibleForRender()) return &text;
  return nullptr;
}

bool TutorialBot::PlayUntil(const std::function<bool()>& goal, double seconds) {
  // The goal is tested before each action, so nothing is done if it already holds. The limit is in
  // game time and is checked between actions, so the last action may run past it.
  for (const double end = m_seconds + seconds; !goal(); Act())
    if (m_seconds > end) return false;
  return true;
}

void TutorialBot::Act() {
  if (!FollowScreen()) DoChores();
  Rest(.5);
}

bool TutorialBot::FollowScreen() {
  const MenuLayerLoadScreen* loadScreen = MenuLayerLoadScreen::GetInstance();
  const bool isReady = loadScreen && loadScreen->IsFullyHidden() && GameWorld::GetInstance() && !isChangingPage();
  // While the game is loading or changing pages this returns true, which makes the bot wait
  // instead of doing chores.
  return !isReady || ReadMessage() || AnswerPopup() || CopyGesture() || UsePage();
}

// Compares whole messages: the phrase must equal the text as it was displayed.
bool TutorialBot::HasRead(std::string_view phraseTag) const { return m_messages.contains(phrase(phraseTag)); }

std::string TutorialBot::DescribeLastActions() const {
  std::string text = "On page \"" + currentPage() + "\" after:";
  // Starts at the 30th action from the end. With 45 actions that is index 15; with 12 the minimum
  // makes it 0, so the unsigned subtraction cannot wrap.
  for (size_t i = m_actions.size() - std::min<size_t>(m_actions.size(), 30); i < m_actions.size(); i++)
    text += "\n  " + m_actions[i];
  return text;
}

void TutorialBot::NextFrame() {
  InputDriver::NextFrame();
  m_seconds += double(Clock::kStep);
  // Also in the middle of a gesture, which may tap the message away.
  if (const SVGText* text = findBannerText()) m_messages.emplace(text->GetDisplayString());
  if (m_afterFrame) m_afterFrame();
}

void TutorialBot::Announce(std::string action) {
  // The callback runs before the action is recorded and carried out, so it still sees the screen
  // that led to it.
  if (m_beforeAction) m_beforeAction(action);
  m_actions.push_back(std::to_string(int(m_seconds)) + " s: " + std::move(action));
}

bool TutorialBot::TapWhenStill(const std::string& action, const Target& target) {
  std::optional<Vector2> position = target();
  // Follows the target frame by frame until it moves less than half a pixel, because a tap on
  // something that still glides could miss. After 300 frames it taps anyway. If the target
  // vanishes, nothing is tapped or announced, and the caller can try something else.
  for (int frames = 0; position && frames < 300; frames++) {
    const Vector2 before = *position;
    NextFrame();
    position = target();
    if (position && glm::distance(*position, before) < .5f) break;
  }
  if (!position) return false;
  Announce(action);
  Tap(*position);
  return true;
}

bool TutorialBot::Press(int code) {
  return TapWhenStill("press " + std::to_string(code), [code] { return Screen::FindButton(code); });
}

// ---- popups and messages ----

// Acknowledges notices and declines everything else.
bool TutorialBot::AnswerPopup() {
  if (!isPopupShown()) return false;
  Rest(.5);
  // A generic popup without a second button asks nothing, so its only button can be pressed.
  const bool isNotice = isPopupShown(Popup::Generic) && !Screen::FindButton(MenuLayerGenericPopup::eButtonTwo);
  if (isNotice && Press(MenuLayerGenericPopup::eButtonOne)) return true;
  // The popup may have closed during the waits above; then there is nothing left to decline.
  if (!isPopupShown() || Press(MenuLayerGenericPopup::eExit)) return true;
  Announce("close a popup");
  if (MenuLayer2DSpotlight::GetInstance()->IsSpotVisible())  // the back key is off meanwhile
    Press(MenuLayerGenericPopup::eButtonTwo);
  else
    PressKey("Escape");
  return true;
}

// A point at the top of the screen, clear of the HUD and of the camp fire's badge, which would open the quest board.
static Vector2 findHarmlessPoint() {
  const Vector2 size(Drawing::GetWidth(), Drawing::GetHeight());
  const CampFire* fire = CampFire::GetInstance();
  const bool isFireOnLeft = fire && InputDriver::OnScreen(fire->GetPosition()).x < size.x / 2;
  // Takes the side away from the fire: with the fire on the left half, the point is at 60% of the
  // width, otherwise at 40%. Heights count from the bottom, so .97 is near the top.
  return size * Vector2(isFireOnLeft ? .6f : .4f, .97f);
}

bool TutorialBot::ReadMessage() {
  if (!isBannerInUse()) return false;
  SVGText* text = findBannerText();
  // Elsewhere the result is false, so that a banner without text does not keep the bot from using
  // a page or popup.
  if (!text) return isOnPage(Page::HUD) && !isPopupShown();  // the next one is about to appear
  // Waits until the text is complete, unless the bot is hasty.
  if (text->IsTeleTyping() && !m_isHasty) return true;
  const std::string& message = *m_messages.emplace(text->GetDisplayString()).first;
  // The same message can stay for several turns but is announced once.
  if (std::exchange(m_lastRead, message) != message) Announce("read " + message);
  const bool isStory = text->GetName() == "VAR:MsgNar";
  // A patient bot does not tap the narrator's texts away.
  if (m_isHasty || !isStory) Tap(findHarmlessPoint());
  return true;
}

// ---- gestures shown by the tutorial's hand ----

bool TutorialBot::CopyGesture() {
  // The lessons come before the general spot, since a tap would not perform the gesture that they
  // ask for.
  if (Screen::Shows("RotateLesson")) {
    Twist();
    return true;
  }
  if (Screen::Shows("SwipeLesson")) return CopyDrag("SwipeFan");
  if (Screen::Shows("PlaceLesson")) return CopyDrag("PlaceFan");
  if (Screen::Shows("CraftLesson")) return CopyDrag("CraftFan");
  if (TapWhenStill("tap like the hand", [] { return Screen::OriginOf("OpenFan"); })) return true;
  if (isOnPage(Page::LevelUp)) return UsePage();  // it can open over a spot on the island
  const MenuLayer2DSpotlight& spotlight = *MenuLayer2DSpotlight::GetInstance();
  if (UncoverSpot()) return true;
  if (TapWhenStill("tap in the spot", [] { return Screen::OriginOf("TapIconNull"); })) return true;
  // With nothing to tap, the bot still waits while the letterbox shows.
  return spotlight.IsActive() && spotlight.IsLetterboxVisible();
}

// Closes the tray or the panel that lies over a spot on the island. Esc does nothing while a spot shows.
bool TutorialBot::UncoverSpot() {
  const auto isCovered = [] {
    const MenuLayer2DSpotlight& spotlight = *MenuLayer2DSpotlight::GetInstance();
    const bool isOnIsland = spotlight.IsSpotVisible() && spotlight.GetRenderGroupName() == "vignette";
    return isOnIsland && (isOnPage(Page::HUD) ? MenuLayerHUDBuildMenu::IsOpen() && Screen::Shows("TapIconNull")
                                              : !isOnPage(Page::LanguageSelect));
  };
  if (!isCovered()) return false;
  Rest(1.5);  // the lesson may be about to move the spot onto this very panel
  // The spot has moved or gone during the wait, so the next turn looks at the screen afresh.
  if (!isCovered()) return true;
  if (isOnPage(Page::HUD)) return Press(MenuLayerHUDBuildMenu::eOpen);
  const std::vector<Screen::Button> buttons = Screen::GetButtons();
  // Heights grow upwards, so the largest sum of x and y is nearest the top right corner, where the
  // button that closes the panel is expected.
  const auto topRight =
      std::ranges::max_element(buttons, {}, [](const auto& button) { return button.position.x + button.position.y; });
  return topRight != buttons.end() && Press(topRight->code);
}

// Observes one complete movement of the tutorial's hand, and makes the same drag.
bool TutorialBot::CopyDrag(const char* hand) {
  // Lets frames pass while the hand is shown, or while it is hidden, and returns its last
  // position, or nothing if it was not drawn. Each wait ends after 300 frames, so a hand that
  // never changes cannot block the bot.
  const auto waitWhile = [&](bool isShown) {
    std::optional<Vector2> last;
    for (int frames = 0; frames < 300 && Screen::Shows(hand) == isShown; frames++) {
      last = Screen::OriginOf(hand);
      NextFrame();
    }
    return last;
  };
  // Lets a movement that is already under way finish, then waits for the next to begin. That way
  // the first position is the true start of the gesture, and the last one before the hand
  // disappears is its end.
  waitWhile(true);
  waitWhile(false);
  const std::optional<Vector2> from = Screen::OriginOf(hand);
  Rest(.5);
  Announce(std::string("drag like ") + hand);
  const std::optional<Vector2> to = waitWhile(true);
  // Without both ends no drag is made, and the next turn tries again.
  if (from && to) Drag(*from, *to);
  return true;
}

void TutorialBot::Twist() {
  Announce("twist two fingers");
  const Vector2 size = Drawing::GetSize();
  MoveTwoFingers(size / 2.f, 30, [&](float progress) {
    // The angle runs from 0 to -120 degrees, which is clockwise, at a radius of a sixth of the
    // screen's height.
    const float angle = -120 * kDegrees * progress;
    return Vector2(std::cos(angle), std::sin(angle)) * size.y / 6.f;
  });
}

// ---- pages ----

bool TutorialBot::UsePage() {
  // On the island, a visible spot means waiting; without one the result is false and the chores
  // get their turn.
  if (isOnPage(Page::HUD)) return MenuLayer2DSpotlight::GetInstance()->IsSpotVisible();
  if (isOnPage(Page::Harvest)) {
    UseHarvestPanel();
  } else if (isOnPage(Page::Crafting)) {
    UseCraftingPanel();
  } else if (isOnPage(Page::Quests)) {
    Rest(1.5);
    if (MenuLayer2DSpotlight::GetInstance()->IsSpotVisible()) Rest(2);  // the hand may be about to come
    if (Screen::Shows("TapIconNull")) return true;
    // Leaves the board only when no message is queued and no reward can be claimed.
    if (MenuLayerMessage::GetMessageQueueCount() == 0 && !Press(MenuLayerHUDQuestBoard::eClaim0))
      Press(MenuLayerHUDQuestBoard::eExit);
  } else if (isOnPage(Page::Upgrade) && findLayer<MenuLayerHUDUpgrade>()->HasMenuActionWhitelist()) {
    Press(MenuLayerHUDUpgrade::eUpgrade);
  } else if (isOnPage(Page::LevelUp)) {
    using LevelUp = MenuLayerHUDLevelUp;
    // An offered advert is declined first, because it takes the place of the ordinary close
    // button.
    if (!TapWhenStill("decline", [] { return Screen::FindButton(LevelUp::eAdvertNoThanks); })) Press(LevelUp::eClose);
  } else if (isOnPage(Page::LanguageSelect)) {
    TapWhenStill("choose English", [] { return Screen::PositionOf("English_Null"); });
    TapWhenStill("confirm", [] { return Screen::PositionOf("Confirm_Null"); });
  } else {
    Announce("leave " + currentPage());
    PressKey("Escape");
  }
  return true;
}

void TutorialBot::UseHarvestPanel() {
  if (MenuLayer2DSpotlight::GetInstance()->IsSpotVisible()) return;
  const int crew = std::min(GameWorld::GetInstance()->GetPeopleManager().GetAvailablePeopleCount(), 5);
  // Choosing the crew and sending it takes two turns: the first selects people below, and the next
  // finds them selected and starts the work.
  if (findLayer<MenuLayerHUDHarvest>()->GetPeopleSelected() > 0) {
    Press(MenuLayerHUDHarvest::eHarvest);
    if (!isPopupShown()) return;
    AnswerPopup();  // something is missing, and asking again would not help
    Rest(1);
    if (isOnPage(Page::Harvest)) PressKey("Escape");
  } else if (crew == 0 || !Press(MenuLayerHUDHarvest::eOne + crew - 1)) {
    PressKey("Escape");
  }
}

// Queues the recipe that they came for. When they came for none, a lesson may be about to speak.
void TutorialBot::UseCraftingPanel() {
  if (findLayer<MenuLayerHUDCrafting>()->HasMenuActionWhitelist()) return;
  Rest(1.5);
  // Checked again, because a lesson may have begun or the page may have closed during the wait.
  if (findLayer<MenuLayerHUDCrafting>()->HasMenuActionWhitelist() || !isOnPage(Page::Crafting)) return;
  for (int row = 0; row < 5 && !m_wanted.empty(); row++) {
    const std::string card = numbered("Recipe#/", row);
    const auto icon = Screen::PositionOf(card + "RecipeIcon");
    if (!icon || Screen::Read(card + "RecipeTitle") != phrase(m_wanted)) continue;
    // Taking the wish also empties it, which ends the loop and keeps the recipe from being queued
    // again next time.
    Announce("craft " + std::exchange(m_wanted, ""));
    Tap(*icon);
    Rest(.5);
    if (const auto queue = Screen::PositionOf("Queue")) Drag(*icon, *queue);
  }
  Press(MenuLayerHUDCrafting::eExit);
}
