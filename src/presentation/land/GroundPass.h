/*
 * Declares the owner of the terrain's passes, its GPU buffers and its baked texture.
 */
#pragma once
#include <memory>
#include <vector>

#include "engine/drawing/Drawing.h"
#include "engine/ground/LandFile.h"
#include "presentation/land/BakedGround.h"

// Draws the terrain: the ground with its baked texture, the cliffs and the streams.
class GroundPass {
 public:
  explicit GroundPass(std::shared_ptr<const LandFile> land);
  ~GroundPass();
  // The registered callbacks hold this object's address, so a copy would share passes that still
  // draw the original.
  GroundPass(const GroundPass&) = delete;
  GroundPass& operator=(const GroundPass&) = delete;

 private:
  Drawing::Pass MakePass(const char* shader, LandFile::LandPart part);
  void Prepare(Graphics& graphics);
  void DrawPart(LandFile::LandPart part, const Shader& shader, const Frustum& frustum) const;
  void DrawShadowCasters(const SunView& sun) const;

  std::shared_ptr<const LandFile> m_land;
  GpuResource m_vertices, m_indices, m_vertexArray;
  // Declared after the GPU resources, so it is destroyed before the vertex array that it was
  // given.
  std::unique_ptr<BakedGround> m_bakedGround;
  std::vector<int> m_passes;
};
