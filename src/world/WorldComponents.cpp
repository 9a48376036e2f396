/*
 * Registers the component classes of the world with ComponentTypes, each under a string that
 * equals its class name, so that they can be created from text.
 */
#include "world/WorldComponents.h"

#include "engine/objects/ComponentTypes.h"
#include "world/CampFire.h"
#include "world/Casino.h"
#include "world/DynamicWall.h"
#include "world/Obstacle.h"
#include "world/PlotMarker.h"
#include "world/SleepingShelter.h"
#include "world/Store.h"
#include "world/TavrinSign.h"
#include "world/ToolShed.h"
#include "world/VillageSign.h"

void addWorldComponents() {
  // Building and Decoration have no include of their own here; they arrive through one of the
  // headers above.
  ComponentTypes::Add<Building>("Building");
  ComponentTypes::Add<Store>("Store");
  ComponentTypes::Add<CampFire>("CampFire");
  ComponentTypes::Add<SleepingShelter>("SleepingShelter");
  ComponentTypes::Add<ToolShed>("ToolShed");
  ComponentTypes::Add<Decoration>("Decoration");
  ComponentTypes::Add<DynamicWall>("DynamicWall");
  ComponentTypes::Add<VillageSign>("VillageSign");
  ComponentTypes::Add<TavrinSign>("TavrinSign");
  ComponentTypes::Add<Casino>("Casino");
  ComponentTypes::Add<Obstacle>("Obstacle");
  ComponentTypes::Add<PlotMarker>("PlotMarker");
}
