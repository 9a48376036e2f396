/*
 * Loads one JSON tree from the cloud database and hands out references to its sections, so
 * LoadDatabase must run before the getters can find any entries.
 */
#include "economy/ObjectDatabase.h"

#include "core/shell/CloudDatabaseManager.h"

void ObjectDatabase::LoadDatabase() {
  m_JsonDatabase.LoadFromData(CloudDatabaseManager::Instance().GetDatabase("ObjectDatabase"));
}

const Json& ObjectDatabase::GetRoot() const { return m_JsonDatabase.GetRoot(); }
const Json& ObjectDatabase::GetBuildings() const { return GetRoot()["Buildings"]; }
const Json& ObjectDatabase::GetBuildingData(std::string_view buildingId) const { return GetBuildings()[buildingId]; }
const Json& ObjectDatabase::BuildMenuData() const { return GetRoot()["BuildMenu"]; }
