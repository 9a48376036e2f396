/*
 * Builds balls of leaves, jagged cones and blades of grass from triangles. The three make
 * functions take their dimensions from the ShapeArguments and their irregularity from the
 * builder's random sequence, so the number and order of the draws affect everything drawn later
 * from it. Points are computed in the shape's own space and converted for the calls that expect
 * model space. Balls and cones change the builder's tone as they go and put it back at the end.
 */
#include <algorithm>
#include <cmath>

#include "Shapes.h"

// Plants: treetops, firs and grass. Their normals follow the whole plant instead of each triangle, which gives soft
// shading.

// A sphere of 24 triangles for far treetops: two rings of vertices between the poles.
static Icosphere makeSimpleBall() {
  constexpr int n = 6;
  Icosphere sphere{{{0, 1, 0}, {0, -1, 0}}, {}};
  for (int ring = 0; ring < 2; ring++)
    for (int i = 0; i < n; i++) {
      // The rings lie at heights of about .61 and -.39, turned against each other by half a step.
      const float down = ring ? 1.95f : .95f, round = kCircle * (float(i) + .5f * float(ring)) / n;
      sphere.points.push_back(
          Vector3(std::sin(down) * std::cos(round), std::cos(down), std::sin(down) * std::sin(round)) * 1.05f);
    }
  for (int i = 0; i < n; i++) {
    const int a = 2 + i, b = 2 + (i + 1) % n;  // in the upper ring; those below have indices n higher
    // Points 2 to 7 are the upper ring and 8 to 13 the lower one. Both caps run round in the same
    // order, so one of them is wound inwards; makePuff therefore turns the face normals outwards
    // itself.
    sphere.triangles.insert(sphere.triangles.end(), {{0, a, b}, {1, a + n, b + n}, {a, b, a + n}, {b, b + n, a + n}});
  }
  return sphere;
}

namespace {

// An ellipsoid of leaves. It is convex, so a triangle lies inside as soon as its three corners do.
// The test uses 93% of the radius, which keeps triangles that are only just below the surface.
struct LeafBall {
  Vector3 middle, radius;
  bool Covers(const Vector3 p[3]) const {
    for (int i = 0; i < 3; i++)
      if (const Vector3 d = (p[i] - middle) / (radius * .93f); dot(d, d) > 1) return false;
    return true;
  }
};

// Puts one ball on top and the others in a ring around it.
std::vector<LeafBall> placeLeafBalls(RandomSequence& random, Vector3 middle, Vector3 half, int count, float share) {
  const float phase = random.Unit() * 6.28f;
  std::vector<LeafBall> blobs;
  for (int i = 0; i < count; i++) {
    Vector3 to(0, count > 1 ? .42f : 0, 0);
    // The last ball is the top one. A single ball is therefore the top one too and never reaches
    // the division by count - 1.
    const bool isTop = i == count - 1;
    if (!isTop) {
      // With a share of .62 the ring lies at .39 of the half size, and balls with a radius of .62
      // reach to about 1.01, which is the edge of the shape.
      const float round = phase + kCircle * float(i) / float(count - 1) + random.SignedUnit() * .25f,
                  out = (1 - share) * 1.02f;
      to = Vector3(std::cos(round) * out, -.22f + random.SignedUnit() * .16f, std::sin(round) * out);
    }
    // With several balls, the top one draws a number too, although its radius does not use it.
    // Skipping that draw would change all that follows in the random sequence.
    const float spread = count > 1 ? share * random.Between(.88f, 1.12f) : 1;
    blobs.push_back({middle + to * half, half * (isTop && count > 1 ? share * 1.12f : spread)});
  }
  return blobs;
}

}  // namespace

// Foliage: a cluster of faceted balls that get lighter towards the top. Triangles inside another ball are omitted.
void makePuff(ModelBuilder& builder, const ShapeArguments& a) {
  RandomSequence& random = builder.m_random;
  const Vector3 half = a.GetHalf(), middle = a.GetMiddle();
  const bool isFar = builder.IsFar();
  const int count = isFar ? std::min(a.Integer("n", 4), 4) : a.Integer("n", 4);
  const std::vector<LeafBall> blobs = placeLeafBalls(random, middle, half, count, a.Number("r", .62f));
  const Icosphere ball = isFar ? makeSimpleBall() : makeIcosphere(a.Integer("sub", 1, 0));
  const float tone = builder.m_Style.tone;
  for (auto& blob : blobs) {
    // Far balls tilt by up to 14 degrees only, so their poles stay near the top and the bottom.
    const float pitch = isFar ? random.SignedUnit() * 14 : random.Unit() * 360, yaw = random.Unit() * 360;
    const Quaternion turned = fromEuler(pitch, yaw, 0);
    // The points are moved before the triangles are made, so triangles that share a point still
    // meet there.
    std::vector<Vector3> points;
    for (auto& point : ball.points)
      points.push_back(blob.middle + rotate(turned, point) * blob.radius * (1 + random.SignedUnit() * .09f));
    for (auto [i, j, k] : ball.triangles) {
      const Vector3 p[3] = {points[size_t(i)], points[size_t(j)], points[size_t(k)]};
      const Vector3 centre = (p[0] + p[1] + p[2]) / 3.f, outward = centre - blob.middle;
      // Comparing addresses works only while blob is a reference into blobs. A copy would have
      // another address, and the ball would be tested against itself.
      if (std::any_of(blobs.begin(), blobs.end(), [&](auto& other) { return &other != &blob && other.Covers(p); }))
        continue;
      Vector3 face = normalised(cross(p[1] - p[0], p[2] - p[0]));
      if (dot(face, outward) < 0) face = -face;
      // Leaves out faces that look down by more than about 27 degrees, unless the shape has the
      // key "under".
      if (face.y < -.45f && !a.Has("under")) continue;
      Vector3 normals[3];
      for (int n = 0; n < 3; n++) {
        // Blends the direction from the ball's centre with the one from the centre of the whole
        // plant. Some of the flat face is then mixed in, less of it far away.
        const Vector3 soft = normalised((p[n] - blob.middle) / blob.radius * .8f + (p[n] - middle) / half * .6f);
        normals[n] = normalised(builder.DirectionToModel(normalised(lerp(soft, face, isFar ? .12f : .32f))));
      }
      // Runs from -.17 at the bottom of the shape to .15 at its top; halfway up it is -.01.
      const float light = lerp(-.17f, .15f, (centre.y - a.m_At.y) / a.m_Size.y);
      builder.m_Style.tone = tone + light + random.SignedUnit() * .03f;
      builder.ModelTriangle(builder.ToModel(p[0]), builder.ToModel(p[1]), builder.ToModel(p[2]),
                            builder.DirectionToModel(outward), 0, normals);
    }
  }
  builder.m_Style.tone = tone;
}

// A fir: overlapping cones with a jagged lower edge.
void makeSkirt(ModelBuilder& builder, const ShapeArguments& a) {
  RandomSequence& random = builder.m_random;
  const Vector3 at = a.m_At, size = a.m_Size;
  // Two points make one jag: even ones stick out and hang lower, odd ones are pulled in to 74% and
  // sit higher.
  const size_t count = 2 * size_t(sidesOf(builder, a, "n", 9, 6));
  const int rows = a.Integer("rows", 4);
  const float tone = builder.m_Style.tone;
  for (int row = 0; row < rows; row++) {
    // With 4 rows and a height of 1, the cones start at 0, .215, .43 and .645. Each tip is .4375
    // above its start and so reaches past the start of the next cone. The last one would end at
    // 1.08 and is set to the exact height instead.
    const float share = float(row) / float(rows), low = at.y + size.y * share * .86f;
    const float radius = .5f * lerp(1.f, a.Number("top", .3f), share), phase = random.Unit() * 6;
    const Vector3 middle(at.x, low, at.z);
    Vector3 tip = at;
    tip.z += random.SignedUnit() * .03f;
    tip.x += random.SignedUnit() * .03f;
    tip.y = row == rows - 1 ? at.y + size.y : low + size.y * 1.75f / float(rows);
    std::vector<Vector3> edge;
    for (size_t i = 0; i < count; i++) {
      const bool isInner = i & 1;
      const float round = phase + kCircle * float(i) / float(count);
      const float own = (isInner ? radius * .74f : radius) * random.Between(.92f, 1.06f);
      const float height = low - (isInner ? -.05f : .06f) * size.y * .6f + random.SignedUnit() * .015f;
      edge.push_back({at.x + std::cos(round) * own * size.x, height, at.z + std::sin(round) * own * size.z});
    }
    builder.m_Style.tone = tone + lerp(-.10f, .14f, share);
    for (size_t i = 0; i < count; i++) {
      const Vector3 p[3] = {edge[i], edge[(i + 1) % count], tip};
      const Vector3 outward = (p[0] + p[1]) * .5f - middle + Vector3(0, .3f, 0);
      Vector3 face = normalised(cross(p[1] - p[0], p[2] - p[0])), normals[3];
      if (dot(face, outward) < 0) face = -face;
      for (int k = 0; k < 3; k++) {
        // The lower limit prevents a division by zero for a shape without width.
        const Vector3 flat = (p[k] - middle) * Vector3(1, 0, 1) / std::max(radius * size.x, .01f);
        normals[k] =
            normalised(builder.DirectionToModel(lerp(normalised(flat * .8f + Vector3(0, .75f, 0)), face, .45f)));
      }
      builder.ModelTriangle(builder.ToModel(p[0]), builder.ToModel(p[1]), builder.ToModel(p[2]),
                            builder.DirectionToModel(outward), 0, normals);
      // A darker underside closes the cone from below; it is left out far away.
      if (!builder.IsFar()) builder.Triangle(p[0], p[1], middle + Vector3(0, size.y * .05f, 0), -kUp, -.22f);
    }
  }
  builder.m_Style.tone = tone;
}

// Grass blades that bend outwards. With seg=1 a blade is a single triangle.
void makeTuft(ModelBuilder& builder, const ShapeArguments& a) {
  RandomSequence& random = builder.m_random;
  const Vector3 size = a.m_Size, flat(size.x, 0, size.z);
  const int count = sidesOf(builder, a, "n", 6, 3);
  const float bend = a.Number("bend", .45f), wide = a.Number("bw", .09f) * (builder.IsFar() ? 1.5f : 1);
  const bool isSimple = a.Number("seg", 2) < 1.5f;
  for (int i = 0; i < count; i++) {
    const float round = kCircle * float(i) / float(count) + random.SignedUnit() * .5f, start = random.Between(0, .35f);
    const float high = size.y * random.Between(.7f, 1.1f);
    const Vector3 out(std::cos(round), 0, std::sin(round)), side = Vector3(-out.z, 0, out.x) * wide;
    const Vector3 foot = a.m_At + out * start * .5f * flat;
    // With the default bend of .45, the tip moves out by .45 of the size and ends at 89% of the
    // blade's height.
    const Vector3 tip = foot + out * flat * bend + Vector3(0, high * (1 - .25f * bend), 0);
    const Vector3 up = normalised(builder.DirectionToModel(Vector3(out.x * .35f, 1, out.z * .35f)));
    // All corners share one nearly upright normal, so both sides of a blade are shaded alike.
    const Vector3 normals[4] = {up, up, up, up};
    if (isSimple) {
      builder.Blade(foot - side * .5f, foot + side * .5f, tip, Vector3(0, .2f, 0) - out, up);
      continue;
    }
    // The knee is 35% of the way out but already at 60% of the height, so the blade rises steeply
    // first and then leans over.
    const Vector3 knee = foot + out * flat * bend * .35f + Vector3(0, high * .6f, 0);
    const Vector3 right = builder.ToModel(knee + side * .5f), left = builder.ToModel(knee - side * .5f);
    // The same corners are used twice, facing inwards and outwards, which makes 6 triangles for
    // each blade.
    for (Vector3 way : {-out, out}) {
      const Vector3 outward = builder.DirectionToModel(way + Vector3(0, .2f, 0));
      builder.ModelQuad(builder.ToModel(foot - side * .45f), builder.ToModel(foot + side * .45f), right, left, outward,
                        -.10f, normals);
      builder.ModelTriangle(left, right, builder.ToModel(tip), outward, .10f, normals);
    }
  }
}
