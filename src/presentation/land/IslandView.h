#pragma once
#include <memory>

#include "engine/objects/SceneObject.h"

class FogOfWarPass;
class GroundPass;
class SeaPass;

// Owns the render passes of an island: terrain, sea and fog of war.
class IslandView : public Component {
 public:
  IslandView();
  ~IslandView() override;
  void ReadSource(const SourceLine& line);  // land=Land/Island.land

 private:
  std::unique_ptr<GroundPass> m_ground;
  std::unique_ptr<SeaPass> m_sea;
  std::unique_ptr<FogOfWarPass> m_fogOfWar;
};
