#pragma once
#include <vector>

#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestTypeTutorial.h"

// What both versions of the opening share. The player picks a language and acknowledges the purchase warning; then the
// narrator tells of the shipwreck while the villagers cheer at the rocks and walk to the camp site.
//
// The load screen stays up until the villagers are placed, and nothing is saved automatically until the end. A game
// that is closed in the middle starts the opening again.
class QuestTypeTutorialOpening : public QuestTypeTutorial {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 protected:
  enum Phase {
    eStartUp,
    eCheckLangauge,
    eShowLanguage,
    eWaitForLanguage,
    eMoveAIToRocks,
    eTrackAIToRocks,
    eWaitForAI,
    eMoveAIToCamp,
    eTrackAIToCamp,
    eFinish
  };

  explicit QuestTypeTutorialOpening(float cheerSeconds) : m_PhaseTimer(cheerSeconds) {}

  virtual void ProcessCamera() = 0;  // every frame, before the phase
  virtual void PlaceVillagers() = 0;
  virtual void BringToRocks(AICharacter& villager, Vector3 position) = 0;
  virtual bool HandOverCamera() { return true; }  // asked every frame at the end, until it returns true

  // A random point around `centre`; x and z are each off by up to that share of their value.
  Vector3 GetFuzzyPoint(Vector3 centre, float share);

  Lesson m_Lesson;
  Phase m_Phase = eStartUp;
  Ref<AICharacter> m_CharacterToFollow;
  std::vector<Ref<AICharacter>> m_AllAI;

 private:
  void ProcessPhase();
  void StartUp();
  void CheckLanguage();
  void MoveAIToRocks();
  void MoveAIToCamp();
  void Advance(const char* stepEvent, Phase next);

  float m_PhaseTimer;  // seconds of cheering that are left
};
