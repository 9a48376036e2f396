/*
 * Two small components for trying out scenes, and the function that registers them by name. The
 * button is drawn in the GUI pass and, when pressed, flips the active state of the object it
 * names; the errand gives its walker one destination at the start.
 */
#include "app/Workshop.h"

#include "engine/drawing/ImmediateGui.h"
#include "engine/objects/Scenes.h"
#include "engine/walking/Walking.h"

void WorkshopButton::Describe(ComponentFields<WorkshopButton>& fields) {
  fields.Add("m_Text", &WorkshopButton::m_Text)
      .Add("m_Shows", &WorkshopButton::m_Shows)
      .Add("m_Place", &WorkshopButton::m_Place)
      .Add("m_Size", &WorkshopButton::m_Size);
}

void WorkshopButton::OnGui() {
  if (!ImmediateGui::DrawButton({m_Place.x, m_Place.y, m_Size.x, m_Size.y}, m_Text, 20)) return;
  // A path that finds nothing makes the press do nothing.
  if (SceneObject* object = Scenes::Find(m_Shows)) object->SetActive(!object->IsActiveSelf());
}

void WorkshopErrand::Describe(ComponentFields<WorkshopErrand>& fields) { fields.Add("m_To", &WorkshopErrand::m_To); }

void WorkshopErrand::OnStart() {
  if (auto* walker = GetObject().GetComponent<WalkingAgent>()) walker->SetDestination(m_To);
}

void addWorkshopComponents() {
  ComponentTypes::Add<WorkshopButton>("WorkshopButton");
  ComponentTypes::Add<WorkshopErrand>("WorkshopErrand");
}
