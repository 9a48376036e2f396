#pragma once
#include <string>

namespace Kiv {

// The on-screen keyboard, for the popups that ask for a name: open it with the old name, show GetInputString while it
// is active, check the text when it has closed.
class Keyboard {
 public:
  // `allChars` is only remembered. `secure` hides the characters where the platform can.
  void Open(const std::string& initializeWithText, bool allChars, bool secure);
  void Close();

  const std::string& GetInputString();
  void SetInputString(const std::string& text);  // the player goes on typing from this text
  bool IsActive();
  bool IsDone() const;  // the player confirmed the text

 private:
  bool m_Opened = false, m_AllChars = false;
  std::string m_Text;
};

}  // namespace Kiv
