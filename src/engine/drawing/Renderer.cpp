/*
 * Keeps the material slots of renderers, remembers when they were last drawn, and sets up mesh and
 * model components from source lines. Both kinds enter a registry on creation and leave it on
 * destruction. A slot holds a shared material until somebody asks for an own copy, which then
 * replaces it in the slot.
 */
#include "engine/drawing/Renderer.h"

#include <unordered_map>

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/meshes/ModelRenderPass.h"
#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"

// An unknown slot gives a reference to a static null. Other references point into the vector, so
// they do not survive a SetSharedMaterial that adds slots.
const std::shared_ptr<Material>& Renderer::GetSharedMaterial(size_t slot) const {
  static const std::shared_ptr<Material> none;
  return slot < m_materials.size() ? m_materials[slot] : none;
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material, size_t slot) {
  if (slot >= m_materials.size()) {
    m_materials.resize(slot + 1);
    m_isOwn.resize(slot + 1);
  }
  m_materials[slot] = std::move(material);
  // Forgetting the ownership makes the next GetOwnMaterial copy this material instead of changing
  // it for everyone.
  m_isOwn[slot] = false;
}

Material* Renderer::GetOwnMaterial(size_t slot) {
  if (slot >= m_materials.size() || !m_materials[slot]) return nullptr;
  if (!m_isOwn[slot]) m_materials[slot] = m_materials[slot]->Copy();
  m_isOwn[slot] = true;
  return m_materials[slot].get();
}

// -1 stands for never seen and must not match any frame number.
bool Renderer::IsVisible() const { return m_lastSeen >= 0 && m_lastSeen == Drawing::GetFrameNumber(); }

void Renderer::MarkSeen() { m_lastSeen = Drawing::GetFrameNumber(); }

void MeshRenderer::Describe(ComponentFields<MeshRenderer>& fields) {
  fields.Add("m_NeverCull", &MeshRenderer::m_NeverCull);
}
void MeshRenderer::OnCreate() { ComponentRegistry<MeshRenderer>::Add(*this); }
void MeshRenderer::OnDestroy() { ComponentRegistry<MeshRenderer>::Remove(*this); }

// A flat mesh around the origin. Its rim, `rim` units wide, fades out towards the edge.
static std::shared_ptr<Mesh> makeQuad(Vector2 size, float rim) {
  constexpr uint32_t kRows = 4;
  // A size of 20,10 with a rim of 3 gives columns at 0, 3, 17, 20 and rows at 0, 3, 7, 10.
  const float across[kRows] = {0, rim, size.x - rim, size.x}, along[kRows] = {0, rim, size.y - rim, size.y};
  std::vector<Vector3> positions;
  std::vector<Vector2> uvs;
  std::vector<Colour> colours;
  std::vector<uint32_t> triangles;
  for (uint32_t row = 0; row < kRows; row++)
    for (uint32_t column = 0; column < kRows; column++) {
      const Vector2 point(across[column], along[row]);
      // Indices 0 and 3 are the outer edge, where the remainder is zero.
      const bool isInside = column % 3 && row % 3;
      positions.emplace_back(point.x - size.x * .5f, 0, point.y - size.y * .5f);
      uvs.push_back(point / size);
      // Without a rim the inner vertices coincide with the outer ones, so all of them must be
      // opaque.
      colours.push_back({1, 1, 1, isInside || rim == 0 ? 1.f : 0.f});
      const uint32_t first = row * kRows + column;
      if (row < 3 && column < 3)
        triangles.insert(triangles.end(), {first, first + 4, first + 5, first, first + 5, first + 1});
    }
  auto mesh = Mesh::Create();
  mesh->Set(positions, triangles, {}, uvs, colours);
  return mesh;
}

void MeshRenderer::ReadSource(const SourceLine& line) {
  if (const std::string* path = line.Find("material")) SetSharedMaterial(Resources::LoadMaterial(*path));
  const std::string* quad = line.Find("quad");
  if (!quad) return;
  static std::unordered_map<std::string, std::weak_ptr<Mesh>> s_quads;  // equal quads share a mesh
  // The key is the text as written. The weak pointer lets a mesh go with its last user; the next
  // request then builds it again.
  std::weak_ptr<Mesh>& known = s_quads[*quad + " rim=" + line.Get("rim")];
  m_Mesh = known.lock();
  if (m_Mesh) return;
  Vector2 size;
  readField(*quad, line, size);
  m_Mesh = makeQuad(size, line.KeyNumber("rim", 0));
  known = m_Mesh;
}

void ModelRenderer::Describe(ComponentFields<ModelRenderer>& fields) {
  fields.Add("m_NeverCull", &ModelRenderer::m_NeverCull)
      .Add("m_Tone", &ModelRenderer::m_Tone)
      .Add("m_Tint", &ModelRenderer::m_Tint)
      .Add("m_CastsShadow", &ModelRenderer::m_CastsShadow)
      .Add("m_IsStatic", &ModelRenderer::m_IsStatic)
      .Add("m_GroundMark", &ModelRenderer::m_GroundMark);
}
void ModelRenderer::OnCreate() { ComponentRegistry<ModelRenderer>::Add(*this); }
void ModelRenderer::OnDestroy() {
  // The render pass hears of it while the renderer is still registered.
  ModelRenderPass::ReportDestroyed(*this);
  ComponentRegistry<ModelRenderer>::Remove(*this);
}

// A line without a model or material keeps the present one; a named model that cannot be loaded is
// an error.
void ModelRenderer::ReadSource(const SourceLine& line) {
  const std::string model = line.Get("model"), material = line.Get("material");
  if (!model.empty()) m_model = Resources::LoadModel(model);
  if (!model.empty() && !m_model) throw SourceError(line, "there is no model " + model);
  if (!material.empty()) SetSharedMaterial(Resources::LoadMaterial(material));
}

void ModelRenderer::SetModel(std::shared_ptr<const ModelMesh> model) { m_model = std::move(model); }
