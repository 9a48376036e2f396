#pragma once
#include <vector>

#include "engine/objects/Component.h"

class SVGEntity;

// Draws the texts that use the system font, after everything else. It is created for the first such text.
class OnGUIRenderer : public Component {
 public:
  static OnGUIRenderer& Instance();
  static bool IsInstanced();

  void RegisterEntity(SVGEntity& entity);  // repeated calls register it only once
  void DeRegisterItem(SVGEntity& entity) { std::erase(m_SVGEntities, &entity); }
  void OnGui() override;

 private:
  std::vector<SVGEntity*> m_SVGEntities;
  static inline Ref<OnGUIRenderer> s_Instance;
  static inline Ref<SceneObject> s_GO;
};
