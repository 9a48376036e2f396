#pragma once
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// The colours of a particle over its lifetime, at even intervals.
class Kiv2dParticleGradient {
 public:
  Colour GetCurrentColour(float timeRatio) const;  // white when there are no colours
  std::vector<Colour> m_ColourFrames;
};

// The settings of an emitter in a definition file. Angles are in degrees and times in seconds, sizes are half the width
// and height of a particle, and y grows down.
struct Kiv2dParticleSettings {
  enum EmitterShape { POINT, RADIUS, DONUT, BOX, BOX_OUTLINE };

  bool m_UVAnimationEnabled = false;               // the texture is a grid of frames
  bool m_UVAnimationSpreadFramesOverLife = false;  // otherwise it runs at a fixed rate
  int m_UVAnimationNumFramesX = 1, m_UVAnimationNumFramesY = 1;
  float m_UVAnimationFrameRate = 15;
  float m_EulerRotationMin = 0, m_EulerRotationMax = 0;
  float m_EulerRotationSpeedMin = 0, m_EulerRotationSpeedMax = 0;
  float m_EulerRotationAccelerationMin = 90, m_EulerRotationAccelerationMax = 90;
  Vector2 m_AccelerationMin{0}, m_AccelerationMax{0};
  bool m_EmissionEnabled = true;
  Vector2 m_Position{0};
  EmitterShape m_EmitterShape = RADIUS;
  float m_EmitterRadius = 50;
  Vector2 m_EmitterBoxTL{-100}, m_EmitterBoxBR{100};
  float m_EmissionRate = 10;  // particles per second
  int m_MaxParticles = 300;
  float m_MinStartDirX = 1, m_MaxStartDirX = 1, m_MinStartDirY = -1, m_MaxStartDirY = -1;
  float m_MinStartSpeed = 100, m_MaxStartSpeed = 200, m_MaxSpeed = 1000;
  float m_MaxEulerRotationSpeed = 90;
  Vector2 m_Gravity{0, 200};
  Vector2 m_MinStartSize{10}, m_MaxStartSize{50}, m_MinEndSize{50}, m_MaxEndSize{100};
  bool m_EndSizeDifferentToStartSize = true;
  float m_MinParticleLifeTime = 2, m_MaxParticleLifeTime = 3;
  bool m_WorldSpaceParticles = true;  // they stay behind when the emitter moves
  bool m_LoopingEmitter = true;
  float m_EmitterLifeTime = 10, m_EmitterStartDelay = 0;  // after a trigger, seconds
  std::string m_TexturePath;
  bool m_useRawTexturePath = true;  // the path names a file, not an image on a texture page
  Kiv2dParticleGradient m_Gradient;
};
