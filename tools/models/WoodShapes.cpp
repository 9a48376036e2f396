/*
 * Translates shape arguments into the boxes and cylinders of a ModelBuilder. A maker works out the
 * axes, fills in defaults that depend on the size, opens a Piece around the middle and hands over
 * the finished description. Walls of planks or logs repeat this for each part, with random changes
 * in size and tone. Logs and boxes take m_Size as an extent, while bars and ropes take it as their
 * second end point.
 */
#include <algorithm>
#include <cmath>

#include "Shapes.h"

// Boxes, logs, poles, planks and ropes.

void makeBox(ModelBuilder& builder, const ShapeArguments& a) {
  const Vector3 size = a.m_Size;
  const float smallest = std::min({size.x, size.y, size.z}), largest = std::max({size.x, size.y, size.z});
  const ModelBuilder::Piece piece(builder, a.GetMiddle(), a.Number("wob", 0), a.Has("loose"));
  const float top = a.Number("top", 1);
  ModelBuilder::Box box{a.m_At, size};
  // The default bevel is a fifth of the smallest side, up to .035. A board .1 thick gets .02, and
  // the limit applies from .175.
  box.bevel = a.Number("bev", std::min(.035f, .2f * smallest));
  // Far models drop the bevel of thin or small boxes, even when the recipe asks for one.
  if (builder.IsFar() && (smallest < .22f || largest < .5f)) box.bevel = 0;
  box.top = {top, a.Number("top", top, 1)};
  box.jitter = a.Number("j", 0);
  box.omit = a.Integer("open", 0, 0);
  box.cut = a.Number("cut", .9f) * (builder.IsFar() ? 4 : 1);
  builder.MakeBox(box);
}

// A log runs along the longest side of its size.
void makeLog(ModelBuilder& builder, const ShapeArguments& a) {
  const Vector3 size = a.m_Size, middle = a.GetMiddle();
  // When sides are equal, x is preferred to z, and y to both. A cube therefore becomes an upright
  // log.
  int along = size.x >= size.z ? 0 : 2;
  if (size.y >= size[along]) along = 1;
  Vector3 half(0);
  half[along] = size[along] * .5f;
  // An upright log has to fit into the narrower of x and z, while a lying one takes its thickness
  // from the height alone.
  const float radius = .5f * (along == 1 ? std::min(size.x, size.z) : size.y);
  const ModelBuilder::Piece piece(builder, middle, a.Number("wob", 0), a.Has("loose"));
  builder.m_Style.tone += builder.m_random.SignedUnit() * .05f;
  // By default only upright logs get thinner, to .85 of the radius at the upper end.
  ModelBuilder::Cylinder bar{middle - half, middle + half, radius, radius * a.Number("taper", along == 1 ? .85f : 1),
                             sidesOf(builder, a, "n", 6, 5)};
  bar.endColour = a.Colour("end", "cut");
  bar.jitter = a.Number("bend", radius * .12f);
  bar.segments = a.Integer("seg", 1);
  builder.MakeCylinder(bar);
}

// m_At and m_Size are the two ends of the bar, so the middle is simply their average. Square bars
// always have four sides and by default keep their own colour at the ends instead of showing cut
// wood.
static void makeBar(ModelBuilder& builder, const ShapeArguments& a, bool isSquare) {
  const float radius = a.Number("r", .05f);
  const ModelBuilder::Piece piece(builder, (a.m_At + a.m_Size) * .5f, a.Number("wob", 0), a.Has("loose"));
  builder.m_Style.tone += builder.m_random.SignedUnit() * .05f;
  ModelBuilder::Cylinder bar{a.m_At, a.m_Size, radius, radius * a.Number("taper", .9f),
                             isSquare ? 4 : sidesOf(builder, a, "n", 6, 4)};
  bar.endColour = a.Colour("end", isSquare ? a.m_Name : "cut");
  bar.jitter = a.Number("j", 0);
  builder.MakeCylinder(bar);
}

void makePole(ModelBuilder& builder, const ShapeArguments& a) { makeBar(builder, a, false); }
void makeBeam(ModelBuilder& builder, const ShapeArguments& a) { makeBar(builder, a, true); }

void makeRope(ModelBuilder& builder, const ShapeArguments& a) {
  const int count = a.Integer("n", 5);
  const float sag = a.Number("sag", .15f), radius = a.Number("r", .018f);
  Vector3 from = a.m_At;
  for (int i = 1; i <= count; i++) {
    const float share = float(i) / float(count);
    // The curve is a parabola that is 0 at both ends and 1 in the middle. With five parts and a
    // sag of .15, the first joint at .2 hangs .64 * .15 = .096 below the straight line.
    const Vector3 to = lerp(a.m_At, a.m_Size, share) - Vector3(0, sag * 4 * share * (1 - share), 0);
    builder.MakeCylinder({from, to, radius, radius, 3});
    // Each part starts exactly where the last one ended, so the rope has no gaps.
    from = to;
  }
}

void makePlanks(ModelBuilder& builder, const ShapeArguments& a) {
  const Vector3 size = a.m_Size;
  const bool isLying = size.y <= size.x && size.y <= size.z, isWide = size.x >= size.z;
  // By default lying planks run along the longer horizontal side, and those of a wall stand
  // upright. A floor with x longer than z is divided along z, a wall along x is divided along x.
  const int across = a.Text("by", isLying == isWide ? "z" : "x")[0] - 'x';  // the axis that is divided into planks
  if (across < 0 || across > 2) a.Fail("by= should be x, y or z");
  // The axes 0, 1 and 2 add up to 3, which yields the last one. The swap then makes sure that
  // planks run along the longer of the two remaining sides.
  int thin = across == 0 ? 1 : 0, along = 3 - across - thin;
  if (size[along] < size[thin]) std::swap(thin, along);
  // Planks are about .27 wide by default: a width of 1 gives round(3.7) = 4.
  const int count = sidesOf(builder, a, "n", std::max(2.f, std::round(size[across] / .27f)), 2);
  const float gap = a.Number("gap", .014f), ragged = a.Number("rag", .03f), vary = a.Number("vary", .08f);
  const Vector3 low = a.m_At - Vector3(size.x * .5f, 0, size.z * .5f);
  for (int i = 0; i < count; i++) {
    Vector3 own = size, middle = low + size * .5f;
    // Each plank gives up the whole gap but stays centred in its share, so half a gap is left at
    // either outer edge.
    own[across] = size[across] / float(count) - gap;
    own[along] = size[along] * (1 + builder.m_random.SignedUnit() * ragged);
    own[thin] = size[thin] * builder.m_random.Between(.75f, 1.2f);
    middle[across] = low[across] + size[across] * (float(i) + .5f) / float(count);
    middle[along] += builder.m_random.SignedUnit() * ragged * .3f * size[along];
    const ModelBuilder::Piece piece(builder, middle, a.Number("wob", .7f));
    builder.m_Style.tone += builder.m_random.SignedUnit() * vary;
    // A box is placed by the middle of its base, so half of the plank's own height is taken off.
    ModelBuilder::Box box{middle - Vector3(0, own.y * .5f, 0), own, a.Number("bev", 0)};
    box.jitter = .008f;
    box.cut = a.Number("cut", .75f) * (builder.IsFar() ? 4 : 1);
    builder.MakeBox(box);
  }
}

// A wall of stacked logs.
void makeLogs(ModelBuilder& builder, const ShapeArguments& a) {
  const Vector3 size = a.m_Size;
  const int along = size.x >= size.z ? 0 : 2;
  const int count = a.Integer("n", std::max(1.f, std::round(size.y / .24f)));
  // The radius is .54 of a layer instead of half, so that logs overlap a little and leave no
  // slits. Layers of .24 get logs about .26 thick.
  const float radius = size.y / float(count) * .54f, ragged = a.Number("rag", .02f);
  for (int i = 0; i < count; i++) {
    const Vector3 middle = a.m_At + Vector3(0, size.y * (float(i) + .5f) / float(count), 0);
    Vector3 half(0);
    half[along] = size[along] * .5f * (1 + builder.m_random.SignedUnit() * ragged);
    const ModelBuilder::Piece piece(builder, middle, .4f);
    builder.m_Style.tone += builder.m_random.SignedUnit() * .07f;
    ModelBuilder::Cylinder bar{middle - half, middle + half, radius, radius * builder.m_random.Between(.92f, 1.f),
                               sidesOf(builder, a, "sides", 7, 5)};
    bar.endColour = a.Colour("end", "cut");
    // One segment for each full .9 of length: a log of 3 gets three, and short ones still get one.
    bar.segments = std::max(1, int(size[along] / .9f));
    builder.MakeCylinder(bar);
  }
}
