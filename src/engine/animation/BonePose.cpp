#include "engine/animation/BonePose.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"

void BonePose::FindBones() {
  m_renderer = GetObject().GetComponent<ModelRenderer>();
  if (!m_renderer || !m_renderer->GetModel()) return;
  for (const ModelBone& bone : m_renderer->GetModel()->bones) {
    SceneObject* found = bone.parent < 0 ? &GetObject() : nullptr;
    if (SceneObject* parent = bone.parent < 0 ? nullptr : m_bones[size_t(bone.parent)].Get())
      for (SceneObject* child : parent->GetChildren())  // copies of a part may share a name
        if (!found && child->GetName() == bone.name &&
            std::find(m_bones.begin(), m_bones.end(), child) == m_bones.end())
          found = child;
    m_bones.emplace_back(found);
  }
}

void BonePose::OnLateStep() {
  if (m_bones.empty()) FindBones();
  if (!m_renderer || !m_renderer->GetModel()) return;
  const std::vector<ModelBone>& bones = m_renderer->GetModel()->bones;
  if (bones.size() != m_bones.size()) return;

  std::vector<Matrix4>& pose = m_renderer->m_Pose;
  pose.assign(bones.size(), identityMatrix());
  m_renderer->m_Shown.clear();
  bool isAtRest = true;
  for (size_t i = 1; i < bones.size(); i++) {
    const size_t parent = size_t(std::max(bones[i].parent, 0));
    const Vector3 rest = bones[i].place;
    const SceneObject* bone = m_bones[i].Get();
    pose[i] = pose[parent];
    if (!bone) continue;
    const Vector3 place = bones[parent].place + bone->GetLocalPosition(), scale = bone->GetLocalScale();
    const Quaternion rotation = bone->GetLocalRotation();
    if (isPropBone(bones[i].name)) {
      if (scale == Vector3(0)) continue;
      m_renderer->m_Shown.push_back(bones[i].name);
    }
    if (distance(place, rest) < 1e-4f && scale == Vector3(1) && sameRotation(rotation, identityRotation())) continue;
    isAtRest = false;
    pose[i] = pose[parent] * placement(place, rotation, scale);
    pose[i][3] = pose[i] * Vector4(-rest, 1);  // the bone turns about its rest position
  }
  if (isAtRest) pose.clear();  // allows batching with other instances
}
