/*
 * Connects a scene, an animation and the player that applies one to the other. Bind needs both to
 * be loaded, so the scene has to come first if SetAnimationFile is to start playing. Animate then
 * advances the player and updates the scene, and Render passes on the node's scale and opacity
 * before drawing.
 */
#include "Kiv/SVG/scene/SVGNode.h"

#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/SVGResource.h"

SVGNode::SVGNode() = default;
// Defined here because deleting the SVGResource needs its full class.
SVGNode::~SVGNode() = default;

void SVGNode::SetSVGFile(const std::string& fileName) {
  // The player must let go of the old scene before that is deleted. It has no scene again until
  // Bind is called.
  m_AnimationPlayer.SetHierarchy(nullptr);
  m_SVGResource = std::make_unique<SVGResource>();
  m_SVGResource->Load(fileName);
}

void SVGNode::SetAnimationFile(const std::string& fileName) {
  auto resource = std::make_shared<SVGAnimationResource>();
  resource->Load(fileName);
  SetAnimationResource(std::move(resource));
  Bind();
}

void SVGNode::SetAnimationResource(std::shared_ptr<SVGAnimationResource> resource) {
  // Detached first, as the assignment below may release the last reference to the old animation.
  m_AnimationPlayer.SetAnimationResource(nullptr);
  m_SVGAnimationResource = std::move(resource);
}

void SVGNode::Bind() {
  if (!m_SVGAnimationResource || !m_SVGResource) return;
  m_AnimationPlayer.SetAnimationResource(m_SVGAnimationResource.get());
  m_AnimationPlayer.UnBind();
  m_AnimationPlayer.BindToHierarchy(GetHierarchy());
  if (m_AutoPlay) m_AnimationPlayer.Play();
}

SVGHierarchy* SVGNode::GetHierarchy() const { return m_SVGResource ? &m_SVGResource->GetHierarchy() : nullptr; }

bool SVGNode::Animate() {
  SVGMetrics::BeginRenderTimer();
  m_AnimationPlayer.Animate(g_PollRate);
  if (m_TestMode) PlayNextSequence();
  m_AnimationPlayer.UpdateHierarchy();
  SVGMetrics::EndRenderTimer();
  return KIVNode::Animate();
}

void SVGNode::PlayNextSequence() {
  // A looping sequence might not complete, and the next one starts only on completion. With three
  // sequences the order is 0, 1, 2, 0.
  m_AnimationPlayer.Looping(false);
  if (!m_SVGAnimationResource || !m_AnimationPlayer.IsComplete()) return;
  m_AnimationPlayer.PlaySequence(m_Sequence);
  if (++m_Sequence >= m_SVGAnimationResource->GetNumSequences()) m_Sequence = 0;
}

void SVGNode::Render(float delta) {
  SVGMetrics::BeginRenderTimer();
  if (SVGHierarchy* scene = GetHierarchy()) {
    scene->SetScale(GetScale());
    scene->SetOpacity(m_Opacity);
    scene->Render();
  }
  SVGMetrics::EndRenderTimer();
  KIVNode::Render(delta);
}
