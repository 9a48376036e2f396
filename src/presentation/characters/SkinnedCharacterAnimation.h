#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "presentation/characters/AnimationMappings.h"

class AnimationClip;
class AnimationClips;

// Plays the game's animations on a skinned model by mapping them to the model's clips.
class SkinnedCharacterAnimation : public Component {
 public:
  struct AnimationRemap {
    AnimationMappings::AnimationID m_RemapID = AnimationMappings::Invalid;
    std::shared_ptr<const AnimationClip> m_SkinnedAnimationClip;
    float m_SyncSpeed = 1;  // multiplies any speed set while it plays
    bool m_ShouldHideProps = true;
  };

  SkinnedCharacterAnimation() = default;
  explicit SkinnedCharacterAnimation(std::vector<AnimationRemap> remaps) : m_Remaps(std::move(remaps)) {}

  // Example: clips=Clips/FemaleA maps each clip to the animation of the same name. Locomotion clips take their speed in
  // units per second, so that feet do not slide. Clips that use a tool keep it visible.
  void ReadSource(const SourceLine& line);
  void OnCreate() override;
  void OnStep() override;

  // Does nothing for an unknown name or if that clip is already playing. Without `allowInterruption` it also does
  // nothing until the current clip has ended.
  void PlayAnimation(std::string_view name, bool allowInterruption);
  bool IsAnimationFinished() const;
  bool HasAnimation(std::string_view name) const;
  const AnimationRemap* GetCurrentRemap() const { return m_CurrentRemap; }  // null when there is none

  // Sets the current clip's speed, 0 to 100. The next clip starts at its own speed.
  void SetSpeedModifier(float speed);
  float GetSpeedModifier() const;  // with the clip's own factor

 private:
  void SetCurrentClip(std::string_view name);
  float GetSyncSpeed() const;  // of the clip that plays

  std::vector<AnimationRemap> m_Remaps;
  Ref<AnimationClips> m_Animation;
  std::string m_CurrentClipName;
  const AnimationRemap* m_CurrentRemap = nullptr;
  std::unordered_map<std::string, const AnimationRemap*> m_RemapsByID;
};
