#include "core/framework/data/SaveGame.h"

#include "core/framework/data/MD5TextFile.h"
#include "engine/app/Device.h"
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
  if (saveData.IsObject())
    DeSerialize(saveData);
  else
    Reset();
}

std::string SaveGame::GetSavePath() const {
  return Device::GetSaveFolder() + "/PlayerProfile" + m_VersionString + ".dat";
}
