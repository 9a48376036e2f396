#pragma once
#include <string_view>

#include "Kiv/SVG/animation/Animator.h"

class SVGAnimationResource;
class SVGEntity;
class SVGGroup;
class SVGHierarchy;

// Plays one sequence at a time on the entities of a scene. Binding gives each entity an id by which its track is found;
// the ids stay in the scene and are shared by all its players.
class SVGAnimationPlayer {
 public:
  SVGAnimationPlayer() = default;
  explicit SVGAnimationPlayer(SVGAnimationResource* resource) { SetAnimationResource(resource); }

  // Selects the first sequence.
  void SetAnimationResource(SVGAnimationResource* resource);
  SVGAnimationResource* GetAnimationResource() const { return m_Animation; }

  bool SetSequence(const SVGAnimation* animation);  // null selects none
  // Returns false and changes nothing for an unknown sequence.
  bool SetSequence(std::string_view name);
  bool SetSequence(int index);
  bool PlaySequence(std::string_view name);
  bool PlaySequence(int index);
  // Returns false for null, which only selects a sequence without a name, if there is one.
  bool PlaySequence(const SVGAnimation* animation);
  const SVGAnimation* GetCurrentSequence() const { return m_Controller.GetAnimation(); }

  void Play();   // plays from the start; the loop count is kept until Looping is called
  void Hold();   // continues from the current time
  void Stop();   // keeps the current pose
  void Reset();  // rewinds and stops
  void SetDirty() { m_Dirty = true; }
  bool IsPlaying() const { return m_Playing; }
  // True when playback has ended, and also while the sequence loops or when it has no length.
  bool IsComplete() const;

  // Looping stays on until it is switched off. Call this after Play.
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

  // Sets the hierarchy that receives the poses, without binding it.
  void SetHierarchy(SVGGroup* hierarchy) { m_Hierarchy = hierarchy; }
  void BindToHierarchy(SVGHierarchy* hierarchy);
  // Binds the entities of one group, by name or just in order. A single track without a match animates the whole group.
  void BindToGroup(SVGGroup* group, bool ignoreNames);
  void UnBind();
  static void UnBind(SVGEntity* entity);  // also unbinds its descendants and later siblings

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
