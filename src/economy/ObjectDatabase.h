#pragma once
#include <string_view>

#include "core/framework/Singleton.h"
#include "core/framework/data/JsonDatabase.h"
#include "engine/files/Json.h"

// The template, footprint, models and sounds of each building, and the layout of the build menu. Unknown entries return
// a missing value.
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
