/*
 * Converts the pairs of a message between the network's flat text and the save's JSON; both
 * readers fill the map through AddData.
 */
#include "services/social/SocialData.h"

#include "core/framework/data/SaveGameFormat.h"
#include "engine/base/Text.h"
#include "engine/files/Json.h"

void SocialData::Parse(std::string_view text) {
  for (const std::string_view piece : split(text, ',')) {
    const auto parts = split(piece, ':');
    if (parts.size() >= 2) AddData(parts[0], parts[1]);
  }
}

std::string SocialData::ToString() const {
  std::string text;
  // Nothing is escaped, so keys and values must hold no comma or colon for Parse to read them
  // back.
  for (const auto& [key, value] : m_Data) text += (text.empty() ? "" : ",") + key + ":" + value;
  return text;
}

// The map is saved as a JSON text inside the JSON document.
void SocialData::Serialize(Json& object) const {
  if (m_Data.IsEmpty()) return;
  Json map;
  for (const auto& [key, value] : m_Data) map.Set(key, value);
  object.Set(SaveGameFormat::GetOptimisedID("fbData"), map.Write());
}

void SocialData::DeSerialize(const Json& token) {
  Clear();
  const Json map = Json::Parse(SaveGameFormat::GetProperty(token, "fbData").AsText());
  // Clear has already run, so a text that is no JSON object leaves the map empty.
  if (!map.IsObject()) return;
  for (const auto& [key, value] : map.Members()) AddData(key.AsText(), value.AsText());
}
