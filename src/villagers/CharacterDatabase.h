#pragma once
#include "core/framework/Singleton.h"

// Who can live on the island, and what they look like.
class CharacterDatabase : public Singleton<CharacterDatabase> {
 public:
  // The look that the next new villager gets; saved with the roster.
  int GetCharacterAssignmentIndex() const { return m_CharacterAssignmentIndex; }
  void SetCharacterAssignmentIndex(int index) { m_CharacterAssignmentIndex = index; }

 private:
  friend class Singleton<CharacterDatabase>;
  CharacterDatabase() = default;
  int m_CharacterAssignmentIndex = 0;
};
