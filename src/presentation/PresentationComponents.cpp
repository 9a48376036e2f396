#include "presentation/PresentationComponents.h"

#include "presentation/AutoDestroyVFX.h"
#include "presentation/BillboadManager.h"
#include "presentation/BillboardBird.h"
#include "presentation/CameraController.h"
#include "presentation/CampFireBillboard.h"
#include "presentation/CampFireVFX.h"
#include "presentation/CharacterRenderTool.h"
#include "presentation/ClockHands.h"
#include "presentation/CloudCamera.h"
#include "presentation/DecalManager.h"
#include "presentation/FogOfWar.h"
#include "presentation/HiddenObject.h"
#include "presentation/IslandView.h"
#include "presentation/LightShaft.h"
#include "presentation/LightningEffect.h"
#include "presentation/ParticleSystemOffScreenOpt.h"
#include "presentation/QXPostProcess.h"
#include "presentation/Scenery.h"
#include "presentation/ScrollingClouds.h"
#include "presentation/ScrollingWater.h"
#include "presentation/SeaFoam.h"
#include "presentation/SelectionCamera.h"
#include "presentation/SetRenderQueue.h"
#include "presentation/SkyLight.h"
#include "presentation/SlaveCamera.h"
#include "presentation/TerrainTier.h"
#include "presentation/WaterPlane.h"
#include "presentation/WeatherVFX.h"
#include "presentation/WorldMood.h"

void addPresentationComponents() {
  // The eye.
  ComponentTypes::Add<CameraController>("CameraController");
  ComponentTypes::Add<SlaveCamera>("SlaveCamera");
  ComponentTypes::Add<CloudCamera>("CloudCamera");
  ComponentTypes::Add<SelectionCamera>("SelectionCamera");
  ComponentTypes::Add<QXPostProcess>("QXPostProcess");
  ComponentTypes::Add<SetRenderQueue>("SetRenderQueue");
  ComponentTypes::Add<HiddenObject>("HiddenObject");
  // Land and sea.
  ComponentTypes::Add<TerrainTier>("TerrainTier");
  ComponentTypes::Add<FogOfWar>("FogOfWar");
  ComponentTypes::Add<IslandView>("IslandView");
  ComponentTypes::Add<Scenery>("Scenery");
  ComponentTypes::Add<DecalManager>("DecalManager");
  ComponentTypes::Add<WaterPlane>("WaterPlane");
  ComponentTypes::Add<ScrollingWater>("ScrollingWater");
  ComponentTypes::Add<SeaFoam>("SeaFoam");
  // Light and weather.
  ComponentTypes::Add<WorldMood>("WorldMood");
  ComponentTypes::Add<SkyLight>("SkyLight");
  ComponentTypes::Add<ScrollingClouds>("ScrollingClouds");
  ComponentTypes::Add<LightShaft>("LightShaft");
  ComponentTypes::Add<LightningEffect>("LightningEffect");
  ComponentTypes::Add<WeatherVFX>("WeatherVFX");
  // Effects.
  ComponentTypes::Add<BillboadManager>("BillboadManager");
  ComponentTypes::Add<BillboardObject>("BillboardObject");
  ComponentTypes::Add<BillboardBird>("BillboardBird");
  ComponentTypes::Add<CampFireVFX>("CampFireVFX");
  ComponentTypes::Add<CampFireBillboard>("CampFireBillboard");
  ComponentTypes::Add<AutoDestroyVFX>("AutoDestroyVFX");
  ComponentTypes::Add<ParticleSystemOffScreenOpt>("ParticleSystemOffScreenOpt");
  ComponentTypes::Add<ClockHands>("ClockHands");
  // For developers.
  ComponentTypes::Add<CharacterRenderTool>("CharacterRenderTool");
}
