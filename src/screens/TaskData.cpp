/*
 * Keeps a job's callbacks with a snapshot of its time left and price. Reprice renews the snapshot,
 * while HasEnded and Finish ask the live callback.
 */
#include "screens/TaskData.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "world/Building.h"

TaskData::TaskData(const Ref<Building>& building, SpeedUpConfirmDelegate callback,
                   SpeedUpActionTimeLeftDelegate timeLeftUpdate, std::string icon, const std::string& taskName,
                   int duration)
    : m_BuildingHandle(building),
      m_Callback(std::move(callback)),
      m_TimeLeftCallback(std::move(timeLeftUpdate)),
      m_TaskDurationSeconds(duration),
      m_IconPath(std::move(icon)),
      m_LocalisedTaskName(phrase(taskName)) {
  // Needs the callback already moved into its member, which the initialisers have done.
  Reprice();
  if (!building) return;
  m_BuildingName = phrase(building->GetDatabaseID());
  if (m_IconPath.empty()) m_IconPath = "SVG/PNG/BuildingRenders/" + building->GetDatabaseID();
}

// Without a time callback the defaults stay: price 1, time left 0.
void TaskData::Reprice() {
  if (!m_TimeLeftCallback) return;
  m_TimeLeft = m_TimeLeftCallback();
  m_PremiumCost = Economy::Instance().ConvertTimeToPremium(m_TimeLeft);
}

// Takes no payment; the caller has to do that first.
void TaskData::Finish() const {
  if (!m_Callback || HasEnded()) return;
  if (m_BuildingHandle) m_BuildingHandle->SaveDataDirty();  // or the next save keeps the old time but not the pearls
  m_Callback();
}
