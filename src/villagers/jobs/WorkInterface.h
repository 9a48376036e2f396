#pragma once
#include <string>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "engine/base/Clock.h"
#include "villagers/jobs/WorkClock.h"

// Interface helpers shared by harvest buildings, workshops and scavenging spots.

// Sets a resource's icon on a bar or a bubble, unless it already shows that icon.
template <class Holder>
void showResource(Holder& holder, const std::string& resource,
                  void (Economy::*setIcon)(SVGImage&, const std::string&)) {
  if (holder.m_CurrentIcon == resource) return;
  holder.m_CurrentIcon = resource;
  (Economy::Instance().*setIcon)(*holder.m_Icon, resource);
}

// Schedules a notification for the end of the job, allowing half a minute for workers who are still on their way.
inline void scheduleJobNotification(const WorkClock& clock, const char* phraseTag, const std::string& product,
                                    const std::string& id) {
  constexpr int kWalkingTime = 30;  // seconds
  const int seconds = clock.GetTimeLeft() + (clock.m_AWorkerHasArrived ? 0 : kWalkingTime);
  PlayerProfile::Instance().GameNotifications().QueueLocalNotification(
      GameNotifications::eCraft, Clock::GetDate() + Clock::GetLocalOffset() + seconds,
      phraseWith(phraseTag, {phrase(product)}), id);
}
