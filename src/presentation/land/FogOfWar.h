#pragma once
#include <vector>

#include "engine/ground/Colliders.h"

class Renderer;

// Clouds over a part of the island that the player has not reached yet. They drift, block taps while they are thick
// enough, and clear away once the player's level is high enough. Its object has the name of the closed land that it
// covers.
class FogOfWar : public Component {
 public:
  static void Describe(ComponentFields<FogOfWar>& fields);

  int m_UnlockXPLevel = 5;  // hidden from this level on
  int m_MinXPLevel = 0;     // hidden below this level too
  float m_ScrollSpeed = .05f;
  // Hides all of it quickly, for the flight over the island that opens the game.
  static bool s_TutorialHideFog;

  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;

  float GetOpacity() const { return m_Interp; }
  static Vector2 GetDrift() { return m_offset; }  // of the texture, shared by all
  static const std::vector<FogOfWar*>& GetAll();
  // Whether a position is still under fog at this player level.
  static bool IsClosed(float x, float z, int level);

 private:
  void Fade(bool isWanted, float rate);
  void Show(bool isWanted);
  void Drift();

  static Vector2 m_offset;
  float m_Interp = 1;  // opacity
  Vector2 m_ScrollDir{0};
  Ref<Renderer> m_Renderer;
  Ref<Collider> m_Collider;
};
