#include "Kiv/SVG/SpriteMeshBatcher.h"

#include <algorithm>

#include "Kiv/SVG/SVGHost.h"

namespace {
constexpr Colour kMissingMaterial{1, 0, .4f, 1};
}

SpriteMeshBatcher::SpriteMeshBatcher() : m_DefaultMaterial(Material::Create("Custom/SpriteShader")) {
  SetCapacity(c_InitialSprites);
}

void SpriteMeshBatcher::GiveMaterial(Sprite& sprite) {
  sprite.m_material = m_DefaultMaterial;
  sprite.m_color = kMissingMaterial;
}

void SpriteMeshBatcher::WriteCorners(const Sprite& sprite, SpriteVertex* corners) {
  const auto& [low, high] = sprite.m_texCoords;
  const auto write = [&](int i, float u, float v) {
    corners[i] = {{sprite.m_verts[size_t(i)].x, -sprite.m_verts[size_t(i)].y, 0}, {u, v}, sprite.m_color};
  };
  write(0, low.x, high.y);
  write(1, high.x, high.y);
  write(2, low.x, low.y);
  write(3, high.x, low.y);
}

void SpriteMeshBatcher::SubmitSprite(Sprite& sprite) {
  if (!sprite.m_material) GiveMaterial(sprite);
  WriteCorners(sprite, Append(sprite.m_material->m_Texture, sprite.m_UseA8Rendering, 1));
}

SpriteVertex* SpriteMeshBatcher::Append(const std::shared_ptr<Texture>& texture, bool alphaOnly, size_t sprites) {
  if (m_startsBatch || m_Batches.back().texture != texture || m_Batches.back().alphaOnly != alphaOnly) {
    m_startsBatch = false;
    m_Batches.push_back({.texture = texture,
                         .alphaOnly = alphaOnly,
                         .clipped = m_ClipEnabled,
                         .clip = {m_Clip.x, m_Clip.w, m_Clip.z, m_Clip.y},
                         .offset = m_UseRenderOffset ? m_RenderOffset : Vector2(0),
                         .firstIndex = uint32_t(m_NumSprites * 6)});
  }
  m_Batches.back().indexCount += uint32_t(sprites * 6);
  const size_t first = m_NumSprites;
  m_NumSprites += sprites;
  if (m_NumSprites > GetCapacity()) SetCapacity(std::max(m_NumSprites, GetCapacity() * 2) + c_SpareSprites);
  return &m_vertices[first * 4];
}

void SpriteMeshBatcher::SetCapacity(size_t sprites) {
  m_vertices.resize(sprites * 4);
  m_indices.resize(sprites * 6);
  constexpr uint32_t kCorners[] = {0, 2, 3, 1, 0, 3};
  for (size_t i = 0; i < m_indices.size(); i++) m_indices[i] = uint32_t(i / 6 * 4) + kCorners[i % 6];
}

void SpriteMeshBatcher::QueueSprite(Sprite& sprite) {
  if (!sprite.m_material) GiveMaterial(sprite);
  const auto end = m_queues.begin() + ptrdiff_t(m_numQueues);
  auto queue =
      std::find_if(m_queues.begin(), end, [&](const Queue& one) { return one.material == sprite.m_material.get(); });
  if (queue == end) {
    if (m_numQueues == m_queues.size()) m_queues.emplace_back();
    queue = m_queues.begin() + ptrdiff_t(m_numQueues++);
    queue->material = sprite.m_material.get();
    queue->texture = sprite.m_material->m_Texture;
    queue->alphaOnly = sprite.m_UseA8Rendering;
  }
  queue->vertices.resize(queue->vertices.size() + 4);
  WriteCorners(sprite, &queue->vertices.back() - 3);
}

void SpriteMeshBatcher::FlushQueuedSprites() {
  for (size_t i = 0; i < m_numQueues; i++) {
    Queue& queue = m_queues[i];
    std::copy(queue.vertices.begin(), queue.vertices.end(),
              Append(queue.texture, queue.alphaOnly, queue.vertices.size() / 4));
    queue.vertices.clear();
    queue.texture.reset();
  }
  m_numQueues = 0;
}

void SpriteMeshBatcher::ClearSprites() {
  m_NumSprites = 0;
  m_Batches.clear();
  m_startsBatch = true;
}

void SpriteMeshBatcher::ApplyClip(const Vector4& clip) {
  FlushQueuedSprites();
  m_Clip = {clip.x, -clip.y, clip.z, -clip.w};
  constexpr float kEdge = .99f;
  m_ClipEnabled = !(clip.x < -kEdge && clip.y < -kEdge && clip.z > kEdge && clip.w > kEdge);
  m_startsBatch = true;
}

void SpriteMeshBatcher::SetOffset(Vector2 offset, bool useOffset) {
  if (useOffset != m_UseRenderOffset) FlushQueuedSprites();
  m_RenderOffset = offset;
  m_UseRenderOffset = useOffset;
  m_startsBatch = true;
}

void SpriteMeshBatcher::OnLateStep() {
  FlushQueuedSprites();
  m_ClipEnabled = false;
  m_startsBatch = true;
  if (m_NumSprites)
    Drawing::DrawSprites({m_vertices.data(), m_NumSprites * 4}, {m_indices.data(), m_NumSprites * 6}, m_Batches,
                         SVGHost::Get().canvasSize.y / 2);
  ShrinkWhenQuiet();
}

// One crowded screen must not hold its memory for the rest of the game.
void SpriteMeshBatcher::ShrinkWhenQuiet() {
  const bool isQuiet = m_NumSprites < c_InitialSprites && GetCapacity() > c_InitialSprites;
  m_FramesBelowBufferShrinkThresh = isQuiet ? m_FramesBelowBufferShrinkThresh + 1 : 0;
  if (m_FramesBelowBufferShrinkThresh > c_FramesBelowThreshRequiredToShrink) SetCapacity(c_InitialSprites);
}
