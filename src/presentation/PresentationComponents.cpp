/*
 * Ties each component type to the name under which it is looked up, in one function that touches
 * no objects itself.
 */
#include "presentation/PresentationComponents.h"

#include "engine/objects/ComponentTypes.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/HiddenObject.h"
#include "presentation/camera/QXPostProcess.h"
#include "presentation/camera/SelectionCamera.h"
#include "presentation/camera/SetRenderQueue.h"
#include "presentation/camera/SlaveCamera.h"
#include "presentation/characters/CharacterRenderTool.h"
#include "presentation/effects/AutoDestroyVFX.h"
#include "presentation/effects/BillboadManager.h"
#include "presentation/effects/BillboardBird.h"
#include "presentation/effects/CampFireBillboard.h"
#include "presentation/effects/CampFireVFX.h"
#include "presentation/effects/ClockHands.h"
#include "presentation/effects/ParticleSystemOffScreenOpt.h"
#include "presentation/land/DecalManager.h"
#include "presentation/land/FogOfWar.h"
#include "presentation/land/IslandView.h"
#include "presentation/land/Scenery.h"
#include "presentation/land/TerrainTier.h"
#include "presentation/sea/ScrollingWater.h"
#include "presentation/sea/SeaFoam.h"
#include "presentation/sea/WaterPlane.h"
#include "presentation/weather/CloudCamera.h"
#include "presentation/weather/LightShaft.h"
#include "presentation/weather/LightningEffect.h"
#include "presentation/weather/ScrollingClouds.h"
#include "presentation/weather/SkyLight.h"
#include "presentation/weather/WeatherVFX.h"
#include "presentation/weather/WorldMood.h"

// The string, not the type, is what stored scenes refer to. A class can be renamed freely in C++
// as long as its string stays, while a changed string leaves older scenes naming something
// unknown.
void addPresentationComponents() {
  // Cameras.
  ComponentTypes::Add<CameraController>("CameraController");
  // SlaveCamera is also the base of CloudCamera and SelectionCamera. Each gets an entry of its
  // own, because an entry creates exactly the type it is given.
  ComponentTypes::Add<SlaveCamera>("SlaveCamera");
  ComponentTypes::Add<CloudCamera>("CloudCamera");
  // Has to stay registered although it does no drawing: its OnCreate is what removes the object it
  // sits on.
  ComponentTypes::Add<SelectionCamera>("SelectionCamera");
  ComponentTypes::Add<QXPostProcess>("QXPostProcess");
  // This one and HiddenObject do their work at the start and then disable themselves, so they cost
  // nothing in later frames.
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
  // Needs a MeshRenderer somewhere in its object's tree to be seen, but no mesh, since it builds
  // one where there is none.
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
