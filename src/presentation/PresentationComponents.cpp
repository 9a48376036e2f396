#include "presentation/PresentationComponents.h"

#include "presentation/CameraController.h"
#include "presentation/CharacterRenderTool.h"
#include "presentation/FogOfWar.h"
#include "presentation/IslandView.h"
#include "presentation/QXPostProcess.h"
#include "presentation/RenderQueue.h"
#include "presentation/Scenery.h"
#include "presentation/SlaveCamera.h"
#include "presentation/TerrainTier.h"
#include "presentation/WorldMood.h"

void addPresentationComponents() {
  ComponentTypes::Add<CharacterRenderTool>("CharacterRenderTool");
  ComponentTypes::Add<CameraController>("CameraController");
  ComponentTypes::Add<SlaveCamera>("SlaveCamera");
  ComponentTypes::Add<CloudCamera>("CloudCamera");
  ComponentTypes::Add<SelectionCamera>("SelectionCamera");
  ComponentTypes::Add<QXPostProcess>("QXPostProcess");
  ComponentTypes::Add<SetRenderQueue>("SetRenderQueue");
  ComponentTypes::Add<HiddenObject>("HiddenObject");
  ComponentTypes::Add<TerrainTier>("TerrainTier");
  ComponentTypes::Add<FogOfWar>("FogOfWar");
  ComponentTypes::Add<IslandView>("IslandView");
  ComponentTypes::Add<Scenery>("Scenery");
  ComponentTypes::Add<WorldMood>("WorldMood");
}
