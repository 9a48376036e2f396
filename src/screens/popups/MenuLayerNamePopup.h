#pragma once
#include <string>

#include "Kiv/Menus/MenuLayerMessageBox.h"

// The base of the popups in which the player types a name. A name is cut to its limit while it is typed, and a blank
// one gives way to the old name.
class MenuLayerNamePopup : public MenuLayerMessageBox {
 public:
  enum MenuAction { eCancel = 10000, eConfirm = 10001, eOpenKeyboard = 10002 };

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 protected:
  explicit MenuLayerNamePopup(size_t maxNameLength) : m_MaxNameLength(maxNameLength) {}

  static bool IsTyping();  // the keyboard is open

  virtual std::string GetCurrentName() const = 0;
  virtual void WriteName(const std::string& name) = 0;  // the player has confirmed

 private:
  void OpenKeyboard();
  void ProcessKeyboard();
  std::string WithoutUnknownCharacters(const std::string& text) const;
  void SetTextContent(const std::string& text);
  bool OnMenuEvent(int code) override;
  void Confirm();

  const size_t m_MaxNameLength;  // characters
  SVGText* m_Text = nullptr;
  SVGEntity* m_Caret = nullptr;
  std::string m_TextContent;
  bool m_ValidatedName = true;  // false from the opening of the keyboard until its text has been checked
};
