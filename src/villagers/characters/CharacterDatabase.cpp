/*
 * Reads the character table and deals out ids from its two order lists, each with an index of its
 * own. LoadDatabase fills both lists; until then Next finds them empty and returns "".
 */
#include "villagers/characters/CharacterDatabase.h"

#include "core/shell/CloudDatabaseManager.h"

static std::vector<std::string> readOrder(const Json& order, const char* otherwise) {
  if (order.IsMissing()) return {otherwise};
  std::vector<std::string> ids;
  for (auto& [name, id] : order.Members()) ids.push_back(id.AsText());
  return ids;
}

void CharacterDatabase::LoadDatabase() {
  m_JsonDatabase.LoadFromData(CloudDatabaseManager::Instance().GetDatabase("CharacterDatabase"));
  m_CharacterAssignments = readOrder(GetRoot()["CharacterAssignmentOrder"], "MaleA");
  m_IdleAnimalAssignments = readOrder(GetRoot()["IdleAnimalSpawnOrder"], "Goat");
}

const Json& CharacterDatabase::GetCharacterObject(std::string_view id) const { return GetRoot()["Characters"][id]; }

std::string CharacterDatabase::Next(const std::vector<std::string>& order, int& index) {
  if (order.empty()) return "";
  // With three ids, index 3 wraps to 0; a saved index beyond a shortened list does too.
  if (index < 0 || size_t(index) >= order.size()) index = 0;
  return order[size_t(index++)];
}
