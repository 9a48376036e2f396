#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Stages a storm that damages the tool shed, so that the next lesson has something to repair.
class QuestTypeTutorialWeatherEvents : public QuestType {
 public:
  void Process() override;

 private:
  enum Phase { eWait, eStartWeather, eFocusOnFire, eDamageBuildings, eReportDamage, eDone };
  static constexpr float m_QuestDelay = 10, m_WeatherDelay = 5, m_LetterboxDelay = 3;  // seconds

  bool HasDelayPassed();  // counts it down
  void WaitForQuietMoment();
  void AnnounceStorm();
  void CloseLetterBox();
  void DamageToolShed();
  void ReportDamage();

  Lesson m_Lesson;
  Phase m_Phase = eWait;
  float m_Delay = m_QuestDelay;
};
