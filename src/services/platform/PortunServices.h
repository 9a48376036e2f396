#pragma once
#include "engine/objects/Component.h"

namespace Portun::Services {

class PushAnalyticsManager;

// The root of the platform services in the main scene. It outlives scene changes, starts the push service in its first
// frame, and lets the outside services deliver their answers once a frame. A second root removes itself.
//
// The game formats and parses numbers without a locale, so there is no culture to set here.
class PortunServices : public Component {
 public:
  static PortunServices* Instance() { return s_Instance.Get(); }

  void OnCreate() override;
  void OnStart() override { Initialize(); }
  void OnStep() override;
  void OnDestroy() override;
  int GetStepOrder() const override { return eOrderApplication; }

 private:
  void Initialize();

  static inline Ref<PortunServices> s_Instance;
  Ref<PushAnalyticsManager> m_PushAnalyticsManager;
  bool m_IsTheRoot = false;
};

}  // namespace Portun::Services
