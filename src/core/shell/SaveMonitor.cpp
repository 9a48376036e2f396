#include "core/shell/SaveMonitor.h"

#include <utility>

#include "core/shell/PlayerProfile.h"
#include "engine/app/Device.h"
#include "engine/base/Log.h"
#include "screens/popups/PopupData.h"

bool SaveMonitor::Record(const std::string& path, bool isWritten) {
  if (!isWritten) {
    logError("SAVE FAILED : " + path + " could not be written");
    m_FailingPaths.insert(path);
    Device::SetFailure("The game could not be saved in " + Device::GetSaveFolder() + ". The latest progress is lost.");
  } else if (m_FailingPaths.erase(path) && m_FailingPaths.empty()) {
    Device::SetFailure("");
  }
  return isWritten;
}

void SaveMonitor::Process() {
  const bool isSaveFailing = !m_FailingPaths.empty() && !m_HasReportedFailedSave;
  if ((!m_LoadFailure && !isSaveFailing) || !PlayerProfile::Instance().IsSafeToShowPopup()) return;
  if (m_LoadFailure) {
    queueNotice("LoadFailed_Title", std::exchange(m_LoadFailure, nullptr));
  } else {
    m_HasReportedFailedSave = true;
    queueNotice("SaveFailed_Title", "SaveFailed_Msg");
  }
}
