#pragma once
#include <vector>

#include "engine/drawing/Renderer.h"

// Poses a skinned model from its bones, which are descendant objects, one for each bone of the mesh. The pose is
// computed when the model is drawn, so it sees changes by both clips and code, and costs nothing off-screen. Held props
// are drawn unless their bone's scale is zero.
class BonePose : public Component {
 public:
  void OnCreate() override;

 private:
  struct Bone {
    Ref<SceneObject> object;
    bool isProp;
  };
  void FindBones(const ModelMesh& model);
  void UpdatePose(ModelRenderer& renderer);

  std::vector<Bone> m_bones;  // in the mesh's order; the first is the model's own object
  int m_updatesUntilRest = 0;
};
