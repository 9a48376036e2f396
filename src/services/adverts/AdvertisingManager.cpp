#include "services/adverts/AdvertisingManager.h"

// STAND-IN: neutral answers until this class is built.
AdvertisingManager& AdvertisingManager::Instance() {
  static AdvertisingManager instance;
  return instance;
}
void AdvertisingManager::InitAdNetwork() {}
void AdvertisingManager::Process() {}
void AdvertisingManager::OnGui() {}
void AdvertisingManager::PollOfferWallRewards(bool) {}
bool AdvertisingManager::IsOfferWallAvailable() const { return false; }
void AdvertisingManager::ShowOfferWall() {}
void AdvertisingManager::Serialize(Json&) const {}
void AdvertisingManager::DeSerialize(const Json&) {}
