#pragma once
#include <string>
#include <vector>

// Addresses and keys of external services, which differ between installations. They are read from "Deployment.json" in
// the data folder; without that file all are empty and the game stays offline.
struct Deployment {
  std::string liveServer, stagingServer;  // content servers: base addresses without a slash at the end
  // Seconds without progress after which a download has failed. The whole download may take twice as long.
  double contentPatience = 15;
  std::string adNetworkKey;
  std::string videoAdsGameIdIos, videoAdsGameIdAndroid;
  std::string offerWallAppId, offerWallToken;
  std::string offerWallAppIdAmazon, offerWallTokenAmazon;
  std::string socialGiftObjectId, socialAppLink;
  std::string storePage, storePageAndroid, storePageAmazon;  // the address that a shared post links to
  std::string analyticsEnvironmentKey, analyticsCollectAddress, analyticsEngageAddress;
  std::vector<std::string> daytimeServers;  // host or host:port
  std::string webTimeService;

  // Read at first use. Tests change it.
  static Deployment& Get();
};
