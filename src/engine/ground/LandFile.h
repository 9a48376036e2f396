#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/ground/GroundMap.h"

// The terrain and locked areas of a world, as built by the content compiler. Render passes and colliders read it. It is
// immutable except for its ground map, of which the renderer keeps a copy.
class LandFile {
 public:
  // The terrain is one continuous triangle mesh, which includes the sea bed and covers kCorner to kCorner + kSide.
  static constexpr float kSide = 128;
  static constexpr Vector2 kCorner{-61, -66};  // x, z

  enum Cover : uint8_t { eRock = 0, eSand = 128, eGrass = 255 };
  struct Vertex {
    float position[3];
    int8_t normal[4];       // the last is unused
    uint8_t cover;          // a Cover
    uint8_t colour;         // palette index; used for rock only
    uint8_t tone;           // brightness; 128 is neutral
    uint8_t skyVisibility;  // 255 is unoccluded
  };
  static_assert(sizeof(Vertex) == 20);

  struct Range {
    uint32_t first = 0, count = 0;  // of indices
  };
  // Triangles that are drawn or culled together, sorted by shader.
  enum LandPart { eMeadow, eStream, eCliff, eLandParts };
  struct Patch {
    Vector3 middle{0}, half{0};  // the centre and half extents of the bounding box
    Range parts[eLandParts];
  };

  std::vector<Vertex> vertices;
  // Three per triangle, clockwise as seen from above. Triangles outside all patches come last; they lie too deep in the
  // sea to be seen.
  std::vector<uint32_t> indices;
  std::vector<uint8_t> buildable;  // per triangle; 1 if buildings may stand on it
  std::vector<Patch> landPatches;

  GroundMap map;

  // Locked land is covered by low cloud domes. One value from 0 to 1 lifts an area's clouds: its domes rise, widen and
  // fade.
  struct Dome {
    Vector3 position;  // the centre of its base
    float radius, height;
    float phase;      // the phase of its pulsing animation, 0 to 2 pi
    float thickness;  // 0..1, less towards the rim
  };
  static_assert(sizeof(Dome) == 28);
  struct LockedArea {
    std::string name;
    int level = 0;                 // the player level that unlocks it
    std::vector<Vector2> outline;  // x, z; closed
    // The triangulated outline at ground height, which a tap on locked land hits.
    float height = 0;
    std::vector<uint32_t> surface;  // indices of outline points, three per triangle
    std::vector<Dome> domes;
  };
  std::vector<LockedArea> lockedAreas;
  const LockedArea* FindLockedArea(std::string_view name) const;

  // The plants, props and other scenery that the land starts with.
  static constexpr uint32_t kAllSeasons = 15;  // one bit per season, from spring
  struct SceneryItem {
    uint32_t model;  // index in `models`
    uint32_t seasons;
    int32_t lockedArea;  // index in `lockedAreas` of the area whose clouds hide it, or -1
    Vector3 position;
    float yaw, size;
    float tone, warmth;  // brighter or darker, redder or greener than its neighbours
  };
  static_assert(sizeof(SceneryItem) == 40);
  std::vector<std::string> models;  // "oak_0"
  std::vector<SceneryItem> scenery;

  // Loads a terrain by its path below the data folder; null if it is missing or damaged. Callers share one copy.
  static std::shared_ptr<const LandFile> Load(const std::string& path);

  // The format is little-endian. Reading validates every count and index, and returns false unless the file is
  // complete.
  std::string Write() const;
  bool Read(const std::string& bytes);

 private:
  bool ReadParts(std::string_view plain);
};
