/*
 * Builds a roof from a parametric surface: Roof turns the recipe's arguments into dimensions and
 * maps a side, u and v to a point, and the other functions lay their quads along that surface.
 * makeRoof is the entry. A building site gets bare rafters; otherwise the lining comes first, then
 * the cover row by row from the eave up, then the cap and, in winter, the snow. The random numbers
 * come from the builder's one sequence, so adding or reordering a draw changes the look of what
 * follows. Colour and tone are also the builder's state, which the helpers change and put back.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "Shapes.h"

// Roofs: large, sagging in the middle, and covered with thatch, shingles or planks.

namespace {

// Interpolates without clamping, because the lower edge hangs over the eave.
float extrapolate(float a, float b, float t) { return a + (b - a) * t; }

// The roof's surface. u runs from -1 to 1 along the ridge, or around a cone; v runs from the eave (0) to the ridge (1).
struct Roof {
  Vector3 base, size;
  // Any other kind than cone or shed is built as a gable, and any other cover than thatch or plank
  // as shingles.
  bool isCone, isShed, isThatched, isPlanked;
  // curve is the exponent of the slope: 1 is straight, more makes it steeper towards the ridge.
  // sag and lift are heights, not shares of the size. hip is the share of the length that the
  // ridge loses, and top is a cone's upper diameter as a share of the lower one.
  float curve, sag, lift, thick, hip, top;
  int rows, count, sides;

  Roof(const ModelBuilder& builder, const ShapeArguments& a) : base(a.m_At), size(a.m_Size) {
    const std::string kind = a.Text("kind", "gable"), cover = a.Text("cover", "thatch");
    isCone = kind == "cone", isShed = kind == "shed";
    isThatched = cover == "thatch", isPlanked = cover == "plank";
    sides = isCone || isShed ? 1 : 2;
    curve = a.Number("curve", 1.25f);
    sag = a.Number("sag", .06f);
    lift = a.Number("lift", .08f);
    int usualRows = 5;
    if (isThatched) usualRows = 4;
    if (isPlanked) usualRows = 1;
    rows = a.Integer("rows", usualRows);
    thick = a.Number("t", isThatched ? .13f : .05f);
    // The usual number of pieces follows from the length. A roof 4 units long gets 20 bundles of
    // thatch or 13 shingles per row.
    const float across = std::max(3.f, std::round(size.x / (isThatched ? .2f : .3f)));
    count = a.Integer("n", isCone ? (isThatched ? 20 : 12) : across);
    // This also thins out a number that the recipe sets. 20 bundles become 12, and 13 shingles
    // become 9.
    if (builder.IsFar()) count = std::max(3, int(float(count) * (isThatched ? .62f : .72f)));
    hip = a.Number("hip", 0);
    top = a.Number("top", 0);
  }

  // Returns the point at u and v, raised by `up` along the vertical, not along the surface normal.
  // Below the eave v is negative: the point moves further out but stays at the eave's height,
  // because pow of a negative base would give NaN for a broken exponent. With v = -.1, a pointed
  // cone has a radius of .55 instead of .5 times its size.
  Vector3 At(int side, float u, float v, float up = 0) const {
    const float rise = size.y * std::pow(std::max(v, 0.f), curve) + up;
    if (isCone) {
      const float round = u * kPi, radius = extrapolate(.5f, top * .5f, v);
      return base + Vector3(std::sin(round) * radius * size.x, rise, std::cos(round) * radius * size.z);
    }
    // The ends rise with the square of u, while the middle sinks by the full sag at the ridge and
    // by 40% of it at the eave.
    const float bend = lift * u * u * (1 - v * .3f) - sag * (1 - u * u) * (.4f + .6f * v);
    // A gable's sides start at -.5 and .5 and meet at 0. A shed's single side crosses the whole
    // depth, from -.5 to .5.
    const float z = isShed ? v - .5f : (side ? .5f : -.5f) * (1 - v);
    return base + Vector3(u * size.x * .5f * extrapolate(1, 1 - hip, v), rise + bend, z * size.z);
  }
  // A rough direction away from the roof, not of unit length. It ignores curve, sag and the actual
  // slope.
  Vector3 Outward(int side, float u) const {
    if (isCone) return {std::sin(u * kPi), 1.2f, std::cos(u * kPi)};
    return {0, 1.2f, side ? 1 : -1};
  }
  static float U(int i, int of) { return -1 + 2.f * float(i) / float(of); }
};

// The bare rafters of a building site.
void makeRafters(ModelBuilder& builder, const Roof& roof, int colour) {
  const int own = std::exchange(builder.m_Style.colour, colour), count = roof.isCone ? 7 : 4;
  for (int side = 0; side < roof.sides; side++)
    for (int i = 0; i <= count; i++) {
      // A cone's u of -1 and 1 is the same place, so its eight rafters stop at .75 and none is
      // doubled. The other roofs get five per side, from -.92 to .92, a little inside the gable
      // ends.
      const float u = roof.isCone ? Roof::U(i, 8) : .92f * Roof::U(i, 4);
      builder.MakeCylinder({roof.At(side, u, .02f), roof.At(side, u, .98f), .05f, .045f, 4});
    }
  if (!roof.isCone) builder.MakeCylinder({roof.At(0, -1, 1), roof.At(0, 1, 1), .06f, .06f, 4});
  builder.m_Style.colour = own;
}

// Dark boards under the cover. They make the roof light-tight for baked occlusion and shadows.
void makeLining(ModelBuilder& builder, const Roof& roof) {
  const int count = roof.isCone ? roof.count : 2;
  // A cone must close all round, so only the other roofs pull the lining in from the gable ends.
  // It lies half a thickness below the surface.
  const float in = roof.isCone ? 1 : .97f, down = -roof.thick * .5f;
  for (int side = 0; side < roof.sides; side++)
    for (int i = 0; i < count; i++)
      for (float v : {.04f, .52f}) {
        const float u0 = Roof::U(i, count) * in, u1 = Roof::U(i + 1, count) * in;
        builder.Quad(roof.At(side, u0, v, down), roof.At(side, u1, v, down), roof.At(side, u1, v + .48f, down),
                     roof.At(side, u0, v + .48f, down), -roof.Outward(side, (u0 + u1) / 2), -.35f);
      }
}

// The lower and upper edge of a row, which extends under the next one.
std::pair<float, float> rowRange(const Roof& roof, int row) {
  // With four rows, row 0 runs from 0 to .32, under row 1, which starts at .25. The last row is
  // cut off at the ridge.
  return {float(row) / float(roof.rows), std::min(1.f, float(row + 1) / float(roof.rows) + .07f)};
}

// One row of thatch: bundles with a ragged lower edge.
void makeThatch(ModelBuilder& builder, const Roof& roof, int side, int row) {
  RandomSequence& random = builder.m_random;
  const auto [v0, v1] = rowRange(roof, row);
  const float v = extrapolate(v0, v1, .42f), thick = roof.thick;
  std::vector<float> hem, high;  // the lower edge and the thickness at each joint
  for (int i = 0; i <= roof.count; i++) {
    // Neighbouring bundles share the values at their joint, so no gap opens between them. Even
    // joints hang lower by .05, which makes the edge jagged, and in row 0 the hem reaches below v
    // = 0, over the eave.
    hem.push_back(v0 - (i & 1 ? .0f : .05f) - random.Between(0, .05f));
    high.push_back(thick * random.Between(.8f, 1.25f));
  }
  // The first and last joint of a cone are the same place and must match, or a step would show
  // there.
  if (roof.isCone) hem.back() = hem[0], high.back() = high[0];
  for (int i = 0; i < roof.count; i++) {
    const float u0 = Roof::U(i, roof.count), u1 = Roof::U(i + 1, roof.count);
    const float hem0 = hem[size_t(i)], hem1 = hem[size_t(i + 1)], high0 = high[size_t(i)], high1 = high[size_t(i + 1)];
    const Vector3 outward = roof.Outward(side, (u0 + u1) / 2), front = outward * Vector3(1, -.35f, 1);
    const ModelBuilder::Piece piece(builder, (roof.At(side, u0, v0) + roof.At(side, u1, v1)) * .5f);
    // Rows get a lower tone towards the eave. With four rows, the lowest gets -.07 and the top one
    // .02, before the random part.
    builder.m_Style.tone += random.SignedUnit() * .075f - .03f * float(roof.rows - 1 - row) + .02f;
    // In profile a bundle is about half as thick at the hem, full in the middle and thin at the
    // top, where the next row covers it.
    const Vector3 low[2] = {roof.At(side, u0, hem0, high0 * .55f), roof.At(side, u1, hem1, high1 * .55f)};
    const Vector3 middle[2] = {roof.At(side, u0, v, high0 * 1.02f), roof.At(side, u1, v, high1 * 1.02f)};
    const Vector3 upper[2] = {roof.At(side, u0, v1, .02f + high0 * .3f), roof.At(side, u1, v1, .02f + high1 * .3f)};
    builder.Quad(low[0], low[1], middle[1], middle[0], outward, .045f);
    builder.Quad(middle[0], middle[1], upper[1], upper[0], outward, -.055f);
    // The lowest row shows its full edge, so its underside reaches below the surface. Higher rows
    // lie on the row beneath and end at the surface.
    const float in = row ? .02f : .012f, under = row ? 0 : -thick * .45f, dark = row ? -.16f : -.20f;
    builder.Quad(low[0], low[1], roof.At(side, u1, hem1 + in, under), roof.At(side, u0, hem0 + in, under), front, dark);
    // Only the first and last bundle of a row have an open side, and on a cone none has.
    if (roof.isCone || (i > 0 && i < roof.count - 1)) continue;

    const int end = i ? 1 : 0;  // the gable's side
    const float u = end ? 1 : -1;
    const Vector3 foot = roof.At(side, u, (end ? hem.back() : hem[0]) + .012f, -thick * .45f);
    const Vector3 inner = roof.At(side, u, v, -thick * .45f), ridge = roof.At(side, u, v1, -thick * .45f);
    builder.Quad(low[end], middle[end], inner, foot, Vector3(u, 0, 0), dark);
    builder.Quad(middle[end], upper[end], ridge, inner, Vector3(u, 0, 0), dark);
  }
}

// The left and right edge of each shingle in a row. Every second row is offset by half a shingle.
std::vector<std::pair<float, float>> divideRow(const Roof& roof, int row) {
  // A cone or a planked roof keeps its joints in line from row to row.
  const bool isStaggered = !roof.isPlanked && !roof.isCone && (row & 1);
  const float count = float(roof.count);
  std::vector<std::pair<float, float>> pieces;
  for (int i = 0; i < roof.count; i++) {
    const float first = float(i) + (isStaggered ? .5f : 0);
    float from = -1 + 2 * first / count, to = -1 + 2 * (first + 1) / count;
    if (!roof.isCone) from = std::max(-1.f, from), to = std::min(1.f, to);
    pieces.push_back({from, to});
    // The shift leaves half a shingle free at the left end, which this piece fills. With four
    // shingles, the shifted ones start at -.75 and this one covers -1 to -.75; the last is cut off
    // at 1. The row then has five pieces.
    if (isStaggered && i == 0) pieces.push_back({-1, -1 + 1.f / count});
  }
  if (isStaggered) pieces.back().second = 1;
  return pieces;
}

// One row of shingles, or planks from eave to ridge. Neighbours' sides meet at the bottom of their joint, which closes
// the roof. Far shingles have no sides. They overlap instead, because bright specks would show between them.
void makeShingles(ModelBuilder& builder, const Roof& roof, int side, int row) {
  RandomSequence& random = builder.m_random;
  const auto [v0, courseEnd] = rowRange(roof, row);
  const float v1 = roof.isPlanked ? 1 : courseEnd;
  // The negative joint widens each far shingle beyond its share, so that it overlaps its
  // neighbours by .06 in u.
  const float joint = builder.IsFar() ? -.03f : .014f;
  for (auto [from, to] : divideRow(roof, row)) {
    const float u0 = from + joint, u1 = to - joint;
    const float hem = v0 - random.Between(0, roof.isPlanked ? .03f : .035f),
                thick = roof.thick * random.Between(.8f, 1.3f);
    const Vector3 outward = roof.Outward(side, (u0 + u1) / 2);
    const ModelBuilder::Piece piece(builder, (roof.At(side, u0, v0) + roof.At(side, u1, v1)) * .5f,
                                    roof.isPlanked ? .6f : 1.3f);
    builder.m_Style.tone += random.SignedUnit() * .09f;
    // A plank spans the whole slope and needs three segments to follow its curve. A shingle is
    // short enough for one.
    const int cuts = roof.isPlanked ? 3 : 1;
    // Shingles are wedges, thick at the hem and thin at the top, where the next row covers them.
    // Planks keep one thickness.
    const float low = roof.isPlanked ? thick : thick * 1.7f, high = roof.isPlanked ? thick : thick * .3f;
    for (int k = 0; k < cuts; k++) {
      const float a = extrapolate(hem, v1, float(k) / float(cuts)),
                  b = extrapolate(hem, v1, float(k + 1) / float(cuts));
      builder.Quad(roof.At(side, u0, a, low), roof.At(side, u1, a, low), roof.At(side, u1, b, high),
                   roof.At(side, u0, b, high), outward);
      if (builder.IsFar()) continue;
      const Vector3 along = roof.At(side, u1, a) - roof.At(side, u0, a);
      // Each side slants from the narrowed upper edge down to the undivided joint, slightly below
      // the surface, where the neighbour's side arrives too. Comparing floats for equality works
      // here, because top is an exact copy of u0 or u1.
      for (auto [top, bottom] : {std::pair(u0, from), std::pair(u1, to)})
        builder.Quad(roof.At(side, top, a, low), roof.At(side, top, b, high), roof.At(side, bottom, b, -.02f),
                     roof.At(side, bottom, a, -.02f), top == u1 ? along : -along, -.25f);
    }
    // The front at the hem is built for far shingles too, as the loop above skips only their
    // sides.
    builder.Quad(roof.At(side, u0, hem, low), roof.At(side, u1, hem, low), roof.At(side, to, hem, -.03f),
                 roof.At(side, from, hem, -.03f), outward * Vector3(1, -.3f, 1), -.1f);
  }
}

// Covers the ridge with bundles or boards.
void makeRidge(ModelBuilder& builder, const Roof& roof) {
  const int count = roof.isThatched ? 9 : 4;
  const float tone = builder.m_Style.tone;
  builder.m_Style.tone += .02f;
  for (int i = 0; i < count; i++) {
    // Side 0 is enough, because at v = 1 both sides of a gable meet. The factor lets the ridge
    // stick out a little over both gable ends.
    const Vector3 ends[2] = {roof.At(0, 1.02f * Roof::U(i, count), 1), roof.At(0, 1.02f * Roof::U(i + 1, count), 1)};
    const ModelBuilder::Piece piece(builder, (ends[0] + ends[1]) * .5f);
    builder.m_Style.tone += builder.m_random.SignedUnit() * .06f;
    // Bundles alternate between thin and thick, while all boards have the same radius.
    const float radius = roof.thick * (roof.isThatched ? 1.15f * (i & 1 ? 1.12f : .86f) : 1.6f);
    Vector3 arch[2][5];
    for (int end = 0; end < 2; end++)
      for (int k = 0; k < 5; k++) {
        // Five points from -115 to 115 degrees, where 0 is the top. Going past 90 folds the lower
        // edges inwards, down over the cover.
        const float round = (-115 + 57.5f * float(k)) * kDegrees;
        arch[end][k] = ends[end] +
                       Vector3(0, std::cos(round) * radius * 1.25f + roof.thick * .3f, std::sin(round) * radius * 1.7f);
      }
    for (int k = 0; k < 4; k++)
      builder.Quad(arch[0][k], arch[1][k], arch[1][k + 1], arch[0][k + 1], Vector3(0, 1, k < 2 ? -1 : 1));
    for (int end = 0; end < 2; end++) {
      const bool isGable = i == (end ? count - 1 : 0);
      // Both gable ends are closed. Inside, only thatch needs caps, where thick and thin bundles
      // meet in a step. The outermost bundles are thin ones, so their inner ends vanish in the
      // thicker neighbours.
      if (!isGable && (!roof.isThatched || i == 0 || i == count - 1)) continue;
      for (int k = 0; k < 4; k++)
        builder.Triangle(arch[end][k], arch[end][k + 1], ends[end], Vector3(end ? 1 : -1, 0, 0),
                         isGable ? -.08f : -.2f);
    }
  }
  builder.m_Style.tone = tone;
}

// A layer of snow with a rounded edge. It leaves the eaves bare, so that the roof's colour stays visible.
void makeSnow(ModelBuilder& builder, const Roof& roof, int colour) {
  RandomSequence& random = builder.m_random;
  const ModelBuilder::Style own = builder.m_Style;
  builder.m_Style.colour = colour;
  builder.m_Style.tone = 0;
  const int count = roof.isCone ? roof.count : 6;
  const float base = roof.thick * 1.1f, in = roof.isCone ? 1 : .965f;
  for (int side = 0; side < roof.sides; side++) {
    std::vector<float> low, thick;
    for (int i = 0; i <= count; i++) {
      // The snow begins at a random 26% to 46% of the slope, chosen per joint so that neighbouring
      // strips meet.
      low.push_back(random.Between(.26f, .46f));
      thick.push_back(random.Between(.8f, 1.2f));
    }
    if (roof.isCone) low.back() = low[0], thick.back() = thick[0];
    const auto at = [&](float u, int i, int k) {  // k: base, edge, middle, ridge
      const float foot = low[size_t(i)];
      // A foot at .3 gives the heights .3, .35, .65 and 1 along the slope. The steep step from
      // base to edge forms the rim. The base is not scaled by the random thickness and sits
      // slightly lower.
      const float v[4] = {foot, foot + .05f, extrapolate(foot, 1, .5f), 1}, high[4] = {-.02f, .1105f, .13f, .1365f};
      return roof.At(side, u, v[k], base + high[k] * (k ? thick[size_t(i)] : 1));
    };
    for (int i = 0; i < count; i++) {
      const float u0 = Roof::U(i, count) * in, u1 = Roof::U(i + 1, count) * in;
      const Vector3 outward = builder.DirectionToModel(roof.Outward(side, (u0 + u1) / 2));
      const ModelBuilder::Piece piece(builder, (roof.At(side, u0, .5f) + roof.At(side, u1, .5f)) * .5f);
      for (int k = 0; k < 3; k++) {
        const Vector3 p[4] = {builder.ToModel(at(u0, i, k)), builder.ToModel(at(u1, i + 1, k)),
                              builder.ToModel(at(u1, i + 1, k + 1)), builder.ToModel(at(u0, i, k + 1))};
        // The cross product of the diagonals also suits a quad that is not flat. Its sign depends
        // on the order of the corners, so it is turned outward, then tilted towards the sky for
        // softer shading.
        Vector3 normal = normalised(cross(p[2] - p[0], p[3] - p[1]));
        if (dot(normal, outward) < 0) normal = -normal;
        normal = normalised(lerp(normal, kUp, .35f));
        const Vector3 normals[4] = {normal, normal, normal, normal};
        builder.ModelQuad(p[0], p[1], p[2], p[3], outward, 0, normals);
      }
      // As with thatch, only the two outer strips have an open side to close.
      if (roof.isCone || (i > 0 && i < count - 1)) continue;

      const int end = i ? count : 0;  // the gable's side
      const float u = i ? u1 : u0;
      const Vector3 foot = roof.At(side, u, low[size_t(end)], base - .03f);
      // Two quads that share the foot close the side up to the ridge.
      for (int k : {1, 2})
        builder.Quad(at(u, end, k), at(u, end, k + 1), roof.At(side, u, k == 1 ? .5f : 1, base - .03f), foot,
                     Vector3(i ? 1 : -1, .2f, 0));
    }
  }
  builder.m_Style = own;
}

}  // namespace

// Builds the whole roof at the place and size in the arguments. The snow comes last, so its random
// draws cannot shift those of the cover and the ridge.
void makeRoof(ModelBuilder& builder, const ShapeArguments& a) {
  const Roof roof(builder, a);
  if (builder.IsSite()) return makeRafters(builder, roof, a.ColourNamed("newwood"));

  makeLining(builder, roof);
  builder.m_Style.snow = .42f;  // makeSnow adds the actual layer
  for (int side = 0; side < roof.sides; side++)
    for (int row = 0; row < roof.rows; row++)
      roof.isThatched ? makeThatch(builder, roof, side, row) : makeShingles(builder, roof, side, row);
  builder.m_Style.snow = 1;

  const int own = std::exchange(builder.m_Style.colour, a.Colour("cap", a.m_Name));
  // The knob sits on the tip, so a cone with a wider top goes without. A shed has no second side
  // to meet and gets no ridge.
  if (roof.isCone && roof.top < .05f)
    builder.MakeBall(
        {roof.base + Vector3(0, roof.size.y - .06f, 0), Vector3(.26f, .24f, .26f) * a.Number("knob", 1), 7, 3});
  else if (!roof.isCone && !roof.isShed)
    makeRidge(builder, roof);
  builder.m_Style.colour = own;
  // This layer is why Recipes::DependsOnWinter counts each roof, even one whose recipe turns the
  // snow off with 0.
  if (builder.IsWinter() && a.Number("snow", 1) > 0) makeSnow(builder, roof, a.ColourNamed("snow"));
}
