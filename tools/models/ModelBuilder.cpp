/*
 * Turns boxes, cylinders, balls, blades and single faces into a flat list of raw vertices, three
 * per triangle. Shapes compute corners in their own space, `Quad` and `Triangle` convert them to
 * model space, and `EmitTriangle` appends them with the current style, unless the piece is hidden.
 * All shapes share one random sequence, one style and one transform, so the order of calls affects
 * the result, and `Begin` has to come before the first shape. A `Piece` changes the transform,
 * tone and hidden flag for as long as it lives and then puts them back.
 */
#include "ModelBuilder.h"

#include <algorithm>
#include <cmath>
#include <span>

constexpr int kMaxSegments = 30;  // per edge of a box

// Restarts the random sequence, so the same seed and the same calls give the same model. The
// hole's place also follows from the arguments: an odd seed with a footprint of 4 by 3 puts it at
// x = .8, z = -.6 with a radius of 1.26, an even seed at x = -.8.
void ModelBuilder::Begin(uint32_t seed, float height, Vector2 footprint) {
  m_random = RandomSequence(seed);
  m_height = height;
  m_hole = Vector3((seed & 1 ? .2f : -.2f) * footprint.x, height * .72f, -footprint.y * .2f);
  m_holeRadius = .42f * std::min(footprint.x, footprint.y);
}

// The combined transform applies the piece first and the line second. Both setters must rebuild
// it, or it would keep using the old half.
void ModelBuilder::SetLineTransform(const Matrix4& frame) {
  m_lineTransform = frame;
  m_transform = m_lineTransform * m_pieceTransform;
}

void ModelBuilder::SetPieceTransform(const Matrix4& piece) {
  m_pieceTransform = piece;
  m_transform = m_lineTransform * m_pieceTransform;
}

// ---- pieces ----

ModelBuilder::Piece::Piece(ModelBuilder& builder, Vector3 middle, float wobble, bool breakable)
    : m_builder(builder),
      m_outerTransform(builder.m_pieceTransform),
      m_outerTone(builder.m_Style.tone),
      m_wasHidden(builder.m_hidden) {
  // The outer state is saved above before anything changes here. Nested pieces must end in reverse
  // order, as scopes do, because each destructor restores what it found.
  RandomSequence& random = builder.m_random;
  // Only pieces on bone 0 can be damaged or left out.
  if (breakable && builder.m_Style.bone == 0) {
    const Vector3 position = transformPoint(builder.m_lineTransform, middle);
    if (builder.m_options.state == VariantOptions::eDamaged) {
      const float distanceToHole =  // 1 at its rim
          length((position - builder.m_hole) * Vector3(1, .8f, 1)) / std::max(builder.m_holeRadius, .01f);
      // Everything within .8 of the radius is gone, and from there to the rim 60% of the pieces
      // are, which makes the edge ragged. A further 5% go missing anywhere. The flag is only ever
      // set here, so a piece inside a hidden one stays hidden.
      const bool isInHole = distanceToHole < .8f || (distanceToHole < 1 && random.Unit() < .6f);
      if (isInHole || random.Unit() < .05f) builder.m_hidden = true;
      // Pieces near the hole are shaken more the closer they are: 5.5 * (1.8 - 1) = 4.4 extra at
      // the rim, but a constant 1.2 from 1.7 radii outwards.
      wobble += distanceToHole < 1.7f ? 5.5f * (1.8f - distanceToHole) : 1.2f;
      builder.m_Style.tone -= .20f * clamp01(1.6f - distanceToHole);
    }
    // A site shows only what lies in the lower 42% of the model's height.
    if (builder.IsSite() && position.y > builder.m_height * .42f) builder.m_hidden = true;
  }
  if (wobble <= 0) return;
  const float pitch = random.SignedUnit() * wobble, yaw = random.SignedUnit() * wobble * .6f,
              roll = random.SignedUnit() * wobble;
  const Quaternion turned = fromEuler(pitch, yaw, roll);
  // The shift makes the piece turn about its own middle: `middle` itself maps to middle -
  // turned(middle) + turned(middle), so it does not move.
  builder.SetPieceTransform(m_outerTransform * placement(middle - rotate(turned, middle), turned));
}

ModelBuilder::Piece::~Piece() {
  m_builder.SetPieceTransform(m_outerTransform);
  m_builder.m_Style.tone = m_outerTone;
  m_builder.m_hidden = m_wasHidden;
}

// Works inside the current piece transform and adds to it, so repeated calls accumulate until the
// enclosing `Piece` ends or the transform is set anew.
void ModelBuilder::TransformPiece(Vector3 position, float yaw) {
  SetPieceTransform(m_pieceTransform * placement(position, fromEuler(0, yaw, 0)));
}

// ---- faces ----

// Returns the unit normal that points to the same side as `outward`, or zero for a degenerate face.
static Vector3 normalOf(Vector3 across, Vector3 along, Vector3 outward) {
  const Vector3 normal = cross(across, along);
  const float area = length(normal);
  // Avoids a division by zero. Callers compare with exactly zero to skip the face.
  if (area < 1e-9f) return Vector3(0);
  return dot(normal, outward) < 0 ? -normal / area : normal / area;
}

void ModelBuilder::EmitTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone, const Vector3* normals,
                                Vector3 middle) {
  const Vector3 normal = normalOf(b - a, c - a, outward);
  // Hiding takes effect only here, after the shapes have drawn their random numbers, so a hidden
  // piece does not change the ones that follow.
  if (normal == Vector3(0) || m_hidden) return;
  const bool isReversed = dot(cross(b - a, c - a), normal) < 0;
  const Vector3 positions[3] = {a, b, c};
  // Swaps the last two corners where needed so that the winding agrees with the normal. Callers
  // may therefore pass corners in either order, as long as `outward` is right.
  for (int i : {0, isReversed ? 2 : 1, isReversed ? 1 : 2}) {
    // Occlusion rays start at the probe, not at the corner. It is pulled 18% towards the middle of
    // the face and lifted by .012, so that rays do not start on the face itself or exactly in an
    // edge where faces meet.
    const Vector3 own = normals ? normals[i] : normal, probe = positions[i] * .82f + middle * .18f + own * .012f;
    m_vertices.push_back({positions[i], own, probe, m_Style.tone + tone, m_Style.sway, m_Style.snow,
                          uint8_t(m_Style.colour), uint8_t(m_Style.bone)});
  }
}

void ModelBuilder::ModelTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone, const Vector3* normals) {
  EmitTriangle(a, b, c, outward, tone, normals, (a + b + c) / 3.f);
}

void ModelBuilder::ModelQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone,
                             const Vector3* normals) {
  // The cross product of the diagonals gives one normal for the whole quad even if its corners do
  // not lie in a plane, so the fold between its halves does not show.
  const Vector3 normal = normalOf(c - a, d - b, outward), middle = (a + b + c + d) / 4.f;
  if (normal == Vector3(0)) return;
  const Vector3 flat[4] = {normal, normal, normal, normal};
  if (!normals) normals = flat;
  // The second half uses corners a, c and d, so it needs normals 0, 2 and 3.
  const Vector3 second[3] = {normals[0], normals[2], normals[3]};
  // Both halves get the quad's middle instead of their own. Their common corners a and c then have
  // equal probes and share one occlusion measurement, which avoids a seam along the diagonal.
  EmitTriangle(a, b, c, normal, tone, normals, middle);
  EmitTriangle(a, c, d, normal, tone, second, middle);
}

void ModelBuilder::ModelQuad(const Vector3 p[4], const Vector3 n[4], Vector3 outward) {
  constexpr float kPoint = 1e-5f;
  // Where a ring shrinks to a pole, two corners coincide. Passing a real triangle puts the middle
  // at its centre, while a quad's middle would be drawn towards the doubled corner.
  if (distance(p[0], p[1]) < kPoint) {
    const Vector3 normals[3] = {n[0], n[2], n[3]};
    ModelTriangle(p[0], p[2], p[3], outward, 0, normals);
  } else if (distance(p[2], p[3]) < kPoint) {
    ModelTriangle(p[0], p[1], p[2], outward, 0, n);
  } else {
    ModelQuad(p[0], p[1], p[2], p[3], outward, 0, n);
  }
}

void ModelBuilder::Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone) {
  ModelTriangle(ToModel(a), ToModel(b), ToModel(c), DirectionToModel(outward), tone);
}

void ModelBuilder::Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone) {
  ModelQuad(ToModel(a), ToModel(b), ToModel(c), ToModel(d), DirectionToModel(outward), tone);
}

// `outward` only decides the winding, while `normal` is stored for all three corners as it is,
// without a transform.
void ModelBuilder::Blade(Vector3 left, Vector3 right, Vector3 tip, Vector3 outward, Vector3 normal) {
  const size_t first = m_vertices.size();
  const Vector3 normals[3] = {normal, normal, normal};
  ModelTriangle(ToModel(left), ToModel(right), ToModel(tip), DirectionToModel(outward), 0, normals);
  for (size_t i = first; i < m_vertices.size(); i++) {
    // A corner counts as the tip if it lies more than .05 above the left one in model space. Only
    // the tip keeps its sway, so the foot stays in place, and a blade flatter than that does not
    // sway at all.
    const bool isTip = m_vertices[i].position.y > ToModel(left).y + .05f;
    m_vertices[i].tone += isTip ? .13f : -.05f;
    if (!isTip) m_vertices[i].sway = 0;
  }
}

// Scales the sway of all vertices from `first` on by their height: none at the lowest, all of it
// at the highest, half of it midway. Call it once per group, because a second call would scale the
// sway again.
void ModelBuilder::FixBase(size_t first) {
  const std::span corners = std::span(m_vertices).subspan(first);
  if (corners.empty()) return;
  const auto [low, high] =
      std::ranges::minmax_element(corners, {}, [](const RawVertex& corner) { return corner.position.y; });
  // The lower limit avoids a division by zero when all corners are equally high; their sway then
  // becomes 0.
  const float foot = low->position.y, height = std::max(high->position.y - foot, .001f);
  for (RawVertex& corner : corners) corner.sway *= (corner.position.y - foot) / height;
}

// ---- boxes ----

namespace {

// Maps the cube from -1 to 1 to a bevelled, tapered and slightly irregular box.
class BoxShape {
 public:
  // Keeps a reference to the box, which must outlive the shape. It always draws 24 random numbers,
  // even without jitter, so changing a box's jitter does not shift the randomness of later shapes.
  BoxShape(const ModelBuilder::Box& box, RandomSequence& random) : m_box(box) {
    for (auto& offset : m_offsets) {
      offset.z = random.SignedUnit() * box.jitter;
      offset.y = random.SignedUnit() * box.jitter * .5f;
      offset.x = random.SignedUnit() * box.jitter;
    }
    // The cube is 2 wide, hence the factor: a bevel of .05 on a side of 1 becomes .1. The limit of
    // .9 leaves a narrow face on thin boxes, where bevels from both sides would otherwise cross.
    for (int axis = 0; axis < 3; axis++) m_bevel[axis] = std::min(box.bevel * 2 / std::max(box.size[axis], 1e-4f), .9f);
  }

  // The width of the bevel along each axis, in the cube's units.
  Vector3 GetBevel() const { return m_bevel; }

  // The base is the centre of the bottom face, and `top` scales width and depth towards the upper
  // end. The result depends only on `u`, so faces, bevels and corners that ask for the same point
  // meet without gaps.
  Vector3 At(Vector3 u) const {
    const float up = u.y * .5f + .5f;
    const Vector3 half(m_box.size.x * .5f * lerp(1.f, m_box.top.x, up), 0,
                       m_box.size.z * .5f * lerp(1.f, m_box.top.y, up));
    Vector3 position = m_box.base + u * half + Vector3(0, up * m_box.size.y, 0);
    if (m_box.jitter <= 0) return position;
    for (int i = 0; i < 8; i++) {
      float share = 1;
      // Blends the offsets of the eight corners. Bit `axis` of `i` selects the positive side, so
      // at u = (1, 1, 1) only corner 7 counts, and in the centre each has a share of 1/8.
      for (int axis = 0; axis < 3; axis++) share *= .5f + (i >> axis & 1 ? .5f : -.5f) * u[axis];
      position += m_offsets[i] * share;
    }
    return position;
  }

  bool IsOmitted(float height) const {
    return (height < 0 && m_box.omit & ModelBuilder::eBottom) || (height > 0 && m_box.omit & ModelBuilder::eTop);
  }

 private:
  const ModelBuilder::Box& m_box;
  Vector3 m_offsets[8], m_bevel{0};
};

constexpr float kEdgeTone = .13f;  // bevels look worn, so they are lighter

void makeSides(ModelBuilder& builder, const ModelBuilder::Box& box, const BoxShape& shape) {
  const Vector3 bevel = shape.GetBevel();
  for (int axis = 0; axis < 3; axis++)
    for (float side : {-1.f, 1.f}) {
      if (axis == 1 && shape.IsOmitted(side)) continue;
      const int p = (axis + 1) % 3, q = (axis + 2) % 3;
      const auto count = [&](int along) {
        // A remainder of up to a quarter piece is spread over the others instead of adding one: a
        // side of 1 with a cut of .45 gives ceil(2.22 - .25) = 2. More pieces mean more vertices,
        // and so finer baked shading.
        const float pieces = std::ceil(box.size[along] / std::max(box.cut, .01f) - .25f);
        return std::clamp(toInt(pieces), 1, kMaxSegments);
      };
      const int countP = count(p), countQ = count(q);
      const auto at = [&](int i, int k) {
        Vector3 u;
        u[axis] = side;
        // The face stops where the bevels begin; without a bevel it reaches the full edge.
        u[p] = lerp(-1 + bevel[p], 1 - bevel[p], float(i) / float(countP));
        u[q] = lerp(-1 + bevel[q], 1 - bevel[q], float(k) / float(countQ));
        return shape.At(u);
      };
      Vector3 outward(0);
      outward[axis] = side;
      for (int i = 0; i < countP; i++)
        for (int k = 0; k < countQ; k++) builder.Quad(at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1), outward);
    }
}

void makeEdges(ModelBuilder& builder, const BoxShape& shape) {
  const Vector3 bevel = shape.GetBevel();
  for (int axis = 0; axis < 3; axis++) {
    const int p = (axis + 1) % 3, q = (axis + 2) % 3;
    for (float sideP : {-1.f, 1.f})
      for (float sideQ : {-1.f, 1.f}) {
        // Drops an edge that touches an omitted top or bottom.
        if ((p == 1 && shape.IsOmitted(sideP)) || (q == 1 && shape.IsOmitted(sideQ))) continue;
        // The strip runs between the borders of two neighbouring faces: `onP` selects the one on
        // the face along `p`, otherwise the one on the face along `q`.
        const auto corner = [&](float along, bool onP) {
          Vector3 u;
          u[axis] = along;
          u[p] = onP ? sideP : sideP * (1 - bevel[p]);
          u[q] = onP ? sideQ * (1 - bevel[q]) : sideQ;
          return shape.At(u);
        };
        Vector3 outward(0);
        outward[p] = sideP, outward[q] = sideQ;
        const float from = -1 + bevel[axis], to = 1 - bevel[axis];
        builder.Quad(corner(from, true), corner(to, true), corner(to, false), corner(from, false), outward, kEdgeTone);
      }
  }
}

void makeCorners(ModelBuilder& builder, const BoxShape& shape) {
  for (int i = 0; i < 8; i++) {
    const Vector3 side(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
    if (shape.IsOmitted(side.y)) continue;
    Vector3 corners[3];
    for (int axis = 0; axis < 3; axis++) {
      // Each of the three points lies on one face: all coordinates are drawn in by the bevel, then
      // the one of that face goes back to its full value. These are also the end points of the
      // three edge strips that meet here.
      corners[axis] = side * (1.f - shape.GetBevel());
      corners[axis][axis] = side[axis];
      corners[axis] = shape.At(corners[axis]);
    }
    builder.Triangle(corners[0], corners[1], corners[2], side, kEdgeTone);
  }
}

}  // namespace

void ModelBuilder::MakeBox(const Box& box) {
  const BoxShape shape(box, m_random);
  makeSides(*this, box, shape);
  // Without a bevel the faces already meet, and edges and corners would have no area.
  if (box.bevel <= 0) return;
  makeEdges(*this, shape);
  makeCorners(*this, shape);
}

// ---- round solids ----

void ModelBuilder::MakeCylinder(const Cylinder& cylinder) {
  const float length = distance(cylinder.from, cylinder.to);
  if (length < 1e-5f) return;
  const Vector3 axis = (cylinder.to - cylinder.from) / length;
  const Vector3 u = normalised(cross(std::abs(axis.y) < .9f ? kUp : kRight, axis)), v = cross(axis, u);
  const float phase = m_random.Unit() * kCircle;
  const size_t sides = size_t(cylinder.sides), segments = size_t(cylinder.segments);
  std::vector<std::vector<Vector3>> rings(segments + 1);
  std::vector<Vector3> middles(segments + 1);
  for (size_t k = 0; k <= segments; k++) {
    const float share = float(k) / float(segments), radius = lerp(cylinder.fromRadius, cylinder.toRadius, share);
    middles[k] = lerp(cylinder.from, cylinder.to, share);
    // Only inner rings are shifted, so both ends stay exactly at `from` and `to` and still meet
    // whatever they join.
    if (k && k < segments) {
      middles[k] += u * m_random.SignedUnit() * cylinder.jitter;
      middles[k] += v * m_random.SignedUnit() * cylinder.jitter;
    }
    for (size_t i = 0; i < sides; i++) {
      const float angle = phase + kCircle * float(i) / float(sides);
      // Draws a number even without jitter, which keeps the random sequence in step.
      const float own = radius * (1 + m_random.SignedUnit() * (cylinder.jitter > 0 ? .07f : 0));
      rings[k].push_back(middles[k] + (u * std::cos(angle) + v * std::sin(angle)) * own);
    }
  }
  for (size_t k = 0; k < segments; k++)
    for (size_t i = 0; i < sides; i++) {
      const size_t j = (i + 1) % sides;
      const Vector3 outward = (rings[k][i] + rings[k][j]) * .5f - middles[k];
      Quad(rings[k][i], rings[k][j], rings[k + 1][j], rings[k + 1][i], outward);
    }

  // Leaves out the end caps of thin cylinders on far models. No random numbers are drawn after
  // this, so returning early does not affect later shapes.
  if (IsFar() && std::max(cylinder.fromRadius, cylinder.toRadius) < .09f) return;
  const int own = m_Style.colour;
  // Faces take their colour from the shared style, so it is changed for the caps and put back
  // below. A negative end colour keeps the colour of the side.
  if (cylinder.endColour >= 0) m_Style.colour = cylinder.endColour;
  for (size_t end : {size_t(0), segments}) {
    if ((end ? cylinder.toRadius : cylinder.fromRadius) < .004f) continue;
    for (size_t i = 0; i < sides; i++)
      Triangle(rings[end][i], rings[end][(i + 1) % sides], middles[end], end ? axis : -axis);
  }
  m_Style.colour = own;
}

void ModelBuilder::MakeBall(const Ball& ball) {
  const Vector3 middle = ball.base + Vector3(0, ball.size.y * .5f, 0), radius = ball.size * .5f;
  // `from` and `to` are shares of the height between 0 and 1, turned into angles from the lower
  // pole. With .25 the cosine is .5, so the ring lies at -.5 on the unit sphere, a quarter of the
  // way up.
  const float low = std::acos(1 - 2 * ball.from), high = std::acos(1 - 2 * ball.to);
  const size_t sides = size_t(ball.sides), count = size_t(ball.rings);
  std::vector<std::vector<Vector3>> rings(count + 1);  // on the unit sphere
  for (size_t k = 0; k <= count; k++) {
    const float up = lerp(low, high, float(k) / float(count));
    for (size_t i = 0; i < sides; i++) {
      const float round = kCircle * float(i) / float(sides);
      const Vector3 position(std::sin(up) * std::cos(round), -std::cos(up), std::sin(up) * std::sin(round));
      rings[k].push_back(position * (1 + m_random.SignedUnit() * ball.jitter));
    }
  }
  for (size_t k = 0; k < count; k++)
    for (size_t i = 0; i < sides; i++) {
      const size_t j = (i + 1) % sides;
      const Vector3 onBall[4] = {rings[k][i], rings[k][j], rings[k + 1][j], rings[k + 1][i]};
      Vector3 positions[4], normals[4], sum(0);
      for (int n = 0; n < 4; n++) {
        positions[n] = ToModel(middle + onBall[n] * radius);
        // Dividing by the radius gives the true normal of a stretched ball, which leans away from
        // its long axes. No component of the size may therefore be 0.
        normals[n] = normalised(DirectionToModel(onBall[n] / radius));
        sum += onBall[n];
      }
      const Vector3 outward = DirectionToModel(sum / radius);
      const Vector3 face = normalOf(positions[2] - positions[0], positions[3] - positions[1], outward);
      // With `flat` at 0 the ball is shaded smoothly, with 1 each face has a single normal.
      for (auto& normal : normals) normal = normalised(lerp(normal, face, ball.flat));
      ModelQuad(positions, normals, outward);
    }

  // Closes a ball that is cut off with a fan around the average of its last ring. It passes points
  // in the ball's own space, because `Triangle` converts them, while the quads above are already
  // in model space.
  const auto close = [&](const std::vector<Vector3>& edge, Vector3 outward) {
    Vector3 centre(0);
    for (auto& corner : edge) centre += corner / float(sides);
    for (size_t i = 0; i < sides; i++)
      Triangle(middle + edge[i] * radius, middle + edge[(i + 1) % sides] * radius, middle + centre * radius, outward);
  };
  if (ball.from > .01f) close(rings.front(), -kUp);
  if (ball.to < .99f) close(rings.back(), kUp);
}
