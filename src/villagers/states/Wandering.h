#pragma once
#include <optional>

#include "engine/base/Maths.h"
#include "presentation/characters/AnimationMappings.h"

class AICharacter;

// What villagers and animals with nothing to do have in common.

// Picks idle animations: mostly standing still, with an occasional gesture.
class IdleLoop {
 public:
  void Begin();
  AnimationMappings::AnimationID Next();  // call each time the last animation ends

 private:
  int m_IdleLoopCounter = 0;
};

// Picks a random visible point on dry ground; empty when the picked point is too low.
std::optional<Vector3> pickPlaceInView();

// For developers: a click with the space key held calls the character there. True when it follows.
bool followPointer(AICharacter& character);
