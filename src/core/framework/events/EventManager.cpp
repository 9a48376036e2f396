#include "core/framework/events/EventManager.h"

EventManager& EventManager::Instance() {
  static auto& s_Instance = *new EventManager;  // objects may still raise events while the program ends
  return s_Instance;
}
