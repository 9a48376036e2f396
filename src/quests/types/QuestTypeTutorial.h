#pragma once
#include <string_view>

#include "engine/base/Maths.h"
#include "quests/types/QuestType.h"

// The base of the tutorial steps that aim at the camp or report their sub-steps.
class QuestTypeTutorial : public QuestType {
 public:
  static constexpr Vector3 kCampSite{14.5f, 3.74f, 4.5f};

  // A random value within `percentage` (0.1 for a tenth) of `value`, on either side.
  static float GetFuzzyFloat(float value, float percentage);
  // The position of one of `count` villagers who wait in a ring around the camp site.
  static Vector3 GetWaitingPosition(size_t number, size_t count);

 protected:
  void SendStepCompleteAnalytic(std::string_view stepID) const;

  Vector3 m_FocalPoint = kCampSite;  // where the camera and the spotlight aim unless a step chooses otherwise
};
