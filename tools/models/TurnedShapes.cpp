/*
 * Turns the arguments of a shape into surfaces that are added to a ModelBuilder. Each maker reads
 * its options with defaults, defines a function from grid indices to positions, and walks the grid
 * to emit quads or triangles; only balls are left to the builder as a whole. Every surface is
 * passed with a rough outward direction next to its corners. The colour in the builder's style is
 * shared state, so makers that change it put it back before they return.
 */
#include <algorithm>
#include <cmath>

#include "Shapes.h"

// Solids of revolution, balls, cloth and boat hulls.

static float largestSideOf(const ShapeArguments& a) { return std::max({a.m_Size.x, a.m_Size.y, a.m_Size.z}); }
// Whether a shape covers only a few pixels in the far model, such as petals and berries.
static bool isSmall(const ShapeArguments& a) { return largestSideOf(a) < .2f; }

// A solid of revolution. Its profile lists pairs of radius and height, relative to the size.
void makeLathe(ModelBuilder& builder, const ShapeArguments& a) {
  const Vector3 size = a.m_Size;
  // Exactly four sides are a deliberate square and bypass sidesOf, whatever the level of detail.
  const int count = a.Integer("n", 8) == 4 ? 4 : sidesOf(builder, a, "n", 8, isSmall(a) ? 3 : 4);
  const std::vector<float> list = a.List("prof");
  std::vector<Vector2> profile;
  // Values are taken in pairs, so a single number left over at the end is ignored. Fewer than two
  // pairs produce no surface.
  for (size_t i = 0; i + 1 < list.size(); i += 2) profile.push_back({list[i], list[i + 1]});

  const ModelBuilder::Piece piece(builder, a.GetMiddle(), 0, a.Has("loose"));
  // Must be read before the first surface is added, because it marks where the vertices of this
  // shape begin.
  const size_t first = builder.GetVertices().size();
  const float phase = a.Number("ph", 0);
  const bool isSmooth = a.Has("smooth");
  // The index is a float so that i + .5 gives the direction of the middle of a side. The phase
  // counts in sides too: with four sides, .5 turns the corners to 45 degrees and the flat sides
  // towards the axes.
  const auto round = [&](float i) {
    const float angle = kCircle * (i + phase) / float(count);
    return Vector2(std::cos(angle), std::sin(angle));
  };
  // A radius of 1 in the profile reaches half the size, so the shape just fills its box. Heights
  // start at m_At, which is the middle of the base.
  const auto at = [&](int i, Vector2 share) {
    const Vector2 to = round(float(i)) * share.x * .5f;
    return builder.ToModel(a.m_At + Vector3(to.x * size.x, share.y * size.y, to.y * size.z));
  };
  for (size_t k = 0; k + 1 < profile.size(); k++) {
    const Vector2 low = profile[k], high = profile[k + 1];
    // Together these are the profile's normal: the step from low to high, turned by a right angle.
    // For a cone of size 1 that goes from radius 1 to 0, rise is 1 and narrowing .5, so the
    // surface faces outwards and half as much upwards.
    const float rise = (high.y - low.y) * size.y, narrowing = (low.x - high.x) * size.x * .5f;
    const auto outward = [&](float i) {
      return builder.DirectionToModel(Vector3(round(i).x * rise, narrowing, round(i).y * rise));
    };
    for (int i = 0; i < count; i++) {
      const Vector3 p[4] = {at(i, low), at(i + 1, low), at(i + 1, high), at(i, high)}, out = outward(float(i) + .5f);
      if (isSmooth) {
        // Neighbouring sides compute the same normal at their common edge, which makes the shading
        // continuous. Flat sides share only the direction of their middle.
        const Vector3 left = normalised(outward(float(i))), right = normalised(outward(float(i + 1)));
        const Vector3 normals[4] = {left, right, right, left};
        builder.ModelQuad(p, normals, out);
      } else if (low.x < .001f) {
        // At radius 0 both lower corners coincide, so the side is a triangle. The next case does
        // the same for a tip at the top.
        builder.ModelTriangle(p[0], p[2], p[3], out);
      } else if (high.x < .001f) {
        builder.ModelTriangle(p[0], p[1], p[2], out);
      } else {
        builder.ModelQuad(p[0], p[1], p[2], p[3], out);
      }
    }
  }
  if (a.Has("held")) builder.FixBase(first);
}

// The default number of sides depends on the largest extent: 9 by 6 above .3, otherwise 6 by 4.
// Explicit "n" and "m" replace these defaults but still pass through sidesOf.
void makeBall(ModelBuilder& builder, const ShapeArguments& a) {
  const bool isLarge = largestSideOf(a) > .3f;
  const ModelBuilder::Piece piece(builder, a.GetMiddle(), 0, a.Has("loose"));
  ModelBuilder::Ball ball{a.m_At, a.m_Size, sidesOf(builder, a, "n", isLarge ? 9 : 6, isSmall(a) ? 4 : 5),
                          sidesOf(builder, a, "m", isLarge ? 6 : 4, isSmall(a) ? 2 : 3)};
  ball.from = a.Number("from", 0);
  ball.to = a.Number("to", 1);
  ball.flat = a.Number("flat", .25f);
  ball.jitter = a.Number("j", 0);
  builder.MakeBall(ball);
}

void makeCloth(ModelBuilder& builder, const ShapeArguments& a) {
  const Vector3 size = a.m_Size;
  const int columns = a.Integer("nx", 5), rows = a.Integer("nz", 3), own = builder.m_Style.colour;
  const float sag = a.Number("sag", .1f), top = a.Number("top", 1), skew = a.Number("skew", 0),
              wave = a.Number("wave", 0);
  const int stripe = a.Colour("stripe", a.m_Name);
  const auto at = [&](int i, int k) {
    // u and v run from -1 to 1 across the cloth, and `up` from 0 to 1 along z. The height of the
    // size thus lifts the far edge, `top` scales its width and `skew` shifts it sideways.
    const float u = float(i) / float(columns) * 2 - 1, v = float(k) / float(rows) * 2 - 1, up = v * .5f + .5f;
    Vector3 position(u * size.x * .5f * lerp(1.f, top, up) + skew * up, size.y * up, v * size.z * .5f);
    // The edges at u = -1 and 1 do not sag at all. The centre drops by the whole sag, and the
    // middles of the front and back edges by half of it.
    position.y += wave * std::sin(u * 5 + v * 2) - sag * (1 - u * u) * (1 - v * v * .5f);
    return a.m_At + position;
  };
  for (int i = 0; i < columns; i++)
    for (int k = 0; k < rows; k++) {
      // Odd columns take the stripe colour, which is the cloth's own unless it is given.
      builder.m_Style.colour = i & 1 ? stripe : own;
      builder.Quad(at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1), Vector3(0, 1, -.5f));
      // The same corners again, facing the other way and in a darker tone, so that the cloth can
      // be seen from below.
      builder.Quad(at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1), Vector3(0, -1, .5f), -.12f);
    }
  // The style belongs to the builder and outlasts this call, so the last stripe must not remain in
  // it.
  builder.m_Style.colour = own;
}

namespace {

// A boat's hull with its bow at +z. It consists of ribs from stern to bow, with five points each from rail to rail.
struct HullShape {
  Vector3 at, size;
  int count;
  float sheer, thick, stern;

  // Returns point k of rib i. `in` moves the point inwards and up from the keel, which gives the
  // inner skin; 0 gives the outer one.
  Vector3 At(int i, int k, float in) const {
    // t is 0 at the stern and 1 at the bow. The rail is lowest at .42 and rises with the square of
    // the distance: with a sheer of .25 it is about 1.18 times the height at the stern and 1.34 at
    // the bow. The keel is level up to .7, then climbs to .24 of the height.
    const float t = float(i) / float(count), fromMiddle = t - .42f;
    const float rail = size.y * (1 + sheer * fromMiddle * fromMiddle * 4),
                keel = size.y * (t > .7f ? (t - .7f) * .8f : 0);
    const float bilge = size.y * .42f + keel * .5f;
    const Vector2 rib[5] = {{-1, rail}, {-.82f, bilge}, {0, keel + in}, {.82f, bilge}, {1, rail}};
    // The width grows from the stern's share to full size amidships, then shrinks to nothing at
    // the bow.
    const float wide = t < .5f ? lerp(stern, 1.f, std::sin(t * kPi)) : std::cos((t - .5f) * kPi);
    // Near the bow the inset is larger than half the width. Without the limit at zero, the inner
    // skin would cross over to the other side.
    const float half = std::max(std::max(wide, .02f) * size.x * .5f - in, .0f);
    return at + Vector3(rib[k].x * half, std::max(rib[k].y, keel + in), size.z * (t - .5f));
  }
};

// Covers the gap between both skins along each side with a top, an outer and an inner face. It
// uses the colour that the caller has set.
void makeRail(ModelBuilder& builder, const HullShape& hull) {
  for (int i = 0; i < hull.count; i++)
    for (int k : {0, 4}) {
      const float side = k ? 1 : -1, tone = .08f;
      const Vector3 up(0, .035f, 0), over(side * .03f, 0, 0);
      const Vector3 p[4] = {hull.At(i, k, 0) + over, hull.At(i + 1, k, 0) + over, hull.At(i + 1, k, hull.thick) - over,
                            hull.At(i, k, hull.thick) - over};
      builder.Quad(p[0] + up, p[1] + up, p[2] + up, p[3] + up, kUp, tone);
      builder.Quad(p[0] + up, p[1] + up, p[1] - up, p[0] - up, Vector3(side, 0, 0), tone);
      builder.Quad(p[3] + up, p[2] + up, p[2] - up, p[3] - up, Vector3(-side, 0, 0), tone);
    }
}

}  // namespace

void makeHull(ModelBuilder& builder, const ShapeArguments& a) {
  const HullShape hull{
      a.m_At, a.m_Size, a.Integer("n", 8), a.Number("sheer", .25f), a.Number("t", .06f), a.Number("stern", .55f)};
  // A reference to the builder's style, so that each assignment below applies to the quads that
  // follow it.
  int& colour = builder.m_Style.colour;
  const int own = colour, inside = a.Colour("in", "oakl"), trim = a.Colour("trim", a.m_Name),
            rim = a.Colour("rim", "oakd");
  const float thick = hull.thick;
  for (int i = 0; i < hull.count; i++)
    for (int k = 0; k < 4; k++) {
      // Strips 0 and 3 lie between rail and bilge, and 1 and 2 between bilge and keel.
      const bool isUpper = k == 0 || k == 3;
      const Vector3 outward(k < 2 ? -1 : 1, isUpper ? 0 : -.6f, i == hull.count - 1 ? .5f : 0);
      colour = isUpper ? trim : own;
      builder.Quad(hull.At(i, k, 0), hull.At(i + 1, k, 0), hull.At(i + 1, k + 1, 0), hull.At(i, k + 1, 0), outward);
      colour = inside;
      builder.Quad(hull.At(i, k, thick), hull.At(i + 1, k, thick), hull.At(i + 1, k + 1, thick),
                   hull.At(i, k + 1, thick), -outward, -.06f);
    }
  colour = own;
  // The middle between the two stern rail ends. The transom is a fan of triangles around it, and
  // the quads close the gap between outer and inner skin.
  const Vector3 middle = (hull.At(0, 0, 0) + hull.At(0, 4, 0)) * .5f;
  for (int k = 0; k < 4; k++) {  // transom
    builder.Quad(hull.At(0, k, 0), hull.At(0, k + 1, 0), hull.At(0, k + 1, thick), hull.At(0, k, thick), -kForward);
    builder.Triangle(hull.At(0, k, 0), hull.At(0, k + 1, 0), middle, -kForward);
  }
  colour = rim;
  makeRail(builder, hull);
  colour = own;
}
