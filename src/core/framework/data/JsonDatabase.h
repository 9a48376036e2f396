#pragma once
#include <string>
#include <string_view>

#include "engine/files/Json.h"

// A table in the form of a JSON object.
class JsonDatabase {
 public:
  virtual ~JsonDatabase() = default;

  // Returns false and changes nothing when the text is not a JSON object.
  bool LoadFromData(std::string_view data);
  bool LoadFromAssetPath(const std::string& path);  // a built-in text

  const Json& GetRoot() const { return m_Data; }

 protected:
  Json m_Data = Json::Object();
};
