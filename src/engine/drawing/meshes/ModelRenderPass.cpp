/*
 * Turns the registered ModelRenderers into culled and batched draw calls. FindChanges comes first
 * in a frame: it records in each renderer the static model and ground area that ForEachStatic and
 * DrawShadowCasters go by. Gather and DrawShadowCasters both build their lists through MakeBatches
 * in the same m_batches, m_instances and instance buffer, so each overwrites the other's result.
 * The camera's draw functions only read those lists, in which the static instances come first, in
 * batch order, and those of m_moving follow.
 */
#include "engine/drawing/meshes/ModelRenderPass.h"

#include <algorithm>

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/materials/Shaders.h"

namespace {

constexpr int kMaxShaderBones = 28;
constexpr float kNearHeight = .06f;   // below this screen size of one unit, the far LOD is used
constexpr float kMaxSway = .25f;      // units
constexpr float kGlowRadius = .136f;  // as a fraction of half the viewport height

// Grass and the like take the colour of the ground; a material may ask for another shader.
const Shader& shaderOf(const ModelRenderer& renderer) {
  static const Shader &solid = Shaders::Find("World/Solid"), &grass = Shaders::Find("World/Grass");
  const Material* material = renderer.GetSharedMaterial().get();
  // A material that names World/Solid counts as no choice, so a grounded model still gets the
  // grass shader.
  if (!material || material->m_Shader == "World/Solid") return renderer.GetModel()->grounded ? grass : solid;
  return Shaders::Find(material->m_Shader);
}

// Measures the x axis alone, so the result holds for all axes only under uniform scale.
float scaleOf(const Matrix4& transform) { return glm::length(Vector3(transform[0])); }

// The half extents of a model's world-space bounding box.
Vector3 reachOf(const ModelMesh& model, const Matrix4& transform) {
  // Each box axis adds its absolute share to every world axis, which covers any rotation: half
  // extents of (2, 1, .5) turned a quarter about y give (.5, 1, 2).
  const Vector3 half = (model.high - model.low) * .5f;
  return glm::abs(Vector3(transform[0])) * half.x + glm::abs(Vector3(transform[1])) * half.y +
         glm::abs(Vector3(transform[2])) * half.z;
}

// A static model stays within its bounding box, apart from wind sway. Animated limbs may leave it.
bool isInView(const ModelRenderer& renderer, Vector3 middle, const Frustum& frustum) {
  const ModelMesh& model = *renderer.GetModel();
  const Matrix4& transform = renderer.GetObject().GetLocalToWorld();
  // A dynamic model only has to pass the test of the sphere around its box. A static one must also
  // pass the tighter box, widened by the furthest sway.
  return frustum.Sees(middle, distance(model.low, model.high) * .5f * scaleOf(transform)) &&
         (!renderer.m_IsStatic || frustum.Sees(middle, reachOf(model, transform) + kMaxSway));
}

GpuModel::Instance instanceOf(const ModelRenderer& renderer) {
  const Matrix4& transform = renderer.GetObject().GetLocalToWorld();
  GpuModel::Instance instance;
  // GLM stores columns, so this transposes them into three rows with the translation in w. The
  // fourth row of an affine matrix is 0, 0, 0, 1 and is left out. DrawGlows relies on this form.
  for (int row = 0; row < 3; row++)
    instance.rows[row] = {transform[0][row], transform[1][row], transform[2][row], transform[3][row]};
  instance.tone = renderer.m_Tone;
  instance.phase = std::abs(transform[3].x * .37f + transform[3].z * .61f);  // neighbours sway out of phase
  instance.warmth = renderer.m_Warmth;
  const Material* material = renderer.GetSharedMaterial().get();
  instance.tint = material ? renderer.m_Tint * material->m_Colour : renderer.m_Tint;
  return instance;
}

}  // namespace

ModelRenderPass::ModelRenderPass(const Palette& palette) : m_palette(palette) {
  Graphics& graphics = Graphics::Get();
  m_instanceBuffer = {Graphics::eBuffer, graphics.MakeBuffer()};
  m_glowBuffer = {Graphics::eBuffer, graphics.MakeBuffer()};
  static constexpr Graphics::Attribute kGlow[] = {{0, 4, Graphics::eFloat, 0}, {1, 4, Graphics::eFloat, 16}};
  m_glowVertexArray = {Graphics::eVertexArray,
                       graphics.MakeVertexArray({}, 0, {m_glowBuffer.Get(), sizeof(GpuModel::Glow), kGlow})};
}

const GpuModel& ModelRenderPass::FindGpuModel(const std::shared_ptr<const ModelMesh>& model) {
  CachedModel& known = m_gpuModels[model.get()];
  if (known.model.expired()) {  // new, or the address was reused by another model
    known.model = model;
    // The GpuModel lives on the heap, so the draw lists' pointers into it survive a rehash of the
    // map. They end when FindChanges erases the entry of an expired model.
    known.gpu = std::make_unique<GpuModel>(*model, m_palette, m_instanceBuffer.Get());
    known.gpu->number = ++m_uploadCount;
  }
  return *known.gpu;
}

// ---- changes ----

void ModelRenderPass::ReportDestroyed(const ModelRenderer& renderer) {
  if (renderer.m_bakedModel) s_destroyed.push_back({renderer.m_bakedLow, renderer.m_bakedHigh});
}

void ModelRenderPass::FindChanges() {
  m_changes.clear();
  m_changes.swap(s_destroyed);
  std::erase_if(m_gpuModels, [](auto& known) { return known.second.model.expired(); });
  for (ModelRenderer* renderer : ComponentRegistry<ModelRenderer>::All()) {
    // An inactive or dynamic renderer counts as having no model, so switching it off reports its
    // old area.
    const ModelMesh* model = renderer->m_IsStatic && renderer->IsActive() ? renderer->m_model.get() : nullptr;
    const uint32_t moves = model ? renderer->GetObject().GetMoves() : 0;
    if (model == renderer->m_bakedModel && moves == renderer->m_bakedMoves) continue;

    // A moved model reports both the area it left and the one it now covers; a new one reports
    // only the second, a removed one only the first.
    if (renderer->m_bakedModel) m_changes.push_back({renderer->m_bakedLow, renderer->m_bakedHigh});
    renderer->m_bakedModel = model;
    renderer->m_bakedMoves = moves;
    if (!model) continue;
    const Matrix4& transform = renderer->GetObject().GetLocalToWorld();
    const Vector3 middle = transformPoint(transform, (model->low + model->high) * .5f),
                  reach = reachOf(*model, transform);
    renderer->m_bakedLow = {middle.x - reach.x, middle.z - reach.z};
    renderer->m_bakedHigh = {middle.x + reach.x, middle.z + reach.z};
    m_changes.push_back({renderer->m_bakedLow, renderer->m_bakedHigh});
  }
}

// Goes by the areas of the last FindChanges, not by the current transforms. Areas that merely
// touch do not overlap.
void ModelRenderPass::ForEachStatic(const GroundArea& area,
                                    const std::function<void(const ModelRenderer&)>& visit) const {
  for (const ModelRenderer* renderer : ComponentRegistry<ModelRenderer>::All())
    if (renderer->m_bakedModel && area.Overlaps({renderer->m_bakedLow, renderer->m_bakedHigh})) visit(*renderer);
}

// ---- culling and batching ----

void ModelRenderPass::Gather(const Camera& camera, const Frustum& frustum, bool isStormy) {
  const Vector3 eye = camera.GetObject().GetPosition(), ahead = camera.GetObject().GetForward();
  // With an orthographic size of 5 a unit takes .5 / 5 = .1 of the height at any depth. A
  // perspective field of view of 60 degrees gives .5 / tan(30°) = .866 at distance 1.
  m_unitHeight =
      camera.m_Orthographic ? .5f / camera.m_OrthographicSize : .5f / std::tan(camera.m_FieldOfView * .5f * kDegrees);
  m_moving.clear();
  std::vector<Seen> seen;
  for (ModelRenderer* renderer : ComponentRegistry<ModelRenderer>::All()) {
    if (!renderer->m_model || !renderer->IsActive() || !camera.SeesLayer(renderer->GetObject().GetLayer())) continue;
    const ModelMesh& model = *renderer->m_model;
    const Matrix4& transform = renderer->GetObject().GetLocalToWorld();
    const Vector3 middle = transformPoint(transform, (model.low + model.high) * .5f);
    if (!renderer->m_NeverCull && !isInView(*renderer, middle, frustum)) continue;
    // Comes after culling, so unseen models skip the work, and before m_Pose is read, since the
    // callback may change it.
    if (renderer->m_UpdatePose) renderer->m_UpdatePose(*renderer);
    renderer->MarkSeen();

    const GpuModel& gpu = FindGpuModel(renderer->m_model);
    const float depth = camera.m_Orthographic ? 1 : std::max(glm::dot(middle - eye, ahead), 1.f);
    // Compares m_unitHeight / depth with the limit, without dividing: at .866 the far detail
    // starts beyond a depth of about 14.4.
    const bool isFar = m_unitHeight < kNearHeight * depth;
    const bool isPosed = !renderer->m_Pose.empty();
    // A static model with a pose enters both lists: its root bone is batched and its other bones
    // are drawn by DrawWithBones.
    if (!renderer->m_IsStatic || isPosed) m_moving.push_back({renderer, &gpu, isFar, 0});
    if (!renderer->m_IsStatic) continue;
    const Shader& shader = shaderOf(*renderer);
    const GpuModel::Detail& detail = isFar ? gpu.far : gpu.near;
    // The shader sits above the lowest 34 bits, so sorting keeps its batches together, as
    // GetStaticShaders needs. Below it come the model's number, then far, then posed: model 3, far
    // and without a pose, adds 3 << 2 | 2 = 14. Bending needs no bit, since isStormy is the same
    // for the whole call.
    const uint64_t order = uint64_t(shader.GetNumber()) << 34 | uint64_t(gpu.number) << 2 | isFar << 1 | isPosed;
    seen.push_back(
        {order, renderer, {&detail, &shader, isPosed ? detail.rootBone : detail.solid, isStormy && gpu.bends}});
  }
  // This clears m_instances, so the dynamic instances can only be appended afterwards.
  MakeBatches(seen);
  for (Moving& moving : m_moving) {
    moving.instance = uint32_t(m_instances.size());
    m_instances.push_back(instanceOf(*moving.renderer));
  }
  Graphics::Get().FillBuffer(m_instanceBuffer.Get(), std::span(std::as_const(m_instances)));
}

void ModelRenderPass::MakeBatches(std::vector<Seen>& seen) {
  // Stable, so that equal keys keep the registry's order and the instance bytes in
  // GetStaticCacheKey do not change without cause.
  std::stable_sort(seen.begin(), seen.end(), [](const Seen& a, const Seen& b) { return a.order < b.order; });
  m_batches.clear();
  m_instances.clear();
  for (size_t i = 0; i < seen.size(); i++) {
    // Each entry adds one instance, so i is also the index of the batch's first one. Keys 5, 5, 9
    // give a batch of 2 from index 0 and one of 1 from index 2.
    if (i == 0 || seen[i].order != seen[i - 1].order)
      m_batches.push_back({seen[i].kind, seen[i].renderer->m_model->twoSided, uint32_t(i), 0});
    m_batches.back().instances++;
    m_instances.push_back(instanceOf(*seen[i].renderer));
  }
}

std::vector<const Shader*> ModelRenderPass::GetStaticShaders() const {
  std::vector<const Shader*> shaders;
  for (const Batch& batch : m_batches)
    if (shaders.empty() || shaders.back() != batch.shader) shaders.push_back(batch.shader);
  return shaders;
}

std::string ModelRenderPass::GetStaticCacheKey() const {
  // Gather appended one instance for each entry of m_moving. Leaving those out keeps the key the
  // same while dynamic models move.
  const size_t count = m_instances.size() - m_moving.size();
  std::string text(reinterpret_cast<const char*>(m_instances.data()), count * sizeof(GpuModel::Instance));
  for (const Batch& batch : m_batches) text.append(reinterpret_cast<const char*>(&batch.solid), sizeof batch.solid);
  return text;
}

// ---- static models ----

void ModelRenderPass::DrawPart(const Batch& batch, const Shader& shader, bool inSnow, GpuModel::Range part) const {
  if (!part.count) return;
  Graphics::State state = shader.GetState();
  state.isTwoSided |= batch.isTwoSided;
  countedDraw({.program = shader.GetProgram(inSnow),
               .vertexArray = batch.detail->vertexArray.Get(),
               .first = part.first,
               .count = part.count,
               .firstInstance = batch.firstInstance,
               .instances = batch.instances,
               .state = state});
}

// Leaves out bending batches, which DrawBending draws, so that a plant is not drawn twice in a
// storm.
void ModelRenderPass::DrawStatic(const Shader& shader, bool inSnow) const {
  for (const Batch& batch : m_batches)
    if (batch.shader == &shader && !batch.bends) DrawPart(batch, shader, inSnow, batch.solid);
}

void ModelRenderPass::DrawBending(bool inSnow) const {
  for (const Batch& batch : m_batches)
    if (batch.bends) DrawPart(batch, *batch.shader, inSnow, batch.solid);
}

void ModelRenderPass::DrawWater() const {
  static const Shader& shader = Shaders::Find("World/Water");
  for (const Batch& batch : m_batches) DrawPart(batch, shader, false, batch.detail->water);
}

void ModelRenderPass::DrawShadowCasters(const SunView& sun) {
  std::vector<Seen> seen;
  for (ModelRenderer* renderer : ComponentRegistry<ModelRenderer>::All()) {
    if (!renderer->m_bakedModel || !renderer->m_CastsShadow || !renderer->m_model->castsShadow) continue;
    const GpuModel& gpu = FindGpuModel(renderer->m_model);
    const Matrix4& transform = renderer->GetObject().GetLocalToWorld();
    if (!sun.frustum.Sees(transformPoint(transform, gpu.middle), gpu.radius * scaleOf(transform))) continue;
    // All casters use the far detail and one shader, so the model's number alone is a full sort
    // key.
    seen.push_back({gpu.number, renderer, {&gpu.far, nullptr, gpu.far.all}});
  }
  // Replaces the camera's batches and instances while m_moving keeps its old indices, so Gather
  // has to run again before anything is drawn for a camera.
  MakeBatches(seen);
  Graphics::Get().FillBuffer(m_instanceBuffer.Get(), std::span(std::as_const(m_instances)));
  static const Shader& shader = Shaders::Find("World/ShadowMap");
  const Graphics::Uniform view("_SunView", sun.view);
  for (const Batch& batch : m_batches)
    countedDraw({.program = shader.GetProgram(),
                 .vertexArray = batch.detail->vertexArray.Get(),
                 .first = batch.solid.first,
                 .count = batch.solid.count,
                 .firstInstance = batch.firstInstance,
                 .instances = batch.instances,
                 .scissor = sun.scissor,
                 .state = shader.GetState(),
                 .values = {&view, 1}});
}

// ---- dynamic models ----

void ModelRenderPass::DrawWithBones(const Moving& moving, const Shader& shader, bool isShadow, Vector3 shade) const {
  // Stands in for an empty pose: identity matrices for all the bones that are passed to the shader
  // leave the vertices in the rest pose.
  static const std::vector<Matrix4> still(kMaxShaderBones, identityMatrix());
  const std::vector<Matrix4>& pose = moving.renderer->m_Pose.empty() ? still : moving.renderer->m_Pose;
  const GpuModel::Detail& detail = isShadow || moving.isFar ? moving.gpu->far : moving.gpu->near;
  // The count is in floats, 16 for each matrix. A pose of 30 bones is cut to 28, which makes 448.
  const Graphics::Uniform values[] = {
      {"_Bones", &pose[0][0].x, int(std::min<size_t>(pose.size(), kMaxShaderBones)) * 16}, {"_Shade", shade}};
  Graphics::State state = shader.GetState();
  state.isTwoSided |= moving.renderer->m_model->twoSided;
  const auto draw = [&](GpuModel::Range part) {
    if (part.count)
      countedDraw({.program = shader.GetProgram(),
                   .vertexArray = detail.vertexArray.Get(),
                   .first = part.first,
                   .count = part.count,
                   .firstInstance = moving.instance,
                   .state = state,
                   .values = values});
  };
  // The root bone of a static model is already in a batch. For a dynamic model one range covers
  // solid and water, which relies on the water's indices following directly after the solid ones.
  draw(moving.renderer->m_IsStatic ? detail.otherBones
                                   : GpuModel::Range{detail.solid.first, detail.solid.count + detail.water.count});
  for (const std::string& name : moving.renderer->m_Shown)
    if (const auto prop = detail.props.find(name); prop != detail.props.end()) draw(prop->second);
}

void ModelRenderPass::DrawPlanarShadows(Vector3 shade) {
  static const Shader& shader = Shaders::Find("World/PlanarShadow");
  for (const Moving& moving : m_moving) {
    const ModelRenderer& renderer = *moving.renderer;
    if (!renderer.m_CastsShadow || renderer.m_IsStatic) continue;
    // Far models with limbs are only collected here and drawn together after the loop. The others
    // are drawn at once, with their far detail even when near.
    if (moving.isFar && !moving.gpu->limbs.empty())
      m_limbShadows.Add(moving.gpu->limbs, renderer.GetObject().GetLocalToWorld(), renderer.m_Pose);
    else
      DrawWithBones(moving, shader, true, shade);
  }
  m_limbShadows.Draw(shade);
}

void ModelRenderPass::DrawMoving() const {
  static const Shader& shader = Shaders::Find("World/Moving");
  for (const Moving& moving : m_moving) DrawWithBones(moving, shader, false, Vector3(0));
}

// ---- glows ----

void ModelRenderPass::DrawGlows(float strength) {
  std::vector<GpuModel::Glow> glows;
  const auto add = [&](const GpuModel::Detail& detail, uint32_t firstInstance, uint32_t instances) {
    for (const GpuModel::Glow& glow : detail.glows)
      for (uint32_t i = firstInstance; i < firstInstance + instances; i++) {
        const Vector4(&rows)[3] = m_instances[i].rows;
        const Vector4 point(Vector3(glow.position), 1);
        glows.push_back(
            {{glm::dot(rows[0], point), glm::dot(rows[1], point), glm::dot(rows[2], point), glow.position.w},
             glow.colour});
      }
  };
  for (const Batch& batch : m_batches) add(*batch.detail, batch.firstInstance, batch.instances);
  // Static models came with their batches, posed or not. A dynamic one with a pose adds no glows:
  // its instance holds the object's transform but not its bones.
  for (const Moving& moving : m_moving)
    if (!moving.renderer->m_IsStatic && moving.renderer->m_Pose.empty())
      add(moving.isFar ? moving.gpu->far : moving.gpu->near, moving.instance, 1);
  if (glows.empty() || strength <= 0) return;

  Graphics::Get().FillBuffer(m_glowBuffer.Get(), std::span(std::as_const(glows)));
  static const Shader& shader = Shaders::Find("World/Glow");
  const float size = kGlowRadius * .5f;  // as a fraction of the viewport height
  // Dividing by the area of a circle of diameter `size` makes a wider glow fainter in the same
  // measure: twice the kGlowRadius gives a quarter of the strength. The square of m_unitHeight,
  // from the last Gather, is the picture share of a unit square at distance 1.
  const Vector2 glow(kGlowRadius, strength * m_unitHeight * m_unitHeight / (kPi * .25f * size * size));
  const Graphics::Uniform value("_Glow", glow);
  countedDraw({.program = shader.GetProgram(),
               .vertexArray = m_glowVertexArray.Get(),
               .count = 4,
               .instances = uint32_t(glows.size()),
               .isStrip = true,
               .state = shader.GetState(),
               .values = {&value, 1}});
}
