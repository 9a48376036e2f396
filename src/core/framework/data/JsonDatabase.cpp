/*
 * Loads a JSON object from text or from a built-in resource and keeps it in m_Data.
 */
#include "core/framework/data/JsonDatabase.h"

#include "core/framework/PlatformUtils.h"
#include "core/framework/debug/Debug.h"

bool JsonDatabase::LoadFromData(std::string_view data) {
  std::string error;
  Json root = Json::Parse(data, &error);
  // Valid JSON of another kind, such as [1], is refused as well.
  if (!root.IsObject()) {
    Kiv::Debug::LogError("JsonDatabase: ", error);
    return false;
  }
  m_Data = std::move(root);
  return true;
}

bool JsonDatabase::LoadFromAssetPath(const std::string& path) {
  const auto text = PlatformUtils::LoadResource(path);
  return text && LoadFromData(*text);
}
