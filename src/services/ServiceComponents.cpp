#include "services/ServiceComponents.h"

#include "engine/objects/ComponentTypes.h"
#include "services/platform/FullScreenVideoPlayer.h"
#include "services/platform/PortunServices.h"
#include "services/platform/PushAnalyticsManager.h"
#include "services/platform/ScreenShotCapture.h"

void addServiceComponents() {
  ComponentTypes::Add<Portun::Services::PortunServices>("PortunServices");
  ComponentTypes::Add<Portun::Services::PushAnalyticsManager>("PushAnalyticsManager");
  ComponentTypes::Add<FullScreenVideoPlayer>("FullScreenVideoPlayer");
  ComponentTypes::Add<ScreenShotCapture>("ScreenShotCapture");
}
