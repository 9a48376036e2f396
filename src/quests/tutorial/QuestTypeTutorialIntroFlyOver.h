#pragma once
#include "quests/tutorial/QuestTypeTutorialOpening.h"

// The opening with a camera flight from the sea across the island to the camp site, without the fog.
class QuestTypeTutorialIntroFlyOver : public QuestTypeTutorialOpening {
 public:
  struct CameraKeyFrame {
    Vector3 m_Position, m_Rotation;  // Euler angles in degrees
  };

  QuestTypeTutorialIntroFlyOver() : QuestTypeTutorialOpening(.5f) {}

 private:
  void ProcessCamera() override;
  void PlaceVillagers() override;
  void BringToRocks(AICharacter& villager, Vector3 position) override;
  bool HandOverCamera() override;

  void ResetCamera();
  void HandleDeveloperKeys();
  void ProcessCameraFlyOver();
  void EndFlight();

  int m_KeyFrame = 0;  // the one that the camera passed last
  bool m_CameraPathEnabled = false;
  bool m_FollowEnable = false;  // the flight is over
  float m_CameraSpeed = 0;      // units a second
  Vector3 m_CameraMovementDirection{0};
  float m_HandOverTimer = 0;  // seconds that the camera still gets to reach the camp after a flight that was cut short
};
