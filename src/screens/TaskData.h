#pragma once
#include <string>

#include "engine/objects/Ref.h"
#include "screens/popups/SpeedUpCallbacks.h"

class Building;

// One running job, as a building describes it for the task menu.
struct TaskData {
  // `taskName` is a phrase tag. Without an icon the row shows the building.
  TaskData(const Ref<Building>& building, SpeedUpConfirmDelegate callback, SpeedUpActionTimeLeftDelegate timeLeftUpdate,
           std::string icon, const std::string& taskName, int duration);

  void Reprice();  // reads the time left, if there is a callback for it
  bool HasEnded() const { return m_TimeLeftCallback && m_TimeLeftCallback() <= 0; }
  void Finish() const;  // does nothing when the job has already ended

  Ref<Building> m_BuildingHandle;
  SpeedUpConfirmDelegate m_Callback;
  SpeedUpActionTimeLeftDelegate m_TimeLeftCallback;
  int m_TaskDurationSeconds = 1;
  std::string m_IconPath, m_LocalisedTaskName, m_BuildingName;
  int m_PremiumCost = 1, m_TimeLeft = 0;  // as of the last Reprice
};
