#pragma once

namespace Portun::Services {

// Questions and requests that only a phone or a tablet can answer. A desktop window does not rotate.
class Utils {
 public:
  static bool is_iOS_14_or_higher() { return false; }
  static bool is_iOS_14_5_or_higher() { return false; }
  static void AllowAutoRotationToAllOrientations() {}
  static void AllowAutoRotationToLandscapeOnly() {}
};

}  // namespace Portun::Services
