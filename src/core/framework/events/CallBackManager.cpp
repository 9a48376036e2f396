#include "core/framework/events/CallBackManager.h"

#include <algorithm>

void CallBackManager::RegisterForCallBack(const CallBackDelegate& callBack, std::string_view callBackID) {
  auto& list = m_CallBacks.try_emplace(std::string(callBackID)).first->second.m_CallBacks;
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
  if (--callBacks.m_running == 0)
    std::erase_if(callBacks.m_CallBacks, [](const CallBackDelegate& callBack) { return !callBack.IsAlive(); });
}
