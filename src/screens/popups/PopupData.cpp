#include "screens/popups/PopupData.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "screens/popups/MenuLayerGenericPopup.h"

static PopupData::GenericPopupCallback asCallback(std::function<void()> action) {
  if (!action) return {};
  return [action = std::move(action)](PopupData&) { action(); };
}

void PopupData::AddOption(const std::string& label, GenericPopupCallback callback, std::string backgroundImg) {
  m_OptionLabels.push_back(phrase(label, label));
  m_OptionCallbacks.push_back(std::move(callback));
  m_OptionBackgrounds.push_back(std::move(backgroundImg));
}

void queuePopup(PopupData data) { MenuLayerGenericPopup::QueuePopup(std::move(data)); }

void queueNotice(std::string title, std::string message, std::function<void()> onOK) {
  PopupData notice(std::move(title), std::move(message));
  notice.AddOption("OK", asCallback(std::move(onOK)));
  queuePopup(std::move(notice));
}

void queueQuestion(std::string title, std::string message, std::function<void()> onYes, const std::string& yesLabel) {
  PopupData question(std::move(title), std::move(message));
  question.AddOption("No");
  question.AddOption(yesLabel, asCallback(std::move(onYes)), PopupData::kGreenButton);
  queuePopup(std::move(question));
}
