/*
 * Turns simple solids into one list of triangle corners. Boxes, bars and balls work out their
 * points in the coordinates of the current line and pass faces down to EmitTriangle, which sets
 * the winding, drops what is hidden and stores each corner with the values of the brush. The frame
 * and the piece within it lead from the line to the model and are kept multiplied in m_place. One
 * random sequence serves all of it, so the order of the draws decides the form, and Begin has to
 * seed it first.
 */
#include "Sculptor.h"

#include <algorithm>
#include <cmath>
#include <span>

constexpr float kCircle = 2 * kPi;
constexpr int kMostPieces = 30;  // along one side of a box

// The lowest bit of the seed picks the side of the hole. A footprint of 10 by 6 and a height of 5
// put it at x 2 or -2, y 3.6 and z -1.2, with a radius of .42 * 6 = 2.52.
void Sculptor::Begin(uint32_t seed, float height, Vector2 footprint) {
  m_random = RandomSequence(seed);
  m_height = height;
  m_hole = Vector3((seed & 1 ? .2f : -.2f) * footprint.x, height * .72f, -footprint.y * .2f);
  m_holeRadius = .42f * std::min(footprint.x, footprint.y);
}

// Both setters must renew m_place, since ToModel and DirectionToModel read nothing else. The piece
// is applied first, then the frame.
void Sculptor::SetFrame(const Matrix4& frame) {
  m_frame = frame;
  m_place = m_frame * m_piece;
}

void Sculptor::SetPiece(const Matrix4& piece) {
  m_piece = piece;
  m_place = m_frame * m_piece;
}

// ---- pieces ----

Sculptor::Piece::Piece(Sculptor& sculptor, Vector3 middle, float wobble, bool breakable)
    : m_sculptor(sculptor), m_outside(sculptor.m_piece), m_tone(sculptor.m_Brush.tone), m_hidden(sculptor.m_hidden) {
  RandomSequence& random = sculptor.m_random;
  if (breakable && sculptor.m_Brush.bone == 0) {
    // Only the frame is applied, so the middle is judged where the line puts it, without the
    // turning of outer pieces.
    const Vector3 place = transformPoint(sculptor.m_frame, middle);
    if (sculptor.m_look.state == Look::eDamaged) {
      // below 1: in the hole
      const float near = length((place - sculptor.m_hole) * Vector3(1, .8f, 1)) / std::max(sculptor.m_holeRadius, .01f);
      // Below .8 a piece is gone, from there to 1 it goes in about six cases of ten, and farther
      // out in one of twenty. The flag is set but not cleared here, so a piece inside a hidden one
      // stays hidden.
      if (near < .8f || (near < 1 && random.Share() < .6f) || random.Share() < .05f) sculptor.m_hidden = true;
      // At the rim, where near is 1, this adds 5.5 * .8 = 4.4 degrees and the next line takes .20
      // * .6 = .12 off the tone. From 1.6 on the tone is left alone.
      wobble += near < 1.7f ? 5.5f * (1.8f - near) : 1.2f;
      sculptor.m_Brush.tone -= .20f * clamp01(1.6f - near);
    }
    if (sculptor.IsSite() && place.y > sculptor.m_height * .42f) sculptor.m_hidden = true;
  }
  if (wobble <= 0) return;
  const float pitch = random.Either() * wobble, yaw = random.Either() * wobble * .6f, roll = random.Either() * wobble;
  const Quaternion turned = fromEuler(pitch, yaw, roll);
  // Shifting by the middle minus the turned middle leaves the middle where it was, so the piece
  // turns about itself and not about the origin of the line.
  sculptor.SetPiece(m_outside * placement(middle - rotate(turned, middle), turned));
}

// Each piece puts back what it found, so pieces have to end in the reverse order of their
// beginning, as nested scopes do. This also undoes any Turn and any change of tone made meanwhile.
Sculptor::Piece::~Piece() {
  m_sculptor.SetPiece(m_outside);
  m_sculptor.m_Brush.tone = m_tone;
  m_sculptor.m_hidden = m_hidden;
}

// Multiplied from the right, so place and yaw count in the coordinates of the current piece and
// several turns add up. Outside a Piece nothing takes it back.
void Sculptor::Turn(Vector3 place, float yaw) { SetPiece(m_piece * placement(place, fromEuler(0, yaw, 0))); }

// ---- faces ----

// The direction in which a face looks, on the side of `outward`; zero for one without an area.
static Vector3 facing(Vector3 across, Vector3 along, Vector3 outward) {
  const Vector3 normal = cross(across, along);
  const float area = length(normal);
  if (area < 1e-9f) return Vector3(0);
  return dot(normal, outward) < 0 ? -normal / area : normal / area;
}

void Sculptor::EmitTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone, const Vector3* normals,
                            Vector3 middle) {
  const Vector3 normal = facing(b - a, c - a, outward);
  // Hidden triangles are dropped only here, so the solids draw as many random numbers hidden as
  // shown, and hiding one does not alter the next.
  if (normal == Vector3(0) || m_hidden) return;
  // Swapping b and c makes the cross product of the stored corners point along the normal. Normals
  // are picked by the same index and so stay with their corners.
  const bool isTurned = dot(cross(b - a, c - a), normal) < 0;
  const Vector3 places[3] = {a, b, c};
  for (int i : {0, isTurned ? 2 : 1, isTurned ? 1 : 2}) {
    // The probe moves 18 % of the way to the middle and .012 off the surface. From the corner
    // itself a ray could hit the faces that meet there.
    const Vector3 own = normals ? normals[i] : normal, probe = places[i] * .82f + middle * .18f + own * .012f;
    m_corners.push_back({places[i], own, probe, m_Brush.tone + tone, m_Brush.sway, m_Brush.snow,
                         uint8_t(m_Brush.colour), uint8_t(m_Brush.bone)});
  }
}

void Sculptor::ModelTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone, const Vector3* normals) {
  EmitTriangle(a, b, c, outward, tone, normals, (a + b + c) / 3.f);
}

void Sculptor::ModelQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone,
                         const Vector3* normals) {
  // One normal from both diagonals serves the two halves, so a slightly bent quad keeps them on
  // the same side. The shared middle gives a and c the same probe in each half.
  const Vector3 normal = facing(c - a, d - b, outward), middle = (a + b + c + d) / 4.f;
  if (normal == Vector3(0)) return;
  const Vector3 flat[4] = {normal, normal, normal, normal};
  if (!normals) normals = flat;
  const Vector3 second[3] = {normals[0], normals[2], normals[3]};
  EmitTriangle(a, b, c, normal, tone, normals, middle);
  EmitTriangle(a, c, d, normal, tone, second, middle);
}

// MakeBall puts the two corners of its lower ring first and those of the upper one last, so at a
// pole one of these pairs falls together. The tolerance is needed because the sine at the upper
// pole is not exactly zero.
void Sculptor::ModelQuad(const Vector3 p[4], const Vector3 n[4], Vector3 outward) {
  constexpr float kPoint = 1e-5f;
  if (distance(p[0], p[1]) < kPoint) {
    const Vector3 normals[3] = {n[0], n[2], n[3]};
    ModelTriangle(p[0], p[2], p[3], outward, 0, normals);
  } else if (distance(p[2], p[3]) < kPoint) {
    ModelTriangle(p[0], p[1], p[2], outward, 0, n);
  } else {
    ModelQuad(p[0], p[1], p[2], p[3], outward, 0, n);
  }
}

void Sculptor::Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, float tone) {
  ModelTriangle(ToModel(a), ToModel(b), ToModel(c), DirectionToModel(outward), tone);
}

void Sculptor::Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, float tone) {
  ModelQuad(ToModel(a), ToModel(b), ToModel(c), ToModel(d), DirectionToModel(outward), tone);
}

void Sculptor::Blade(Vector3 left, Vector3 right, Vector3 tip, Vector3 outward, Vector3 normal) {
  const size_t first = m_corners.size();
  const Vector3 normals[3] = {normal, normal, normal};
  ModelTriangle(ToModel(left), ToModel(right), ToModel(tip), DirectionToModel(outward), 0, normals);
  // Tip and foot are told apart by height and not by index, since the winding may have swapped
  // them, and a hidden blade has added no corners at all.
  for (size_t i = first; i < m_corners.size(); i++) {
    const bool isTip = m_corners[i].place.y > ToModel(left).y + .05f;
    m_corners[i].tone += isTip ? .13f : -.05f;
    if (!isTip) m_corners[i].sway = 0;
  }
}

// Between a foot at 1 and a top at 3, a corner at 2 keeps half its sway. As it multiplies, a
// second call on the same corners would weaken them again. The floor of .001 spares flat things a
// division by zero.
void Sculptor::HoldFoot(size_t first) {
  const std::span corners = std::span(m_corners).subspan(first);
  if (corners.empty()) return;
  const auto [low, high] =
      std::ranges::minmax_element(corners, {}, [](const Corner& corner) { return corner.place.y; });
  const float foot = low->place.y, height = std::max(high->place.y - foot, .001f);
  for (Corner& corner : corners) corner.sway *= (corner.place.y - foot) / height;
}

// ---- boxes ----

namespace {

// Where the corners of a box come to lie: bevelled, tapered, slightly crooked. Places in it run from -1 to 1.
class BoxForm {
 public:
  // Draws 24 numbers even when crooked is 0, so that setting does not shift what is drawn later.
  BoxForm(const Sculptor::Box& box, RandomSequence& random) : m_box(box) {
    for (auto& stray : m_strays) {
      stray.z = random.Either() * box.crooked;
      stray.y = random.Either() * box.crooked * .5f;
      stray.x = random.Either() * box.crooked;
    }
    // The bevel as a share of half the side: .1 on a side of 2 gives .1. The cap leaves some flat
    // part between two wide bevels.
    for (int axis = 0; axis < 3; axis++) m_edge[axis] = std::min(box.bevel * 2 / std::max(box.size[axis], 1e-4f), .9f);
  }

  // How far the flat part of a side ends before its edge.
  Vector3 GetEdge() const { return m_edge; }

  // The base is the middle of the underside, so height runs through `up` from 0 to 1. The result
  // depends on u alone: sides, edges and corners that ask for the same u meet without a gap.
  Vector3 At(Vector3 u) const {
    const float up = u.y * .5f + .5f;
    const Vector3 half(m_box.size.x * .5f * lerp(1.f, m_box.top.x, up), 0,
                       m_box.size.z * .5f * lerp(1.f, m_box.top.y, up));
    Vector3 place = m_box.base + u * half + Vector3(0, up * m_box.size.y, 0);
    if (m_box.crooked <= 0) return place;
    for (int i = 0; i < 8; i++) {
      float share = 1;
      // The eight shares add up to 1. At a corner only its own stray counts, in the middle of the
      // box each counts an eighth.
      for (int axis = 0; axis < 3; axis++) share *= .5f + (i >> axis & 1 ? .5f : -.5f) * u[axis];
      place += m_strays[i] * share;
    }
    return place;
  }

  bool IsLeftOut(float height) const {
    return (height < 0 && m_box.leave & Sculptor::eBottom) || (height > 0 && m_box.leave & Sculptor::eTop);
  }

 private:
  const Sculptor::Box& m_box;
  Vector3 m_strays[8], m_edge{0};
};

constexpr float kEdgeTone = .13f;  // worn edges are lighter

void makeSides(Sculptor& sculptor, const Sculptor::Box& box, const BoxForm& form) {
  const Vector3 edge = form.GetEdge();
  for (int axis = 0; axis < 3; axis++)
    for (float side : {-1.f, 1.f}) {
      if (axis == 1 && form.IsLeftOut(side)) continue;
      const int p = (axis + 1) % 3, q = (axis + 2) % 3;
      const auto count = [&](int along) {
        // Taking off a quarter lets a piece be a little longer than the cut. With .9, a side of
        // 1.1 gives ceil(1.22 - .25) = 1 piece and a side of 1.2 gives ceil(1.33 - .25) = 2.
        const float pieces = std::ceil(box.size[along] / std::max(box.cut, .01f) - .25f);
        return std::clamp(toInt(pieces), 1, kMostPieces);
      };
      const int countP = count(p), countQ = count(q);
      const auto at = [&](int i, int k) {
        Vector3 u;
        u[axis] = side;
        u[p] = lerp(-1 + edge[p], 1 - edge[p], float(i) / float(countP));
        u[q] = lerp(-1 + edge[q], 1 - edge[q], float(k) / float(countQ));
        return form.At(u);
      };
      Vector3 outward(0);
      outward[axis] = side;
      for (int i = 0; i < countP; i++)
        for (int k = 0; k < countQ; k++) sculptor.Quad(at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1), outward);
    }
}

void makeEdges(Sculptor& sculptor, const BoxForm& form) {
  const Vector3 edge = form.GetEdge();
  for (int axis = 0; axis < 3; axis++) {
    const int p = (axis + 1) % 3, q = (axis + 2) % 3;
    for (float sideP : {-1.f, 1.f})
      for (float sideQ : {-1.f, 1.f}) {
        if ((p == 1 && form.IsLeftOut(sideP)) || (q == 1 && form.IsLeftOut(sideQ))) continue;
        // With onP the point lies on the rim of side p, otherwise on that of side q, and the quad
        // joins the two rims. One quad does for the whole length because At is linear along each
        // axis.
        const auto corner = [&](float along, bool onP) {
          Vector3 u;
          u[axis] = along;
          u[p] = onP ? sideP : sideP * (1 - edge[p]);
          u[q] = onP ? sideQ * (1 - edge[q]) : sideQ;
          return form.At(u);
        };
        Vector3 outward(0);
        outward[p] = sideP, outward[q] = sideQ;
        const float from = -1 + edge[axis], to = 1 - edge[axis];
        sculptor.Quad(corner(from, true), corner(to, true), corner(to, false), corner(from, false), outward, kEdgeTone);
      }
  }
}

void makeCorners(Sculptor& sculptor, const BoxForm& form) {
  for (int i = 0; i < 8; i++) {
    const Vector3 side(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
    if (form.IsLeftOut(side.y)) continue;
    Vector3 corners[3];
    for (int axis = 0; axis < 3; axis++) {
      // Each corner of the triangle touches one of the three sides that meet here: fully out on
      // its own axis, drawn in by the bevel on the others.
      corners[axis] = side * (1.f - form.GetEdge());
      corners[axis][axis] = side[axis];
      corners[axis] = form.At(corners[axis]);
    }
    sculptor.Triangle(corners[0], corners[1], corners[2], side, kEdgeTone);
  }
}

}  // namespace

void Sculptor::MakeBox(const Box& box) {
  const BoxForm form(box, m_random);
  makeSides(*this, box, form);
  if (box.bevel <= 0) return;
  makeEdges(*this, form);
  makeCorners(*this, form);
}

// ---- round solids ----

void Sculptor::MakeBar(const Bar& bar) {
  const float way = distance(bar.from, bar.to);
  if (way < 1e-5f) return;
  const Vector3 axis = (bar.to - bar.from) / way;
  // Up is no use for a nearly upright bar, as the cross product would shrink towards zero.
  const Vector3 u = normalised(cross(std::abs(axis.y) < .9f ? kUp : kRight, axis)), v = cross(axis, u);
  const float phase = m_random.Share() * kCircle;
  const size_t sides = size_t(bar.sides), segments = size_t(bar.segments);
  std::vector<std::vector<Vector3>> rings(segments + 1);
  std::vector<Vector3> middles(segments + 1);
  for (size_t k = 0; k <= segments; k++) {
    const float share = float(k) / float(segments), radius = lerp(bar.fromRadius, bar.toRadius, share);
    middles[k] = lerp(bar.from, bar.to, share);
    // Only inner rings stray, so the bar still begins and ends at the given points.
    if (k && k < segments) {
      middles[k] += u * m_random.Either() * bar.crooked;
      middles[k] += v * m_random.Either() * bar.crooked;
    }
    for (size_t i = 0; i < sides; i++) {
      const float angle = phase + kCircle * float(i) / float(sides);
      const float own = radius * (1 + m_random.Either() * (bar.crooked > 0 ? .07f : 0));
      rings[k].push_back(middles[k] + (u * std::cos(angle) + v * std::sin(angle)) * own);
    }
  }
  for (size_t k = 0; k < segments; k++)
    for (size_t i = 0; i < sides; i++) {
      const size_t j = (i + 1) % sides;
      const Vector3 outward = (rings[k][i] + rings[k][j]) * .5f - middles[k];
      Quad(rings[k][i], rings[k][j], rings[k + 1][j], rings[k + 1][i], outward);
    }

  if (IsFar() && std::max(bar.fromRadius, bar.toRadius) < .09f) return;
  const int own = m_Brush.colour;
  if (bar.endColour >= 0) m_Brush.colour = bar.endColour;
  for (size_t end : {size_t(0), segments}) {
    if ((end ? bar.toRadius : bar.fromRadius) < .004f) continue;
    for (size_t i = 0; i < sides; i++)
      Triangle(rings[end][i], rings[end][(i + 1) % sides], middles[end], end ? axis : -axis);
  }
  m_Brush.colour = own;
}

void Sculptor::MakeBall(const Ball& ball) {
  const Vector3 middle = ball.base + Vector3(0, ball.size.y * .5f, 0), radius = ball.size * .5f;
  // Shares of the height become angles from the lower pole: 0 gives 0, .5 gives 90 degrees, 1
  // gives 180. Both must lie between 0 and 1, or acos has no answer.
  const float low = std::acos(1 - 2 * ball.from), high = std::acos(1 - 2 * ball.to);
  const size_t sides = size_t(ball.sides), count = size_t(ball.rings);
  std::vector<std::vector<Vector3>> rings(count + 1);  // on a ball of radius 1
  for (size_t k = 0; k <= count; k++) {
    const float up = lerp(low, high, float(k) / float(count));
    for (size_t i = 0; i < sides; i++) {
      const float round = kCircle * float(i) / float(sides);
      const Vector3 place(std::sin(up) * std::cos(round), -std::cos(up), std::sin(up) * std::sin(round));
      rings[k].push_back(place * (1 + m_random.Either() * ball.crooked));
    }
  }
  for (size_t k = 0; k < count; k++)
    for (size_t i = 0; i < sides; i++) {
      const size_t j = (i + 1) % sides;
      const Vector3 onBall[4] = {rings[k][i], rings[k][j], rings[k + 1][j], rings[k + 1][i]};
      Vector3 places[4], normals[4], sum(0);
      for (int n = 0; n < 4; n++) {
        places[n] = ToModel(middle + onBall[n] * radius);
        // On a stretched ball the normal is the point of the unit ball divided by the radius, not
        // the direction from the middle. No side of the size may therefore be zero.
        normals[n] = normalised(DirectionToModel(onBall[n] / radius));
        sum += onBall[n];
      }
      const Vector3 outward = DirectionToModel(sum / radius);
      const Vector3 face = facing(places[2] - places[0], places[3] - places[1], outward);
      for (auto& normal : normals) normal = normalised(lerp(normal, face, ball.flat));
      ModelQuad(places, normals, outward);
    }

  const auto close = [&](const std::vector<Vector3>& edge, Vector3 outward) {
    Vector3 centre(0);
    for (auto& corner : edge) centre += corner / float(sides);
    for (size_t i = 0; i < sides; i++)
      Triangle(middle + edge[i] * radius, middle + edge[(i + 1) % sides] * radius, middle + centre * radius, outward);
  };
  if (ball.from > .01f) close(rings.front(), -kUp);
  if (ball.to < .99f) close(rings.back(), kUp);
}
