/*
 * Loads one land file and shares it among the terrain, sea and fog passes.
 */
#include "presentation/land/IslandView.h"

#include "engine/base/SourceLines.h"
#include "presentation/land/FogOfWarPass.h"
#include "presentation/land/GroundPass.h"
#include "presentation/sea/SeaPass.h"

// Defined here because deleting the passes needs their full types, which the header only declares.
IslandView::IslandView() = default;
IslandView::~IslandView() = default;

void IslandView::ReadSource(const SourceLine& line) {
  const auto land = LandFile::Load(line.Get("land"));
  if (!land) throw SourceError(line, "there is no land \"" + line.Get("land") + "\"");
  m_ground = std::make_unique<GroundPass>(land);
  m_sea = std::make_unique<SeaPass>(land);
  m_fogOfWar = std::make_unique<FogOfWarPass>(land);
}
