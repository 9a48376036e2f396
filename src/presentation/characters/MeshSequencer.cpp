/*
 * Plays flipbook animations by giving each render layer the mesh of the current frame. OnStep
 * advances a clock in seconds, and UpdateAnimation turns it into a frame number for each layer.
 * PlayAnimation first fits the child objects to the animation's layers, then sets materials and
 * meshes. The current animation is a plain pointer into the shared set, so it must be reset
 * whenever the set changes.
 */
#include "presentation/characters/MeshSequencer.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "core/framework/debug/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/SourceLines.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/characters/MeshSequence.h"

void MeshSequencer::ReadSource(const SourceLine& line) {
  if (const std::string* path = line.Find("prefab")) m_MeshRendererPrefab = Resources::LoadTemplate(*path);
  if (const std::string* path = line.Find("material")) m_Material = Resources::LoadMaterial(*path);
  std::istringstream paths(line.Get("materials"));
  // The position in this comma-separated list is the layer's index. Spaces around a comma remain
  // part of the path.
  for (std::string path; std::getline(paths, path, ',');) m_Materials.push_back(Resources::LoadMaterial(path));
}

void MeshSequencer::OnStart() { LoadLayerTemplate(); }

void MeshSequencer::OnStep() {
  m_FrameCounter += Clock::GetDelta();
  UpdateAnimation();
}

void MeshSequencer::LoadLayerTemplate() {
  // A prefab from the source line takes precedence. PlayAnimation calls this too, so playback can
  // begin before OnStart.
  if (m_MeshRendererPrefab) return;
  m_MeshRendererPrefab = Resources::LoadTemplate("MeshRendererPrefab");
  if (!m_MeshRendererPrefab)
    Kiv::Debug::LogError(
        "There must be a prefab called MeshRendererPrefab utilising a meshFilter in a Resourced folder");
}

// ---- choosing the animation ----

void MeshSequencer::SetAnimationSet(std::shared_ptr<const MeshSequenceAnimationSet> set) {
  m_AnimationSet = std::move(set);
  m_CurrentAnimationIndex = -1;
  // Releasing the old set may free the animation that this points to.
  m_CurrentAnimation = nullptr;
  m_AnimationFinished = true;
}

int MeshSequencer::FindAnimation(std::string_view anim) const {
  const int count = m_AnimationSet ? m_AnimationSet->Length() : 0;
  for (int i = 0; i < count; i++)
    if (const auto* animation = (*m_AnimationSet)[i]; animation && animation->m_Name == anim) return i;
  return -1;
}

void MeshSequencer::PlayAnimation(std::string_view anim, bool restart) {
  if (const int index = FindAnimation(anim); index >= 0) PlayAnimation(index, restart);
}

void MeshSequencer::PlayAnimation(int index, bool restart) {
  if (!m_AnimationSet || index < 0 || index >= m_AnimationSet->Length()) return;
  m_CurrentAnimationIndex = index;
  const MeshSequenceAnimation* animation = (*m_AnimationSet)[index];
  if (!animation) return;
  // Asking for the running animation without a restart leaves its clock alone, so repeated calls
  // do not make it stutter.
  if (animation != m_CurrentAnimation || restart) {
    m_AnimationFinished = false;
    const auto* first = animation->m_MeshSequenceLayers.empty() ? nullptr : animation->m_MeshSequenceLayers[0].get();
    // The random start is up to one second per frame, which covers every phase.
    m_FrameCounter = animation->m_RandomStart && first ? Random::Range(0.f, 1.f) * float(first->m_Frames.size()) : 0;
  }
  LoadLayerTemplate();
  // A restart needs no more than the new clock value: layers and materials already fit, and the
  // next step shows the mesh.
  if (animation == m_CurrentAnimation) return;
  m_CurrentAnimation = animation;
  FitLayers(animation->m_MeshSequenceLayers.size());
  RefreshMaterials();
  UpdateAnimation();
}

std::string MeshSequencer::GetCurrentAnimation() const { return m_CurrentAnimation ? m_CurrentAnimation->m_Name : ""; }

int MeshSequencer::GetCurrentAnimationFrame() const {
  // This count does not wrap in a loop: 2 seconds at 15 frames per second and normal speed give
  // 30, even if the loop has 20 frames and shows frame 10.
  return m_CurrentAnimation ? toInt(m_FrameCounter * m_CurrentAnimation->m_FPS * m_SpeedModifier) : 0;
}

// ---- render layers ----

void MeshSequencer::FitLayers(size_t count) {
  // Without a prefab no layer can be made, and the loop would not end.
  while (m_RenderLayers.size() < count && m_MeshRendererPrefab) {
    SceneObject& layer = Scenes::Instantiate(*m_MeshRendererPrefab, &GetObject());
    // An identity transform lines the layer's mesh up with this object.
    layer.SetLocalPosition(Vector3(0));
    layer.SetLocalRotation(identityRotation());
    layer.SetLocalScale(Vector3(1));
    layer.SetLayer(GetObject().GetLayer());
    m_RenderLayers.push_back(&layer);
    m_MeshFilterLayers.push_back(layer.GetComponent<ModelRenderer>());
  }
  while (m_RenderLayers.size() > count) {
    if (m_RenderLayers.front()) m_RenderLayers.front()->Destroy();
    // Both lists lose the same entry, because an index must mean the same layer in each.
    m_RenderLayers.erase(m_RenderLayers.begin());
    m_MeshFilterLayers.erase(m_MeshFilterLayers.begin());
  }
}

const MeshSequenceLayer* MeshSequencer::GetLayer(size_t i) const {
  const auto& layers = m_CurrentAnimation->m_MeshSequenceLayers;
  return i < layers.size() ? layers[i].get() : nullptr;
}

void MeshSequencer::SetMaterial(std::shared_ptr<Material> material) {
  m_Material = std::move(material);
  RefreshMaterials();
}

void MeshSequencer::RefreshMaterials() {
  if (!m_CurrentAnimation) return;
  for (size_t i = 0; i < m_MeshFilterLayers.size(); i++) {
    // Layers beyond the list share m_Material. If the chosen material is null, the renderer keeps
    // the one it has.
    const auto& material = i < m_Materials.size() ? m_Materials[i] : m_Material;
    if (material && m_MeshFilterLayers[i] && GetLayer(i)) m_MeshFilterLayers[i]->SetSharedMaterial(material);
  }
}

// ---- playback ----

void MeshSequencer::UpdateAnimation() {
  if (!m_CurrentAnimation) return;
  // The lower bound keeps a negative clock or speed from producing a negative mesh index.
  const float time = std::max(m_FrameCounter * m_CurrentAnimation->m_FPS * m_SpeedModifier, 0.f);  // in frames
  for (size_t i = 0; i < m_MeshFilterLayers.size(); i++) {
    const MeshSequenceLayer* layer = GetLayer(i);
    if (!layer) continue;
    const int length = int(layer->m_Frames.size());
    int frame = toInt(time);
    if (m_CurrentAnimation->m_LoopAnim) {
      // Frame time 32 in a loop of 30 meshes shows mesh 2. Layers wrap by their own length, so
      // unequal ones drift apart.
      frame = length > 0 ? toInt(std::fmod(time, float(length))) : 0;
    } else if (frame > length - 1) {
      // One layer past its end marks the whole animation as finished. With 10 meshes this happens
      // at frame 10, and mesh 9 stays on show.
      m_AnimationFinished = true;
      frame = length - 1;
    }
    // The length test also covers an empty layer, whose clamped frame would be -1.
    if (m_MeshFilterLayers[i]) m_MeshFilterLayers[i]->SetModel(length > 0 ? layer->m_Frames[size_t(frame)] : nullptr);
  }
  if (m_AnimationFinished && m_CurrentAnimation->m_RandomReplay) ReplayAtRandom();
}

// The animation still counts as finished, so the next delay runs from this replay's start.
void MeshSequencer::ReplayAtRandom() {
  m_RandomReplayTimer -= Clock::GetDelta();
  if (m_RandomReplayTimer > 0) return;
  // A delay shorter than the animation cuts the replay off and starts it again.
  m_FrameCounter = 0;
  const float least = m_CurrentAnimation->m_RandomReplayMinDelay, most = m_CurrentAnimation->m_RandomReplayMaxDelay;
  // Delays of 2 to 6 seconds with a random value of 0.25 give 3 seconds.
  m_RandomReplayTimer = least + Random::Range(0.f, 1.f) * (most - least);
}
