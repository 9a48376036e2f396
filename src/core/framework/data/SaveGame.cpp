/*
 * Stores an object's state as JSON with a checksum and reads it back, with a backup as second
 * choice. Save seals what Serialize produced; Load hands the first intact document to DeSerialize,
 * or calls Reset. Load also clears m_hasBackup, which makes the next successful Save write the
 * backup.
 */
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
  // MD5TextFile keeps a payload with a wrong checksum too, so having data is not enough.
  return file.IsCheckSumValid() ? Json::Parse(file.GetData()) : Json();
}

bool SaveGame::Save() {
  Json saveData = Json::Object();
  Serialize(saveData);
  MD5TextFile file;
  file.GenerateData(saveData.Write());
  // Writing waits for the disk, and between most autosaves nothing has changed.
  const bool isStored = files::read(GetSavePath()) == file.GetData();
  if (!isStored && !file.WriteData(GetSavePath())) return false;
  // If this fails, the flag stays false and the next save tries again. The result is still true,
  // as the main file is stored.
  if (!m_hasBackup) m_hasBackup = file.WriteData(backupPathOf(*this));
  return true;
}

void SaveGame::Load() {
  m_hasBackup = false;
  for (const std::string& path : {GetSavePath(), backupPathOf(*this)}) {
    if (const Json saveData = readDocument(path); saveData.IsObject()) return DeSerialize(saveData);
    SetAsideUnloadable(path);
  }
  Reset();
}

bool SaveGame::SetAsideUnloadable(const std::string& path) {
  if (!files::isTaken(path)) return false;
  const std::string problem = files::read(path) ? "damaged" : "unreadable";
  if (const std::optional<std::string> aside = files::setAside(path, problem))
    logError("The save " + path + " is " + problem + " and was set aside as " + *aside);
  else
    Device::Abort("The save " + path + " is " + problem + " and cannot be renamed. The next save would overwrite it.");
  return true;
}

std::string SaveGame::GetSavePath() const {
  return Device::GetSaveFolder() + "/PlayerProfile" + m_VersionString + ".dat";
}
