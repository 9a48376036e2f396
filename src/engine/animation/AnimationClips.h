#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/objects/SceneObject.h"

// Plays named clips on its object's bones, one at a time. Bones are descendant objects found by name, so props can be
// attached to them. Code that moves a bone, or hides it with a zero scale, must do so in OnLateStep, which for ordinary
// components runs after the clip has set the pose.
class AnimationClips : public Component {
 public:
  void ReadSource(const SourceLine& line);  // clips=Clips/FemaleA play=idle
  void OnLateStep() override;
  int GetLateStepOrder() const override { return eLateOrderRest - 10; }

  // Names belong to this component; the clips themselves are shared.
  void AddClip(std::shared_ptr<const AnimationClip> clip, const std::string& name);
  bool HasClip(std::string_view name) const { return m_states.find(name) != m_states.end(); }
  const AnimationClip* GetClip(std::string_view name) const;  // null for an unknown name

  // Stops any other clip and cross-fades into this one. A clip that is already playing restarts.
  bool Play(std::string_view name);
  void Stop();  // keeps the current pose
  // False as soon as a clip without a loop has ended.
  bool IsPlaying() const { return !m_playing.empty(); }
  bool IsPlaying(std::string_view name) const { return IsPlaying() && m_playing == name; }
  const std::string& GetPlaying() const { return m_playing; }

  void SetSpeed(std::string_view name, float speed);  // each clip has its own speed
  float GetSpeed(std::string_view name) const;
  void SetLooping(std::string_view name, bool looping);
  float GetTime() const { return m_time; }  // seconds into the clip that plays
  void SetTime(float seconds) { m_time = seconds; }

 private:
  struct State {
    std::shared_ptr<const AnimationClip> clip;
    float speed = 1;
    bool looping = true;
  };
  struct Bone {
    Ref<SceneObject> object;
    Vector3 restPosition;
    bool isPropBone;
    bool isMoved;          // by a clip, or on its way back to rest
    Vector3 fromPosition;  // the position at which the previous clip left it
    Quaternion fromRotation;
    // The bone's index in the current clip, or -1, and whether that clip shows it.
    int track = -1;
    bool isShown = false;
  };
  void FindBones(SceneObject& object);
  void BeginClip(const AnimationClip& clip);
  void Advance(const State& state);
  void Pose(const AnimationClip& clip);

  struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  std::unordered_map<std::string, State, TextHash, std::equal_to<>> m_states;
  std::string m_playing;
  float m_time = 0;
  float m_fadeTime = 0;  // seconds since the clip began, during the cross-fade
  std::vector<Bone> m_bones;
  bool m_hasBegun = false;  // whether the bones have been matched to the current clip
};
