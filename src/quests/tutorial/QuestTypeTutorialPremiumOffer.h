/*
 * Holds what differs between the popups that are explained this way: the event, the layer, the
 * size of the spot and the phrase.
 */
#pragma once
#include <string_view>

#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Highlights and explains a popup that offers help for pearls, the first time that it opens.
class QuestTypeTutorialPremiumOffer : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 protected:
  QuestTypeTutorialPremiumOffer(std::string_view openEvent, const char* popup, float spotDiameter,
                                const char* phraseTag)
      : m_OpenEvent(openEvent), m_Popup(popup), m_SpotDiameter(spotDiameter), m_PhraseTag(phraseTag) {}
  // Called once, from the first phase; override it to reveal other elements.
  virtual void RevealElements() const { Lesson::Reveal({UIElement::eHUD_Premium}); }

 private:
  enum Phase { eStartup, eWaitForMenu, eHighlightTime, eShowMessage };

  void OnMenu();

  // A view owns no text, so the string passed in must outlive the step. The same goes for the two
  // pointers below.
  std::string_view m_OpenEvent;
  const char* m_Popup;
  float m_SpotDiameter;
  const char* m_PhraseTag;
  Lesson m_Lesson;
  Phase m_Phase = eStartup;
};
