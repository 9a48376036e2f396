#pragma once
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "engine/objects/Component.h"

// The jetty. A tap on it raises an event for which the fishing tutorial waits.
class FishingJetty : public Component {
 public:
  bool OnTap() {
    EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_JETTY_CLICKED);
    return true;
  }
};
