#pragma once
#include <memory>

#include "engine/drawing/Drawing.h"
#include "engine/ground/LandFile.h"

// Draws the fog of war as cloud domes, low enough for treetops to show. When a region unlocks, its domes rise, widen
// and fade.
class FogOfWarPass {
 public:
  explicit FogOfWarPass(std::shared_ptr<const LandFile> land);
  ~FogOfWarPass();
  FogOfWarPass(const FogOfWarPass&) = delete;
  FogOfWarPass& operator=(const FogOfWarPass&) = delete;

 private:
  void CreateGpuResources(Graphics& graphics);
  void Draw(Graphics& graphics, const Camera& camera);

  std::shared_ptr<const LandFile> m_land;
  GpuResource m_dome, m_instances, m_vertexArray;
  uint32_t m_vertexCount = 0;  // of a dome
  int m_pass;
};
