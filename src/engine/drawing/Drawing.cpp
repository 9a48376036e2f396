/*
 * Collects the meshes, passes and sprites that game code submits and plays them through the
 * Graphics backend. RenderFrame resets the statistics, prepares lighting and passes, draws the
 * cameras and then has FinishFrame draw the pending sprites over them in the window. It ends by
 * emptying the one-frame queues, whether or not anything was drawn, while passes stay until they
 * are removed. All of this is shared file-level state, so calls must not overlap between threads.
 */
#include "engine/drawing/Drawing.h"

#include <algorithm>
#include <cstddef>

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/cameras/CameraRenderer.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/MaterialInputs.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/drawing/textures/Png.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Files.h"

namespace {

// The data of one DrawSprites call. Its buffers are reused in later frames.
struct SpriteLayer {
  GpuResource vertices, indices, vertexArray;
  std::vector<SpriteBatch> batches;
  float halfHeight = 1;
};

int s_width = 1280, s_height = 720;
int64_t s_frameNumber = 0;
float s_frameTime = 0;
bool s_isTakingScreenshot = false;
FrameStatistics s_statistics;
std::vector<Drawing::Pass> s_passes;
// Runs parallel to s_passes: the id at an index belongs to the pass at that index. Keeping ids
// apart lets GetPasses hand out the passes as one span.
std::vector<int> s_passIds;
std::vector<MeshForOneFrame> s_meshes;
std::vector<SpriteLayer> s_spriteLayers;
// Layers below `drawn` are finished, and those from `drawn` up to `filled` wait for FinishFrame.
// Layers beyond `filled` are spare and keep their GPU buffers.
size_t s_spriteLayersFilled = 0, s_spriteLayersDrawn = 0;

constexpr Graphics::Attribute kSpriteAttributes[] = {{0, 2, Graphics::eFloat, offsetof(SpriteVertex, position)},
                                                     {2, 2, Graphics::eFloat, offsetof(SpriteVertex, uv)},
                                                     {3, 4, Graphics::eUnorm8, offsetof(SpriteVertex, colour)}};

// Lighting is only set up when there is a world, so that the interface alone starts faster.
bool hasWorld() {
  // Meshes from DrawMesh and passes that are not static don't count as a world by themselves.
  return !ComponentRegistry<ModelRenderer>::All().empty() ||
         std::any_of(s_passes.begin(), s_passes.end(), [](const Drawing::Pass& pass) { return pass.isStatic; });
}

void prepareWorld() {
  if (hasWorld()) WorldLight::BeginFrame();
  // The loop walks s_passes directly, so a `prepare` function must not add or remove passes.
  for (const Drawing::Pass& pass : s_passes)
    if (pass.prepare) pass.prepare(Graphics::Get());
}

void drawCamera(const Camera& camera) {
  CameraRenderer(camera, s_passes, s_meshes, hasWorld()).Draw();
  if (camera.m_Target) camera.m_Target->Resolve();
}

// Converts a clip rectangle to a scissor rectangle in window pixels.
Graphics::Area toPixels(const Vector4& clip) {
  const auto pixel = [](float transform, int size) {
    return std::clamp(toInt(std::round((transform + 1) * .5f * float(size))), 0, size);
  };
  // In a window 1280 pixels wide, a clip from -0.5 to 0.5 gives the edges 320 and 960, so a width
  // of 640. Rounding the edges rather than the width makes neighbouring rectangles meet without a
  // gap.
  const int left = pixel(clip.x, s_width), bottom = pixel(clip.y, s_height);
  return {left, bottom, pixel(clip.z, s_width) - left, pixel(clip.w, s_height) - bottom};
}

void drawBatch(const SpriteLayer& layer, const SpriteBatch& batch) {
  const Graphics::Area scissor = batch.clipped ? toPixels(batch.clip) : Graphics::Area();
  // A rectangle that lies outside the window is clamped to nothing, and one thinner than a pixel
  // may round to nothing. Both are skipped here.
  if (batch.clipped && (scissor.width <= 0 || scissor.height <= 0)) return;
  // Sprites are layered by draw order, so their depth is ignored.
  const float high = 1 / layer.halfHeight, wide = high * float(s_height) / float(s_width);
  // Maps interface units to -1..1 and keeps them square. With a halfHeight of 360 in a 1280 by 720
  // window, `high` is 1/360 and `wide` is 1/640, so x = 640 is the right edge. The batch offset is
  // in interface units too, hence the same scaling.
  const Matrix4 viewProjection(Vector4(wide, 0, 0, 0), Vector4(0, high, 0, 0), Vector4(0),
                               Vector4(batch.offset.x * wide, batch.offset.y * high, 0, 1));
  const Vector4 white(1), wholeTexture(1, 1, 0, 0);
  const Graphics::Uniform values[] = {
      {"_ViewProjection", viewProjection}, {"_Color", white}, {"_MainTex_ST", wholeTexture}};
  // Interface textures have one texel per interface unit.
  const Texture::Resolution resolution = float(s_height) <= layer.halfHeight ? Texture::eHalfSize : Texture::eFullSize;
  // The half size is chosen once a pixel covers two units or more: a halfHeight of 720 means 1440
  // units, which a window 720 pixels high shows at half scale.
  const Graphics::NamedTexture texture{"_MainTex", batch.texture ? batch.texture->GetGpuId(resolution) : 0};
  const Shader& shader = Shaders::Find(batch.alphaOnly ? "Interface/Mask" : "Interface");
  countedDraw({.program = shader.GetProgram(),
               .vertexArray = layer.vertexArray.Get(),
               .first = batch.firstIndex,
               .count = batch.indexCount,
               .scissor = scissor,
               .state = shader.GetState(),
               .values = values,
               .textures = {&texture, 1}});
  s_statistics.sprites += int(batch.indexCount / 6);
}

}  // namespace

void countedDraw(const Graphics::DrawCall& call) {
  Graphics::Get().Draw(call);
  s_statistics.draws++;
  // A strip of n vertices has n - 2 triangles, a list has n / 3.
  s_statistics.triangles += int((call.isStrip ? call.count - 2 : call.count / 3) * call.instances);
}

Graphics& Drawing::GetGraphics() { return Graphics::Get(); }
void Drawing::SetGraphics(std::unique_ptr<Graphics> graphics) { Graphics::Set(std::move(graphics)); }
int Drawing::GetWidth() { return s_width; }
int Drawing::GetHeight() { return s_height; }
// At least one pixel each way, because drawBatch divides by the width.
void Drawing::SetSize(int width, int height) { s_width = std::max(width, 1), s_height = std::max(height, 1); }
int64_t Drawing::GetFrameNumber() { return s_frameNumber; }
float Drawing::GetFrameTime() { return s_frameTime; }
void Drawing::SetFrameTime(float milliseconds) { s_frameTime = milliseconds; }
void Drawing::SetTakingScreenshot(bool isTaking) { s_isTakingScreenshot = isTaking; }
bool Drawing::IsTakingScreenshot() { return s_isTakingScreenshot; }
const FrameStatistics& Drawing::GetStatistics() { return s_statistics; }

void Drawing::DrawMesh(std::shared_ptr<const Mesh> mesh, const Matrix4& transform,
                       std::shared_ptr<const Material> material, int layer) {
  // The queue shares ownership, so the caller may drop its mesh and material before the frame is
  // drawn.
  if (mesh && material) s_meshes.push_back({std::move(mesh), transform, std::move(material), layer});
}

int Drawing::AddPass(Pass pass) {
  static int lastId = 0;
  s_passes.push_back(std::move(pass));
  // Ids start at 1 and are not reused, so removing 0 or an id that is already gone has no effect.
  s_passIds.push_back(++lastId);
  return lastId;
}

void Drawing::RemovePass(int id) {
  const auto known = std::find(s_passIds.begin(), s_passIds.end(), id);
  if (known == s_passIds.end()) return;
  s_passes.erase(s_passes.begin() + (known - s_passIds.begin()));
  s_passIds.erase(known);
}

// The span is valid only until the next AddPass or RemovePass, which may move the passes.
std::span<const Drawing::Pass> Drawing::GetPasses() { return s_passes; }

// ---- the frame ----

void Drawing::RenderFrame(bool isFrameWanted) {
  if (isFrameWanted && Graphics::Get().IsDrawing()) {
    s_frameNumber++;
    // Resetting here rather than at the end keeps the counts readable between frames and lets a
    // later FinishFrame add its sprites to them.
    s_statistics = {};
    RenderCameras();
    FinishFrame();
  }
  // This also runs for a skipped frame; otherwise submissions would pile up and appear in a later
  // one.
  s_meshes.clear();
  for (SpriteLayer& layer : s_spriteLayers) layer.batches.clear();  // releases their textures
  // Sprites submitted from now on reuse the first layers. If FinishFrame draws them, both counters
  // have advanced equally, and the next frame's sprites continue in the layer after them.
  s_spriteLayersFilled = s_spriteLayersDrawn = 0;
}

void Drawing::RenderCameras() {
  prepareWorld();
  std::vector<const Camera*> cameras;
  // The main camera fills the window, so it hides the background of cameras that see no layer.
  const Camera* main = Camera::GetMain();
  const bool isWindowFilled = main && !main->m_Target;
  for (const Camera* camera : ComponentRegistry<Camera>::All()) {
    const bool isHidden = isWindowFilled && camera != main && !camera->m_Target && camera->m_LayerMask == 0;
    if (camera->IsActive() && !isHidden) cameras.push_back(camera);
  }
  // Cameras of equal order stay in registry order, so overlapping ones don't swap between frames.
  std::stable_sort(cameras.begin(), cameras.end(), [](auto* a, auto* b) { return a->m_Order < b->m_Order; });
  // Without a camera nothing else would clear the window before the sprites are drawn.
  if (cameras.empty()) {
    Graphics::Get().SetTarget(0, {0, 0, s_width, s_height});
    Graphics::Get().Clear(Graphics::eColourBuffer, {0, 0, 0, 1});
  }
  for (const Camera* camera : cameras) drawCamera(*camera);
}

// Runs outside the frame sequence: the frame number and statistics are not reset, so these draws
// add to the current counts. Meshes queued so far are included.
void Drawing::Render(const Camera& camera) {
  if (!Graphics::Get().IsDrawing()) return;
  prepareWorld();
  drawCamera(camera);
}

void Drawing::FullScreen(const std::shared_ptr<RenderTarget>& source, const std::shared_ptr<RenderTarget>& target,
                         const Material& material) {
  constexpr float kCellSide = 32;  // pixels; a divisor of the 64 pixels that a software rasteriser uses for its tiles
  Graphics& graphics = Graphics::Get();
  if (!graphics.IsDrawing() || !source) return;
  const int width = target ? target->GetWidth() : s_width, height = target ? target->GetHeight() : s_height;
  graphics.SetTarget(target ? target->GetDrawFramebuffer() : 0, {0, 0, width, height});
  MaterialInputs inputs(material);
  inputs.AddTexture("_MainTex", source->GetTexture()->GetGpuId());
  const Vector2 texel(1.f / float(source->GetWidth()), 1.f / float(source->GetHeight()));
  inputs.Add({"_Texel", texel});
  const Vector2 cells = Vector2(width, height) / kCellSide;
  inputs.Add({"_Cells", cells});
  // Each instance is one row of cells, drawn as a strip with two vertices per column edge. A
  // target of 1280 by 720 has 40 by 22.5 cells, which gives 82 vertices and 23 instances; rounding
  // up covers the partial last row.
  inputs.Draw(
      {.count = 2 * (uint32_t(std::ceil(cells.x)) + 1), .instances = uint32_t(std::ceil(cells.y)), .isStrip = true});
  if (target) target->Resolve();
}

// ---- sprites ----

void Drawing::DrawSprites(std::span<const SpriteVertex> vertices, std::span<const uint32_t> indices,
                          std::span<const SpriteBatch> batches, float halfHeight) {
  Graphics& graphics = Graphics::Get();
  if (!graphics.IsDrawing() || batches.empty()) return;
  // Each call takes its own layer, because filling a buffer again would overwrite sprites that
  // still wait to be drawn.
  if (s_spriteLayersFilled == s_spriteLayers.size()) s_spriteLayers.emplace_back();
  SpriteLayer& layer = s_spriteLayers[s_spriteLayersFilled++];
  if (!layer.vertexArray) {
    layer.vertices = {Graphics::eBuffer, graphics.MakeBuffer()};
    layer.indices = {Graphics::eBuffer, graphics.MakeBuffer()};
    layer.vertexArray = {Graphics::eVertexArray,
                         graphics.MakeVertexArray({layer.vertices.Get(), sizeof(SpriteVertex), kSpriteAttributes},
                                                  layer.indices.Get(), {})};
  }
  // The data is uploaded and the batches are copied now, so the spans need to last only for this
  // call. The copies also keep the textures alive until the frame ends.
  graphics.FillBuffer(layer.vertices.Get(), vertices);
  graphics.FillBuffer(layer.indices.Get(), indices);
  layer.batches.assign(batches.begin(), batches.end());
  layer.halfHeight = halfHeight;
}

void Drawing::FinishFrame() {
  // With nothing pending, the current render target is left alone. This makes a second call
  // harmless.
  if (s_spriteLayersDrawn == s_spriteLayersFilled) return;
  Graphics::Get().SetTarget(0, {0, 0, s_width, s_height});
  for (; s_spriteLayersDrawn < s_spriteLayersFilled; s_spriteLayersDrawn++)
    for (const SpriteBatch& batch : s_spriteLayers[s_spriteLayersDrawn].batches)
      drawBatch(s_spriteLayers[s_spriteLayersDrawn], batch);
}

// ---- screenshots ----

std::vector<uint32_t> Drawing::ReadPixels(const RenderTarget* source) {
  const int width = source ? source->GetWidth() : s_width, height = source ? source->GetHeight() : s_height;
  std::vector<uint32_t> pixels(size_t(width) * size_t(height));
  Graphics::Get().ReadPixels(source ? source->GetReadFramebuffer() : 0, {0, 0, width, height}, pixels.data());
  return pixels;
}

bool Drawing::SavePng(const std::string& path, const RenderTarget* source) {
  // A render target keeps the alpha it holds, unlike the window below.
  PngImage png{source ? source->GetWidth() : s_width, source ? source->GetHeight() : s_height, ReadPixels(source)};
  if (!source)  // the window is opaque, whatever its alpha channel holds
    for (uint32_t& pixel : png.pixels) pixel |= 0xff000000;
  return files::replace(path, png.Write());
}
