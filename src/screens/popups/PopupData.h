#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Ref.h"

class Building;

// What one generic popup shows: a title, a message and up to three options. Title, message and labels are phrase tags,
// or plain text when the dictionary has no such tag.
struct PopupData {
  using GenericPopupCallback = std::function<void(PopupData&)>;
  static constexpr const char* kPlainButton = "SVG/PNG/Lozenge_Button.png";
  static constexpr const char* kGreenButton = "SVG/PNG/Lozenge_ButtonGreen.png";  // the option to steer the player to

  PopupData() = default;
  PopupData(std::string title, std::string message) : m_Title(std::move(title)), m_Message(std::move(message)) {}

  // The callback runs before the popup is removed, so a follow-up popup must be queued. Without a callback the option
  // only closes the popup.
  void AddOption(const std::string& label, GenericPopupCallback callback = {},
                 std::string backgroundImg = kPlainButton);

  Ref<Building> m_Building;  // context for the callbacks
  std::string m_ResourceID;  // a resource id for the callbacks
  std::string m_Title, m_Message;
  bool m_ShowBackgroundGradient = true;
  int m_MessageFontSize = 60, m_TitleFontSize = 80;
  bool m_HasDimissButton = false;
  GenericPopupCallback m_UpdateCallback;  // runs every frame while the popup has the focus, and may change this record
  std::vector<GenericPopupCallback> m_OptionCallbacks;
  std::vector<std::string> m_OptionLabels, m_OptionBackgrounds;
  bool m_ForceClosed = false;  // set by the update callback to close the popup
};

// One button of a question; the fields are those of PopupData::AddOption.
struct PopupAnswer {
  std::string m_Label;
  PopupData::GenericPopupCallback m_Callback{};
  std::string m_Background = PopupData::kPlainButton;
};

// These show the generic popup as soon as no other popup is up. A later call replaces a popup that is still waiting.
void queuePopup(PopupData data);
// A message with one button, "OK".
void queueNotice(std::string title, std::string message, std::function<void()> onOK = {});
// A message with up to three answers, from left to right:
//   queueQuestion("QuitTitle", "QuitMessage", {{"Yes", [](PopupData&) { Device::Quit(); }}, {"No"}});
void queueQuestion(std::string title, std::string message, std::vector<PopupAnswer> answers);
