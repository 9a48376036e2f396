#include "core/framework/config/Deployment.h"

#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"

static Deployment readDeployment() {
  Deployment deployment;
  const auto text = Resources::LoadText("Deployment.json");
  if (!text) return deployment;
  std::string error;
  const Json root = Json::Parse(*text, &error);
  if (root.IsMissing()) logError("Deployment.json: " + error);

  deployment.liveServer = root["liveServer"].AsText();
  deployment.stagingServer = root["stagingServer"].AsText();
  deployment.contentPatience = root["contentPatience"].AsDouble(deployment.contentPatience);
  deployment.adNetworkKey = root["adNetworkKey"].AsText();
  deployment.videoAdsGameIdIos = root["videoAdsGameIdIos"].AsText();
  deployment.videoAdsGameIdAndroid = root["videoAdsGameIdAndroid"].AsText();
  deployment.offerWallAppId = root["offerWallAppId"].AsText();
  deployment.offerWallToken = root["offerWallToken"].AsText();
  deployment.offerWallAppIdAmazon = root["offerWallAppIdAmazon"].AsText();
  deployment.offerWallTokenAmazon = root["offerWallTokenAmazon"].AsText();
  deployment.socialGiftObjectId = root["socialGiftObjectId"].AsText();
  deployment.socialAppLink = root["socialAppLink"].AsText();
  deployment.storePage = root["storePage"].AsText();
  deployment.storePageAndroid = root["storePageAndroid"].AsText();
  deployment.storePageAmazon = root["storePageAmazon"].AsText();
  deployment.analyticsEnvironmentKey = root["analyticsEnvironmentKey"].AsText();
  deployment.analyticsCollectAddress = root["analyticsCollectAddress"].AsText();
  deployment.analyticsEngageAddress = root["analyticsEngageAddress"].AsText();
  for (const auto& [name, server] : root["daytimeServers"].Members())
    deployment.daytimeServers.push_back(server.AsText());
  deployment.webTimeService = root["webTimeService"].AsText();
  return deployment;
}

Deployment& Deployment::Get() {
  static Deployment s_deployment = readDeployment();
  return s_deployment;
}
