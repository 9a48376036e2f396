#include "demo/program/Demo.h"

#include "engine/animation/AnimationClips.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/Scenes.h"

void DemoButton::Describe(ComponentFields<DemoButton>& fields) {
  fields.Add("m_Text", &DemoButton::m_Text)
      .Add("m_Shows", &DemoButton::m_Shows)
      .Add("m_Place", &DemoButton::m_Place)
      .Add("m_Size", &DemoButton::m_Size);
}

void DemoButton::OnGui() {
  if (!ImmediateGui::DrawButton({m_Place.x, m_Place.y, m_Size.x, m_Size.y}, m_Text, 20)) return;
  if (SceneObject* object = Scenes::Find(m_Shows)) object->SetActive(!object->IsActiveSelf());
}

void DemoErrand::Describe(ComponentFields<DemoErrand>& fields) { fields.Add("m_To", &DemoErrand::m_To); }

void DemoErrand::OnStart() {
  m_from = GetObject().GetPosition();
  if (auto* clips = GetObject().GetComponentInTree<AnimationClips>()) clips->Play("walk");
}

void DemoErrand::OnStep() {
  auto* walker = GetObject().GetComponent<NavAgent>();
  if (!walker || walker->IsPathPending() || walker->GetRemainingDistance() > .1f) return;
  const bool isHome = distance(GetObject().GetPosition(), m_from) < distance(GetObject().GetPosition(), m_To);
  walker->SetDestination(isHome ? m_To : m_from);
}

void addDemoComponents() {
  ComponentTypes::Add<DemoButton>("DemoButton");
  ComponentTypes::Add<DemoErrand>("DemoErrand");
}
