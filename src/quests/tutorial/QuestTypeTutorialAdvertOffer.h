#pragma once
#include <string_view>

#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Points at the advert button of a popup, the first time that the popup offers an advert.
class QuestTypeTutorialAdvertOffer : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 protected:
  // The message is an English text without a phrase.
  QuestTypeTutorialAdvertOffer(std::string_view openEvent, const char* popup, const char* message)
      : m_OpenEvent(openEvent), m_Popup(popup), m_Message(message) {}
  virtual bool IsAdvertOffered() const = 0;

 private:
  enum Phase { eSetup, eWaitForMenu, eWaitForLaunch };

  void OnMenu();

  std::string_view m_OpenEvent;
  const char *m_Popup, *m_Message;
  Lesson m_Lesson;
  Phase m_Phase = eSetup;
};
