#pragma once
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/services/ReminderService.h"

// The interfaces to everything outside the machine: adverts, purchases, the social network, platform achievements, push
// messages and reminders. The base classes are what the desktop game ships with. They are not present and answer "not
// available", so nothing is ever reported as paid, shown or delivered that was not. A port, or a test, puts subclasses
// into OutsideServices before the game starts.

class OutsideService {
 public:
  virtual ~OutsideService() = default;
  // Whether this build has the service at all, even if it is offline now. The game hides what needs an absent service.
  virtual bool IsPresent() const { return false; }
  // Called once per frame on the main thread. A service delivers its answers from here.
  virtual void Update() {}

 protected:
  static constexpr const char* kNotAvailable = "not available";
};

class AdvertService : public OutsideService {
 public:
  struct Events {
    std::function<void(int amount)> rewarded;  // the video was watched to its end; a skipped video reports nothing
    std::function<void(int code, const std::string& description)> showFailed;
    std::function<void(const std::string& state)> stateChanged;  // "ready", "started" or "ended", for the log
  };
  virtual void Start(const std::string& /*applicationKey*/, Events /*events*/) {}
  virtual void SetPaused(bool /*paused*/) {}
  virtual bool IsRewardedReady() const { return false; }
  virtual void ShowRewarded() {}
  virtual bool IsOfferWallReady() const { return false; }
  virtual void ShowOfferWall() {}
};

// A consumable that the game asks the store to sell.
struct ProductDefinition {
  std::string id;                                             // the game's own id
  std::vector<std::pair<std::string, std::string>> storeIds;  // store name, the product's id in that store
};

// A product as the store describes it.
struct StoreProduct {
  std::string id, storeId;
  std::string title, description, localisedPrice;
  std::string currency;  // ISO 4217
  std::string price;     // decimal digits such as "19.99", so that no cent is lost to rounding
  bool available = false;
};

struct StorePurchase {
  StoreProduct product;
  std::string transactionId;  // the same each time this purchase is delivered
};

class PurchaseService : public OutsideService {
 public:
  enum class Outcome { eComplete, ePending };  // the store delivers a pending purchase again later
  struct Events {
    std::function<void(const std::vector<StoreProduct>& catalogue)> ready;
    std::function<void(const std::string& reason)> notReady;
    std::function<Outcome(const StorePurchase&)> paid;
    std::function<void(const StoreProduct&, const std::string& reason)> failed;  // or cancelled by the player
  };
  virtual void Start(const std::vector<ProductDefinition>& /*products*/, Events /*events*/) {}
  virtual void Buy(const std::string& /*productId*/) {}
  // Restored purchases arrive through Events::paid.
  virtual void Restore(std::function<void(bool success)> answer) { answer(false); }
};

class SocialService : public OutsideService {
 public:
  struct Reply {
    bool cancelled = false;
    std::string error;
    std::string text;  // JSON
    bool Succeeded() const { return !cancelled && error.empty(); }
  };
  using Answer = std::function<void(const Reply&)>;  // never empty
  enum class Method { eGet, eDelete };
  struct Link {
    std::string address, title, description, photoAddress;
  };
  struct AppRequest {
    enum Action { eSend, eAskFor };
    std::string message;
    Action action = eSend;
    std::string objectId;
    std::vector<std::string> recipients;  // user ids; with none, the player picks friends
    std::string data, title;
  };

  virtual void Start(std::function<void()> done) { done(); }
  virtual bool IsInitialized() const { return false; }
  virtual void ActivateApp() {}

  virtual void LoginToRead(const std::vector<std::string>& /*permissions*/, Answer answer) { Refuse(answer); }
  virtual void LoginToPublish(const std::vector<std::string>& /*permissions*/, Answer answer) { Refuse(answer); }
  virtual void Logout() {}
  virtual std::string GetUserId() const { return ""; }  // empty while nobody is logged in
  virtual std::vector<std::string> GetGrantedPermissions() const { return {}; }

  virtual void Request(const std::string& /*path*/, Method /*method*/, Answer answer) { Refuse(answer); }
  virtual void ShareLink(const Link& /*link*/, Answer answer) { Refuse(answer); }
  virtual void SendAppRequest(const AppRequest& /*request*/, Answer answer) { Refuse(answer); }
  virtual void Invite(const std::string& /*appAddress*/, const std::string& /*previewAddress*/, Answer answer) {
    Refuse(answer);
  }

 private:
  static void Refuse(const Answer& answer) { answer({false, kNotAvailable, ""}); }
};

class PlatformAchievements : public OutsideService {
 public:
  struct Progress {
    std::string id;
    double percent = 0;
    std::string lastReported;  // a date, for the log
  };
  virtual void Activate(bool /*debugLogging*/) {}
  virtual void SignIn(std::function<void(bool success)> answer) { answer(false); }
  virtual void Load(std::function<void(const std::vector<Progress>&)> answer) { answer({}); }
  virtual void Report(const std::string& /*id*/, double /*percent*/, std::function<void(bool success)> answer) {
    answer(false);
  }
};

// Push messages, and the usage statistics that the same service collects.
class PushService : public OutsideService {
 public:
  using Parameters = std::vector<std::pair<std::string, std::string>>;
  struct Events {
    std::function<void(const std::string& token)> tokenReceived;
    std::function<void(const std::string& sender)> messageReceived;
  };
  // The answer names what is missing, or is empty when the service can run. It may come on any thread.
  virtual void CheckDependencies(std::function<void(const std::string& problem)> answer) { answer(kNotAvailable); }
  virtual void SetCollectionEnabled(bool /*enabled*/) {}
  virtual void StartMessaging(Events /*events*/) {}
  virtual void LogEvent(const std::string& /*name*/, const Parameters& /*parameters*/) {}
};

struct OutsideServices {
  static OutsideServices& Get();
  void Update();  // once per frame

  std::unique_ptr<AdvertService> adverts = std::make_unique<AdvertService>();
  std::unique_ptr<PurchaseService> purchases = std::make_unique<PurchaseService>();
  std::unique_ptr<SocialService> social = std::make_unique<SocialService>();
  std::unique_ptr<PlatformAchievements> achievements = std::make_unique<PlatformAchievements>();
  std::unique_ptr<PushService> push = std::make_unique<PushService>();
  std::unique_ptr<ReminderService> reminders = std::make_unique<ReminderService>();
};
