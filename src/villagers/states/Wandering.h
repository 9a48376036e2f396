#pragma once
#include <optional>

#include "engine/base/Maths.h"
#include "presentation/characters/AnimationMappings.h"

class AICharacter;

// What villagers and animals with nothing to do have in common.

// Mostly they stand still, and now and then they show what they are like.
class IdleLoop {
 public:
  void Begin();
  AnimationMappings::AnimationID Next();  // each time the last movement is over

 private:
  int m_IdleLoopCounter = 0;
};

// Dry ground somewhere on the screen; nothing when the pick is too low.
std::optional<Vector3> pickPlaceInView();

// For developers: a click with the space key held calls the character there. True when it follows.
bool followPointer(AICharacter& character);
