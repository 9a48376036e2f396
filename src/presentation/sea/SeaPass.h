#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/drawing/Drawing.h"
#include "engine/ground/LandFile.h"
#include "presentation/sea/WaterPlane.h"

// Draws the WaterPlane's mesh: faceted open water, translucent shallows, shore foam and whitecaps in bad weather.
class SeaPass {
 public:
  explicit SeaPass(std::shared_ptr<const LandFile> land);
  ~SeaPass();
  SeaPass(const SeaPass&) = delete;
  SeaPass& operator=(const SeaPass&) = delete;

 private:
  enum Part { eShore, eOpen, eParts };  // open water is shaded per vertex

  void Prepare(Graphics& graphics);
  void Sort(const WaterPlane::SeaMesh& mesh);
  void Draw(Part part, const Camera& camera);

  std::shared_ptr<const LandFile> m_land;
  // The state of the GPU buffers.
  WaterPlane::MeshPtr m_base;
  std::optional<size_t> m_shownFrame;
  GpuResource m_vertexBuffer, m_indices, m_vertexArray;
  std::vector<uint32_t> m_order;  // vertex indices, sorted by part and then by patch
  std::vector<LandFile::Patch> m_patches;
  std::vector<int> m_passes;
};
