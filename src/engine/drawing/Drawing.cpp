#include "engine/drawing/Drawing.h"

#include <algorithm>
#include <cstddef>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Frustum.h"
#include "engine/drawing/Png.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Roster.h"
#include "engine/drawing/Shaders.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"

namespace {

struct MeshForOneFrame {
  std::shared_ptr<const Mesh> mesh;
  Matrix4 place;
  std::shared_ptr<const Material> material;
  int layer;
};

// One call of DrawSprites. Its buffers are used again in later frames.
struct SpriteLayer {
  GraphicsThing vertices, indices, shape;
  std::vector<SpriteBatch> batches;
  float halfHeight = 1;
};

// Something in a camera's picture, sorted before it is drawn.
struct Item {
  int queue;
  float distance;
  const Drawing::Pass* pass = nullptr;
  const Mesh* mesh = nullptr;
  const Material* material = nullptr;
  Matrix4 place{1};
};

int s_width = 1280, s_height = 720;
int64_t s_pictureNumber = 0;
FrameStatistics s_statistics;
std::vector<std::pair<int, Drawing::Pass>> s_passes;
std::vector<MeshForOneFrame> s_meshes;
std::vector<SpriteLayer> s_spriteLayers;
size_t s_spriteLayersFilled = 0, s_spriteLayersDrawn = 0;

constexpr int kShiningThrough = 2500;  // from this queue on, far things are drawn first

void draw(const Graphics::DrawCall& call) {
  Graphics::Get().Draw(call);
  s_statistics.draws++;
  s_statistics.triangles += int(call.count / 3 * call.copies);
}

bool drawsLayer(const Camera& camera, int layer) { return uint32_t(camera.m_LayerMask) >> layer & 1; }

// What a material tells its shader, beside values of the draw itself.
class MaterialInputs {
 public:
  explicit MaterialInputs(const Material& material) : m_tiling(material.m_TextureTiling, material.m_TextureOffset) {
    m_values.emplace_back("_Color", &material.m_Colour.r, 4);
    m_values.emplace_back("_MainTex_ST", m_tiling);
    for (auto& [name, value] : material.m_Values) m_values.emplace_back(name, value);
    for (auto& [name, value] : Material::GetGlobals()) m_values.emplace_back(name, value);
    if (material.m_Texture) m_textures.push_back({"_MainTex", material.m_Texture->GetCardId()});
    for (auto& [name, texture] : material.m_Textures)
      if (texture) m_textures.push_back({name, texture->GetCardId()});
  }
  MaterialInputs(const MaterialInputs&) = delete;

  void Add(const Graphics::Value& value) { m_values.push_back(value); }
  void SetTexture(std::string_view name, Graphics::Id texture) { m_textures.push_back({name, texture}); }
  void Draw(const Shader& shader, Graphics::DrawCall call) const {
    call.program = shader.GetProgram();
    call.state = shader.GetState();
    call.values = m_values;
    call.textures = m_textures;
    draw(call);
  }

 private:
  Vector4 m_tiling;
  std::vector<Graphics::Value> m_values;
  std::vector<Graphics::NamedTexture> m_textures;
};

void drawMesh(const Item& item, const Matrix4& toPicture) {
  MaterialInputs inputs(*item.material);
  const Matrix4 place = toPicture * item.place;
  inputs.Add({"_ToPicture", place});
  inputs.Add({"_Place", item.place});
  inputs.Draw(Shaders::Find(item.material->m_Shader),
              {.shape = item.mesh->GetCardShape(), .count = uint32_t(item.mesh->GetIndices().size())});
}

// Whether a box round a mesh can be in the picture, and how far away it is.
bool isInView(const Frustum& frustum, const Mesh& mesh, const Matrix4& place) {
  const Vector3 middle = transformPoint(place, (mesh.GetLow() + mesh.GetHigh()) * .5f);
  const float scale =
      std::max({glm::length(Vector3(place[0])), glm::length(Vector3(place[1])), glm::length(Vector3(place[2]))});
  return frustum.Sees(middle, glm::length(mesh.GetHigh() - mesh.GetLow()) * .5f * scale);
}

}  // namespace

Graphics& Drawing::GetGraphics() { return Graphics::Get(); }
void Drawing::SetGraphics(std::unique_ptr<Graphics> graphics) { Graphics::Set(std::move(graphics)); }
int Drawing::GetWidth() { return s_width; }
int Drawing::GetHeight() { return s_height; }
void Drawing::SetSize(int width, int height) { s_width = std::max(width, 1), s_height = std::max(height, 1); }
int64_t Drawing::GetPictureNumber() { return s_pictureNumber; }
const FrameStatistics& Drawing::GetStatistics() { return s_statistics; }

void Drawing::DrawMesh(std::shared_ptr<const Mesh> mesh, const Matrix4& place, std::shared_ptr<const Material> material,
                       int layer) {
  if (mesh && material) s_meshes.push_back({std::move(mesh), place, std::move(material), layer});
}

int Drawing::AddPass(Pass pass) {
  static int lastId = 0;
  s_passes.emplace_back(++lastId, std::move(pass));
  return lastId;
}

void Drawing::RemovePass(int id) {
  std::erase_if(s_passes, [&](auto& pass) { return pass.first == id; });
}

// ---- the frame ----

void Drawing::RenderFrame(bool pictureWanted) {
  if (pictureWanted && Graphics::Get().IsDrawing()) {
    s_pictureNumber++;
    s_statistics = {};
    std::vector<Camera*> cameras;
    for (Camera* camera : Roster<Camera>::All())
      if (camera->IsActive()) cameras.push_back(camera);
    std::stable_sort(cameras.begin(), cameras.end(), [](auto* a, auto* b) { return a->m_Order < b->m_Order; });
    if (cameras.empty()) {
      Graphics::Get().SetTarget(0, {0, 0, s_width, s_height});
      Graphics::Get().Clear(Graphics::eWipeColour, {0, 0, 0, 1});
    }
    for (Camera* camera : cameras) Render(*camera);
    FinishFrame();
  }
  s_meshes.clear();
  s_spriteLayersFilled = s_spriteLayersDrawn = 0;
}

void Drawing::Render(const Camera& camera) {
  Graphics& graphics = Graphics::Get();
  if (!graphics.IsDrawing()) return;
  const Matrix4 toPicture = camera.GetViewProjection();
  const Frustum frustum(toPicture);
  const Vector3 eye = camera.GetObject().GetPosition(), ahead = camera.GetObject().GetForward();

  std::vector<Item> items;
  for (auto& [id, pass] : s_passes)
    if (drawsLayer(camera, pass.layer)) items.push_back({.queue = pass.queue, .distance = 0, .pass = &pass});
  const auto add = [&](const Mesh& mesh, const Material& material, const Matrix4& place) {
    const Vector3 middle = transformPoint(place, (mesh.GetLow() + mesh.GetHigh()) * .5f);
    items.push_back({material.GetQueue(), glm::dot(middle - eye, ahead), nullptr, &mesh, &material, place});
  };
  for (MeshRenderer* renderer : Roster<MeshRenderer>::All()) {
    const Mesh* mesh = renderer->m_Mesh.get();
    const Material* material = renderer->GetSharedMaterial().get();
    if (!mesh || !material || mesh->IsEmpty() || !renderer->IsActive()) continue;
    if (!drawsLayer(camera, renderer->GetObject().GetLayer())) continue;
    const Matrix4& place = renderer->GetObject().GetLocalToWorld();
    if (!renderer->m_NeverCull && !isInView(frustum, *mesh, place)) continue;
    renderer->m_lastSeen = s_pictureNumber;
    add(*mesh, *material, place);
  }
  for (const MeshForOneFrame& mesh : s_meshes)
    if (drawsLayer(camera, mesh.layer) && !mesh.mesh->IsEmpty()) add(*mesh.mesh, *mesh.material, mesh.place);

  std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
    if (a.queue != b.queue) return a.queue < b.queue;
    return a.queue >= kShiningThrough && a.distance > b.distance;
  });

  graphics.SetTarget(camera.m_Target ? camera.m_Target->GetCardTarget() : 0,
                     {0, 0, camera.GetPixelWidth(), camera.GetPixelHeight()});
  if (camera.m_Clear == Camera::eColour)
    graphics.Clear(Graphics::eWipeColour | Graphics::eWipeDepth | Graphics::eWipeMarks, camera.m_Background);
  if (camera.m_Clear == Camera::eDepth) graphics.Clear(Graphics::eWipeDepth | Graphics::eWipeMarks);
  for (const Item& item : items)
    if (item.pass)
      item.pass->draw(graphics, camera);
    else
      drawMesh(item, toPicture);
  if (camera.m_Target) camera.m_Target->Join();
}

void Drawing::FullScreen(const std::shared_ptr<RenderTarget>& source, const std::shared_ptr<RenderTarget>& target,
                         const Material& material) {
  Graphics& graphics = Graphics::Get();
  if (!graphics.IsDrawing() || !source) return;
  graphics.SetTarget(target ? target->GetCardTarget() : 0,
                     {0, 0, target ? target->GetWidth() : s_width, target ? target->GetHeight() : s_height});
  MaterialInputs inputs(material);
  inputs.SetTexture("_MainTex", source->GetTexture()->GetCardId());
  const Vector2 texel(1.f / float(source->GetWidth()), 1.f / float(source->GetHeight()));
  inputs.Add({"_Texel", texel});
  inputs.Draw(Shaders::Find(material.m_Shader), {.count = 3});
  if (target) target->Join();
}

// ---- sprites ----

void Drawing::DrawSprites(std::span<const SpriteVertex> vertices, std::span<const uint32_t> indices,
                          std::span<const SpriteBatch> batches, float halfHeight) {
  Graphics& graphics = Graphics::Get();
  if (!graphics.IsDrawing() || batches.empty()) return;
  if (s_spriteLayersFilled == s_spriteLayers.size()) s_spriteLayers.emplace_back();
  SpriteLayer& layer = s_spriteLayers[s_spriteLayersFilled++];
  if (!layer.shape) {
    static constexpr Graphics::Attribute kAttributes[] = {{0, 3, Graphics::eFloat, offsetof(SpriteVertex, position)},
                                                          {2, 2, Graphics::eFloat, offsetof(SpriteVertex, uv)},
                                                          {3, 4, Graphics::eFloat, offsetof(SpriteVertex, colour)}};
    layer.vertices = {Graphics::eBuffer, graphics.MakeBuffer()};
    layer.indices = {Graphics::eBuffer, graphics.MakeBuffer()};
    layer.shape = {Graphics::eShape, graphics.MakeShape({layer.vertices.Get(), sizeof(SpriteVertex), kAttributes},
                                                        layer.indices.Get(), {})};
  }
  graphics.FillBuffer(layer.vertices.Get(), vertices);
  graphics.FillBuffer(layer.indices.Get(), indices);
  layer.batches.assign(batches.begin(), batches.end());
  layer.halfHeight = halfHeight;
}

void Drawing::FinishFrame() {
  Graphics& graphics = Graphics::Get();
  if (s_spriteLayersDrawn == s_spriteLayersFilled) return;
  graphics.SetTarget(0, {0, 0, s_width, s_height});
  const Shader &coloured = Shaders::Find("Interface"), &masked = Shaders::Find("Interface/Mask");
  const float aspect = float(s_width) / float(s_height);
  const Colour white;
  const Vector4 wholeTexture(1, 1, 0, 0);
  for (; s_spriteLayersDrawn < s_spriteLayersFilled; s_spriteLayersDrawn++) {
    const SpriteLayer& layer = s_spriteLayers[s_spriteLayersDrawn];
    for (const SpriteBatch& batch : layer.batches) {
      // The depth of sprites means nothing here: their order does.
      Matrix4 toPicture(0);
      toPicture[0][0] = 1 / (layer.halfHeight * aspect);
      toPicture[1][1] = 1 / layer.halfHeight;
      toPicture[3] = {batch.offset.x * toPicture[0][0], batch.offset.y * toPicture[1][1], 0, 1};
      const Graphics::Value values[] = {
          {"_ToPicture", toPicture}, {"_Color", &white.r, 4}, {"_MainTex_ST", wholeTexture}};
      const Graphics::NamedTexture texture{"_MainTex", batch.texture ? batch.texture->GetCardId() : 0};
      const Shader& shader = batch.alphaOnly ? masked : coloured;
      Graphics::DrawCall call{.program = shader.GetProgram(),
                              .shape = layer.shape.Get(),
                              .first = batch.firstIndex,
                              .count = batch.indexCount,
                              .state = shader.GetState(),
                              .values = values,
                              .textures = {&texture, 1}};
      if (batch.clipped) {
        const auto pixel = [](float place, int size) {
          return std::clamp(toInt(std::round((place + 1) * .5f * float(size))), 0, size);
        };
        const int left = pixel(batch.clip.x, s_width), bottom = pixel(batch.clip.y, s_height);
        call.window = {left, bottom, pixel(batch.clip.z, s_width) - left, pixel(batch.clip.w, s_height) - bottom};
        if (call.window.width <= 0 || call.window.height <= 0) continue;
      }
      draw(call);
      s_statistics.sprites += int(batch.indexCount / 6);
    }
  }
}

// ---- pictures for files ----

std::vector<uint32_t> Drawing::ReadPixels(const RenderTarget* source) {
  const int width = source ? source->GetWidth() : s_width, height = source ? source->GetHeight() : s_height;
  std::vector<uint32_t> pixels(size_t(width) * size_t(height));
  Graphics::Get().ReadPixels(source ? source->GetCardSource() : 0, {0, 0, width, height}, pixels.data());
  return pixels;
}

bool Drawing::SavePng(const std::string& path, const RenderTarget* source) {
  PngPicture png{source ? source->GetWidth() : s_width, source ? source->GetHeight() : s_height, ReadPixels(source)};
  if (!source)  // what lies behind the window does not show
    for (uint32_t& pixel : png.pixels) pixel |= 0xff000000;
  return files::replace(path, png.Write());
}
