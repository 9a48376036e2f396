#pragma once
#include <string_view>

#include "quests/types/QuestTypeTutorial.h"
#include "screens/shared/MenuLayerMessage.h"

// Explains a popup that offers help for pearls or for an advert. While no advert can be shown it mentions only the
// pearls, once; the step ends when it could explain both.
class QuestTypeTutorialOfferHint : public QuestTypeTutorial {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;
  void Serialize(Json& object) const override;
  void DeSerialize(const Json& token) override;

 protected:
  // `location` is where the message covers neither the popup's title nor its buttons.
  QuestTypeTutorialOfferHint(std::string_view openEvent, const char* popup, const char* phraseTag,
                             const char* phraseTagWithoutAdverts, MenuLayerMessage::Location location)
      : m_OpenEvent(openEvent),
        m_Popup(popup),
        m_PhraseTag(phraseTag),
        m_PhraseTagWithoutAdverts(phraseTagWithoutAdverts),
        m_Location(location) {}

 private:
  enum Phase { eStartup, eWaitForMenu, eShowMessage, eDone };

  void OnMenu();
  void ShowMessage();

  std::string_view m_OpenEvent;
  const char *m_Popup, *m_PhraseTag, *m_PhraseTagWithoutAdverts;
  MenuLayerMessage::Location m_Location;
  Phase m_Phase = eStartup;
  bool m_HasSeenBasicMessage = false;
};
