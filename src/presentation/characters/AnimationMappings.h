#pragma once
#include <string_view>

// The ids and names of all character animations.
class AnimationMappings {
 public:
  enum AnimationID {
    Celebrate = 0,
    Walk = 1,
    Run = 2,
    Idle = 3,
    Idle_Special = 4,
    Idle_Special2 = 5,
    Interact = 6,
    Carry_Water = 7,
    Carry_Wood = 8,
    Carry_Box = 9,
    IdleWith_Water = 10,
    IdleWith_Wood = 11,
    IdleWith_Box = 12,
    Interact_WithAxe = 13,
    Interact_WithHammer = 14,
    RowingBoat_Left = 15,
    RowingBoat_Right = 16,
    Interact_WithScythe = 17,
    Interact_WithSpade = 18,
    Interact_Build = 19,
    Interact_Build2 = 20,
    Interact_WithBucket = 21,
    Fishing_Cast = 22,
    Fishing_Idle = 23,
    Interact_Scavenge = 24,
    Invalid = 25
  };

  // The name that clips and mesh sequences carry; "" for Invalid.
  static const char* GetAnimationName(AnimationID id);
  static AnimationID FindAnimation(std::string_view name);  // Invalid for an unknown name

  // The idle and walk animations for carrying a resource; "" means empty-handed.
  static AnimationID GetIdleAnimationForResource(std::string_view resource);
  static AnimationID GetWalkAnimationForResource(std::string_view resource);
};
