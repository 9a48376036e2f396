#pragma once
#include <vector>

#include "engine/drawing/Renderer.h"

// Shows a model as its bones stand: objects below the model's own, one for each bone of the mesh. Whatever turned them,
// clips or code, it looks after everybody else's late step. Things that are held are drawn unless their bone is scaled
// to nothing.
class BonePose : public Component {
 public:
  void OnLateStep() override;
  int GetLateStepTurn() const override { return eLateTurnRest + 10; }

 private:
  void FindBones();

  Ref<ModelRenderer> m_renderer;
  std::vector<Ref<SceneObject>> m_bones;  // as in the mesh; the first is the model itself
};
