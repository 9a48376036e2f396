/*
 * Checks how neighbouring wall posts join into sections, which sections become gates, and what
 * that means for walking. Worlds are loaded with posts in chosen cells. The result is then read in
 * two ways: from the section objects attached to the posts, drawn as a line of text, and from the
 * paths and walks of characters. Villagers can cross a closed fence where animals have to stop.
 */
#include "engine/navigation/Navigation.h"
#include "engine/objects/SceneObject.h"
#include "villagers/VillagersFixture.h"
#include "villagers/characters/AIManager.h"
#include "world/Building.h"

namespace {

class DynamicWallTest : public VillagersFixture {
 protected:
  // Loads a world with a wall post in each of these cells.
  void Build(const std::vector<std::pair<int, int>>& cells, const char* kind = "DriftFence") {
    // Cells are named by their lower corner, so half a unit is added to put each post in the
    // middle of its cell.
    std::string walls;
    for (const auto& [x, z] : cells)
      walls += (walls.empty() ? "" : ",") + SavedBuilding(kind, float(x) + .5f, float(z) + .5f);
    LoadBuildings(walls);
    Step(3);
  }
  // Finds fence posts only, not stone walls. Rounding down matters for negative cells: -1.5
  // belongs to cell -2, but cutting off the fraction would give -1.
  Building* FindPost(int x, int z) const {
    for (const auto& building : World().GetAllBuildings())
      if (building->GetDatabaseID() == "DriftFence" && std::floor(building->GetPosition().x) == float(x) &&
          std::floor(building->GetPosition().z) == float(z))
        return building.Get();
    return nullptr;
  }
  // One character for the section from each post to the next one along x: "-" fence, "#" gate, " " none.
  std::string DrawRow(int fromX, int posts, int z) const {
    // A section belongs to the post at its lower x, so the last post of a run has none and every
    // run ends with a blank.
    std::string row;
    for (int x = fromX; x < fromX + posts; x++) {
      const Building* post = FindPost(x, z);
      const auto has = [post](const char* section) { return post && post->GetObject().FindChild(section); };
      row += has("DriftFence_XGate") ? '#' : has("DriftFence_X") ? '-' : ' ';
    }
    return row;
  }
};

TEST_F(DynamicWallTest, TheLengthOfARunDecidesWhereItsGatesAre) {
  // Each text is both input and expected result: its length, including the final blank, is the
  // number of posts. Three posts, for example, have two sections, the first of them a gate.
  for (const char* row : {" ", "- ", "#- ", "-#- ", "-#-- ", "--#-- ", "#----# ", "#----#--- ", "#----#----#- "}) {
    const int length = int(std::strlen(row));
    std::vector<std::pair<int, int>> cells;
    for (int i = 0; i < length; i++) cells.push_back({i - 2, -5});  // across x = 0
    Build(cells);
    EXPECT_EQ(DrawRow(-2, length, -5), row);
  }
}

// Seven posts have a gate between the first two and one after the sixth.
TEST_F(DynamicWallTest, VillagersWalkThroughTheGatesAndNowhereElse) {
  // Stone walls are tested only by walking, since the drawing looks for fence sections.
  for (const char* kind : {"DriftFence", "StoneWall"})
    for (const bool isAlongX : {true, false}) {
      constexpr int kPosts = 7, kFrom = 9;
      std::vector<std::pair<int, int>> cells;
      for (int i = kFrom; i < kFrom + kPosts; i++) cells.push_back(isAlongX ? std::pair(i, 12) : std::pair(12, i));
      Build(cells, kind);
      std::string passable;
      for (int i = kFrom; i < kFrom + kPosts - 1; i++) {
        // Posts i and i + 1 stand at i + 0.5 and i + 1.5, so the section between them has its
        // middle at i + 1. The wall runs along 12.5, and the path leads from 11.5 to 13.5.
        const Vector3 from = isAlongX ? Vector3(i + 1, 3.7f, 11.5f) : Vector3(11.5f, 3.7f, i + 1);
        const Vector3 to = from + (isAlongX ? Vector3(0, 0, 2) : Vector3(2, 0, 0));
        std::vector<Vector3> path;
        ASSERT_TRUE(NavMesh::FindPath(from, to, path));
        float length = 0;
        for (size_t corner = 1; corner < path.size(); corner++) length += distance(path[corner - 1], path[corner]);
        // Straight through the section the path is 2 units long. A longer one had to go round to a
        // gate or past the end of the wall, so this section is closed.
        passable += length < 2.1f ? '#' : '-';
      }
      EXPECT_EQ(passable, "#----#") << kind << (isAlongX ? " along x" : " along z");
    }
}

// The gates of this ring lead only into its tips.
TEST_F(DynamicWallTest, VillagersPassAFenceWithoutAUsableGateAndAnimalsStop) {
  constexpr int kSide = 6;
  // The first index is x and the second z, both moved by 10: the first "o" is the post in cell
  // (10, 12). The point (13, 13) is the middle of the open space within the ring.
  constexpr const char* kRing[kSide] = {"  oo  ", " oooo ", "oo  oo", "oo  oo", " oooo ", "  oo  "};
  std::vector<std::pair<int, int>> cells;
  for (int x = 0; x < kSide; x++)
    for (int z = 0; z < kSide; z++)
      if (kRing[x][z] == 'o') cells.push_back({x + 10, z + 10});
  Build(cells);
  const Vector3 inside(13, 3.7f, 13), outside(13, 3.7f, 20);
  const auto walk = [&](AICharacter& character, Vector3 goal) {
    character.MoveToLocation(goal);
    EXPECT_TRUE(StepUntil([&] { return !character.IsTravelling(); }, 60));
    return horizontalDistance(character.GetPosition(), goal);
  };
  AICharacter& villager = *People()[0]->GetAICharacter();
  EXPECT_LT(walk(villager, inside), .6f);
  EXPECT_LT(walk(villager, outside), .6f);
  for (int i = 0; i < 20; i++) {  // close to the fence, on alternating sides
    // Odd walks end at z = 12, with x moving from 11.65 to 12.55, that is from the fence's own
    // cells into the open space. Even ones end just outside, at z = 9.7. Each walk therefore
    // crosses the fence, and the villager must come to rest on the ground.
    EXPECT_LT(walk(villager, {i % 2 ? 11.6f + .05f * float(i) : 12, 3.7f, i % 2 ? 12.f : 9.7f}), .6f);
    const Vector3 stand = villager.GetPosition();
    EXPECT_NEAR(stand.y, NavMesh::GetHeight(stand.x, stand.z, 0), .01f) << "stands on the fence, walk " << i;
  }
  const auto& characters = World().GetAIManager().GetAllCharacters();
  // An animal is a character without a person.
  const auto animal = std::ranges::find_if(characters, [](const auto& character) { return !character->GetPerson(); });
  ASSERT_NE(animal, characters.end());
  // Goes outside first, so the next walk has to start on the far side of the fence.
  EXPECT_LT(walk(**animal, outside), .6f);
  EXPECT_GT(walk(**animal, inside), 1.5f);
}

TEST_F(DynamicWallTest, SectionsFollowRemovedAndDraggedPosts) {
  Build({{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {4, 1}, {4, 2}});
  // Five posts run along x, and the last of them begins a run of three along z, whose first
  // section is a gate.
  EXPECT_EQ(DrawRow(0, 5, 0), "-#-- ");
  EXPECT_TRUE(FindPost(4, 0)->GetObject().FindChild("DriftFence_ZGate")) << "the corner belongs to both runs";
  // Leaves two pairs of posts, and a run of two has no gate.
  World().RemoveBuilding(FindPost(2, 0));
  Step(2);
  EXPECT_EQ(DrawRow(0, 5, 0), "-  - ");

  // A post that is being dragged connects to nothing.
  Building* post = FindPost(0, 0);
  post->StartMoveDrag();
  // Puts the dragged post into the gap, where a placed one would join both pairs. Cancelling
  // brings it back to its old cell, so the row must look as before.
  post->GetObject().SetPosition({2.5f, 0, .5f});
  World().OnStep();
  post->CancelPlacement();
  Step(3);
  EXPECT_EQ(DrawRow(0, 5, 0), "-  - ");
}

}  // namespace
