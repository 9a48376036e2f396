#pragma once
#include <vector>

#include "engine/drawing/Renderer.h"

// Poses a skinned model from its bones, which are descendant objects, one for each bone of the mesh. It runs after all
// other late steps, so it sees changes by both clips and code. Held props are drawn unless their bone's scale is zero.
class BonePose : public Component {
 public:
  void OnLateStep() override;
  int GetLateStepTurn() const override { return eLateTurnRest + 10; }

 private:
  void FindBones();

  Ref<ModelRenderer> m_renderer;
  std::vector<Ref<SceneObject>> m_bones;  // as in the mesh; the first is the model itself
};
