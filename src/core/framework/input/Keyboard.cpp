/*
 * Passes its calls on to the engine's text entry. Until Open is called, the text lives in m_Text
 * alone and both state queries give false; Close leaves m_Opened set, so GetInputString goes on
 * reading the entry afterwards.
 */
#include "core/framework/input/Keyboard.h"

#include "engine/input/Input.h"

namespace Kiv {

void Keyboard::Open(const std::string& initializeWithText, bool allChars, bool /*secure*/) {
  m_Opened = true;
  m_AllChars = allChars;
  m_Text = initializeWithText;
  Input::OpenTextEntry(initializeWithText);
}

void Keyboard::Close() {
  if (m_Opened) Input::CloseTextEntry();
}

const std::string& Keyboard::GetInputString() {
  if (m_Opened) m_Text = Input::GetTextEntry().text;
  return m_Text;
}

void Keyboard::SetInputString(const std::string& text) {
  m_Text = text;
  if (m_Opened) Input::SetTextEntry(text);
}

bool Keyboard::IsActive() { return m_Opened && Input::GetTextEntry().isOpen; }
bool Keyboard::IsDone() const { return m_Opened && Input::GetTextEntry().isConfirmed; }

}  // namespace Kiv
