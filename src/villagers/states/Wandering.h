#pragma once
#include <optional>

#include "engine/base/Maths.h"
#include "presentation/characters/AnimationMappings.h"

class AICharacter;

// Helpers that idle villagers and animals share.

// Picks idle animations: mostly plain standing, and now and then a special one.
class IdleLoop {
 public:
  void Begin();
  AnimationMappings::AnimationID Next();  // call each time the last animation ends

 private:
  int m_IdleLoopCounter = 0;
};

// Picks the ground below a random point of the screen; empty when that ground is under water or close to it.
std::optional<Vector3> pickVisiblePoint();

// For developers: a click while the space key is held sends the character to the pointer. Returns whether it does.
bool followPointer(AICharacter& character);
