#pragma once
#include <memory>
#include <string>
#include <vector>

class ModelMesh;

// Flipbook animation data with one whole mesh per frame. MeshSequencer plays it; characters with the same appearance
// share it.

// One of the meshes that are animated together.
struct MeshSequenceLayer {
  std::string m_Name, m_MeshPath;
  int m_NumFrames = 0;                                     // as declared in the description
  std::vector<std::shared_ptr<const ModelMesh>> m_Frames;  // null where a mesh is missing
};

struct MeshSequenceAnimation {
  std::string m_Name;
  std::vector<std::unique_ptr<MeshSequenceLayer>> m_MeshSequenceLayers;  // some may be null
  float m_FPS = 15;
  bool m_LoopAnim = true;
  bool m_RandomStart = false;
  bool m_RandomReplay = false;                                   // plays again a while after its end
  float m_RandomReplayMinDelay = 0, m_RandomReplayMaxDelay = 1;  // seconds
};

// All animations of a model.
class MeshSequenceAnimationSet {
 public:
  std::vector<std::unique_ptr<MeshSequenceAnimation>> m_Animations;  // null where the description was incomplete

  int Length() const { return int(m_Animations.size()); }
  const MeshSequenceAnimation* operator[](int i) const {
    return i >= 0 && i < Length() ? m_Animations[size_t(i)].get() : nullptr;
  }
};
