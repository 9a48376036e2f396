#pragma once
#include "engine/objects/ComponentTypes.h"
#include "presentation/camera/RenderQueue.h"

// Gives the materials of its object the place of a layer.
class SetRenderQueue : public Component {
 public:
  static void Describe(ComponentFields<SetRenderQueue>& fields);
  void OnStart() override;
  void OnStep() override;
  void RefreshQueue();

  RenderQueue::LAYER m_DesiredRenderQueueLayer = RenderQueue::DEFAULT;
};
