/*
 * Collects quads in one vertex buffer and splits them into batches of equal render state.
 * Submissions append directly while the state matches and space is left; otherwise they come
 * through Reserve, which starts a batch or grows the buffers. Queued sprites wait in a list per
 * material until a flush submits them. A batch gets its index count when it is closed or when
 * GetBatches is called. OnLateStep draws the frame, and ClearSprites empties the mesh for the next
 * one.
 */
#include "Kiv/SVG/sprites/SpriteMeshBatcher.h"

#include <algorithm>

#include "Kiv/SVG/SVGHost.h"
#include "engine/drawing/textures/Texture.h"

SpriteMeshBatcher::SpriteMeshBatcher() { SetCapacity(c_InitialSprites); }

void SpriteMeshBatcher::Reserve(const std::shared_ptr<Texture>& texture, bool isMask, size_t quads) {
  if (m_startsBatch || m_free.texture != texture.get() || m_free.isMask != isMask) StartNewBatch(texture, isMask);
  const size_t needed = GetSpriteCount() + quads;
  // Spare room keeps the buffers from growing at each sprite: with 999 sprites filled, 10 more
  // need 1009, and the capacity becomes 1159.
  if (needed > GetCapacity()) SetCapacity(needed + c_SpareSprites);
  // Starting a batch and changing the capacity both leave no free space, so it is opened again
  // here, last.
  m_free.end = m_CurrentBatchVerts.data() + m_CurrentBatchVerts.size();
}

void SpriteMeshBatcher::StartNewBatch(const std::shared_ptr<Texture>& texture, bool isMask) {
  // Comes before the new entry is added, because it writes the index count into the last one.
  EndCurrentBatch();
  m_startsBatch = false;
  m_free.texture = texture.get();
  m_free.isMask = isMask;
  m_Batches.push_back({.texture = texture,
                       .alphaOnly = isMask,
                       .clipped = m_ClipEnabled,
                       .clip = {m_Clip.x, m_Clip.w, m_Clip.z, m_Clip.y},
                       .offset = m_UseRenderOffset ? m_RenderOffset : Vector2(0),
                       .firstIndex = uint32_t(GetSpriteCount() * 6)});
}

void SpriteMeshBatcher::EndCurrentBatch() {
  CountLastBatch();
  m_startsBatch = true;
  // Without free space, the next sprite has to go through Reserve, which starts the new batch.
  m_free.end = m_free.next;
}

void SpriteMeshBatcher::CountLastBatch() {
  if (!m_startsBatch) m_Batches.back().indexCount = uint32_t(GetSpriteCount() * 6) - m_Batches.back().firstIndex;
}

void SpriteMeshBatcher::SetCapacity(size_t sprites) {
  const size_t filled = GetSpriteCount();
  const size_t before = GetCapacity();
  m_CurrentBatchVerts.resize(sprites * 4);
  m_CurrentBatchTriangles.resize(sprites * 6);
  if (sprites < before) {
    m_CurrentBatchVerts.shrink_to_fit();
    m_CurrentBatchTriangles.shrink_to_fit();
  }
  // The vertices may have moved, so the pointers are rebuilt from the count taken before the
  // resize.
  m_free.next = m_free.end = m_CurrentBatchVerts.data() + std::min(filled, sprites) * 4;
  constexpr uint32_t kCorners[] = {0, 2, 3, 1, 0, 3};
  // Only added sprites need indices. Sprite 1 gets 4, 6, 7, 5, 4, 7, two triangles over its four
  // vertices.
  for (size_t i = before * 6; i < m_CurrentBatchTriangles.size(); i++)
    m_CurrentBatchTriangles[i] = uint32_t(i / 6 * 4) + kCorners[i % 6];
}

SpriteVertex* SpriteMeshBatcher::Queue(const std::shared_ptr<Material>& material, bool isMask, size_t quads) {
  const auto end = m_SpriteQueues.begin() + ptrdiff_t(m_numQueues);
  // Sprites are grouped by material in the order of first use: A, B, A is drawn as A, A, B.
  auto queue =
      std::find_if(m_SpriteQueues.begin(), end, [&](const SpriteQueue& held) { return held.material == material; });
  if (queue == end) {
    if (m_numQueues == m_SpriteQueues.size()) m_SpriteQueues.emplace_back();
    queue = m_SpriteQueues.begin() + ptrdiff_t(m_numQueues++);
    queue->material = material;
    queue->alphaOnly = isMask;
  }
  return queue->Allocate(quads * 4);
}

SpriteVertex* SpriteMeshBatcher::SpriteQueue::Allocate(size_t corners) {
  count += corners;
  // Doubling makes reallocation rare, but when it happens, pointers returned earlier become
  // invalid.
  if (count > vertices.size()) vertices.resize(count * 2);
  return &vertices[count - corners];
}

void SpriteMeshBatcher::FlushQueuedSprites() {
  for (size_t i = 0; i < m_numQueues; i++) {
    SpriteQueue& queue = m_SpriteQueues[i];
    std::copy_n(queue.vertices.begin(), queue.count, Submit(queue.material, queue.alphaOnly, queue.count / 4));
    queue.count = 0;
    // The queue keeps its vertex memory for reuse but must not keep the material alive.
    queue.material.reset();
  }
  m_numQueues = 0;
}

void SpriteMeshBatcher::ClearSprites() {
  // Closes the batch while it still exists; CountLastBatch would otherwise look for it in an empty
  // list.
  EndCurrentBatch();
  m_Batches.clear();
  m_free.next = m_free.end = m_CurrentBatchVerts.data();
}

void SpriteMeshBatcher::FlushSprites() {
  // Flushed first, so that the batches this creates are closed as well.
  FlushQueuedSprites();
  EndCurrentBatch();
}

void SpriteMeshBatcher::ApplyClip(const Vector4& clip) {
  // Sprites queued so far belong to the old clip rectangle, so they are submitted before it
  // changes.
  FlushQueuedSprites();
  constexpr float kEdge = .99f;
  const Vector4 upright(clip.x, -clip.y, clip.z, -clip.w);
  const bool clips = !(clip.x < -kEdge && clip.y < -kEdge && clip.z > kEdge && clip.w > kEdge);
  if (clips != m_ClipEnabled || (clips && upright != m_Clip)) EndCurrentBatch();
  m_Clip = upright;
  m_ClipEnabled = clips;
}

void SpriteMeshBatcher::SetOffset(Vector2 offset, bool useOffset) {
  // Turning the offset on or off submits the queued sprites first, while the old state still
  // applies.
  if (useOffset != m_UseRenderOffset)
    FlushSprites();
  else if (useOffset && offset != m_RenderOffset)
    EndCurrentBatch();
  m_RenderOffset = offset;
  m_UseRenderOffset = useOffset;
}

void SpriteMeshBatcher::OnLateStep() {
  FlushSprites();
  // The batches have stored their own clip state, so this only affects later sprites.
  m_ClipEnabled = false;
  if (const size_t count = GetSpriteCount())
    Drawing::DrawSprites({m_CurrentBatchVerts.data(), count * 4}, {m_CurrentBatchTriangles.data(), count * 6},
                         m_Batches, SVGHost::Get().canvasSize.y / 2);
  ShrinkWhenQuiet();
}

// One crowded screen must not hold its memory for the rest of the game.
void SpriteMeshBatcher::ShrinkWhenQuiet() {
  const bool isQuiet = GetSpriteCount() < c_InitialSprites && GetCapacity() > c_InitialSprites;
  m_FramesBelowBufferShrinkThresh = isQuiet ? m_FramesBelowBufferShrinkThresh + 1 : 0;
  // The sixth quiet frame in a row shrinks the buffers. Fewer than 1000 sprites are filled then,
  // so none is cut off.
  if (m_FramesBelowBufferShrinkThresh > c_FramesBelowThreshRequiredToShrink) SetCapacity(c_InitialSprites);
}
