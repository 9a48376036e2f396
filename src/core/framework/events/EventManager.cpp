#include "core/framework/events/EventManager.h"

EventManager& EventManager::Instance() {
  static auto& s_Instance = *new EventManager;  // never destroyed, since objects may raise events during shutdown
  return s_Instance;
}
