/*
 * Drops the selection, if a world exists, before starting the HUD.
 */
#include "screens/ReturnToIsland.h"

#include "core/shell/GameWorld.h"
#include "screens/Pages.h"

void returnToIsland() {
  if (GameWorld* world = GameWorld::GetInstance()) world->CancelCurrentSelection();
  startPage(Page::HUD);
}
