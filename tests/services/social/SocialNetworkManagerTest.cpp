#include "core/framework/config/Deployment.h"
#include "engine/files/Json.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "services/platform/MobilePlatform.h"
#include "services/social/SocialNetworkManager.h"

namespace {

SocialNetworkManager& social() { return SocialNetworkManager::Instance(); }

class SocialNetwork : public Player {
 protected:
  SocialNetwork() { m_services.social.isLoggedIn = true; }
  FakeServices m_services;
};

TEST_F(SocialNetwork, MessagesAreFetchedEveryHalfHourEvenAfterAFailure) {
  m_services.social.ReceiveGift("Mara");
  m_services.social.answer = FakeAnswer::eFail;
  Skip(1800);
  EXPECT_FALSE(social().IsFetchingMessages());
  m_services.social.answer = FakeAnswer::eSucceed;
  Skip(1700);
  EXPECT_TRUE(social().GetMessagesForCurrentUser().empty());
  Skip(100);
  EXPECT_EQ(social().GetMessagesForCurrentUser().size(), 1u);

  Json saved;
  social().Serialize(saved);
  EXPECT_EQ(saved.Write(), R"({"Y":[[{"af":{"aa":"message 1","ab":"Mara","ac":"id of Mara","ad":"FBGiftMessage",)"
                           R"("ae":"Robin Reed","ag":{"Z":"{\"randomGift\":\"true\"}"}}}]]})");
  social().Logout();
  EXPECT_TRUE(social().GetMessagesForCurrentUser().empty());
}

TEST_F(SocialNetwork, ASharedPostLinksToTheVendorsStorePage) {
  Deployment::Get().storePageAndroid = "https://store.example/tavrin";
  MobilePlatform::SetVendor(MobilePlatform::eGoogle);
  social().Share();
  ASSERT_EQ(m_services.social.shared.size(), 1u);
  EXPECT_EQ(m_services.social.shared[0].address, "https://store.example/tavrin");
  EXPECT_EQ(m_services.social.shared[0].description, "I have reached level 1 on the island of Tavrin!");
}

}  // namespace
