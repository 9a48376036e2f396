/*
 * Plays a sequence on a tree of entities. Binding gives each entity the id of a track, Animate
 * moves the time in the controller, and UpdateHierarchy copies the poses to the entities that have
 * an id. m_Dirty connects the two halves: whatever changes the pose or the binding sets it, and
 * without it UpdateHierarchy does nothing. Choose the sequence before binding by names or to a
 * group, since both read the tracks of the current one.
 */
#include "Kiv/SVG/animation/SVGAnimationPlayer.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "core/framework/config/EngineConfig.h"
#include "core/framework/debug/Debug.h"

namespace {

// Sets only the values that differ, so that the entity's cached values stay valid.
void applyPose(SVGEntity& entity, const SVGAnimationFrame& pose) {
  const auto moveTo = [](SVGEntity& moved, Vector2 position) {
    if (Vector2(moved.GetPosition()) != position) moved.SetPosition(Vector4(position, 0, 0));
  };
  moveTo(entity, pose.m_Position);
  const Quaternion rotation = SVGEntity::Turned(pose.m_Rotation);
  if (!sameRotation(entity.GetRotation(), rotation)) entity.SetRotation(rotation);
  if (Vector2(entity.GetScale()) != pose.m_Scale) entity.SetScale(Vector4(pose.m_Scale, 1, 0));
  entity.SetOpacity(pose.m_Colour.a);
  if (entity.GetSVGEntityType() == SVGEntityType_Group)
    moveTo(*static_cast<SVGGroup&>(entity).GetAnchor(), pose.m_Anchor);
}

}  // namespace

void SVGAnimationPlayer::SetAnimationResource(SVGAnimationResource* resource) {
  m_Animation = resource;
  m_Controller.SetAnimation(nullptr);  // the previous animation may have been destroyed
  // Without a first sequence this changes nothing, and the controller stays empty.
  SetSequence(0);
}

// Reset also evaluates the poses, so the first one can be shown before anything plays. Null is
// accepted and leaves no sequence. Whether the player is running does not change.
bool SVGAnimationPlayer::SetSequence(const SVGAnimation* animation) {
  m_Controller.SetAnimation(animation);
  m_Controller.Reset();
  m_Dirty = true;
  return true;
}

bool SVGAnimationPlayer::SetSequence(std::string_view name) {
  const SVGAnimation* animation = m_Animation ? m_Animation->FindSequence(name) : nullptr;
  // When the name is not found, the current sequence stays.
  return animation && SetSequence(animation);
}

bool SVGAnimationPlayer::SetSequence(int index) {
  const SVGAnimation* animation = m_Animation ? m_Animation->GetSequence(index) : nullptr;
  return animation && SetSequence(animation);
}

bool SVGAnimationPlayer::PlaySequence(std::string_view name) {
  if (!SetSequence(name)) return false;
  Play();
  return true;
}

bool SVGAnimationPlayer::PlaySequence(int index) {
  if (!SetSequence(index)) return false;
  Play();
  return true;
}

bool SVGAnimationPlayer::PlaySequence(const SVGAnimation* animation) {
  if (!animation) {
    SetSequence("");
    return false;
  }
  SetSequence(animation);
  Play();
  return true;
}

void SVGAnimationPlayer::Play() {
  m_Controller.SetTime(0);
  Hold();
}

// Goes on from the time already reached, while Play rewinds first.
void SVGAnimationPlayer::Hold() {
  m_Complete = false;
  m_Playing = m_Dirty = true;
}

void SVGAnimationPlayer::Stop() {
  m_Complete = true;
  m_Playing = false;
}

void SVGAnimationPlayer::Reset() {
  m_Controller.Reset();
  Stop();
  // The controller has just evaluated the first pose; this lets the next UpdateHierarchy show it
  // although the player is stopped.
  m_Dirty = true;
}

// A looping sequence has no end to wait for, so it counts as complete, as does one that is absent
// or has no length.
bool SVGAnimationPlayer::IsComplete() const {
  return m_Complete || m_Looping || !GetCurrentSequence() || GetSequenceLength() == 0;
}

void SVGAnimationPlayer::Looping(bool looping) {
  m_Looping = looping;
  m_Controller.ResetLoopCount();
}

void SVGAnimationPlayer::SetSequenceTime(float time) {
  m_Controller.SetTime(time);
  m_Controller.Update();
  m_Dirty = true;
}

// ---- binding ----

void SVGAnimationPlayer::BindToHierarchy(SVGHierarchy* hierarchy) {
  m_Dirty = true;
  // Kept even when nothing can be bound, because UpdateHierarchy and UnBind start from it.
  m_Hierarchy = hierarchy;
  if (!hierarchy || !m_Animation) return;
  // Bindings that come with the resource take precedence over names.
  if (m_Animation->HasBindings())
    SVGResource::BindHierarchyToAnimation(*hierarchy, *m_Animation);
  else
    BindByTrackNames(*hierarchy);
}

// Tracks that share a name are bound to different entities with that name.
void SVGAnimationPlayer::BindByTrackNames(SVGHierarchy& hierarchy) {
  const SVGAnimation* sequence = GetCurrentSequence();
  for (int track = 0; sequence && track < sequence->NumNodes(); track++) {
    if (sequence->GetNode(track).NumKeys() == 0 && sequence->GetNode(track).GetName().empty()) continue;
    for (SVGEntity* entity : hierarchy.GetNodes()) {
      if (entity->GetName() != sequence->GetNode(track).GetName()) continue;
      if (!m_Animation->IsLoadedUIT() && entity->GetSVGEntityType() != SVGEntityType_Group) continue;
      // An entity with the id of another track is taken, so the second of two tracks named alike
      // moves on to the next entity of that name. The track's own id passes, so binding again
      // gives the same result. Ids from an earlier binding also count as taken until UnBind clears
      // them.
      if (entity->GetAnimationId() != 0 && entity->GetAnimationId() != SVGResource::BoundId(track)) continue;
      entity->SetAnimationId(SVGResource::BoundId(track));
      break;
    }
  }
}

void SVGAnimationPlayer::BindToGroup(SVGGroup* group, bool ignoreNames) {
  m_Dirty = true;
  m_Hierarchy = group;
  const SVGAnimation* sequence = GetCurrentSequence();
  SVGHierarchy* hierarchy = group && sequence ? group->GetRoot() : nullptr;
  if (!hierarchy) return;
  const auto& nodes = hierarchy->GetNodes();
  auto next = std::find(nodes.begin(), nodes.end(), group);
  // Relies on the node list holding the group and its members in one unbroken run, which ends at
  // the first node outside the group.
  const auto end = std::find_if(next, nodes.end(), [&](const SVGEntity* node) { return !node->IsWithin(*group); });
  Kiv::Debug::Assert(next != end, "Bind Failed.. no group members in hierarchy?!\n");
  if (next == end) return;
  // Each search starts behind the last match, so no entity is bound twice, and named tracks must
  // come in the order of their entities. A track without a match leaves the start where it was.
  // With ignoreNames, track 0 takes the first node of the run, track 1 the second, and so on.
  for (int track = 0; track < sequence->NumNodes(); track++) {
    const std::string& name = sequence->GetNode(track).GetName();
    const auto found =
        std::find_if(next, end, [&](const SVGEntity* entity) { return ignoreNames || entity->GetName() == name; });
    if (found != end) {
      (*found)->SetAnimationId(SVGResource::BoundId(track));
      next = found + 1;
    } else if (sequence->NumNodes() == 1) {
      // A sole track that finds no entity moves the group as a whole, through its pivot.
      group->CreatePivot()->SetAnimationId(SVGResource::BoundId(track));
    }
  }
}

void SVGAnimationPlayer::UnBind() { UnBind(m_Hierarchy); }

void SVGAnimationPlayer::UnBind(SVGEntity* entity) {
  // Takes in the siblings that follow as well, to match the reach of UpdateHierarchy.
  for (; entity; entity = entity->NextSibling()) {
    entity->SetAnimationId(0);
    UnBind(entity->FirstChild());
  }
}

// ---- playing ----

void SVGAnimationPlayer::Animate(float delta) {
  if (m_Playing) {
    using Config = Kiv::EngineConfig;
    // Limits the delta before the play rate is applied, so a fast rate can still move the time
    // further than the maximum.
    if (Config::SVG_CLAMP_ANIMATION_DELTA) delta = std::min(delta, Config::SVG_MAX_ANIMATION_DELTA);
    if (delta * m_PlayRate != 0) m_Controller.Advance(delta * m_PlayRate);
    m_Dirty = true;
  }
  if (!m_Playing || m_Looping || !Looped()) return;
  // The controller has already wrapped the time, so it is put back to the end that was reached.
  // With a length of 2, a step of .2 from 1.9 lands on .1 and is set to 2 here; backward play ends
  // at 0.
  SetSequenceTime(m_PlayRate < 0 ? 0 : GetSequenceLength());
  Stop();
}

void SVGAnimationPlayer::UpdateHierarchy() {
  if (!m_Dirty) return;
  m_Dirty = false;
  SVGMetrics::BeginAnimationTimer();
  // The siblings that follow a group are updated as well.
  for (SVGEntity* entity = m_Hierarchy; entity; entity = entity->NextSibling()) ApplyBelow(*entity);
  SVGMetrics::EndAnimationTimer();
}

void SVGAnimationPlayer::ApplyBelow(SVGEntity& entity) {
  SVGMetrics::AnimationTraversals++;
  // An entity without an id is left alone, but its children are still visited.
  if (entity.GetAnimationId() != 0) Apply(entity);
  for (SVGEntity* child = entity.FirstChild(); child; child = child->NextSibling()) ApplyBelow(*child);
}

void SVGAnimationPlayer::Apply(SVGEntity& entity) {
  const SVGAnimation* sequence = GetCurrentSequence();
  if (!sequence) return;
  // The low sixteen bits hold the index of the track or binding. As id 0 means unbound, index 0
  // needs a higher bit to count as bound.
  int track = entity.GetAnimationId() & 0xFFFF;
  // With a remap the index is a binding that the whole file shares, and each sequence has its own
  // track for it. A binding without a track gives -1, and the entity keeps the pose it had.
  if (sequence->NumRemaps() > 0) track = sequence->GetRemap(track);
  if (track < 0 || track >= sequence->NumNodes()) return;
  if (const SVGAnimationFrame* pose = m_Controller.GetState(track).Output()) applyPose(entity, *pose);
}
