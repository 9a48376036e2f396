/*
 * Registers the menu classes through addMenuClasses, then adds three component types to
 * ComponentTypes, each under its own class name.
 */
#include "Kiv/Menus/MenuComponents.h"

#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/sprites/SpriteMeshBatcher.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "engine/objects/ComponentTypes.h"

void addMenuComponents() {
  addMenuClasses();
  ComponentTypes::Add<MenuRoot>("MenuRoot");
  ComponentTypes::Add<SpriteMeshBatcher>("SpriteMeshBatcher");
  ComponentTypes::Add<TexturePageLoader>("TexturePageLoader");
}
