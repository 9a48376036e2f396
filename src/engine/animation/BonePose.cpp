#include "engine/animation/BonePose.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"

namespace {

// A model at rest is batched with other instances, which invalidates the cached static frame. A swinging part passes
// through its rest pose for a single frame, so a model counts as at rest only after this many updates.
constexpr int kSettling = 20;

}  // namespace

void BonePose::OnCreate() {
  if (auto* renderer = GetObject().GetComponent<ModelRenderer>())
    renderer->m_UpdatePose = whileAlive(this, &BonePose::UpdatePose);
}

void BonePose::FindBones(const ModelMesh& model) {
  for (const ModelBone& bone : model.bones) {
    SceneObject* found = bone.parent < 0 ? &GetObject() : nullptr;
    if (SceneObject* parent = bone.parent < 0 ? nullptr : m_bones[size_t(bone.parent)].object.Get())
      for (SceneObject* child : parent->GetChildren())  // copies of a part may share a name
        if (!found && child->GetName() == bone.name &&
            std::none_of(m_bones.begin(), m_bones.end(), [&](const Bone& known) { return known.object == child; }))
          found = child;
    m_bones.push_back({found, isPropBone(bone.name)});
  }
}

void BonePose::UpdatePose(ModelRenderer& renderer) {
  const std::vector<ModelBone>& bones = renderer.GetModel()->bones;
  if (m_bones.empty()) FindBones(*renderer.GetModel());
  if (bones.size() != m_bones.size()) return;

  std::vector<Matrix4>& pose = renderer.m_Pose;
  pose.resize(bones.size());
  pose[0] = identityMatrix();
  renderer.m_Shown.clear();
  bool isAtRest = true;
  for (size_t i = 1; i < bones.size(); i++) {
    const size_t parent = size_t(std::max(bones[i].parent, 0));
    pose[i] = pose[parent];
    const SceneObject* bone = m_bones[i].object.Get();
    if (!bone) continue;
    const Vector3 rest = bones[i].position, position = bones[parent].position + bone->GetLocalPosition();
    const Vector3 scale = bone->GetLocalScale();
    if (m_bones[i].isProp) {
      if (scale == Vector3(0)) continue;
      renderer.m_Shown.push_back(bones[i].name);
    }
    const Quaternion rotation = bone->GetLocalRotation();
    if (distance(position, rest) < 1e-4f && scale == Vector3(1) && sameRotation(rotation, identityRotation())) continue;
    isAtRest = false;
    pose[i] = pose[parent] * placement(position, rotation, scale);
    pose[i][3] = pose[i] * Vector4(-rest, 1);  // the bone turns about its rest position
  }
  m_updatesUntilRest = isAtRest ? std::max(m_updatesUntilRest - 1, 0) : kSettling;
  if (m_updatesUntilRest == 0) pose.clear();
}
