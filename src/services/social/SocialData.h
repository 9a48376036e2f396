#pragma once
#include <string>
#include <string_view>

#include "core/framework/OrderedMap.h"

class Json;

// The payload of a message between friends: pairs of texts, written as "key:value,key:value".
class SocialData {
 public:
  SocialData() = default;
  explicit SocialData(std::string_view text) { Parse(text); }

  // The text comes from another user. A piece without ":" is skipped, and so is a repeated key.
  void Parse(std::string_view text);
  std::string ToString() const;

  void AddData(std::string_view key, std::string_view value) { m_Data.Add(key, value); }  // the key must be new
  void Clear() { m_Data.Clear(); }
  bool ContainsKey(std::string_view key) const { return m_Data.Has(key); }
  std::string& operator[](std::string_view key) { return m_Data[key]; }

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);

 private:
  OrderedMap<std::string> m_Data;
};
