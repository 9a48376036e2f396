#pragma once
#include <string>

#include "engine/objects/ComponentTypes.h"

// What scenes need that try the engine out (`--scene Workshop`). The game itself has none of it.

// A button over the picture. Each press shows or hides an object.
class WorkshopButton : public Component {
 public:
  static void Describe(ComponentFields<WorkshopButton>& fields);
  std::string m_Text, m_Shows;  // m_Shows: the object's path
  Vector2 m_Place{20, 20}, m_Size{180, 44};

  void OnGui() override;
};

// Sends the walker on its object to a place.
class WorkshopErrand : public Component {
 public:
  static void Describe(ComponentFields<WorkshopErrand>& fields);
  Vector3 m_To{0};

  void OnStart() override;
};

void addWorkshopComponents();
