#include "services/platform/PortunServices.h"

#include "core/framework/debug/Debug.h"
#include "engine/objects/SceneObject.h"
#include "engine/services/OutsideServices.h"
#include "services/platform/PushAnalyticsManager.h"
#include "services/purchases/IAPManager.h"

namespace Portun::Services {

void PortunServices::OnCreate() {
  if (s_Instance) {
    GetObject().Destroy();
    return;
  }
  s_Instance = this;
  m_IsTheRoot = true;
  GetObject().KeepAcrossScenes();
}

void PortunServices::Initialize() {
  Kiv::Debug::Log("[PortunServices] Starting the push and analytics manager");
  m_PushAnalyticsManager = GetObject().GetComponentInTree<PushAnalyticsManager>();
  if (m_PushAnalyticsManager) m_PushAnalyticsManager->Initialize();
}

void PortunServices::OnStep() { OutsideServices::Get().Update(); }

void PortunServices::OnDestroy() {
  if (m_IsTheRoot) IAPManager::Instance().Shutdown();
}

}  // namespace Portun::Services
