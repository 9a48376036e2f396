#pragma once
#include <span>

#include "engine/base/Maths.h"

// Maths shared by the interface, camera, particles and rules: colours, bearings, easing curves and overlap tests.
class MathUtils {
 public:
  // ---- colours ----
  static constexpr Colour ColorFromRGB(int r, int g, int b) { return ColorFromRGBA(r, g, b, 255); }  // 0 to 255 each
  static constexpr Colour ColorFromRGBA(int r, int g, int b, int a) {
    return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
  }
  // h is in degrees, in [0, 360); the other values are from 0 to 1.
  static Colour ColorFromHSV(float h, float s, float v, float a);
  static Colour QuickLerpColor(const Colour& one, const Colour& two, float t);

  // ---- interpolation; t is clamped to 0..1 ----
  static float QuickLerp(float one, float two, float t);
  static Vector3 QuickLerp2(Vector2 one, Vector2 two, float t);  // z is 0
  static Vector3 QuickLerp3(Vector3 one, Vector3 two, float t);
  static void RefClamp01(float& number) { number = clamp01(number); }
  static float Square(float n) { return n * n; }

  // The nearest multiple of `roundto`; halfway goes to the even one. A `roundto` of 0 changes nothing.
  static double RoundToNearest(double passednumber, double roundto);
  static float RoundToNearest(float passednumber, float roundto);

  // ---- geometry ----
  // The angle in radians between a direction and straight down, or `up`: 0 to pi, or pi to 2 pi where x is negative.
  static float GetBearing(Vector3 dir);
  static float GetBearing(Vector3 dir, Vector3 up);
  // From the centre to the edge of an ellipse with these half axes, `angle` radians from the x axis.
  static float FindEllipseRadius(float width, float height, float angle);

  // Projects points or a circle onto an axis and gives the interval they cover.
  static void Project(std::span<const Vector2> points, Vector2 axis, float& min, float& max);
  static void Project(Vector2 circleOrigin, float circleRadius, Vector2 axis, float& min, float& max);
  // Whether two convex outlines overlap. Close an outline by repeating its first point at the end. An outline that
  // repeats a point anywhere else overlaps nothing.
  static bool SeperatingAxisHitTest(std::span<const Vector2> outline1, std::span<const Vector2> outline2);
  // The same for an outline and a circle. `collisionNormal` is the vector that separates them.
  static bool SeperatingAxisHitTest(std::span<const Vector2> outline1, Vector2 circleOrigin, float circleRadius,
                                    Vector2& collisionNormal);

  // ---- easing ----
  enum class EasingType { Step, Linear, Sine, Quadratic, Cubic, Quartic, Quintic };

  // Easing curves over a step from 0 to 1. The step is not clamped.
  struct Easing {
    static float EaseIn(double linearStep, EasingType type);
    static float EaseOut(double linearStep, EasingType type);
    static float EaseInOut(double linearStep, EasingType type) { return EaseInOut(linearStep, type, type); }
    static float EaseInOut(double linearStep, EasingType easeInType, EasingType easeOutType);
    // Blends from linear (acceleration 0) to the full ease-in (1) or ease-out curve (-1).
    static float Ease(double linearStep, float acceleration, EasingType type);
  };

  struct MathHelper {
    static constexpr float Pi = 3.1415927f;
    static constexpr float HalfPi = 1.5707964f;
    static float Lerp(double from, double to, double step) { return float((to - from) * step + from); }
  };
};
