#include "services/social/SocialNetworkManager.h"

// STAND-IN: neutral answers until this class is built.
SocialNetworkManager& SocialNetworkManager::Instance() {
  static SocialNetworkManager instance;
  return instance;
}
void SocialNetworkManager::Initalize() {}
bool SocialNetworkManager::CanFetchMessages() const { return false; }
void SocialNetworkManager::FetchMessages(bool) {}
long SocialNetworkManager::GetLastMessageFetchTime() const { return 0; }
void SocialNetworkManager::Serialize(Json&) const {}
void SocialNetworkManager::DeSerialize(const Json&) {}
