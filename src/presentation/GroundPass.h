#pragma once
#include <memory>
#include <vector>

#include "engine/drawing/Drawing.h"
#include "engine/drawing/ModelPainter.h"
#include "engine/drawing/SunMap.h"
#include "engine/ground/LandFile.h"

// The land as it looks: meadows, paths, beaches and rock.
//
// Its colour, the shade of what stands on it and the sunlight that arrives are painted once into a sheet over the whole
// island; a frame only reads it. Where something still came, went or moved, that piece is painted anew, worn earth
// round houses included. Another season or place of the sun paints all of it.
class GroundPass {
 public:
  explicit GroundPass(std::shared_ptr<const LandFile> land);
  ~GroundPass();
  GroundPass(const GroundPass&) = delete;
  GroundPass& operator=(const GroundPass&) = delete;

 private:
  void MakeCardThings(Graphics& graphics);
  void Prepare(Graphics& graphics);
  void Repaint(Graphics& graphics, GroundArea area);
  void MarkMap(Graphics& graphics, const GroundArea& area);
  void PaintPatch(Graphics& graphics, const GroundArea& patch);
  void DrawPart(LandFile::LandPart part, const Shader& shader, const Frustum& frustum) const;
  void DrawForSun(const SunView& sun) const;

  std::shared_ptr<const LandFile> m_land;
  GraphicsThing m_vertices, m_indices, m_shape, m_mapTexture, m_sheet, m_patch, m_toPatch;
  std::unique_ptr<SunMap> m_patchSun;
  std::vector<int> m_passes;

  // For what the sheet was painted.
  int m_season = -1;
  Vector3 m_towardsSun{0};
};
