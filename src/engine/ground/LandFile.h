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
  // The land is one sheet of triangles without gaps, sea bed included, over kCorner up to kCorner + kSide.
  static constexpr float kSide = 128;
  static constexpr Vector2 kCorner{-61, -66};  // x, z

  enum Cover : uint8_t { eRock = 0, eSand = 128, eGrass = 255 };
  struct Vertex {
    float position[3];
    int8_t normal[4];  // the last is unused
    uint8_t cover;     // rock and soil show the palette colour as it is
    uint8_t colour;    // in the palette
    uint8_t tone;      // brightness, 128 is the colour as it is
    uint8_t openSky;   // 255 under the free sky, 0 in a deep corner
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
  // Clockwise from above, three a triangle. Patches cover the first of them; the last ones lie too deep to be seen.
  std::vector<uint32_t> indices;
  std::vector<uint8_t> buildable;  // one a triangle; 1: buildings may stand on it
  std::vector<Patch> landPatches;

  GroundMap map;

  // Locked land is covered by low cloud domes. One value from 0 to 1 lifts an area's clouds: its domes rise, widen and
  // fade.
  struct Dome {
    Vector3 place;  // the centre of its base
    float radius, height;
    float phase;      // the phase of its pulsing animation, 0 to 2 pi
    float thickness;  // 0..1, less towards the rim
  };
  static_assert(sizeof(Dome) == 28);
  struct Closed {
    std::string name;
    int level = 0;                 // the player level that unlocks it
    std::vector<Vector2> outline;  // x, z; closed
    // The triangulated outline at ground height, which a tap on locked land hits.
    float height = 0;
    std::vector<uint32_t> lid;  // corners of the outline, three a triangle
    std::vector<Dome> domes;
  };
  std::vector<Closed> closed;
  const Closed* FindClosed(std::string_view name) const;

  // The plants, props and other scenery that the land starts with.
  static constexpr uint32_t kAllSeasons = 15;  // one bit each, spring first
  struct Thing {
    uint32_t model;  // in the list below
    uint32_t seasons;
    int32_t below;  // the closed part whose clouds lie thick over it, or -1
    Vector3 place;
    float yaw, size;
    float tone, warmth;  // brighter or darker, redder or greener than its neighbours
  };
  static_assert(sizeof(Thing) == 40);
  std::vector<std::string> models;  // "oak_0"
  std::vector<Thing> things;

  // The land at a path of the data folder, shared while anybody holds it; null when it is missing or damaged.
  static std::shared_ptr<const LandFile> Load(const std::string& path);

  // The format is little-endian. Reading validates every count and index, and returns false unless the file is
  // complete.
  std::string Write() const;
  bool Read(const std::string& bytes);

 private:
  bool ReadParts(std::string_view plain);
};
