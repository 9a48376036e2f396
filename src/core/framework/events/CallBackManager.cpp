#include "core/framework/events/CallBackManager.h"

#include <algorithm>

static void removeDeadCallBacks(std::vector<CallBackManager::CallBackDelegate>& list) {
  std::erase_if(list, [](const auto& callBack) { return !callBack.IsAlive(); });
}

void CallBackManager::RegisterForCallBack(const CallBackDelegate& callBack, std::string_view callBackID) {
  auto& [list, running] = m_CallBacks.try_emplace(std::string(callBackID)).first->second;
  // Buildings do not deregister when they are destroyed, and some of their events are hardly ever triggered.
  if (!running) removeDeadCallBacks(list);
  if (callBack.IsAlive() && std::find(list.begin(), list.end(), callBack) == list.end()) list.push_back(callBack);
}

void CallBackManager::DeRegisterForCallBack(const CallBackDelegate& callBack, std::string_view callBackID) {
  auto entry = m_CallBacks.find(callBackID);
  if (entry == m_CallBacks.end()) return;
  auto& list = entry->second.m_CallBacks;
  auto found = std::find(list.begin(), list.end(), callBack);
  if (found == list.end()) return;
  if (entry->second.m_running)
    *found = {};
  else
    list.erase(found);
}

void CallBackManager::TriggerCallBack(std::string_view callBackID, const EventData& data) {
  auto entry = m_CallBacks.find(callBackID);
  if (entry == m_CallBacks.end()) return;
  CallBackData& callBacks = entry->second;

  ++callBacks.m_running;
  const size_t count = callBacks.m_CallBacks.size();
  for (size_t i = 0; i < count; ++i) {
    const CallBackDelegate callBack = callBacks.m_CallBacks[i];  // a copy, because the callback may change the list
    if (callBack.IsAlive()) callBack.Call(data);
  }
  if (--callBacks.m_running == 0) removeDeadCallBacks(callBacks.m_CallBacks);
}
