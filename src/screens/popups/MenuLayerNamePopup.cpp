/*
 * Lets the player edit a name through the on-screen keyboard and hands it to the derived class on
 * confirmation. While the keyboard is open, ProcessKeyboard copies its text into m_TextContent
 * each frame, cleaned and shortened, and writes the result back. m_ValidatedName marks whether a
 * typed text still awaits its last check; Confirm forces that check before WriteName is called.
 */
#include "screens/popups/MenuLayerNamePopup.h"

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/events/EventManager.h"
#include "core/shell/GameWorld.h"
#include "engine/files/Codecs.h"
#include "hud/panels/MenuOptionPeopleStatusRow.h"

// Layers run only after the menus have started, and from then on there is a keyboard.
static Kiv::Keyboard& keyboard() { return *MenuRoot::Instance()->GetKeyboard(); }

bool MenuLayerNamePopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  Bind(m_Text, "Var:Text");
  Bind(m_Caret, "Caret");
  m_Text->SetTextBoxType(SVGTextBox_Fit);
  return isInstanced;
}

void MenuLayerNamePopup::EnterPage() {
  // Keeps ProcessKeyboard from reading the keyboard until OpenKeyboard has given it this popup's
  // text.
  m_ValidatedName = true;
  SetTextContent(GetCurrentName());
  m_Caret->SetVisible(false);
  MenuLayerMessageBox::EnterPage();
}

bool MenuLayerNamePopup::ExitPage(eMenuAction action) {
  // Cancelling does not close the keyboard itself, so every way out relies on this call.
  keyboard().Close();
  return MenuLayerMessageBox::ExitPage(action);
}

void MenuLayerNamePopup::Process() {
  MenuLayerMessageBox::Process();
  if (!HasFocus()) return;
  ProcessKeyboard();
  MenuHost::Get().holdTouch();
  HandleMenuEvent();
}

// ---- typing ----

bool MenuLayerNamePopup::IsTyping() { return keyboard().IsActive(); }

void MenuLayerNamePopup::OpenKeyboard() {
  keyboard().Open(m_TextContent, false, false);
  m_ValidatedName = false;
}

// The text is read once more after the keyboard has closed, since the last letter may come in the same frame as Return.
void MenuLayerNamePopup::ProcessKeyboard() {
  const bool isTyping = IsTyping();
  m_Caret->SetVisible(isTyping);
  if (m_ValidatedName) return;
  if (keyboard().GetInputString() != m_TextContent) {
    // Characters are removed before the text is cut, so those that cannot be shown do not use up
    // the limit. The result goes back to the keyboard, or the two texts would differ again in the
    // next frame.
    SetTextContent(firstCharacters(WithoutUnknownCharacters(keyboard().GetInputString()), m_MaxNameLength));
    keyboard().SetInputString(m_TextContent);
  }
  if (isTyping) return;
  // An empty text or one of spaces alone is replaced only after typing has ended, so the player
  // can clear the field and start afresh.
  if (m_TextContent.find_first_not_of(' ') == std::string::npos) SetTextContent(GetCurrentName());
  m_ValidatedName = true;
}

// Removes the characters that the game cannot show, such as emoji.
std::string MenuLayerNamePopup::WithoutUnknownCharacters(const std::string& text) const {
  // The test runs on UTF-16 units. A character beyond the basic plane, as many emoji are, consists
  // of two units that are tested separately.
  std::u16string characters = toUtf16(text);
  std::erase_if(characters, [this](char16_t character) { return !m_Text->CanShow(character); });
  return toUtf8(characters);
}

void MenuLayerNamePopup::SetTextContent(const std::string& text) {
  constexpr float kCaretGap = 10;
  m_TextContent = text;
  m_Text->SetText(text.empty() ? " " : text);
  // The caret stands half the text width plus the gap from the centre: a width of 120 puts it at
  // 70, or at -70 for right-to-left text. An empty text puts it at 0.
  const float end = text.empty() ? 0 : m_Text->GetSize().x / 2 + kCaretGap;
  m_Caret->SetPositionX(m_Text->IsRightToLeft() ? -end : end);
}

// ---- buttons ----

bool MenuLayerNamePopup::OnMenuEvent(int code) {
  switch (code) {
    case eOpenKeyboard:
      // A further press while typing must not restart the keyboard.
      if (!IsTyping()) OpenKeyboard();
      return true;
    case eConfirm:
      Confirm();
      [[fallthrough]];
    case eCancel:
      removePopup(GetName());
      return true;
    default:
      return false;
  }
}

void MenuLayerNamePopup::Confirm() {
  // Closing comes first, because ProcessKeyboard makes its final check only when the keyboard is
  // no longer active. If it was never opened, the check is skipped and the current name is written
  // again.
  keyboard().Close();
  ProcessKeyboard();
  WriteName(m_TextContent);
  // The save is requested after WriteName, so that it can include the new name.
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
  EventManager::Instance().TriggerEvent(MenuOptionPeopleStatusRow::REFRESH_NAME_EVENT_ID);
}
