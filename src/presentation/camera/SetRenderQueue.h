#pragma once
#include "engine/objects/SceneObject.h"
#include "presentation/camera/RenderQueue.h"

// Sets the render queue of its object's materials to that of a layer.
class SetRenderQueue : public Component {
 public:
  static void Describe(ComponentFields<SetRenderQueue>& fields);
  void OnStart() override;
  void OnStep() override;
  void RefreshQueue();

  RenderQueue::LAYER m_DesiredRenderQueueLayer = RenderQueue::DEFAULT;
};
