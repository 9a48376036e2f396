#pragma once
#include <string>
#include <utility>
#include <vector>

#include "Screen.h"

// Converts tweens, as sources describe animations, to the linear keyframes that the game plays. A keyframe holds the
// full pose of an entity, so easing and all unanimated values are baked in here.
namespace screens {

enum class Ease {
  Out,     // starts fast and slows down
  In,      // starts slowly and speeds up
  InOut,   // slow at both ends
  Linear,  // constant speed
};

// The animation of one value of an entity, such as "Box scale 0 .8 6 1.05 9 1".
struct Tween {
  std::string target, channel;                  // x y scale sx sy turn (degrees) alpha
  std::vector<std::pair<float, float>> points;  // frames and values, sorted by frame
  Ease ease = Ease::Out;
};

// Returns true for the name of a value that a tween can animate.
bool isChannel(const std::string& name);

// Returns the value at a frame. Before its first and after its last point, a tween keeps that value.
float valueAt(const Tween& tween, float frame);

// Bakes all tweens of one entity over its rest pose, with as few keys as the curves allow.
Track bakeTrack(const Entity& rest, const std::vector<Tween>& tweens, float length);

}  // namespace screens
