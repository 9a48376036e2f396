#pragma once
#include <string>

#include "engine/objects/Ref.h"
#include "screens/popups/SpeedUpCallbacks.h"

class Building;

// One running job, as a building describes it for the task menu.
struct TaskData {
  TaskData(const Ref<Building>& building, SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeftUpdate,
           std::string icon, const std::string& taskName, int duration);

  Ref<Building> m_Building;
  SpeedUpConfirmDelegate m_Callback;
  SpeedUpActionTimeLeftDelegate m_TimeLeftUpdate;
  std::string m_Icon, m_TaskName, m_BuildingName;
  int m_Duration, m_TimeLeft = 0;  // seconds
  int m_PremiumCost = 0;
};
