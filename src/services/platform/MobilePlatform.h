#pragma once
#include <optional>
#include <string_view>

// Tells which vendor's store the game came from. That decides the store page, the rating page and the achievement ids.
class MobilePlatform {
 public:
  enum Vendor { eUnknown = 0, eEditor = 1, eApple = 2, eGoogle = 3, eAmazon = 4 };

  static Vendor GetCurrentVendor();
  static Vendor DetectVendor(bool isAndroid, std::string_view deviceModel);
  // For ports and tests that know better than the detection. Without a value the vendor is detected again.
  static void SetVendor(std::optional<Vendor> vendor) { s_Vendor = vendor; }

 private:
  static inline std::optional<Vendor> s_Vendor;
};
