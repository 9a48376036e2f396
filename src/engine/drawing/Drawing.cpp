#include "engine/drawing/Drawing.h"

#include <algorithm>
#include <cstddef>

#include "engine/drawing/Camera.h"
#include "engine/drawing/CameraPicture.h"
#include "engine/drawing/DrawCount.h"
#include "engine/drawing/MaterialInputs.h"
#include "engine/drawing/Png.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Roster.h"
#include "engine/drawing/Shaders.h"
#include "engine/drawing/Texture.h"
#include "engine/drawing/WorldLight.h"
#include "engine/files/Files.h"

namespace {

// One call of DrawSprites. Its buffers are used again in later frames.
struct SpriteLayer {
  GraphicsThing vertices, indices, shape;
  std::vector<SpriteBatch> batches;
  float halfHeight = 1;
};

int s_width = 1280, s_height = 720;
int64_t s_pictureNumber = 0;
FrameStatistics s_statistics;
std::vector<Drawing::Pass> s_passes;
std::vector<int> s_passIds;
std::vector<MeshForOneFrame> s_meshes;
std::vector<SpriteLayer> s_spriteLayers;
size_t s_spriteLayersFilled = 0, s_spriteLayersDrawn = 0;

// Only a world needs light: the interface alone starts without it.
bool hasWorld() {
  return !Roster<ModelRenderer>::All().empty() ||
         std::any_of(s_passes.begin(), s_passes.end(), [](const Drawing::Pass& pass) { return pass.isStill; });
}

}  // namespace

void countedDraw(const Graphics::DrawCall& call) {
  Graphics::Get().Draw(call);
  s_statistics.draws++;
  s_statistics.triangles += int((call.isStrip ? call.count - 2 : call.count / 3) * call.copies);
}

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
  s_passes.push_back(std::move(pass));
  s_passIds.push_back(++lastId);
  return lastId;
}

void Drawing::RemovePass(int id) {
  const auto known = std::find(s_passIds.begin(), s_passIds.end(), id);
  if (known == s_passIds.end()) return;
  s_passes.erase(s_passes.begin() + (known - s_passIds.begin()));
  s_passIds.erase(known);
}

std::span<const Drawing::Pass> Drawing::GetPasses() { return s_passes; }

// ---- the frame ----

void Drawing::RenderFrame(bool pictureWanted) {
  if (pictureWanted && Graphics::Get().IsDrawing()) {
    s_pictureNumber++;
    s_statistics = {};
    RenderCameras();
    FinishFrame();
  }
  s_meshes.clear();
  s_spriteLayersFilled = s_spriteLayersDrawn = 0;
}

void Drawing::RenderCameras() {
  Graphics& graphics = Graphics::Get();
  if (hasWorld()) WorldLight::BeginFrame();
  for (const Pass& pass : s_passes)
    if (pass.prepare) pass.prepare(graphics);

  std::vector<const Camera*> cameras;
  for (const Camera* camera : Roster<Camera>::All())
    if (camera->IsActive()) cameras.push_back(camera);
  std::stable_sort(cameras.begin(), cameras.end(), [](auto* a, auto* b) { return a->m_Order < b->m_Order; });
  if (cameras.empty()) {
    graphics.SetTarget(0, {0, 0, s_width, s_height});
    graphics.Clear(Graphics::eWipeColour, {0, 0, 0, 1});
  }
  for (const Camera* camera : cameras) Render(*camera);
}

void Drawing::Render(const Camera& camera) {
  if (!Graphics::Get().IsDrawing()) return;
  CameraPicture(camera, s_passes, s_meshes, hasWorld()).Draw();
  if (camera.m_Target) camera.m_Target->Join();
}

void Drawing::FullScreen(const std::shared_ptr<RenderTarget>& source, const std::shared_ptr<RenderTarget>& target,
                         const Material& material) {
  Graphics& graphics = Graphics::Get();
  if (!graphics.IsDrawing() || !source) return;
  graphics.SetTarget(target ? target->GetCardTarget() : 0,
                     {0, 0, target ? target->GetWidth() : s_width, target ? target->GetHeight() : s_height});
  MaterialInputs inputs(material);
  inputs.AddTexture("_MainTex", source->GetTexture()->GetCardId());
  const Vector2 texel(1.f / float(source->GetWidth()), 1.f / float(source->GetHeight()));
  inputs.Add({"_Texel", texel});
  inputs.Draw({.count = 3});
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
      countedDraw(call);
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
