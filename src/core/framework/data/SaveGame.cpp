#include "core/framework/data/SaveGame.h"

#include "core/framework/data/MD5TextFile.h"
#include "engine/app/Device.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"

bool SaveGame::Save() {
  Json saveData = Json::Object();
  Serialize(saveData);
  return MD5TextFile().WriteData(saveData.Write(), GetSavePath());
}

void SaveGame::Load() {
  MD5TextFile file;
  file.LoadData(GetSavePath());
  const Json saveData = file.IsCheckSumValid() ? Json::Parse(file.GetData()) : Json();
  if (saveData.IsObject()) return DeSerialize(saveData);
  SetAsideUnloadable(GetSavePath());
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
