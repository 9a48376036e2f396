/*
 * Translates between animation ids and the names under which clips are stored, and picks the idle
 * or walk pose that fits a carried resource. The name table is indexed by id, so its order must
 * match the enum.
 */
#include "presentation/characters/AnimationMappings.h"

#include <iterator>

#include "core/framework/config/GameConfig.h"

// The names are case-sensitive.
static constexpr const char* s_AnimationNames[] = {"celebrate",
                                                   "walk",
                                                   "Run",
                                                   "idle",
                                                   "idle_special",
                                                   "idle_special2",
                                                   "interact",
                                                   "Carry_Water",
                                                   "Carry_Wood",
                                                   "Carry_Box",
                                                   "IdleWith_Water",
                                                   "IdleWith_Wood",
                                                   "IdleWith_Box",
                                                   "Interact_WithAxe",
                                                   "Interact_WithHammer",
                                                   "RowingBoat_Left",
                                                   "RowingBoat_Right",
                                                   "Interact_WithScythe",
                                                   "Interact_WithSpade",
                                                   "Interact_Build",
                                                   "Interact_Build2",
                                                   "Interact_WithBucket",
                                                   "Fishing_Cast",
                                                   "Fishing_Idle",
                                                   "Interact_Scavenge"};
// Stops the build when an id is added without a name or the reverse. It compares counts only, so
// two swapped names would pass.
static_assert(std::size(s_AnimationNames) == AnimationMappings::Invalid);

const char* AnimationMappings::GetAnimationName(AnimationID id) {
  // Ids outside the table, Invalid among them, give an empty name instead of reading past its end.
  return id >= 0 && id < Invalid ? s_AnimationNames[id] : "";
}

AnimationMappings::AnimationID AnimationMappings::FindAnimation(std::string_view name) {
  int id = 0;
  while (id < Invalid && s_AnimationNames[id] != name) id++;
  // An unsuccessful search ends with id equal to Invalid, so the cast needs no special case: "Run"
  // gives 2, while "run" runs through to 25.
  return AnimationID(id);
}

AnimationMappings::AnimationID AnimationMappings::GetIdleAnimationForResource(std::string_view resource) {
  // Tested first, since an empty name would otherwise fall through to the box pose.
  if (resource.empty()) return Idle;
  if (resource == GameConfig::RESOURCE_ID_WATER) return IdleWith_Water;
  // Any resource other than water and wood is carried as a box.
  return resource == "Wood" ? IdleWith_Wood : IdleWith_Box;
}

// Must tell resources apart just as the idle version does, or a character would swap its load when
// it stops.
AnimationMappings::AnimationID AnimationMappings::GetWalkAnimationForResource(std::string_view resource) {
  if (resource.empty()) return Walk;
  if (resource == GameConfig::RESOURCE_ID_WATER) return Carry_Water;
  return resource == "Wood" ? Carry_Wood : Carry_Box;
}
