#pragma once
#include <string>

#include "presentation/effects/BillboadManager.h"

// Shows a billboard at its object's position: once, looping, or repeatedly after random pauses. The object's scale is
// the billboard's size.
class BillboardObject : public Component {
 public:
  static void Describe(ComponentFields<BillboardObject>& fields);
  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;

  bool m_CameraFacing = true;
  float m_CameraFacingYDirScale = 1;  // how far it tilts to face the camera; 0: upright
  std::string m_Texture;
  float m_SequenceLengthSeconds = 1;  // duration of the flipbook
  int m_NumFramesX = 1, m_NumFramesY = 1;
  bool m_LoopingEffect = false;
  bool m_Respawn = true;
  float m_RespawnMinDelay = .5f, m_RespawnMaxDelay = 1;  // seconds
  bool m_ApplyVelocity = false;                          // else it follows the object
  Vector3 m_Velocity{0};                                 // units per second
  bool m_AutoResize = false;                             // tracks the object's scale, as the half size

 protected:
  void Spawn();

  BillboadManager::BillboardPtr m_Billboard;  // the most recently spawned
  float m_SpawnTimer = 0;
  bool m_WaitingToSpawn = true;
};
