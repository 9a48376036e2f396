#include "screens/shared/MenuLayerMessage.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/input/InputManager.h"
#include "hud/widgets/Sequences.h"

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

void MenuLayerMessage::QueueMessage(const std::string& message, Location location, float timer,
                                    std::string_view popup) {
  m_Messages.push_back({message, timer, location, std::string(popup)});
}

void MenuLayerMessage::ParseAndQueueMessage(std::string_view toParse) {
  const std::vector<std::string_view> parts = splitAt(":", toParse);
  const Location location = parts.size() > 1 ? StringToLocation(parts[1]) : eTutorialBottom;
  const float timer = parts.size() > 2 ? numberIn(parts[2]).value_or(kUntilTapped) : kUntilTapped;
  QueueMessage(GetPhrase(parts.empty() ? toParse : parts[0]), location, timer);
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
  m_IsOpen = false;
  m_Messages.clear();
  m_ClearAllMessages = 0;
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
  if (wasInTransition) PlayTransition();  // MenuLayer::EnterPage has stopped it
  for (const char* side : {"Left:Align", "Right:Align"}) Scene().Get(side).SetScale(.8f);
}

bool MenuLayerMessage::ExitPage(eMenuAction action) { return MenuLayer::ExitPage(action) && !IsInTransition(); }

void MenuLayerMessage::Process() {
  MenuLayer::Process();
  ClaimTouchOnBox();
  const bool wasButtonPressed = peekMenuEvent() == eMessageBox;
  if (wasButtonPressed) clearMenuEvent();
  m_EventBeforeButton = peekMenuEvent();

  const bool canShow = !m_Messages.empty() && !IsBehindPopup();
  if (!m_IsOpen) {
    if (canShow && !IsInTransition()) OpenMessage();
  } else if (canShow && ShouldAdvance(wasButtonPressed)) {
    SVGText& text = *m_MessageText[m_ActiveLocation];
    if (text.IsTeleTyping())
      text.SetTeleTypingEnabled(false);
    else
      CloseMessage();
  }
  if (m_IsOpen || !IsInTransition()) m_Root->SetVisible(m_IsOpen && canShow);
}

// The banner's button covers the whole screen, so it fires together with any button below it. That button's code wins.
void MenuLayerMessage::LateProcess() {
  MenuLayer::LateProcess();
  if (const int code = std::exchange(m_EventBeforeButton, 0); code != 0 && peekMenuEvent() == eMessageBox)
    postMenuEvent(code);
}

bool MenuLayerMessage::IsBehindPopup() { return isPopupShown() && !isPopupShown(m_Messages.front().m_Popup); }

bool MenuLayerMessage::IsTouchOnBox() {
  return m_Root->IsVisible() && PointInBounds(GetSVGPos(), m_Boxes[m_ActiveLocation]->GetBounds());
}

// A player who taps the box wants to read on, and cannot see the button or the building behind it.
void MenuLayerMessage::ClaimTouchOnBox() {
  if (MenuControllers::GetTouchData(0).touchThisFrame && IsTouchOnBox()) MenuControllers::ClaimTouch();
  if (MenuControllers::IsTouchClaimed()) MenuHost::Get().holdTouch();
}

bool MenuLayerMessage::ShouldAdvance(bool wasButtonPressed) {
  const bool isTapped = MenuControllers::GetTouchData(0).touchThisFrame;
  if (wasButtonPressed && isTapped) {
    InputManager::Instance().ConsumeInput();
    MenuHost::Get().holdTouch();
  }
  QueuedMessage& message = m_Messages.front();
  const bool isTimed = message.m_Timer != kUntilTapped;
  if (isTimed) message.m_Timer = std::max(0.f, message.m_Timer - g_PollRate);
  const bool hasPopupClosed = !message.m_Popup.empty() && !isPopupShown(message.m_Popup);
  return m_ClearAllMessages > 0 || isTapped || hasPopupClosed || (isTimed && message.m_Timer == 0);
}

void MenuLayerMessage::OpenMessage() {
  const QueuedMessage& message = m_Messages.front();
  m_IsOpen = true;
  m_ActiveLocation = message.m_Location;
  m_MessageText[m_ActiveLocation]->SetText(message.m_Message);
  m_MessageText[m_ActiveLocation]->TriggerTeleTypeReveal();
  PlayTransition();
}

void MenuLayerMessage::CloseMessage() {
  m_IsOpen = false;
  PlayTransition();
  const int dropped = std::max(1, std::exchange(m_ClearAllMessages, 0));
  m_Messages.erase(m_Messages.begin(), m_Messages.begin() + dropped);
}

void MenuLayerMessage::PlayTransition() {
  const std::string name = std::string(m_IsOpen ? "In" : "Out") + kLocations[m_ActiveLocation].sequenceSuffix;
  if (SVGSubAnimationPlayer* player = GetSubAnimationPlayer(eMessages)) playOnce(*player, name);
}

bool MenuLayerMessage::IsInTransition() {
  const SVGSubAnimationPlayer* player = GetSubAnimationPlayer(eMessages);
  return player && !player->Finished();
}
