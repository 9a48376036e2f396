#pragma once
#include <string>

#include "engine/objects/SceneObject.h"

// Shows the local time on a clock model. The hands are descendant objects that point up at 12.
class ClockHands : public Component {
 public:
  static void Describe(ComponentFields<ClockHands>& fields);
  void OnStart() override;
  void OnStep() override;

  std::string m_HourHand, m_MinuteHand;  // names

 private:
  Ref<SceneObject> m_hour, m_minute;
};
