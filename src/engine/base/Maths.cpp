/*
 * Supplies vector, rotation, matrix and noise functions on top of glm, with guards where a
 * division or an arcsine could yield NaN. Directions pass through normalised, which turns a very
 * short vector into exact zero, so aboutAxis and lookRotation can test for that and fall back. The
 * lerps, slerp and nlerp limit their factor with clamp01. Apart from a table of noise directions,
 * the functions keep no state.
 */
#include "engine/base/Maths.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <glm/gtc/matrix_transform.hpp>
#include <limits>

#include "engine/base/Noise.h"

constexpr float kMinLength = 0.00001f;  // a shorter vector has no direction

Colour operator*(const Colour& a, const Colour& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

float clamp01(float x) { return x > 0 ? std::min(x, 1.f) : 0; }  // NaN gives 0
float scalars::lerp(float a, float b, float t) { return a + (b - a) * clamp01(t); }

// From 0 to 10, x = 2.5 gives t = 0.25 and a result of 0.15625. Equal edges make a step, because
// clamp01 turns 0/0 into 0 and infinity into 1.
float smoothStep(float from, float to, float x) {
  const float t = clamp01((x - from) / (to - from));
  return t * t * (3 - 2 * t);
}

float angleDifference(float from, float to) {
  // From 350 to 10 the remainder is -340, which becomes a turn of 20.
  float turn = std::fmod(to - from, 360.f);
  if (turn > 180) turn -= 360;
  if (turn < -180) turn += 360;
  return turn;
}

float moveTowards(float value, float target, float step) {
  return std::abs(target - value) <= step ? target : value + (target > value ? step : -step);
}

int toInt(double value) {
  // NaN would pass through the clamp, and converting it or an out-of-range value to int is
  // undefined.
  if (std::isnan(value)) return 0;
  constexpr double lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
  return int(std::clamp(value, lowest, highest));
}

Vector2 normalised(Vector2 v) {
  const float length = glm::length(v);
  return length > kMinLength ? v / length : Vector2(0);
}

Vector3 normalised(Vector3 v) {
  const float length = glm::length(v);
  return length > kMinLength ? v / length : Vector3(0);
}

Vector2 lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * clamp01(t); }
Vector3 lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * clamp01(t); }
Vector4 lerp(Vector4 a, Vector4 b, float t) { return a + (b - a) * clamp01(t); }
Colour lerp(const Colour& a, const Colour& b, float t) {
  return {lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t)};
}
float distance(Vector2 a, Vector2 b) { return glm::length(b - a); }
float distance(Vector3 a, Vector3 b) { return glm::length(b - a); }
float horizontalDistance(Vector3 a, Vector3 b) { return distance(Vector2(a.x, a.z), Vector2(b.x, b.z)); }

Quaternion identityRotation() { return Quaternion(1, 0, 0, 0); }

Quaternion aboutAxis(Vector3 axis, float degrees) {
  axis = normalised(axis);
  return axis == Vector3(0) ? identityRotation() : glm::angleAxis(degrees * kDegrees, axis);
}

Quaternion fromEuler(float pitch, float yaw, float roll) {
  // The product of the rotations about y, x and z, written out. Animations call this for every bone, and most bones
  // turn about one axis only.
  const auto half = [](float degrees) {  // the cosine and sine of half the angle
    const float angle = degrees * .5f * kDegrees;
    return degrees == 0 ? Vector2(1, 0) : Vector2(std::cos(angle), std::sin(angle));
  };
  const Vector2 x = half(pitch), y = half(yaw), z = half(roll);
  // The constructor takes w first. With this order of factors, roll acts first, then pitch, then
  // yaw; toEuler relies on the same order.
  const Quaternion yx(y.x * x.x, y.x * x.y, y.y * x.x, -y.y * x.y);
  return {yx.w * z.x - yx.z * z.y, yx.x * z.x + yx.y * z.y, yx.y * z.x - yx.x * z.y, yx.z * z.x + yx.w * z.y};
}

Vector3 toEuler(const Quaternion& rotation) {
  const Vector3 forward = rotation * kForward, up = rotation * kUp, right = rotation * kRight;
  // Rounding can push the component slightly beyond 1, where asin would return NaN.
  const float pitch = std::asin(std::clamp(-forward.y, -1.f, 1.f));
  float yaw, roll;
  if (std::abs(forward.y) < 0.99999f) {
    yaw = std::atan2(forward.x, forward.z);
    roll = std::atan2(right.y, up.y);
  } else {  // gimbal lock: yaw and roll share an axis, so report it all as yaw
    // At pitch 90, a yaw of 50 with a roll of 20 comes back as yaw 30, roll 0, which is the same
    // rotation.
    yaw = std::atan2(-right.z, right.x);
    roll = 0;
  }
  // Adding a full turn before the remainder maps -90 to 270 and leaves 90 as it is.
  const auto turned = [](float radians) {
    const float degrees = std::fmod(radians / kDegrees + 360, 360.f);
    return degrees < 0 ? 0 : degrees;
  };
  return {turned(pitch), turned(yaw), turned(roll)};
}

Quaternion lookRotation(Vector3 forward, Vector3 up) {
  forward = normalised(forward);
  if (forward == Vector3(0)) return identityRotation();
  Vector3 right = normalised(glm::cross(up, forward));
  // `up` is zero or parallel to `forward`, so another one is needed. kUp would fail in the same
  // way for a steep view, so that case uses -z when looking up and +z when looking down, as if the
  // view had been pitched there from z.
  if (right == Vector3(0))
    right = normalised(glm::cross(std::abs(forward.y) > 0.9f ? -kForward * forward.y : kUp, forward));
  return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

Quaternion slerp(const Quaternion& a, const Quaternion& b, float t) {
  return glm::normalize(glm::slerp(a, b, clamp01(t)));
}

Quaternion nlerp(const Quaternion& a, const Quaternion& b, float t) {
  t = clamp01(t);
  // A quaternion and its negative are the same rotation. Taking the one nearer to `a` gives the
  // shorter arc and keeps the sum of unit quaternions away from zero.
  const Quaternion near = glm::dot(a, b) < 0 ? -b : b;
  return glm::normalize(a * (1 - t) + near * t);
}

// The conjugate is the inverse only for a quaternion of length 1.
Quaternion inverted(const Quaternion& rotation) { return glm::conjugate(rotation); }
// For unit quaternions the dot product is the cosine of half the angle between them, so the
// tolerance is about 0.16 degrees.
bool sameRotation(const Quaternion& a, const Quaternion& b) { return glm::dot(a, b) > 1 - 1e-6f; }
Vector3 rotate(const Quaternion& rotation, Vector3 v) { return rotation * v; }

Matrix4 identityMatrix() { return Matrix4(1); }

Matrix4 placement(Vector3 position, const Quaternion& rotation, Vector3 scale) {
  Matrix4 m = glm::mat4_cast(rotation);
  // Scaling the columns applies the scale before the rotation, along the object's own axes.
  m[0] *= scale.x;
  m[1] *= scale.y;
  m[2] *= scale.z;
  m[3] = Vector4(position, 1);
  return m;
}

Matrix4 inverted(const Matrix4& m) {
  const float determinant = glm::determinant(m);
  return determinant == 0 || !std::isfinite(determinant) ? Matrix4(1) : glm::inverse(m);
}

Vector3 transformPoint(const Matrix4& m, Vector3 point) { return Vector3(m * Vector4(point, 1)); }
Vector3 transformDirection(const Matrix4& m, Vector3 v) { return Vector3(m * Vector4(v, 0)); }

Vector3 projectPoint(const Matrix4& m, Vector3 point) {
  const Vector4 p = m * Vector4(point, 1);
  // With w near zero the quotient would be infinite or NaN; the substitute divisor keeps it large
  // but finite.
  return std::abs(p.w) > kMinLength ? Vector3(p) / p.w : Vector3(p) / kMinLength;
}

Matrix4 perspective(float verticalFieldOfView, float aspect, float nearest, float farthest) {
  // LH_NO maps the depths `nearest` to `farthest` onto -1 to 1.
  return glm::perspectiveLH_NO(verticalFieldOfView * kDegrees, aspect, nearest, farthest);
}

Matrix4 orthographic(float halfHeight, float aspect, float nearest, float farthest) {
  const float halfWidth = halfHeight * aspect;
  return glm::orthoLH_NO(-halfWidth, halfWidth, -halfHeight, halfHeight, nearest, farthest);
}

Matrix4 orthographic(Vector3 low, Vector3 high) { return glm::orthoLH_NO(low.x, high.x, low.y, high.y, low.z, high.z); }

// The noise rises along a pseudo-random direction at every grid point. There are 256 directions, from a table, because
// the flames of the camp fire need thousands of them a frame.
static float gradient(int x, int y, float dx, float dy) {
  // Built on the first call. Entry i points i/256 of a turn from x towards y, so entry 64 points
  // along y.
  static const std::array<Vector2, 256> directions = [] {
    std::array<Vector2, 256> all;
    for (size_t i = 0; i < all.size(); i++) {
      const float angle = float(i) / float(all.size()) * 2 * kPi;
      all[i] = {std::cos(angle), std::sin(angle)};
    }
    return all;
  }();
  const uint32_t hash = hashBits(uint32_t(x) * 73856093u ^ uint32_t(y) * 19349663u);
  return glm::dot(directions[hash >> 24], Vector2(dx, dy));
}

// Blends the slopes of the four surrounding grid points. Unit directions keep the blend within
// about ±0.7071, so the final scale and offset bring it to 0..1. At a grid point itself the slope
// contributes nothing and the result is 0.5.
float perlinNoise(float x, float y) {
  const int i = int(std::floor(x)), j = int(std::floor(y));
  const float u = x - float(i), v = y - float(j);
  const auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
  const auto mix = [](float a, float b, float t) { return a + (b - a) * t; };
  const float low = mix(gradient(i, j, u, v), gradient(i + 1, j, u - 1, v), ease(u));
  const float high = mix(gradient(i, j + 1, u, v - 1), gradient(i + 1, j + 1, u - 1, v - 1), ease(u));
  return clamp01(mix(low, high, ease(v)) * 0.7071f + 0.5f);
}

bool intersectsLevel(const Ray& ray, float height, Vector3& point) {
  // A nearly level ray would divide by almost zero, so it counts as a miss, and `point` stays
  // unchanged. From height 10 with direction.y = -0.5, level 0 is reached after 20 units.
  if (std::abs(ray.direction.y) < kMinLength) return false;
  const float along = (height - ray.origin.y) / ray.direction.y;
  if (along < 0) return false;
  point = ray.At(along);
  return true;
}
