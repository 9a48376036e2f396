#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/Singleton.h"
#include "core/framework/data/JsonDatabase.h"

// "CharacterDatabase": who can live on the island, what they look like, how fast they go, and in which order new
// villagers get their looks.
class CharacterDatabase : public Singleton<CharacterDatabase> {
 public:
  void LoadDatabase();
  const Json& GetRoot() const { return m_JsonDatabase.GetRoot(); }
  const Json& GetCharacterObject(std::string_view id) const;  // missing when there is none

  // Cycles through the ids; returns "" when there are none.
  std::string GetNextCharacterID() { return Next(m_CharacterAssignments, m_CharacterAssignmentIndex); }
  std::string GetNextIdleAnimalID() { return Next(m_IdleAnimalAssignments, m_IdleAnimalAssignmentIndex); }

  int GetNumCharacterIDS() const { return int(m_CharacterAssignments.size()); }
  const std::string& GetCharacterID(int index) const { return m_CharacterAssignments[size_t(index)]; }

  // The look that the next new villager gets; saved with the roster.
  int GetCharacterAssignmentIndex() const { return m_CharacterAssignmentIndex; }
  void SetCharacterAssignmentIndex(int index) { m_CharacterAssignmentIndex = index; }

 private:
  friend class Singleton<CharacterDatabase>;
  CharacterDatabase() = default;
  static std::string Next(const std::vector<std::string>& order, int& index);

  JsonDatabase m_JsonDatabase;
  std::vector<std::string> m_CharacterAssignments, m_IdleAnimalAssignments;
  int m_CharacterAssignmentIndex = 0, m_IdleAnimalAssignmentIndex = 0;
};
