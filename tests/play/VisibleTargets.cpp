/*
 * Answers where a touch should go by asking the running game what is on the screen now. Cards come
 * from the options of the build menu, free ground from the world's own placement rules, and
 * bubbles from named entities on the screen. Nothing is remembered between calls, so a result
 * holds only until the menu or the camera moves.
 */
#include "play/VisibleTargets.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "economy/ObjectDatabase.h"
#include "engine/drawing/Drawing.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/build/MenuOptionBuildMenuItem.h"
#include "play/InputDriver.h"
#include "play/Screen.h"
#include "world/Building.h"

static Vector2 screenCentre() { return Drawing::GetSize() / 2.f; }

std::string VisibleTargets::FindCard(const std::string& databaseId) {
  auto& menu = *MenuLayerHUDBuildMenu::GetInstance();
  for (int i = 0; i < menu.GetNumOptions(); i++) {
    auto* card = dynamic_cast<MenuOptionBuildMenuItem*>(menu.GetOption(i));
    if (!card || card->GetObjectID() != databaseId || !card->GetEntity()->IsShown()) continue;
    // Points 80 units above and below the centre must both pass the clip box, so a card that is
    // half scrolled out does not count.
    const Vector2 centre(card->GetEntity()->GetWorldPosition()), margin(0, 80);
    if (card->ClipBoxOK(centre - margin) && card->ClipBoxOK(centre + margin)) return std::string(card->GetName());
  }
  return "";
}

Vector2 VisibleTargets::GetGridSize(const std::string& databaseId) {
  const Json& data = ObjectDatabase::Instance().GetBuildingData(databaseId);
  return {data["SizeX"].AsFloat(), data["SizeZ"].AsFloat()};
}

std::optional<Vector3> VisibleTargets::FindFreeGround(Vector2 gridSize) {
  // Starts from the ground under the middle of the screen and looks up to 14 cells away.
  return FindFreeGround(gridSize, GameWorld::GetInstance()->GetTerrainPosUnderTouch(screenCentre()), 14);
}

// Walks outwards in square rings, so that the first valid position is also among the nearest.
// Ground under fog is passed over.
std::optional<Vector3> VisibleTargets::FindFreeGround(Vector2 gridSize, Vector3 centre, int maxCells) {
  GameWorld& world = *GameWorld::GetInstance();
  for (int ring = 0; ring <= maxCells; ring++)
    for (int x = -ring; x <= ring; x++)
      for (int z = -ring; z <= ring; z++) {
        // Keeps only the edge of the square, as earlier rings covered its inside: ring 2 tries 16
        // of its 25 cells.
        if (std::max(std::abs(x), std::abs(z)) != ring) continue;
        Vector3 position = Building::SnapToGrid(centre + Vector3(x, 0, z), gridSize) + Vector3(.25f, 0, .25f);
        position.y = world.GetTerrainHeight(position.x, position.z);
        if (world.IsUnderFog(position)) continue;
        if (world.CanPlaceBuilding(position, gridSize, nullptr, false) == GameWorld::eCanPlace) return position;
      }
  return std::nullopt;
}

static constexpr int kBubbles = 48;

std::optional<Vector2> VisibleTargets::FindBubble() {
  std::optional<Vector2> nearest;
  for (int i = 0; i < kBubbles; i++) {
    const auto bubble = Screen::PositionOf(numbered("HarvestItem#/Button", i));
    if (bubble && (!nearest || glm::distance(*bubble, screenCentre()) < glm::distance(*nearest, screenCentre())))
      nearest = bubble;
  }
  return nearest;
}

Vector2 VisibleTargets::GetBubbleAnchor(const Building& building) {
  const Vector3 top = building.GetPosition() + kUp * building.GetHeight();
  return InputDriver::OnScreen(top);
}

bool VisibleTargets::HasBubble(const Building& building) {
  // On a screen 720 high, a bubble within 144 of the anchor is taken as the building's own.
  const float reach = Drawing::GetSize().y / 5;  // bubbles that would overlap move apart
  const Vector2 anchor = GetBubbleAnchor(building);
  for (int i = 0; i < kBubbles; i++)
    if (const auto root = Screen::OriginOf(numbered("HarvestItem#", i)); root && glm::distance(*root, anchor) < reach)
      return true;
  return false;
}
