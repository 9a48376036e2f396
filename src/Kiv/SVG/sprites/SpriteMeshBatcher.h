#pragma once
#include <vector>

#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "engine/drawing/Drawing.h"

// Collects a frame's sprites into one mesh with a few batches; a new batch begins when texture, clip or offset change.
// Vertices are written at submission, so drawing needs no second pass.
class SpriteMeshBatcher final : public TRWSpriteRenderer {
 public:
  SpriteMeshBatcher();

  SpriteVertex* Queue(const std::shared_ptr<Material>& material, bool isMask, size_t quads) override;
  void FlushQueuedSprites() override;
  void ClearSprites() override;
  void ApplyClip(const Vector4& clip) override;
  // Sprites that are submitted while `useOffset` is on are shifted by `offset`.
  void SetOffset(Vector2 offset, bool useOffset);
  void EndCurrentBatch();  // the next sprite starts a new one
  void FlushSprites();     // closes the current batch and flushes the queued sprites

  // Draws the batches. Runs after the menus' late step.
  void OnLateStep() override;
  int GetLateStepOrder() const override { return eLateOrderSprites; }

  size_t GetSpriteCount() const { return size_t(m_free.next - m_CurrentBatchVerts.data()) / 4; }
  size_t GetCapacity() const { return m_CurrentBatchVerts.size() / 4; }
  const std::vector<SpriteBatch>& GetBatches() {
    CountLastBatch();
    return m_Batches;
  }
  const std::vector<SpriteVertex>& GetVertices() const { return m_CurrentBatchVerts; }

 private:
  static constexpr size_t c_InitialSprites = 1000, c_SpareSprites = 150;
  static constexpr int c_FramesBelowThreshRequiredToShrink = 5;

  // The queued sprites of one material.
  struct SpriteQueue {
    std::shared_ptr<Material> material;
    bool alphaOnly = false;
    std::vector<SpriteVertex> vertices;  // entries beyond `count` are stale
    size_t count = 0;
    SpriteVertex* Allocate(size_t corners);
  };

  void Reserve(const std::shared_ptr<Texture>& texture, bool isMask, size_t quads) override;
  void StartNewBatch(const std::shared_ptr<Texture>& texture, bool isMask);
  void CountLastBatch();
  void SetCapacity(size_t sprites);
  void ShrinkWhenQuiet();

  std::vector<SpriteVertex> m_CurrentBatchVerts;  // m_free points into its unused end
  std::vector<uint32_t> m_CurrentBatchTriangles;  // the same every frame; extended when the vertex buffer grows
  std::vector<SpriteBatch> m_Batches;
  bool m_startsBatch = true;
  std::vector<SpriteQueue> m_SpriteQueues;  // those beyond m_numQueues keep their memory for later
  size_t m_numQueues = 0;

  Vector4 m_Clip{-1, 1, 1, -1};  // left, top, right, bottom; y grows up
  bool m_ClipEnabled = false;
  Vector2 m_RenderOffset{0};
  bool m_UseRenderOffset = true;
  int m_FramesBelowBufferShrinkThresh = 0;
};
