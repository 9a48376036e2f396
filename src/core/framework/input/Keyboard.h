#pragma once
#include <string>

namespace Kiv {

// The on-screen keyboard for popups that ask for a name. Open it with the old name, show GetInputString while it is
// active, and validate the text when it has closed.
class Keyboard {
 public:
  // `allChars` and `secure` (hide the characters) have no effect on this platform.
  void Open(const std::string& initializeWithText, bool allChars, bool secure);
  void Close();

  const std::string& GetInputString();
  void SetInputString(const std::string& text);  // replaces the text that the player is typing
  bool IsActive();
  bool IsDone() const;  // the player confirmed the text

 private:
  bool m_Opened = false, m_AllChars = false;
  std::string m_Text;
};

}  // namespace Kiv
