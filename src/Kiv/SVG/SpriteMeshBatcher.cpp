#include "Kiv/SVG/SpriteMeshBatcher.h"

#include <algorithm>

#include "Kiv/SVG/SVGHost.h"

SpriteMeshBatcher::SpriteMeshBatcher() { SetCapacity(c_InitialSprites); }

SpriteVertex* SpriteMeshBatcher::Submit(const std::shared_ptr<Material>& material, bool isMask, size_t quads) {
  return Append(material->m_Texture, isMask, quads);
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

SpriteVertex* SpriteMeshBatcher::Queue(const std::shared_ptr<Material>& material, bool isMask, size_t quads) {
  const auto end = m_queues.begin() + ptrdiff_t(m_numQueues);
  auto queue = std::find_if(m_queues.begin(), end, [&](const HeldBack& one) { return one.material == material.get(); });
  if (queue == end) {
    if (m_numQueues == m_queues.size()) m_queues.emplace_back();
    queue = m_queues.begin() + ptrdiff_t(m_numQueues++);
    queue->material = material.get();
    queue->texture = material->m_Texture;
    queue->alphaOnly = isMask;
  }
  queue->vertices.resize(queue->vertices.size() + quads * 4);
  return &*queue->vertices.end() - quads * 4;
}

void SpriteMeshBatcher::FlushQueuedSprites() {
  for (size_t i = 0; i < m_numQueues; i++) {
    HeldBack& queue = m_queues[i];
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
