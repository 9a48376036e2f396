#pragma once
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "engine/objects/Component.h"

// The jetty from which people go fishing. A tap on it shows where.
class FishingJetty : public Component {
 public:
  bool OnTap() {
    EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_JETTY_CLICKED);
    return true;
  }
};
