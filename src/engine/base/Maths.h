#pragma once
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Conventions: left-handed, x right, y up, z forward, angles in degrees. Euler angles are (pitch, yaw, roll); positive
// yaw turns right and positive pitch looks down. Clockwise triangles are front faces. Screen pixels start at the bottom
// left, and the texture coordinate v at the bottom edge.
//
// Prefer these functions to glm's, because they never return NaN.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix4 = glm::mat4;
using Quaternion = glm::quat;

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDegrees = kPi / 180;  // radians in a degree

// Red, green, blue and opacity, 0 to 1; brighter light may go above 1.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Colour&) const = default;
};
Colour operator*(const Colour& a, const Colour& b);

// A rectangle in pixels or units; x and y are its lowest corner.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Rect&) const = default;
  bool Contains(Vector2 point) const {
    return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
  }
};

// Scalars. `lerp` clamps its factor to 0..1; `smoothStep` eases between two edges.
float clamp01(float x);
inline namespace scalars {  // avoids a clash with the lerp that <math.h> exports
float lerp(float a, float b, float t);
}
float smoothStep(float from, float to, float x);
// The signed shortest difference between two angles, -180 to 180.
float angleDifference(float from, float to);
// `value` moved towards `target` by at most `step`.
float moveTowards(float value, float target, float step);
// Converts to int, clamping to its range. NaN gives 0.
int toInt(double value);

// Vectors. Normalising a vector shorter than 0.00001 gives zero.
Vector2 normalised(Vector2 v);
Vector3 normalised(Vector3 v);
Vector2 lerp(Vector2 a, Vector2 b, float t);
Vector3 lerp(Vector3 a, Vector3 b, float t);
Vector4 lerp(Vector4 a, Vector4 b, float t);
Colour lerp(const Colour& a, const Colour& b, float t);
float distance(Vector2 a, Vector2 b);
float distance(Vector3 a, Vector3 b);
float horizontalDistance(Vector3 a, Vector3 b);  // ignores the heights

// Rotations.
inline constexpr Vector3 kForward{0, 0, 1}, kUp{0, 1, 0}, kRight{1, 0, 0};
Quaternion identityRotation();
Quaternion fromEuler(float pitch, float yaw, float roll);
inline Quaternion fromEuler(Vector3 pitchYawRoll) { return fromEuler(pitchYawRoll.x, pitchYawRoll.y, pitchYawRoll.z); }
// (pitch, yaw, roll), each 0 up to 360. Yaw survives a round trip while pitch stays clear of 90.
Vector3 toEuler(const Quaternion& rotation);
Quaternion aboutAxis(Vector3 axis, float degrees);
// Points z along `forward` and y as close to `up` as possible. The result is finite even for parallel or zero inputs.
Quaternion lookRotation(Vector3 forward, Vector3 up = kUp);
Quaternion slerp(const Quaternion& a, const Quaternion& b, float t);  // clamps t to 0..1; takes the shorter arc
Quaternion nlerp(const Quaternion& a, const Quaternion& b, float t);
Quaternion inverted(const Quaternion& rotation);
bool sameRotation(const Quaternion& a, const Quaternion& b);  // within a small tolerance
Vector3 rotate(const Quaternion& rotation, Vector3 v);

// Matrices.
Matrix4 identityMatrix();
Matrix4 placement(Vector3 position, const Quaternion& rotation, Vector3 scale = Vector3(1));
Matrix4 inverted(const Matrix4& m);                       // the identity for a matrix that has no inverse
Vector3 transformPoint(const Matrix4& m, Vector3 point);  // without perspective
Vector3 transformDirection(const Matrix4& m, Vector3 v);  // rotation and scale, no translation
Vector3 projectPoint(const Matrix4& m, Vector3 point);    // with the perspective divide
Matrix4 perspective(float verticalFieldOfView, float aspect, float nearest, float farthest);
Matrix4 orthographic(float halfHeight, float aspect, float nearest, float farthest);
Matrix4 orthographic(Vector3 low, Vector3 high);  // of a view-space box

// Perlin noise from 0 to 1, identical on all platforms.
float perlinNoise(float x, float y);

struct Ray {
  Vector3 origin{0};
  Vector3 direction = kForward;  // of length 1
  Vector3 At(float distance) const { return origin + direction * distance; }
};
// Intersects a ray with the horizontal plane at `height`. Returns false if the ray points away from it.
bool intersectsLevel(const Ray& ray, float height, Vector3& point);
