#pragma once
#include <string>

#include "engine/objects/SceneObject.h"

// The components that only the demo scene uses.

// An on-screen button. Each press shows or hides an object.
class DemoButton : public Component {
 public:
  static void Describe(ComponentFields<DemoButton>& fields);
  std::string m_Text, m_Shows;  // m_Shows: the object's path
  Vector2 m_Place{20, 20}, m_Size{180, 44};

  void OnGui() override;
};

// Makes its object's NavAgent walk to a position and back, repeatedly.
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
