#include "screens/TaskData.h"

#include "world/Building.h"

// STAND-IN: neutral answers until this class is built.
TaskData::TaskData(const Ref<Building>& building, SpeedUpConfirmDelegate callback,
                   SpeedUpActionTimeLeftDelegate timeLeftUpdate, std::string icon, const std::string& taskName,
                   int duration)
    : m_Building(building),
      m_Callback(std::move(callback)),
      m_TimeLeftUpdate(std::move(timeLeftUpdate)),
      m_Icon(std::move(icon)),
      m_TaskName(taskName),
      m_Duration(duration) {}
