#pragma once
#include <string>

#include "app/SampleVillage.h"
#include "engine/objects/ComponentTypes.h"

// Shows the menus without the game (`--scene Menus`), with sample words where the game would write. Type the name of a
// page or popup and press Return; a language ("french") changes to that one. It begins with what `m_Shows` names.
class MenuDemo : public Component {
 public:
  static void Describe(ComponentFields<MenuDemo>& fields) { fields.Add("m_Shows", &MenuDemo::m_Shows); }
  std::string m_Shows;

  void OnStart() override;
  void OnStep() override;

 private:
  static void WriteSamples();
  static void Show(const std::string& name);

  SampleVillage m_village;
};
