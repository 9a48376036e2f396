#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/objects/ComponentTypes.h"
#include "presentation/characters/AnimationMappings.h"

class AnimationClip;
class AnimationClips;

// Plays the game's movements on a model with bones: it knows which of the model's clips stands for which of them.
class SkinnedCharacterAnimation : public Component {
 public:
  struct AnimationRemap {
    AnimationMappings::AnimationID m_RemapID = AnimationMappings::Invalid;
    std::shared_ptr<const AnimationClip> m_SkinnedAnimationClip;
    float m_SyncSpeed = 1;  // on every speed that is set while it plays
    bool m_ShouldHideProps = true;
  };

  SkinnedCharacterAnimation() = default;
  explicit SkinnedCharacterAnimation(std::vector<AnimationRemap> remaps) : m_Remaps(std::move(remaps)) {}

  // clips=Clips/FemaleA: every clip there that is called like a movement stands for it. One that travels is told in
  // units a second, so that its feet stay on the ground at every speed; one that shows a tool leaves it in the hand.
  void ReadSource(const SourceLine& line);
  void OnCreate() override;
  void OnStep() override;

  // Nothing for a name that the model doesn't know, and while that very clip plays. Without leave to interrupt, not
  // before the current one has ended.
  void PlayAnimation(std::string_view name, bool allowInterruption);
  bool IsAnimationFinished() const;
  bool HasAnimation(std::string_view name) const;
  const AnimationRemap* GetCurrentRemap() const { return m_CurrentRemap; }  // null when there is none

  // Of the clip that plays, 0 to 100. The next one starts with its own.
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
