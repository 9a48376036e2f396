#pragma once
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/services/OutsideServices.h"
#include "services/analytics/AnalyticsEvent.h"

// Outside services for tests. Make a FakeServices a member of the fixture, so that it exists before the game starts:
//
//   class Shop : public Player { protected: FakeServices m_services; };
//   m_services.adverts.answer = FakeAnswer::eFail;
//
// Every service is present and answers one frame later. Each keeps its state over a Restart(), as a server would.

enum class FakeAnswer { eSucceed, eFail, eCancel, eSucceedTwice };

template <class Service>
class FakeService : public Service {
 public:
  bool IsPresent() const override { return true; }
  void Update() override {
    if (isHoldingAnswers) return;
    for (const auto& deliver : std::exchange(m_answers, {})) deliver();
  }

  FakeAnswer answer = FakeAnswer::eSucceed;  // how the next requests end
  bool isHoldingAnswers = false;             // while set, requests stay open

 protected:
  bool Succeeds() const { return answer == FakeAnswer::eSucceed || answer == FakeAnswer::eSucceedTwice; }
  void AnswerLater(const std::function<void()>& deliver) {
    m_answers.insert(m_answers.end(), answer == FakeAnswer::eSucceedTwice ? 2 : 1, deliver);
  }

 private:
  std::vector<std::function<void()>> m_answers;
};

// A failed video makes the game log the error "Rewarded video failed".
class FakeAdverts : public FakeService<AdvertService> {
 public:
  void Start(const std::string&, Events events) override { m_events = std::move(events); }
  void SetPaused(bool paused) override { isPaused = paused; }
  bool IsRewardedReady() const override { return hasVideo; }
  void ShowRewarded() override;
  bool IsOfferWallReady() const override { return hasOfferWall; }
  void ShowOfferWall() override { offerWallsShown++; }

  bool hasVideo = true, hasOfferWall = false, isPaused = false;
  int videosShown = 0, offerWallsShown = 0;

 private:
  Events m_events;
};

// Sells every product at the table's price, in pounds. A failed or cancelled purchase makes the game log the error
// "Purchased FAILED".
class FakeStore : public FakeService<PurchaseService> {
 public:
  void Start(const std::vector<ProductDefinition>& products, Events events) override;
  void Buy(const std::string& productId) override;
  void Restore(std::function<void(bool)> reply) override;  // delivers the pending purchases
  void Deliver(const StorePurchase& purchase);

  std::vector<StoreProduct> catalogue;
  std::vector<StorePurchase> pending;  // delivered again at the next start

 private:
  Events m_events;
  int m_transactions = 0;
};

class FakeSocialNetwork : public FakeService<SocialService> {
 public:
  static constexpr const char *kUserId = "1001", *kUserName = "Robin Reed";
  struct Message {
    std::string id, json;
  };

  void Start(std::function<void()> done) override;
  bool IsInitialized() const override { return m_isInitialized; }
  void LoginToRead(const std::vector<std::string>& permissions, Answer reply) override;
  void LoginToPublish(const std::vector<std::string>&, Answer reply) override { ReplyLater(reply); }
  void Logout() override { isLoggedIn = false; }
  std::string GetUserId() const override { return isLoggedIn ? kUserId : ""; }
  void Request(const std::string& path, Method method, Answer reply) override;
  void ShareLink(const Link& link, Answer reply) override;
  void SendAppRequest(const AppRequest& request, Answer reply) override;
  void Invite(const std::string& appAddress, const std::string& previewAddress, Answer reply) override;

  // A friend, whose user id is "id of " + name, writes to the player.
  void Receive(const std::string& from, const std::string& text, const std::string& data);
  void ReceiveGift(const std::string& from) { Receive(from, "FBGiftMessage", "randomGift:true"); }
  void ReceiveRequest(const std::string& from) { Receive(from, "FBRequestMessage", "request:randomGift"); }

  bool isLoggedIn = false, failsToDelete = false;
  std::vector<Message> waiting;  // on the server, until the game deletes them
  std::vector<Link> shared;
  std::vector<AppRequest> sent;
  int invitations = 0;

 private:
  void ReplyLater(const Answer& reply, std::string text = "{}");

  bool m_isInitialized = false;
  int m_messages = 0;
};

// The game signs in only after MobilePlatform::SetVendor(MobilePlatform::eGoogle).
class FakeAchievements : public FakeService<PlatformAchievements> {
 public:
  void Activate(bool) override { isActive = true; }
  void SignIn(std::function<void(bool)> reply) override;
  void Load(std::function<void(const std::vector<Progress>&)> reply) override;
  void Report(const std::string& id, double percent, std::function<void(bool)> reply) override;

  bool isActive = false;
  std::vector<Progress> reported;
};

class FakePush : public FakeService<PushService> {
 public:
  void CheckDependencies(std::function<void(const std::string&)> reply) override;
  void SetCollectionEnabled(bool enabled) override { collectionSwitches.push_back(enabled); }
  void StartMessaging(Events) override { isMessaging = true; }

  std::vector<bool> collectionSwitches;
  bool isMessaging = false;
};

// Plugs all of the above in, and puts the shipped services back at its end.
class FakeServices {
 public:
  FakeServices() = default;
  FakeServices(const FakeServices&) = delete;
  ~FakeServices();

  FakeAdverts& adverts = Plug<FakeAdverts>(OutsideServices::Get().adverts);
  FakeStore& store = Plug<FakeStore>(OutsideServices::Get().purchases);
  FakeSocialNetwork& social = Plug<FakeSocialNetwork>(OutsideServices::Get().social);
  FakeAchievements& achievements = Plug<FakeAchievements>(OutsideServices::Get().achievements);
  FakePush& push = Plug<FakePush>(OutsideServices::Get().push);

 private:
  template <class Fake, class Service>
  static Fake& Plug(std::unique_ptr<Service>& socket) {
    socket = std::make_unique<Fake>();
    return static_cast<Fake&>(*socket);
  }
};

// Collects the analytics events that the game raises while it exists.
class AnalyticsLog {
 public:
  AnalyticsLog();
  AnalyticsLog(const AnalyticsLog&) = delete;
  ~AnalyticsLog();

  int Count(std::string_view eventId) const;
  // A parameter of the latest event with that id, as text; "" when there is none.
  std::string Read(std::string_view eventId, std::string_view key) const;

 private:
  std::vector<AnalyticsEvent> m_events;
};
