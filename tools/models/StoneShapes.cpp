/*
 * Turns recipe arguments into stone geometry, as single triangles or as many small boxes. A rock
 * starts as a sphere whose points are pulled in to random planes. The other shapes work out how
 * many whole stones fit a length, spread that many evenly and vary their size and turn a little.
 * They share the builder's random sequence, so adding, dropping or reordering one draw changes the
 * stones that are drawn after it.
 */
#include <algorithm>
#include <cmath>

#include "Shapes.h"

// Rocks, foundations of rough stones, paving and masonry.

// A rock is a sphere that is cut by random planes.
void makeRock(ModelBuilder& builder, const ShapeArguments& a) {
  RandomSequence& random = builder.m_random;
  const Vector3 size = a.m_Size, middle = a.m_At + Vector3(0, size.y * .35f, 0);
  // A larger footprint gets 80 triangles instead of 20. A rock of .5 by .5 covers .25, which is
  // enough near by but not in a far model.
  Icosphere sphere = makeIcosphere(a.Integer("sub", size.x * size.z > (builder.IsFar() ? .9f : .2f) ? 1 : 0, 0));

  struct Cut {
    Vector3 normal;
    float distance;
  };
  std::vector<Cut> cuts;
  for (int i = a.Integer("n", 9); i > 0; i--) {
    // Separate variables fix the order of the draws, which the arguments of one Vector3 call would
    // not. The added .15 turns more cuts upwards than downwards.
    const float z = random.SignedUnit(), y = random.SignedUnit() * .8f + .15f, x = random.SignedUnit();
    cuts.push_back({normalised(Vector3(x, y, z)), random.Between(.62f, .86f)});
  }
  const float z = random.SignedUnit() * .3f, x = random.SignedUnit() * .3f;
  cuts.push_back({normalised(Vector3(x, 1, z)), .72f});  // a flat top
  for (Vector3& point : sphere.points) {
    float radius = 1.05f;
    // A ray from the centre meets the plane at distance / along, and the nearest plane wins. With
    // a cut at .72, a point straight along its normal ends at .72, while one with along = .5 would
    // reach 1.44 and keeps 1.05. Points beside or behind the plane are passed over, which also
    // avoids dividing by zero.
    for (auto& cut : cuts)
      if (const float along = dot(point, cut.normal); along > .05f) radius = std::min(radius, cut.distance / along);
    // The underside is flattened at -.55, which puts it .036 of the height below the base, so the
    // rock sits slightly in the ground.
    const float height = (std::max(point.y * radius, -.55f) + .5f) * size.y * .72f;
    point = a.m_At + Vector3(point.x * radius * size.x * .56f, height, point.z * radius * size.z * .56f);
  }

  const ModelBuilder::Piece piece(builder, a.m_At);
  const float tone = builder.m_Style.tone;
  for (auto [i, j, k] : sphere.triangles) {
    const Vector3 p[3] = {sphere.points[size_t(i)], sphere.points[size_t(j)], sphere.points[size_t(k)]};
    const Vector3 outward = (p[0] + p[1] + p[2]) / 3.f - middle;
    Vector3 normal = normalised(cross(p[1] - p[0], p[2] - p[0]));
    // The winding of the sphere's triangles is not relied on: the normal is flipped until it
    // points away from the middle, as the next two steps depend on its y.
    if (dot(normal, outward) < 0) normal = -normal;
    if (normal.y < -.6f) continue;
    builder.m_Style.tone = tone + normal.y * .07f;
    builder.Triangle(p[0], p[1], p[2], outward);
  }
}

// The approximate length of a stone.
static float stoneLengthOf(const ShapeArguments& a, float fallback) {
  // The lower limit keeps the divisions by this length finite. Callers store the result, because
  // reading the key again could draw another number.
  return std::max(a.Number("len", fallback), .03f);
}

// The number of stones that fit into this many stone lengths.
static int countStones(float lengths) { return std::clamp(toInt(std::round(lengths)), 1, 100); }

static void makeRoughStone(ModelBuilder& builder, Vector3 position, Vector3 size, float yaw) {
  const ModelBuilder::Piece piece(builder, position);
  builder.TransformPiece(position, yaw);
  builder.m_Style.tone += builder.m_random.SignedUnit() * .09f;
  ModelBuilder::Box box{Vector3(0), size};
  box.bevel = builder.IsFar() ? 0 : std::min({size.x, size.y, size.z}) * .22f;
  box.top = Vector2(.8f);
  box.jitter = .02f;
  box.omit = ModelBuilder::eBottom;
  box.cut = 2;
  builder.MakeBox(box);
}

// A foundation: rough stones along the edges of a rectangle.
void makeStones(ModelBuilder& builder, const ShapeArguments& a) {
  RandomSequence& random = builder.m_random;
  const Vector3 size = a.m_Size;
  const float wanted = stoneLengthOf(a, .38f) * (builder.IsFar() ? 1.3f : 1), depth = a.Number("dep", .24f);
  for (int side = 0; side < 4; side++) {
    const bool isTurned = side & 1;
    const float way = isTurned ? size.z : size.x;
    const Vector3 along = isTurned ? kForward : kRight;
    const Vector3 edge = (isTurned ? Vector3(size.x, 0, 0) : Vector3(0, 0, -size.z)) * (side < 2 ? .5f : -.5f);
    // Rounding to whole stones and then dividing the side by the count leaves no remainder: a side
    // of 2 with .38 wanted gives 5.26, so 5 stones of about .4, centred at -.8, -.4, 0, .4 and .8.
    const int count = countStones(way / wanted);
    for (int i = 0; i < count; i++) {
      const float wide = way / float(count) * random.Between(.9f, 1.08f), deep = depth * random.Between(.85f, 1.2f);
      const float high = size.y * random.Between(.75f, 1.15f), yaw = (isTurned ? 90.f : 0.f) + random.SignedUnit() * 6;
      const Vector3 position = a.m_At + edge + along * ((float(i) + .5f) / float(count) - .5f) * way;
      makeRoughStone(builder, position, {wide, high, deep}, yaw);
    }
  }
}

// A rectangle paved with rough stones.
void makeCobble(ModelBuilder& builder, const ShapeArguments& a) {
  RandomSequence& random = builder.m_random;
  const Vector3 size = a.m_Size;
  const float wanted = stoneLengthOf(a, .42f);
  const int columns = countStones(size.x / wanted), rows = countStones(size.z / wanted);
  const float wide = size.x / float(columns), deep = size.z / float(rows);
  for (int i = 0; i < columns; i++)
    for (int k = 0; k < rows; k++) {
      // Neighbouring rows lie half a column apart, so that their joints do not line up. A single
      // column stays centred.
      const float shift = columns > 1 ? (k & 1 ? .25f : -.25f) : 0;
      const Vector3 position(((float(i) + .5f + shift) / float(columns) - .5f) * size.x, 0,
                             ((float(k) + .5f) / float(rows) - .5f) * size.z);
      const float yaw = random.SignedUnit() * 9, z = deep * random.Between(.78f, .95f);
      const float y = size.y * random.Between(.6f, 1.1f), x = wide * random.Between(.78f, .95f);
      makeRoughStone(builder, a.m_At + position, {x, y, z}, yaw);
    }
}

// A smooth core with rows of single stones that protrude from it.
void makeMasonry(ModelBuilder& builder, const ShapeArguments& a) {
  RandomSequence& random = builder.m_random;
  const Vector3 size = a.m_Size;
  const float wanted = stoneLengthOf(a, .3f), top = a.Number("top", 1);
  const float skipped = builder.IsFar() ? .72f : a.Number("skip", .4f);
  ModelBuilder::Box core{a.m_At, size * Vector3(.94f, 1, .94f), .02f, Vector2(top)};
  core.omit = ModelBuilder::eBottom;
  core.cut = .6f;
  builder.MakeBox(core);

  const int rows = countStones(size.y / (wanted * .62f));
  const float high = size.y / float(rows);
  for (int row = 0; row < rows; row++)
    for (int side = 0; side < 4; side++) {
      // Follows the taper of the core at mid-height of the row: with top = .8 and 10 rows, the
      // last row is .81 as wide as the base.
      const float narrow = 1 + (top - 1) * (float(row) + .5f) / float(rows);
      const float way = (side & 1 ? size.z : size.x) * narrow,
                  out = (side & 1 ? size.x : size.z) * narrow * .5f - .035f;
      const int count = countStones(way / wanted);
      const float each = way / float(count);
      for (int i = 0; i < count; i++) {
        if (random.Unit() < skipped) continue;
        // Shifted rows would push their end stones past the corner, so centres stay .4 of a stone
        // inside it. With 5 stones on 1.5, the first would be at -.666 and is held at -.63.
        const float rim = way * .5f - each * .4f, shift = row & 1 ? .22f : -.22f;
        const float u = std::clamp((float(i) + .5f + shift) * each - way * .5f, -rim, rim);
        // The order of the sides must match the quarter turns below, which lay the length of a
        // stone along its wall.
        const Vector3 on[4] = {{u, 0, -out}, {out, 0, u}, {u, 0, out}, {-out, 0, u}};
        const Vector3 position = a.m_At + on[side] + Vector3(0, float(row) * high + high * .08f, 0);
        const ModelBuilder::Piece piece(builder, position);
        builder.TransformPiece(position, float(side) * 90);
        builder.m_Style.tone += random.SignedUnit() * .11f;
        ModelBuilder::Box stone{Vector3(0), {each * random.Between(.7f, .92f), high * .84f, .13f}};
        stone.bevel = builder.IsFar() ? 0 : .022f;
        stone.jitter = .008f;
        stone.omit = ModelBuilder::eBottom;
        stone.cut = 2;
        builder.MakeBox(stone);
      }
    }
}
