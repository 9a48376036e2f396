#pragma once
#include <memory>
#include <vector>

#include "engine/drawing/Drawing.h"
#include "engine/ground/LandFile.h"

// The sea round the island: open water cut into facets, shallows that let the ground shine through, foam at the shore
// and, in bad weather, white crests.
class SeaPass {
 public:
  explicit SeaPass(std::shared_ptr<const LandFile> land);
  ~SeaPass();
  SeaPass(const SeaPass&) = delete;
  SeaPass& operator=(const SeaPass&) = delete;

 private:
  void Draw(LandFile::SeaPart part, const Camera& camera);

  std::shared_ptr<const LandFile> m_land;
  GraphicsThing m_corners, m_shape;
  std::vector<int> m_passes;
};
