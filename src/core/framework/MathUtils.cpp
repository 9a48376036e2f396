/*
 * Calculations for colours, interpolation, rounding, angles, collision and easing; none of them
 * keeps state. The collision tests project both shapes onto an axis and report a miss at the first
 * axis on which the ranges lie apart. The easing functions reduce the polynomial types to a power
 * and mirror that curve for the way out.
 */
#include "core/framework/MathUtils.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

Colour MathUtils::ColorFromHSV(float h, float s, float v, float a) {
  if (s == 0) return {v, v, v, a};
  const float sector = h / 60;
  const float whole = std::trunc(sector);
  const float rest = sector - whole;
  const float p = v * (1 - s), q = v * (1 - s * rest), t = v * (1 - s * (1 - rest));
  // The hue in degrees picks one of six sectors, and `rest` is the way through it: hue 90 with
  // full saturation and value gives sector 1 and rest 0.5, so {0.5, 1, 0}.
  switch (toInt(whole)) {
    case 0:
      return {v, t, p, a};
    case 1:
      return {q, v, p, a};
    case 2:
      return {p, v, t, a};
    case 3:
      return {p, q, v, a};
    case 4:
      return {t, p, v, a};
    default:
      return {v, p, q, a};
  }
}

Colour MathUtils::QuickLerpColor(const Colour& one, const Colour& two, float t) {
  return {QuickLerp(one.r, two.r, t), QuickLerp(one.g, two.g, t), QuickLerp(one.b, two.b, t),
          QuickLerp(one.a, two.a, t)};
}

float MathUtils::QuickLerp(float one, float two, float t) { return (two - one) * clamp01(t) + one; }

Vector3 MathUtils::QuickLerp2(Vector2 one, Vector2 two, float t) {
  return {QuickLerp(one.x, two.x, t), QuickLerp(one.y, two.y, t), 0};
}

Vector3 MathUtils::QuickLerp3(Vector3 one, Vector3 two, float t) {
  return {QuickLerp(one.x, two.x, t), QuickLerp(one.y, two.y, t), QuickLerp(one.z, two.z, t)};
}

template <class Number>
static Number roundToNearest(Number number, Number step) {
  if (step == 0) return number;
  const Number steps = number / step;
  const Number whole = std::trunc(steps);
  // Exact halves go to the even multiple: with step 5, 7.5 is 1.5 steps and becomes 10, and 12.5
  // is 2.5 steps and also becomes 10.
  if (std::abs(steps - whole) == Number(0.5))
    return (std::fmod(whole, Number(2)) == 0 ? whole : whole + std::copysign(Number(1), steps)) * step;
  return (steps >= 0 ? std::floor(steps + Number(0.5)) : std::ceil(steps - Number(0.5))) * step;
}

double MathUtils::RoundToNearest(double passednumber, double roundto) { return roundToNearest(passednumber, roundto); }
float MathUtils::RoundToNearest(float passednumber, float roundto) { return roundToNearest(passednumber, roundto); }

float MathUtils::GetBearing(Vector3 dir) { return GetBearing(dir, {0, -1, 0}); }

float MathUtils::GetBearing(Vector3 dir, Vector3 up) {
  // Rounding can push the dot product of unit vectors just past 1, where acos gives NaN. `up` must
  // have unit length.
  const float angle = std::acos(std::clamp(glm::dot(up, normalised(dir)), -1.f, 1.f));
  // acos covers only half a turn; a direction with negative x takes the other half, so {-1, 0, 0}
  // with the default up gives 3/2 Pi.
  return dir.x < 0 ? 2 * MathHelper::Pi - angle : angle;
}

float MathUtils::FindEllipseRadius(float width, float height, float angle) {
  return width * height / std::sqrt(Square(width * std::sin(angle)) + Square(height * std::cos(angle)));
}

void MathUtils::Project(std::span<const Vector2> points, Vector2 axis, float& min, float& max) {
  min = max = points.empty() ? 0 : glm::dot(axis, points[0]);
  for (Vector2 point : points) {
    const float along = glm::dot(axis, point);
    min = std::min(min, along);
    max = std::max(max, along);
  }
}

void MathUtils::Project(Vector2 circleOrigin, float circleRadius, Vector2 axis, float& min, float& max) {
  const float along = glm::dot(axis, circleOrigin);
  min = along - circleRadius;
  max = along + circleRadius;
}

static Vector2 edgeNormal(std::span<const Vector2> outline, size_t edge) {
  const Vector2 along = outline[edge + 1] - outline[edge];
  return normalised(Vector2(-along.y, along.x));
}

bool MathUtils::SeperatingAxisHitTest(std::span<const Vector2> outline1, std::span<const Vector2> outline2) {
  if (outline1.size() < 2 || outline2.size() < 2) return false;
  // Only edges between consecutive points give axes, so a closed outline must repeat its first
  // point for the closing edge to count. The test relies on convex outlines.
  for (auto edges : {outline1, outline2})
    for (size_t edge = 0; edge + 1 < edges.size(); ++edge) {
      const Vector2 axis = edgeNormal(edges, edge);
      float min1, max1, min2, max2;
      Project(outline1, axis, min1, max1);
      Project(outline2, axis, min2, max2);
      if (!(max2 >= min1 && min2 < max1)) return false;
    }
  return true;
}

bool MathUtils::SeperatingAxisHitTest(std::span<const Vector2> outline1, Vector2 circleOrigin, float circleRadius,
                                      Vector2& collisionNormal) {
  // Use this only after a true result, since the corner loop can write to it before it finds a
  // gap.
  collisionNormal = Vector2(0);
  if (outline1.size() < 2) return false;
  const float radius = std::abs(circleRadius);
  float minA, maxA, minC, maxC;

  for (size_t edge = 0; edge + 1 < outline1.size(); ++edge) {
    const Vector2 axis = edgeNormal(outline1, edge);
    Project(outline1, axis, minA, maxA);
    Project(circleOrigin, radius, axis, minC, maxC);
    if (!(maxC >= minA && minC < maxA)) return false;
  }

  // A corner may be nearer to the circle than any edge.
  float best = 99999;
  for (Vector2 point : outline1) {
    const Vector2 axis = normalised(circleOrigin - point);
    Project(outline1, axis, minA, maxA);
    Project(circleOrigin, radius, axis, minC, maxC);
    if (!(maxC >= minA && maxA > minC)) return false;
    const float depth = std::abs(maxA - minC);
    // Only axes along which the circle sticks out on the far side count, so the normal points from
    // the outline towards the circle. With the outline at 0..4 and the circle at 3..7 the depth is
    // 1, against 7 the other way.
    if (std::abs(maxC - minA) > depth && depth < best) {
      best = depth;
      collisionNormal = axis;
    }
  }
  // The unit axis becomes a vector as long as the smallest overlap; without a qualifying corner it
  // stays zero.
  collisionNormal *= best;
  return true;
}

using EasingType = MathUtils::EasingType;

static int powerOf(EasingType type) {
  switch (type) {
    case EasingType::Quadratic:
      return 2;
    case EasingType::Cubic:
      return 3;
    case EasingType::Quartic:
      return 4;
    case EasingType::Quintic:
      return 5;
    default:
      throw std::invalid_argument("not implemented: this easing type");
  }
}

static double power(double base, int exponent) {
  double result = base;
  while (--exponent) result *= base;
  return result;
}

float MathUtils::Easing::EaseIn(double linearStep, EasingType type) {
  switch (type) {
    case EasingType::Step:
      return linearStep < 0.5 ? 0 : 1;
    case EasingType::Linear:
      return float(linearStep);
    case EasingType::Sine:
      return float(std::sin(linearStep * MathHelper::HalfPi - MathHelper::HalfPi) + 1);
    default:
      return float(power(linearStep, powerOf(type)));
  }
}

float MathUtils::Easing::EaseOut(double linearStep, EasingType type) {
  switch (type) {
    case EasingType::Step:
    case EasingType::Linear:
      return EaseIn(linearStep, type);
    case EasingType::Sine:
      return float(std::sin(linearStep * MathHelper::HalfPi));
    default: {
      // An even power loses the sign of the negative base, so `sign` flips the curve back: at 0.5
      // quadratic gives -(0.25 - 1) = 0.75 and cubic gives -0.125 + 1 = 0.875.
      const int exponent = powerOf(type), sign = exponent % 2 ? 1 : -1;
      return float(sign * (power(linearStep - 1, exponent) + sign));
    }
  }
}

static float easeInOut(double linearStep, EasingType type) {
  switch (type) {
    case EasingType::Step:
    case EasingType::Linear:
      return MathUtils::Easing::EaseIn(linearStep, type);
    case EasingType::Sine:
      return float((std::sin(linearStep * MathUtils::MathHelper::Pi - MathUtils::MathHelper::HalfPi) + 1) / 2);
    default: {
      const int exponent = powerOf(type), sign = exponent % 2 ? 1 : -1;
      const double twice = linearStep * 2;
      // Each half is the curve at half size: quadratic at 0.25 gives 0.25 / 2 = 0.125, and at 0.75
      // it gives -(0.25 - 2) / 2 = 0.875.
      return float(twice < 1 ? power(twice, exponent) / 2 : sign * (power(twice - 2, exponent) + 2 * sign) / 2);
    }
  }
}

float MathUtils::Easing::EaseInOut(double linearStep, EasingType easeInType, EasingType easeOutType) {
  // Two different types can meet here because every type but Step reaches 0.5 in the middle.
  return easeInOut(linearStep, linearStep < 0.5 ? easeInType : easeOutType);
}

float MathUtils::Easing::Ease(double linearStep, float acceleration, EasingType type) {
  if (acceleration == 0) return float(linearStep);
  const float eased = acceleration > 0 ? EaseIn(linearStep, type) : EaseOut(linearStep, type);
  // The size of `acceleration` sets how far the result moves from linear to eased: quadratic at
  // 0.5 gives 0.375 with an acceleration of 0.5 and 0.625 with -0.5.
  return float(linearStep + (eased - linearStep) * std::abs(acceleration));
}
