#pragma once
#include "core/framework/events/CallBackManager.h"

// A global event bus, so that systems can react to each other without knowing each other. Events are delivered at once
// and are not stored for later listeners. The shared event ids are in GameEvents.
//
//   EventManager::Instance().RegisterForEvent({this, &CampFire::OnSeason}, GameEvents::GAME_EVENT_SEASON_CHANGE);
//   EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_MOVED, this);
class EventManager {
 public:
  using CallBackDelegate = CallBackManager::CallBackDelegate;

  static EventManager& Instance();

  void RegisterForEvent(const CallBackDelegate& callBack, std::string_view eventID) {
    m_callBacks.RegisterForCallBack(callBack, eventID);
  }
  void DeRegisterForEvent(const CallBackDelegate& callBack, std::string_view eventID) {
    m_callBacks.DeRegisterForCallBack(callBack, eventID);
  }
  void TriggerEvent(std::string_view eventID, const EventData& data = {}) {
    m_callBacks.TriggerCallBack(eventID, data);
  }

 private:
  CallBackManager m_callBacks;
};
