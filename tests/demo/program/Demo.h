#pragma once
#include <string>

#include "engine/objects/ComponentTypes.h"

// What scenes need that try the engine out (`--scene Demo`). The game itself has none of it.

// A button over the picture. Each press shows or hides an object.
class DemoButton : public Component {
 public:
  static void Describe(ComponentFields<DemoButton>& fields);
  std::string m_Text, m_Shows;  // m_Shows: the object's path
  Vector2 m_Place{20, 20}, m_Size{180, 44};

  void OnGui() override;
};

// Sends the walker on its object to a place and back, again and again.
class DemoErrand : public Component {
 public:
  static void Describe(ComponentFields<DemoErrand>& fields);
  Vector3 m_To{0};

  void OnStart() override;
  void OnStep() override;

 private:
  Vector3 m_from{0};
};

void addDemoComponents();
