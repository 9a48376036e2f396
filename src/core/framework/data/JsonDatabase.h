#pragma once
#include <string>
#include <string_view>

#include "engine/files/Json.h"

// A table that is one JSON object.
class JsonDatabase {
 public:
  virtual ~JsonDatabase() = default;

  // False, and the table stays as it was, when the text is not one JSON object.
  bool LoadFromData(std::string_view data);
  bool LoadFromAssetPath(const std::string& path);  // a built-in text

  const Json& GetRoot() const { return m_Data; }

 protected:
  Json m_Data = Json::Object();
};
