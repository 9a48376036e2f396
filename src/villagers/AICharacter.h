#pragma once
#include "engine/objects/ComponentTypes.h"

// The figure on the island that stands for a villager or an animal.
class AICharacter : public Component {
 public:
  bool IsInsideBuilding() const { return m_IsInsideBuilding; }
  void SetIsInsideBuilding(bool inside) { m_IsInsideBuilding = inside; }

 private:
  bool m_IsInsideBuilding = false;
};
