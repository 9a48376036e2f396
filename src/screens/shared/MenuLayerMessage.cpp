#include "screens/shared/MenuLayerMessage.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/Navigation.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/input/InputManager.h"
#include "engine/base/Clock.h"
#include "hud/widgets/Sequences.h"
#include "screens/Pages.h"

namespace {

struct LocationNames {
  const char *text, *sequenceSuffix, *word;
};
constexpr std::array<LocationNames, MenuLayerMessage::eCount> kLocations{{
    {"VAR:MsgBtm", "_Btm", "btm"},
    {"VAR:MsgLeft", "_Left", "left"},
    {"VAR:MsgRight", "_Right", "right"},
    {"VAR:MsgNar", "_Nar", "nar"},
    {"VAR:MsgObj", "_Obj", "obj"},
}};

}  // namespace

// ---- the queue ----

void MenuLayerMessage::QueueMessage(std::string_view phraseTag, Location location, float timer, std::string_view popup,
                                    std::string_view value) {
  m_Messages.push_back({std::string(phraseTag), location, timer, std::string(popup), std::string(value)});
}

void MenuLayerMessage::ParseAndQueueMessage(std::string_view toParse) {
  const std::vector<std::string_view> parts = splitAt(":", toParse);
  const Location location = parts.size() > 1 ? StringToLocation(parts[1]) : eTutorialBottom;
  const float timer = parts.size() > 2 ? numberIn(parts[2]).value_or(kUntilTapped) : kUntilTapped;
  QueueMessage(parts.empty() ? toParse : parts[0], location, timer);
}

void MenuLayerMessage::ClearAllMessages() {
  m_Messages.resize(m_IsOpen ? 1 : 0);
  m_IsDropped = m_IsOpen;
}

MenuLayerMessage::Location MenuLayerMessage::StringToLocation(std::string_view tag) {
  for (size_t i = 0; i < kLocations.size(); i++)
    if (isSameWord(tag, kLocations[i].word)) return Location(i);
  Kiv::Debug::LogWarning("MenuLayerMessage::StringToLocation: string not found (", tag, ")");
  return eTutorialBottom;
}

std::string MenuLayerMessage::GetPhrase(std::string_view tag) { return phrase(tag, tag); }

// ---- the layer ----

MenuLayerMessage::~MenuLayerMessage() {
  m_IsOpen = m_IsDropped = false;
  m_Messages.clear();
}

bool MenuLayerMessage::Instance() {
  const bool isInstanced = MenuLayer::Instance();
  for (size_t i = 0; i < kLocations.size(); i++) {
    Bind(m_MessageText[i], kLocations[i].text);
    Bind(m_Boxes[i], std::string("Fan") + kLocations[i].sequenceSuffix);
  }
  Bind(m_Root, "Root");
  m_Root->SetVisible(false);
  return isInstanced;
}

void MenuLayerMessage::EnterPage() {
  const bool wasInTransition = IsInTransition();
  MenuLayer::EnterPage();
  if (wasInTransition) PlayTransition();                // MenuLayer::EnterPage has stopped it
  if (m_IsOpen && IsOver()) m_Root->SetVisible(false);  // its time ran out on another page
  for (const char* side : {"Left:Align", "Right:Align"}) Scene().Get(side).SetScale(.8f);
}

bool MenuLayerMessage::ExitPage(eMenuAction action) { return MenuLayer::ExitPage(action) && !IsInTransition(); }

void MenuLayerMessage::Process() {
  MenuLayer::Process();
  ClaimTouchOnBox();
  const bool wasButtonPressed = peekMenuEvent() == eMessageBox;
  if (wasButtonPressed) {
    clearMenuEvent();
    MenuControllers::ForgetPress();  // the next tap may be meant for what the message is about
  }
  m_EventBeforeButton = peekMenuEvent();

  if (!m_Messages.empty() && IsOver()) CloseMessage();
  const bool canShow = !m_Messages.empty() && !IsCovered();
  if (m_IsOpen) {
    UpdateText();
    if (canShow && IsTappedAway(wasButtonPressed)) {
      CloseMessage();
      if (MenuControllers::IsTouchClaimed()) {  // a second click on the box must not press what it has covered
        MenuControllers::RecordPress();
        MenuControllers::RecordScreenChange();
      }
    }
  } else if (canShow && !IsInTransition()) {
    OpenMessage();
  }
  if (m_IsOpen || !IsInTransition()) m_Root->SetVisible(m_IsOpen && canShow);
}

// The banner's button covers the whole screen, so it fires together with any button below it. That button's code wins.
void MenuLayerMessage::LateProcess() {
  MenuLayer::LateProcess();
  if (const int code = std::exchange(m_EventBeforeButton, 0); code != 0 && peekMenuEvent() == eMessageBox)
    postMenuEvent(code);
}

// The level-up screen is a page, but its button stands where the messages appear. A message that opened just before
// that screen would only flash.
bool MenuLayerMessage::IsCovered() {
  return isOnOrOpeningPage(Page::LevelUp) || (isPopupShown() && !isPopupShown(m_Messages.front().m_Popup));
}

bool MenuLayerMessage::IsTouchOnBox() {
  return m_Root->IsVisible() && PointInBounds(GetSVGPos(), m_Boxes[m_ActiveLocation]->GetBounds());
}

// A player who taps the box wants to read on, and cannot see the button or the building behind it.
void MenuLayerMessage::ClaimTouchOnBox() {
  if (MenuControllers::GetTouchData(0).touchThisFrame && IsTouchOnBox()) MenuControllers::ClaimTouch();
  if (MenuControllers::IsTouchClaimed()) MenuHost::Get().holdTouch();
}

// Whether the first message has nothing to say any more, seen or unseen.
bool MenuLayerMessage::IsOver() const {
  const QueuedMessage& message = m_Messages.front();
  if (!message.m_Popup.empty() && !isPopupShown(message.m_Popup)) return true;
  if (!m_IsOpen) return false;
  const float secondsOpen = float(Clock::GetFrame() - m_OpenedInFrame) * Clock::kStep;
  return m_IsDropped || (message.m_Timer != kUntilTapped && secondsOpen >= message.m_Timer);
}

// The first tap completes the text.
bool MenuLayerMessage::IsTappedAway(bool wasButtonPressed) {
  if (!MenuControllers::GetTouchData(0).touchThisFrame) return false;
  if (wasButtonPressed) {
    InputManager::Instance().ConsumeInput();
    MenuHost::Get().holdTouch();
  }
  SVGText& text = *m_MessageText[m_ActiveLocation];
  const bool isComplete = !text.IsTeleTyping();
  text.SetTeleTypingEnabled(false);
  return isComplete;
}

void MenuLayerMessage::OpenMessage() {
  m_IsOpen = true;
  m_OpenedInFrame = Clock::GetFrame();
  m_ActiveLocation = m_Messages.front().m_Location;
  UpdateText();
  m_MessageText[m_ActiveLocation]->TriggerTeleTypeReveal();
  PlayTransition();
}

void MenuLayerMessage::CloseMessage() {
  if (std::exchange(m_IsOpen, false)) PlayTransition();
  m_IsDropped = false;
  m_Messages.pop_front();
}

// Runs in every frame, because the player may change the language while the message is open.
void MenuLayerMessage::UpdateText() {
  const QueuedMessage& message = m_Messages.front();
  m_MessageText[m_ActiveLocation]->SetText(fillIn(GetPhrase(message.m_PhraseTag), {message.m_Value}));
}

void MenuLayerMessage::PlayTransition() {
  const std::string name = std::string(m_IsOpen ? "In" : "Out") + kLocations[m_ActiveLocation].sequenceSuffix;
  if (SVGSubAnimationPlayer* player = GetSubAnimationPlayer(eMessages)) playOnce(*player, name);
}

bool MenuLayerMessage::IsInTransition() {
  const SVGSubAnimationPlayer* player = GetSubAnimationPlayer(eMessages);
  return player && !player->Finished();
}
