#pragma once
#include <string>

#include "engine/objects/ComponentTypes.h"

// Shows the player's own time on a clock. Its hands are objects somewhere below; at 12 they point upwards.
class ClockHands : public Component {
 public:
  static void Describe(ComponentFields<ClockHands>& fields);
  void OnStart() override;
  void OnStep() override;

  std::string m_HourHand, m_MinuteHand;  // names

 private:
  Ref<SceneObject> m_hour, m_minute;
};
