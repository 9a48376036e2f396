#pragma once
#include <memory>

#include "engine/objects/ComponentTypes.h"

class ClosedLandPass;
class GroundPass;
class SeaPass;

// Shows a land to all cameras: its ground, the sea round it, and the clouds over its closed parts.
class IslandView : public Component {
 public:
  IslandView();
  ~IslandView() override;
  void ReadSource(const SourceLine& line);  // land=Land/Island.land

 private:
  std::unique_ptr<GroundPass> m_ground;
  std::unique_ptr<SeaPass> m_sea;
  std::unique_ptr<ClosedLandPass> m_closedLand;
};
