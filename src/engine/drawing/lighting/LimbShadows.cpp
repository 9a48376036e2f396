/*
 * Approximates animated characters by ellipsoids and draws their shadows together. FindLimbs
 * measures a model once in its rest pose, Add places those limbs in the world for each character,
 * and Draw uploads the collected ellipsoids, draws them and empties the list. A frame's calls to
 * Add must therefore come before its Draw.
 */
#include "engine/drawing/lighting/LimbShadows.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/drawing/meshes/ModelMesh.h"

constexpr size_t kMaxMechanismBones = 5;  // people and animals have more
constexpr float kMinLimbSize = .12f;      // units; smaller parts such as ears cast no shadow
constexpr float kOverlap = .04f;          // extra length of each ellipsoid, which closes the gaps at joints

std::vector<LimbShadows::Limb> LimbShadows::FindLimbs(const ModelMesh& model) {
  std::vector<Limb> limbs;
  if (model.bones.size() <= kMaxMechanismBones) return limbs;
  // A bone without vertices keeps these inverted bounds. Its size is then negative, so the size
  // test below skips it.
  std::vector<Vector3> low(model.bones.size(), Vector3(1e9f)), high(model.bones.size(), Vector3(-1e9f));
  for (const ModelVertex& vertex : model.far.vertices) {
    const Vector3 transform(vertex.position[0], vertex.position[1], vertex.position[2]);
    low[vertex.bone] = glm::min(low[vertex.bone], transform);
    high[vertex.bone] = glm::max(high[vertex.bone], transform);
  }
  for (size_t bone = 0; bone < model.bones.size(); bone++) {
    const Vector3 size = high[bone] - low[bone];
    if (isPropBone(model.bones[bone].name) || std::max({size.x, size.y, size.z}) < kMinLimbSize) continue;
    // The overlap is added to the half extent along the bone's y axis only: a limb .4 long gets a
    // half extent of .24, so .04 more at each end.
    limbs.push_back({(low[bone] + high[bone]) * .5f, size * .5f + Vector3(0, kOverlap, 0), bone});
  }
  return limbs;
}

LimbShadows::LimbShadows() {
  // The offsets follow the layout of Ellipsoid: a Vector4 of 16 bytes, then three axes of 12 bytes
  // each. Change both together.
  static constexpr Graphics::Attribute kEllipsoidAttributes[] = {{0, 4, Graphics::eFloat, 0},
                                                                 {1, 3, Graphics::eFloat, 16},
                                                                 {2, 3, Graphics::eFloat, 28},
                                                                 {3, 3, Graphics::eFloat, 40}};
  Graphics& graphics = Graphics::Get();
  m_buffer = {Graphics::eBuffer, graphics.MakeBuffer()};
  m_vertexArray = {Graphics::eVertexArray,
                   graphics.MakeVertexArray({}, 0, {m_buffer.Get(), sizeof(Ellipsoid), kEllipsoidAttributes})};
}

void LimbShadows::Add(std::span<const Limb> limbs, const Matrix4& transform, std::span<const Matrix4> pose) {
  for (const Limb& limb : limbs) {
    // The pose moves the limb within the model before `transform` places it in the world. A bone
    // beyond the end of the pose uses the model's transform alone.
    const Matrix4 own = limb.bone < pose.size() ? transform * pose[limb.bone] : transform;
    // The height of the model's origin serves as ground height. The matrix columns scaled by the
    // half extents become the ellipsoid's axes, so rotation and scale are both included.
    m_ellipsoids.push_back(
        {Vector4(transformPoint(own, limb.middle), transform[3].y),
         {Vector3(own[0]) * limb.half.x, Vector3(own[1]) * limb.half.y, Vector3(own[2]) * limb.half.z}});
  }
}

void LimbShadows::Draw(Vector3 shade) {
  if (m_ellipsoids.empty()) return;
  Graphics::Get().FillBuffer(m_buffer.Get(), std::span(std::as_const(m_ellipsoids)));
  static const Shader& shader = Shaders::Find("World/LimbShadows");
  const Graphics::Uniform value("_Shade", shade);
  countedDraw({.program = shader.GetProgram(),
               .vertexArray = m_vertexArray.Get(),
               .count = 4,
               .instances = uint32_t(m_ellipsoids.size()),
               .isStrip = true,
               .state = shader.GetState(),
               .values = {&value, 1}});
  // Without this the next Draw would repeat these shadows at their old places.
  m_ellipsoids.clear();
}
