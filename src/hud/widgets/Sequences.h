#pragma once
#include <string_view>

#include "Kiv/SVG/animation/SVGSubAnimationPlayer.h"

// The common ways to play a sequence on one of a layer's sub-animation players, at normal speed.

inline void playOnce(SVGSubAnimationPlayer& player, std::string_view sequence) {
  player.PlaySequence(sequence, 0, 1, false, 0);
}

inline void queueOnce(SVGSubAnimationPlayer& player, std::string_view sequence, float delay = 0) {
  player.QueueSequence(sequence, 0, 1, false, delay);
}

// Repeats the sequence until another one is played or StopLooping is called.
inline void playLooping(SVGSubAnimationPlayer& player, std::string_view sequence) {
  player.PlaySequence(sequence, -1, 1, false, 0);
}

inline void queueLooping(SVGSubAnimationPlayer& player, std::string_view sequence) {
  player.QueueSequence(sequence, -1, 1, false, 0);
}

// Applies the sequence's last pose at once. Entering a page stops every player in the middle of its sequence, so a
// layer uses this to finish the movement.
inline void jumpToEnd(SVGSubAnimationPlayer& player, std::string_view sequence) {
  playOnce(player, sequence);
  player.Animate(0);  // only starts it; a long step would not reach the end, since the player limits its steps
  player.SetNormalizedAnimFrame(1);
  player.UpdateHierarchy();
  player.Stop();
}

inline bool isPlaying(const SVGSubAnimationPlayer& player, std::string_view sequence) {
  return !player.Finished() && player.GetCurrentSequence() && player.GetCurrentSequence()->GetName() == sequence;
}
