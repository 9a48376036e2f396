/*
 * Builds the record for a generic popup and passes it on. A notice is a question with one answer,
 * queueQuestion turns its answers into options, and both end in queuePopup.
 */
#include "screens/popups/PopupData.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "screens/popups/MenuLayerGenericPopup.h"

void PopupData::AddOption(const std::string& label, GenericPopupCallback callback, std::string backgroundImg) {
  // The three lists grow together, so one index finds an option's label, callback and background.
  m_OptionLabels.push_back(phrase(label, label));
  m_OptionCallbacks.push_back(std::move(callback));
  m_OptionBackgrounds.push_back(std::move(backgroundImg));
}

void queuePopup(PopupData data) { MenuLayerGenericPopup::QueuePopup(std::move(data)); }

void queueNotice(std::string title, std::string message, std::function<void()> onOK) {
  PopupAnswer ok{"OK"};
  // Wrapped only when set, because calling an empty std::function throws.
  if (onOK) ok.m_Callback = [onOK = std::move(onOK)](PopupData&) { onOK(); };
  queueQuestion(std::move(title), std::move(message), {std::move(ok)});
}

void queueQuestion(std::string title, std::string message, std::vector<PopupAnswer> answers) {
  PopupData question(std::move(title), std::move(message));
  for (PopupAnswer& answer : answers)
    question.AddOption(answer.m_Label, std::move(answer.m_Callback), std::move(answer.m_Background));
  queuePopup(std::move(question));
}
