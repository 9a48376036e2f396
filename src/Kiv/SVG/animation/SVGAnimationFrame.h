#pragma once
#include "engine/base/Maths.h"

// The pose of an entity at one moment of an animation. Scenes are 2D, so a third coordinate is accepted and ignored.
struct SVGAnimationFrame {
  void SetIdentity() { *this = {.m_Scale = Vector2(1), .m_Colour = {1, 1, 1, 1}}; }
  void SetPosition(float x, float y, float /*z*/ = 0) { m_Position = {x, y}; }
  void SetAnchor(float x, float y, float /*z*/ = 0) { m_Anchor = {x, y}; }
  void SetScale(float x, float y, float /*z*/ = 1) { m_Scale = {x, y}; }
  void SetRotation(float radians) { m_Rotation = radians; }
  void SetColour(const Colour& colour) { m_Colour = {colour.r, colour.g, colour.b, m_Colour.a}; }
  void SetOpacity(float opacity) { m_Colour.a = opacity; }

  Vector2 m_Position{0}, m_Anchor{0};  // the anchor moves the content of a group
  Vector2 m_Scale{0};
  float m_Rotation = 0;         // radians
  Colour m_Colour{0, 0, 0, 0};  // only its opacity is played
};
