#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

class Material;
class MeshSequenceAnimationSet;
class ModelRenderer;
class ObjectTemplate;
struct MeshSequenceAnimation;
struct MeshSequenceLayer;

// Plays flipbook mesh animations. Each layer has a child object that shows the current frame's mesh.
class MeshSequencer : public Component {
 public:
  // prefab=MeshRendererPrefab material=Characters/Rabbit materials=Characters/Fur,Characters/Hat
  // These give the layers' template, their default material, and per-layer overrides.
  void ReadSource(const SourceLine& line);
  void OnStart() override;
  void OnStep() override;

  // Stops playback; the sequencer then counts as finished.
  void SetAnimationSet(std::shared_ptr<const MeshSequenceAnimationSet> set);

  // The current animation restarts only if `restart` is set. Unknown animations are ignored.
  void PlayAnimation(int index, bool restart);
  void PlayAnimation(std::string_view anim, bool restart);
  void SetAnimationByIndex(int index) { PlayAnimation(index, true); }
  bool HasAnimation(std::string_view anim) const { return FindAnimation(anim) >= 0; }
  bool IsAnimationFinished() const { return m_AnimationFinished; }
  std::string GetCurrentAnimation() const;  // "" without one
  int GetCurrentAnimationIndex() const { return m_CurrentAnimationIndex; }
  int GetCurrentAnimationFrame() const;  // counted from the start, across loops

  // Scales the total elapsed time, so a change makes the animation jump.
  void SetSpeedModifier(float modifier) { m_SpeedModifier = modifier; }
  float GetSpeedModifier() const { return m_SpeedModifier; }

  void SetMaterial(std::shared_ptr<Material> material);
  void RefreshMaterials();

 private:
  int FindAnimation(std::string_view anim) const;  // -1 for an unknown name
  void LoadLayerTemplate();
  void FitLayers(size_t count);
  void UpdateAnimation();
  void ReplayAtRandom();
  const MeshSequenceLayer* GetLayer(size_t i) const;

  std::shared_ptr<const MeshSequenceAnimationSet> m_AnimationSet;
  std::shared_ptr<const ObjectTemplate> m_MeshRendererPrefab;
  float m_FrameCounter = 0;  // seconds
  int m_CurrentAnimationIndex = -1;
  const MeshSequenceAnimation* m_CurrentAnimation = nullptr;  // points into the set
  std::vector<Ref<SceneObject>> m_RenderLayers;
  std::vector<Ref<ModelRenderer>> m_MeshFilterLayers;
  std::shared_ptr<Material> m_Material;
  std::vector<std::shared_ptr<Material>> m_Materials;
  bool m_AnimationFinished = false;
  float m_SpeedModifier = 1;
  float m_RandomReplayTimer = 0;  // seconds
};
