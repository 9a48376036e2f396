/*
 * Shows a PopupData record as a message with up to three buttons and passes the player's answer to
 * the record's callback. A record waits in the static m_PopupData until EnterPage takes it over as
 * m_Shown, and from then on drawing, updating and answering use only m_Shown. UpdatePopup redraws
 * everything from the record, both on opening and after each run of its update callback.
 */
#include "screens/popups/MenuLayerGenericPopup.h"

#include <utility>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"
#include "screens/Pages.h"

// ---- showing a record ----

std::shared_ptr<PopupData> MenuLayerGenericPopup::Accept(PopupData data) {
  Kiv::Debug::Assert(data.m_OptionLabels.size() <= eThreeButtons, "Too many options added");
  return std::make_shared<PopupData>(std::move(data));
}

void MenuLayerGenericPopup::QueuePopup(PopupData data) {
  m_PopupData = Accept(std::move(data));
  queuePopup(Popup::Generic);
}

void MenuLayerGenericPopup::ForceShowPopup(PopupData data) {
  // The waiting record is set aside because EnterPage reads m_PopupData, which must hold the
  // forced record during showPopup. It is put back at the end, so a queued popup still shows its
  // own text.
  std::shared_ptr<PopupData> waiting = std::exchange(m_PopupData, Accept(std::move(data)));
  if (auto* popup = findLayer<MenuLayerGenericPopup>(); popup && showPopup(Popup::Generic)) {
    popup->m_Shown = m_PopupData;  // a popup that was up already is not entered again
    popup->UpdatePopup();
  }
  m_PopupData = std::move(waiting);
}

// ---- the layer ----

bool MenuLayerGenericPopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  Bind(m_ExitButton, "Exit_Null");
  Bind(m_creditsGradient, "creditsGradient");
  Bind(m_TitleBoard, "TitleBoard");
  Bind(m_Title, "Var:Title");
  Bind(m_Message, "Var:Message");
  BindButtons(eOneButtons, {"Button"});
  BindButtons(eTwoButtons, {"Button01_001", "Button01_002"});
  BindButtons(eThreeButtons, {"Button01_003", "Button01_004", "Button01_005"});
  return isInstanced;
}

void MenuLayerGenericPopup::BindButtons(Layout layout, std::initializer_list<const char*> images) {
  // Layouts start at one button, so the row for two buttons sits at index 1.
  ButtonRow& row = m_Layouts[layout - 1];
  const std::string name = numbered("Buttons_#", layout);
  Bind(row.m_Root, name);
  for (const char* image : images) {
    Button& button = row.m_Buttons.emplace_back();
    // The size is read after the new button was added, so the text numbers within a row start at
    // 1.
    Bind(button.m_Text, name + numbered(".#_Text", int(row.m_Buttons.size())));
    Bind(button.m_BG, image);
    SetAutoFontSize(*button.m_Text, *button.m_BG, .85f);
  }
}

void MenuLayerGenericPopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  // Falls back to an empty record, since UpdatePopup, Process and IsCostly use m_Shown without a
  // null check.
  m_Shown = m_PopupData ? m_PopupData : std::make_shared<PopupData>();
  UpdatePopup();
}

void MenuLayerGenericPopup::UpdatePopup() {
  const PopupData& data = *m_Shown;
  if (data.m_ForceClosed) return removePopup(Popup::Generic);

  m_creditsGradient->SetVisible(data.m_ShowBackgroundGradient);
  m_TitleBoard->SetVisible(!data.m_Title.empty());
  m_Title->SetText(phrase(data.m_Title, data.m_Title));
  m_Title->SetFontSize(float(data.m_TitleFontSize));
  m_Message->SetText(phrase(data.m_Message, data.m_Message));
  m_Message->SetFontSize(float(data.m_MessageFontSize));
  m_ExitButton->SetVisible(data.m_HasDimissButton);

  const size_t count = data.m_OptionLabels.size();
  // More than three labels select the layout without buttons. No row matches such a count either,
  // so all rows are hidden and the loop below does not run.
  m_CurrentLayout = count <= eThreeButtons ? Layout(count) : eZeroButtons;
  for (const ButtonRow& row : m_Layouts) row.m_Root->SetVisible(row.m_Buttons.size() == count);
  for (size_t i = 0; i < size_t(m_CurrentLayout); i++) {
    const Button& button = m_Layouts[m_CurrentLayout - 1].m_Buttons[i];
    button.m_Text->SetText(data.m_OptionLabels[i]);
    // Indexed by label, so the record needs at least as many backgrounds as labels.
    button.m_BG->SetTexture(data.m_OptionBackgrounds[i]);
  }
}

void MenuLayerGenericPopup::Process() {
  MenuLayerMessageBox::Process();
  if (!HasFocus()) return;
  MenuHost::Get().holdTouch();
  // The local pointer keeps the record alive while its own callback runs, even if that callback
  // puts another record in m_Shown. Redrawing afterwards shows its changes in the same frame.
  if (const auto data = m_Shown; data->m_UpdateCallback) {
    data->m_UpdateCallback(*data);
    UpdatePopup();
  }
  HandleMenuEvent();
}

bool MenuLayerGenericPopup::OnMenuEvent(int code) {
  if (code < eExit || code > eButtonThree) return false;
  // Button codes become indexes from 0, so 10002 gives 1. The exit code closes the popup without
  // calling anything.
  if (code != eExit) FireOptionCallback(code - eButtonOne);
  removePopup(Popup::Generic);
  return true;
}

// An answer without a callback, such as "Cancel", only closes the popup. A single answer leaves no choice.
bool MenuLayerGenericPopup::IsCostly(int code) const {
  const auto& callbacks = m_Shown->m_OptionCallbacks;
  // The exit code gives -1 here and is therefore not costly.
  const int index = code - eButtonOne;
  return callbacks.size() > 1 && index >= 0 && index < int(callbacks.size()) && callbacks[size_t(index)];
}

void MenuLayerGenericPopup::FireOptionCallback(int index) {
  const auto data = m_Shown;  // the callback may show another record
  // A record may have fewer callbacks than labels, or empty ones; such an answer does nothing
  // here.
  if (size_t(index) < data->m_OptionCallbacks.size() && data->m_OptionCallbacks[size_t(index)])
    data->m_OptionCallbacks[size_t(index)](*data);
}
