#include "presentation/effects/ClockHands.h"

#include "engine/base/Clock.h"
#include "engine/objects/ComponentTypes.h"

void ClockHands::Describe(ComponentFields<ClockHands>& fields) {
  fields.Add("m_HourHand", &ClockHands::m_HourHand).Add("m_MinuteHand", &ClockHands::m_MinuteHand);
}

void ClockHands::OnStart() {
  m_hour = GetObject().FindRecursive(m_HourHand);
  m_minute = GetObject().FindRecursive(m_MinuteHand);
}

void ClockHands::OnStep() {
  if (!m_hour || !m_minute) return;
  const CalendarDate now = localCalendar();
  const float hours = float(now.hour > 12 ? now.hour - 12 : now.hour) + float(now.minute) / 60;
  const float minutes = float(now.minute) + float(now.second) / 60;
  const Quaternion toFront = aboutAxis(kUp, 180);
  m_hour->SetLocalRotation(toFront * aboutAxis(kForward, hours / 12 * 360));
  m_minute->SetLocalRotation(toFront * aboutAxis(kForward, minutes / 60 * 360));
}
