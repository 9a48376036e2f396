#pragma once
#include <string_view>

#include "Kiv/SVG/animation/Animator.h"

class SVGAnimationResource;
class SVGEntity;
class SVGGroup;
class SVGHierarchy;

// Plays one sequence at a time on the entities of a scene. Binding marks the entities with the number under which their
// track is found; the marks stay in the scene and are shared by all who play on it.
class SVGAnimationPlayer {
 public:
  SVGAnimationPlayer() = default;
  explicit SVGAnimationPlayer(SVGAnimationResource* resource) { SetAnimationResource(resource); }

  // Chooses the first sequence.
  void SetAnimationResource(SVGAnimationResource* resource);
  SVGAnimationResource* GetAnimationResource() const { return m_Animation; }

  bool SetSequence(const SVGAnimation* animation);  // null chooses none
  // False, and nothing changes, for a sequence that there is not.
  bool SetSequence(std::string_view name);
  bool SetSequence(int index);
  bool PlaySequence(std::string_view name);
  bool PlaySequence(int index);
  // Null plays nothing and stops nothing; it only chooses a sequence without a name, if there is one.
  bool PlaySequence(const SVGAnimation* animation);
  const SVGAnimation* GetCurrentSequence() const { return m_Controller.GetAnimation(); }

  void Play();   // from the start; rounds go on being counted until Looping is called
  void Hold();   // goes on from here
  void Stop();   // stays as it is
  void Reset();  // back to the start, at rest
  void SetDirty() { m_Dirty = true; }
  bool IsPlaying() const { return m_Playing; }
  // Nobody has to wait for it any longer: also while it goes round and when it has no length.
  bool IsComplete() const;

  // On until it is switched off; to be called after Play.
  void Looping(bool looping);
  bool Looping() const { return m_Looping; }
  bool Looped() const { return LoopCount() != 0; }
  int LoopCount() const { return m_Controller.GetLoopCount(); }
  float GetSequenceTime() const { return m_Controller.GetTime(); }
  float GetSequenceLength() const { return m_Controller.GetLength(); }
  void SetSequenceTime(float time);
  void SetPlayRate(float rate) { m_PlayRate = rate; }  // below 0 it runs backwards
  float GetPlayRate() const { return m_PlayRate; }
  void SetQuantized(bool quantized) { m_Controller.SetQuantized(quantized); }
  bool GetQuantized() const { return m_Controller.GetQuantized(); }

  // What the poses are written to, without binding it.
  void SetHierarchy(SVGGroup* hierarchy) { m_Hierarchy = hierarchy; }
  void BindToHierarchy(SVGHierarchy* hierarchy);
  // Binds within one group, by names or simply in their order. A single track that fits nothing moves the whole group.
  void BindToGroup(SVGGroup* group, bool ignoreNames);
  void UnBind();
  static void UnBind(SVGEntity* entity);  // with all below it and all behind it

  void Animate(float delta);
  void UpdateHierarchy();  // writes the poses, if anything changed

 private:
  void BindByTrackNames(SVGHierarchy& hierarchy);
  void Apply(SVGEntity& entity);
  void ApplyBelow(SVGEntity& entity);

  SVGAnimationResource* m_Animation = nullptr;
  Animator m_Controller{1};
  SVGGroup* m_Hierarchy = nullptr;
  bool m_Playing = false, m_Looping = true, m_Complete = true, m_Dirty = true;
  float m_PlayRate = 1;
};
