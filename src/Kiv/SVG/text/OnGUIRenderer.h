#pragma once
#include <vector>

#include "engine/objects/Component.h"

class SVGEntity;

// Draws the texts that use the platform's letters, after everything else. It comes into being with the first of them.
class OnGUIRenderer : public Component {
 public:
  static OnGUIRenderer& Instance();
  static bool IsInstanced();

  void RegisterEntity(SVGEntity& entity);  // once, however often it is asked
  void DeRegisterItem(SVGEntity& entity) { std::erase(m_SVGEntities, &entity); }
  void OnGui() override;

 private:
  std::vector<SVGEntity*> m_SVGEntities;
  static inline Ref<OnGUIRenderer> s_Instance;
  static inline Ref<SceneObject> s_GO;
};
