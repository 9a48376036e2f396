#pragma once
#include <string>

#include "presentation/effects/BillboadManager.h"

// Shows a billboard at its object's place: once, for ever, or again and again after random pauses. The object's scale
// is the size of the picture.
class BillboardObject : public Component {
 public:
  static void Describe(ComponentFields<BillboardObject>& fields);
  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;

  bool m_CameraFacing = true;
  float m_CameraFacingYDirScale = 1;  // how far it leans back for that; 0: it stays upright
  std::string m_Texture;
  float m_SequenceLengthSeconds = 1;  // in which its frames play
  int m_NumFramesX = 1, m_NumFramesY = 1;
  bool m_LoopingEffect = false;
  bool m_Respawn = true;
  float m_RespawnMinDelay = .5f, m_RespawnMaxDelay = 1;  // seconds
  bool m_ApplyVelocity = false;                          // else it follows the object
  Vector3 m_Velocity{0};                                 // units a second
  bool m_AutoResize = false;                             // the object's scale counts all the time, as half the size

 protected:
  void Spawn();

  BillboadManager::BillboardPtr m_Billboard;  // the last one
  float m_SpawnTimer = 0;
  bool m_WaitingToSpawn = true;
};
