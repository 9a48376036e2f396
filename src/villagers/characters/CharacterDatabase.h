#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/Singleton.h"
#include "core/framework/data/JsonDatabase.h"

// The table "CharacterDatabase": the models and speeds of villagers and animals, and the order in which new villagers
// get their appearance.
class CharacterDatabase : public Singleton<CharacterDatabase> {
 public:
  void LoadDatabase();
  const Json& GetRoot() const { return m_JsonDatabase.GetRoot(); }
  const Json& GetCharacterObject(std::string_view id) const;  // missing for an unknown id

  // Cycles through the ids; returns "" when there are none.
  std::string GetNextCharacterID() { return Next(m_CharacterAssignments, m_CharacterAssignmentIndex); }
  std::string GetNextIdleAnimalID() { return Next(m_IdleAnimalAssignments, m_IdleAnimalAssignmentIndex); }

  int GetNumCharacterIDS() const { return int(m_CharacterAssignments.size()); }
  const std::string& GetCharacterID(int index) const { return m_CharacterAssignments[size_t(index)]; }

  // The index of the next new villager's appearance; saved with the roster.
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
