#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/objects/ComponentTypes.h"

class AnimationClip;

// Plays named clips on the bones of its object. Bones are child objects by name, so that things can hang on them and a bone's
// scale may be set to zero; the model's renderer takes their places each frame.
class AnimationClips : public Component {
 public:
  void ReadSource(const SourceLine& line);  // clips=Clips/FemaleA
  void OnCreate() override;
  void OnLateStep() override;

  // Names belong to this component; the clips themselves are shared.
  void AddClip(std::shared_ptr<const AnimationClip> clip, const std::string& name);
  bool HasClip(std::string_view name) const;
  // Stops all others. A clip that already plays starts again from its beginning.
  bool Play(std::string_view name);
  void Stop();
  // A clip that does not loop and has ended counts as not playing at once.
  bool IsPlaying() const;
  bool IsPlaying(std::string_view name) const;
  const std::string& GetPlaying() const;

  void SetSpeed(std::string_view name, float speed);  // kept for each clip
  float GetSpeed(std::string_view name) const;
  void SetLooping(std::string_view name, bool looping);
  float GetTime() const;  // seconds into the clip that plays
  void SetTime(float seconds);

 private:
  struct State {
    std::shared_ptr<const AnimationClip> clip;
    float speed = 1;
    bool looping = true;
  };
  std::unordered_map<std::string, State> m_states;
  std::string m_playing;
  float m_time = 0;
  std::vector<Ref<SceneObject>> m_bones;
};
