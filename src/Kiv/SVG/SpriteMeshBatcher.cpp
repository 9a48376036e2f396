/*
 * Gathers the quads of a frame in one vertex array and cuts it into batches that share texture,
 * mask flag, clip and offset. MakeRoom opens a batch when one of these changes and enlarges the
 * array when it is full. Queued sprites wait in one queue for each material until
 * FlushQueuedSprites copies them behind what is already there. OnLateStep flushes, closes the last
 * batch and draws everything in one call; ClearSprites then empties the array for new sprites.
 */
#include "Kiv/SVG/SpriteMeshBatcher.h"

#include <algorithm>

#include "Kiv/SVG/SVGHost.h"

SpriteMeshBatcher::SpriteMeshBatcher() { SetCapacity(c_InitialSprites); }

void SpriteMeshBatcher::MakeRoom(const std::shared_ptr<Texture>& texture, bool isMask, size_t quads) {
  if (m_startsBatch || m_room.texture != texture.get() || m_room.isMask != isMask) StartBatch(texture, isMask);
  const size_t needed = GetSpriteCount() + quads;
  // Growing to at least double the capacity keeps reallocations rare while a screen fills up.
  if (needed > GetCapacity()) SetCapacity(std::max(needed, GetCapacity() * 2) + c_SpareSprites);
  m_room.end = m_vertices.data() + m_vertices.size();
}

void SpriteMeshBatcher::StartBatch(const std::shared_ptr<Texture>& texture, bool isMask) {
  // The previous batch must get its index count before a new one becomes the last in the list.
  EndBatch();
  m_startsBatch = false;
  m_room.texture = texture.get();
  m_room.isMask = isMask;
  m_Batches.push_back({.texture = texture,
                       .alphaOnly = isMask,
                       .clipped = m_ClipEnabled,
                       .clip = {m_Clip.x, m_Clip.w, m_Clip.z, m_Clip.y},
                       .offset = m_UseRenderOffset ? m_RenderOffset : Vector2(0),
                       .firstIndex = uint32_t(GetSpriteCount() * 6)});
}

void SpriteMeshBatcher::EndBatch() {
  CountLastBatch();
  m_startsBatch = true;
  m_room.end = m_room.next;
}

void SpriteMeshBatcher::CountLastBatch() {
  // While m_startsBatch is false, the list has a last batch that is still open. If it began at
  // sprite 10 and there are now 15, it gets 90 - 60 = 30 indices.
  if (!m_startsBatch) m_Batches.back().indexCount = uint32_t(GetSpriteCount() * 6) - m_Batches.back().firstIndex;
}

void SpriteMeshBatcher::SetCapacity(size_t sprites) {
  // Counted before the resize, which may move the array and leave the old pointers dangling.
  const size_t filled = GetSpriteCount();
  m_vertices.resize(sprites * 4);
  m_room.next = m_room.end = m_vertices.data() + std::min(filled, sprites) * 4;
  m_indices.resize(sprites * 6);
  constexpr uint32_t kCorners[] = {0, 2, 3, 1, 0, 3};
  // The indices depend only on the position in the array, so they are written here once and not
  // for each sprite. Sprite 1 gets 4, 6, 7, 5, 4, 7.
  for (size_t i = 0; i < m_indices.size(); i++) m_indices[i] = uint32_t(i / 6 * 4) + kCorners[i % 6];
}

SpriteVertex* SpriteMeshBatcher::Queue(const std::shared_ptr<Material>& material, bool isMask, size_t quads) {
  // Only the first m_numQueues entries are in use; those behind them are kept for their memory.
  const auto end = m_queues.begin() + ptrdiff_t(m_numQueues);
  auto queue = std::find_if(m_queues.begin(), end, [&](const HeldBack& one) { return one.material == material.get(); });
  if (queue == end) {
    if (m_numQueues == m_queues.size()) m_queues.emplace_back();
    queue = m_queues.begin() + ptrdiff_t(m_numQueues++);
    queue->material = material.get();
    queue->texture = material->m_Texture;
    queue->alphaOnly = isMask;
  }
  return queue->Take(quads * 4);
}

// The returned pointer holds only until the next call, which may move the vertices.
SpriteVertex* SpriteMeshBatcher::HeldBack::Take(size_t corners) {
  count += corners;
  if (count > vertices.size()) vertices.resize(count * 2);
  return &vertices[count - corners];
}

void SpriteMeshBatcher::FlushQueuedSprites() {
  for (size_t i = 0; i < m_numQueues; i++) {
    HeldBack& queue = m_queues[i];
    std::copy_n(queue.vertices.begin(), queue.count, Take(queue.texture, queue.alphaOnly, queue.count / 4));
    queue.count = 0;
    queue.texture.reset();
  }
  m_numQueues = 0;
}

void SpriteMeshBatcher::ClearSprites() {
  // Must come before the list is emptied, or the next EndBatch would look for the last batch of an
  // empty list.
  EndBatch();
  m_Batches.clear();
  m_room.next = m_room.end = m_vertices.data();
}

void SpriteMeshBatcher::ApplyClip(const Vector4& clip) {
  // Sprites held back so far belong under the old clip, so they go out before it changes.
  FlushQueuedSprites();
  EndBatch();
  m_Clip = {clip.x, -clip.y, clip.z, -clip.w};
  // Slightly less than 1, so that rounding does not switch clipping on for the whole picture.
  constexpr float kEdge = .99f;
  m_ClipEnabled = !(clip.x < -kEdge && clip.y < -kEdge && clip.z > kEdge && clip.w > kEdge);
}

void SpriteMeshBatcher::SetOffset(Vector2 offset, bool useOffset) {
  if (useOffset != m_UseRenderOffset) FlushQueuedSprites();
  EndBatch();
  m_RenderOffset = offset;
  m_UseRenderOffset = useOffset;
}

void SpriteMeshBatcher::OnLateStep() {
  FlushQueuedSprites();
  EndBatch();
  m_ClipEnabled = false;
  if (const size_t count = GetSpriteCount())
    Drawing::DrawSprites({m_vertices.data(), count * 4}, {m_indices.data(), count * 6}, m_Batches,
                         SVGHost::Get().canvasSize.y / 2);
  ShrinkWhenQuiet();
}

// One crowded screen must not hold its memory for the rest of the game.
void SpriteMeshBatcher::ShrinkWhenQuiet() {
  const bool isQuiet = GetSpriteCount() < c_InitialSprites && GetCapacity() > c_InitialSprites;
  m_FramesBelowBufferShrinkThresh = isQuiet ? m_FramesBelowBufferShrinkThresh + 1 : 0;
  if (m_FramesBelowBufferShrinkThresh > c_FramesBelowThreshRequiredToShrink) SetCapacity(c_InitialSprites);
}
