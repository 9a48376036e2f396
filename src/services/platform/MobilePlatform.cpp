#include "services/platform/MobilePlatform.h"

// STAND-IN: neutral answers until this class is built.
MobilePlatform::Vendor MobilePlatform::GetCurrentVendor() { return eUnknown; }
AndroidPermissions& AndroidPermissions::Instance() {
  static AndroidPermissions instance;
  return instance;
}
bool FullScreenVideoPlayer::IsBusy() { return false; }
