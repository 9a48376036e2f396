#pragma once
#include <string>
#include <vector>

// Which shop the game came from.
class MobilePlatform {
 public:
  enum Vendor { eUnknown = 0, eEditor = 1, eApple = 2, eGoogle = 3, eAmazon = 4 };
  static Vendor GetCurrentVendor();
};

// Everything is granted on a desktop.
class AndroidPermissions {
 public:
  static AndroidPermissions& Instance();
  void RequestPermissions(const std::vector<std::string>&, const std::vector<std::string>&) {}
  void RequestPermissionsWithSettings(const std::vector<std::string>&, const std::vector<std::string>&) {}
  bool HasProcessedAllRequests() const { return true; }
  bool CheckPermissions(const std::vector<std::string>&) const { return true; }
};

class FullScreenVideoPlayer {
 public:
  static bool IsBusy();  // counts one frame of grace down: ask once a frame
};
