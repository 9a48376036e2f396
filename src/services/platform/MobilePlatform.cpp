#include "services/platform/MobilePlatform.h"

#include <string>

#include "engine/app/Device.h"
#include "engine/base/Text.h"

#ifdef __ANDROID__
constexpr bool kIsAndroid = true;
#else
constexpr bool kIsAndroid = false;
#endif

MobilePlatform::Vendor MobilePlatform::GetCurrentVendor() {
  if (!s_Vendor) s_Vendor = DetectVendor(kIsAndroid, Device::GetModel());
  return *s_Vendor;
}

MobilePlatform::Vendor MobilePlatform::DetectVendor(bool isAndroid, std::string_view deviceModel) {
  if (!isAndroid) return eUnknown;
  const std::string model = toLower(deviceModel);
  return model.find("aft") != model.npos || model.find("amazon") != model.npos ? eAmazon : eGoogle;
}
