#include "Kiv/Menus/MenuComponents.h"

#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/SpriteMeshBatcher.h"
#include "Kiv/SVG/TexturePageLoader.h"

void addMenuComponents() {
  addMenuClasses();
  ComponentTypes::Add<MenuRoot>("MenuRoot");
  ComponentTypes::Add<SpriteMeshBatcher>("SpriteMeshBatcher");
  ComponentTypes::Add<TexturePageLoader>("TexturePageLoader");
}
