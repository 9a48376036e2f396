#pragma once
#include <vector>

#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "engine/drawing/Drawing.h"

// Turns the sprites of a frame into one mesh and a few batches: a new batch begins where texture, clip or offset
// change. Corners are written at submission, so that nothing has to be gone through again before drawing.
class SpriteMeshBatcher final : public TRWSpriteRenderer {
 public:
  SpriteMeshBatcher();

  SpriteVertex* Queue(const std::shared_ptr<Material>& material, bool isMask, size_t quads) override;
  void FlushQueuedSprites() override;
  void ClearSprites() override;
  void ApplyClip(const Vector4& clip) override;
  // What is submitted with `useOffset` on stands that far from its place.
  void SetOffset(Vector2 offset, bool useOffset);
  void EndCurrentBatch();  // what comes next starts another one
  void FlushSprites();     // everything so far stands in finished batches, also what was held back

  // After the menus' late step.
  void OnLateStep() override;
  int GetLateStepTurn() const override { return eLateTurnSprites; }

  size_t GetSpriteCount() const { return size_t(m_room.next - m_CurrentBatchVerts.data()) / 4; }
  size_t GetCapacity() const { return m_CurrentBatchVerts.size() / 4; }
  const std::vector<SpriteBatch>& GetBatches() {
    CountLastBatch();
    return m_Batches;
  }
  const std::vector<SpriteVertex>& GetVertices() const { return m_CurrentBatchVerts; }

 private:
  static constexpr size_t c_InitialSprites = 1000, c_SpareSprites = 150;
  static constexpr int c_FramesBelowThreshRequiredToShrink = 5;

  // Held-back sprites of one material.
  struct HeldBack {
    std::shared_ptr<Material> material;
    bool alphaOnly = false;
    std::vector<SpriteVertex> vertices;  // those beyond `count` are old
    size_t count = 0;
    SpriteVertex* Take(size_t corners);
  };

  void MakeRoom(const std::shared_ptr<Texture>& texture, bool isMask, size_t quads) override;
  void StartNewBatch(const std::shared_ptr<Texture>& texture, bool isMask);
  void CountLastBatch();
  void SetCapacity(size_t sprites);
  void ShrinkWhenQuiet();

  std::vector<SpriteVertex> m_CurrentBatchVerts;  // of which m_room is the end
  std::vector<uint32_t> m_CurrentBatchTriangles;  // the same for every frame: filled when there is more room
  std::vector<SpriteBatch> m_Batches;
  bool m_startsBatch = true;
  std::vector<HeldBack> m_SpriteQueues;  // those beyond m_numQueues keep their memory for later
  size_t m_numQueues = 0;

  Vector4 m_Clip{-1, 1, 1, -1};  // left, top, right, bottom; y grows up
  bool m_ClipEnabled = false;
  Vector2 m_RenderOffset{0};
  bool m_UseRenderOffset = true;
  int m_FramesBelowBufferShrinkThresh = 0;
};
