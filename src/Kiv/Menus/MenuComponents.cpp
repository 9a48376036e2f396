#include "Kiv/Menus/MenuComponents.h"

#include "Kiv/Menus/MenuClasses.h"
#include "Kiv/Menus/MenuRoot.h"

void addMenuComponents() {
  addMenuClasses();
  ComponentTypes::Add<MenuRoot>("MenuRoot");
  ComponentTypes::Add<SpriteMeshBatcher>("SpriteMeshBatcher");
  ComponentTypes::Add<TexturePageLoader>("TexturePageLoader");
}
