#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/drawing/Drawing.h"
#include "engine/ground/LandFile.h"
#include "presentation/sea/WaterPlane.h"

// Draws the sea of the WaterPlane: open water cut into facets, shallows that let the ground shine through, foam at the
// shore and, in bad weather, white crests.
class SeaPass {
 public:
  explicit SeaPass(std::shared_ptr<const LandFile> land);
  ~SeaPass();
  SeaPass(const SeaPass&) = delete;
  SeaPass& operator=(const SeaPass&) = delete;

 private:
  enum Part { eShore, eOpen, eParts };  // open water needs no more than a colour at each corner

  void Prepare(Graphics& graphics);
  void Sort(const WaterPlane::SeaMesh& mesh);
  void Draw(Part part, const Camera& camera);

  std::shared_ptr<const LandFile> m_land;
  // What the card knows.
  WaterPlane::MeshPtr m_base;
  std::optional<size_t> m_shownFrame;
  GpuResource m_vertexCount, m_indices, m_vertexArray;
  std::vector<uint32_t> m_order;  // corners, patch by patch, for one part after the other
  std::vector<LandFile::Patch> m_patches;
  std::vector<int> m_passes;
};
