#pragma once
#include <string_view>

#include "core/framework/Singleton.h"
#include "core/framework/data/JsonDatabase.h"
#include "engine/files/Json.h"

// The world properties of each building (template, footprint, models and sounds) and the layout of the build menu.
// Unknown entries read as missing.
class ObjectDatabase : public Singleton<ObjectDatabase> {
 public:
  void LoadDatabase();
  const Json& GetRoot() const;
  const Json& GetBuildings() const;
  const Json& GetBuildingData(std::string_view buildingId) const;
  const Json& BuildMenuData() const;

 private:
  friend class Singleton<ObjectDatabase>;
  ObjectDatabase() = default;
  JsonDatabase m_JsonDatabase;
};
