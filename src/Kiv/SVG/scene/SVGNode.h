#pragma once
#include <memory>

#include "Kiv/SVG/animation/SVGAnimationPlayer.h"
#include "core/framework/KIVNode.h"
#include "engine/base/Maths.h"

class SVGAnimationResource;
class SVGHierarchy;
class SVGResource;

// A menu node that shows a vector scene and plays its animations.
class SVGNode : public KIVNode {
 public:
  SVGNode();
  ~SVGNode() override;

  // The scene is empty when the file cannot be read.
  void SetSVGFile(const std::string& fileName);
  void SetAnimationFile(const std::string& fileName);
  void SetAnimationResource(std::shared_ptr<SVGAnimationResource> resource);
  const std::shared_ptr<SVGAnimationResource>& GetSVGAnimationResource() const { return m_SVGAnimationResource; }
  // Binds the animation to the scene and plays it, unless auto-play is off.
  void Bind();
  void SetAutoPlay(bool autoPlay) { m_AutoPlay = autoPlay; }

  // Takes a name, an index or a pointer; returns false when there is no such sequence.
  template <class Sequence>
  bool PlaySequence(const Sequence& sequence, bool looping) {
    if (!m_AnimationPlayer.PlaySequence(sequence)) return false;
    m_AnimationPlayer.Looping(looping);
    return true;
  }
  SVGAnimationPlayer& GetAnimationPlayer() { return m_AnimationPlayer; }
  SVGResource* GetSVGResource() const { return m_SVGResource.get(); }
  SVGHierarchy* GetHierarchy() const;  // null without a scene

  virtual void SetScale(float x, float y) { m_Scale.x = x, m_Scale.y = y; }
  virtual const Vector4& GetScale() const { return m_Scale; }
  void SetViewOpacity(float opacity) { m_Opacity = opacity; }  // of the whole scene
  float GetViewOpacity() const { return m_Opacity; }
  void SetTestMode(bool test) { m_TestMode = test; }  // plays all sequences in turn, for ever

  bool Animate() override;
  void Render(float delta) override;

 private:
  void PlayNextSequence();

  std::unique_ptr<SVGResource> m_SVGResource;
  std::shared_ptr<SVGAnimationResource> m_SVGAnimationResource;  // buttons and layers may share one
  SVGAnimationPlayer m_AnimationPlayer;
  bool m_AutoPlay = true, m_TestMode = false;
  int m_Sequence = 0;  // the next one in test mode
  Vector4 m_Scale{1};
  float m_Opacity = 1;
};
