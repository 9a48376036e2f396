#include "core/framework/data/SaveGame.h"

#include "core/framework/data/MD5TextFile.h"
#include "engine/app/Device.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"

static std::string backupPathOf(const SaveGame& save) { return save.GetSavePath() + ".backup"; }

// Anything but an object when the file is missing or damaged.
static Json readDocument(const std::string& path) {
  MD5TextFile file;
  file.LoadData(path);
  return file.IsCheckSumValid() ? Json::Parse(file.GetData()) : Json();
}

bool SaveGame::Save() {
  Json saveData = Json::Object();
  Serialize(saveData);
  MD5TextFile file;
  file.GenerateData(saveData.Write());
  if (!file.WriteData(GetSavePath())) return false;
  if (!m_hasBackup) m_hasBackup = file.WriteData(backupPathOf(*this));
  return true;
}

void SaveGame::Load() {
  m_hasBackup = false;
  Json saveData = readDocument(GetSavePath());
  if (!saveData.IsObject()) {
    SetAsideUnloadable(GetSavePath());
    saveData = readDocument(backupPathOf(*this));
  }
  if (saveData.IsObject())
    DeSerialize(saveData);
  else
    Reset();
}

bool SaveGame::SetAsideUnloadable(const std::string& path) {
  if (!files::isTaken(path)) return false;
  const std::string problem = files::read(path) ? "damaged" : "unreadable";
  const std::optional<std::string> aside = files::setAside(path, problem);
  logError("The save " + path + " is " + problem +
           (aside ? " and was set aside as " + *aside : " and cannot be set aside"));
  return true;
}

std::string SaveGame::GetSavePath() const {
  return Device::GetSaveFolder() + "/PlayerProfile" + m_VersionString + ".dat";
}
