#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

// What lies outside of the machine: adverts, purchases, friends, achievements of the platform, push messages,
// reminders. The shipped answer is "not available", and the game's own texts for that case show. Nothing is ever
// reported as paid, shown or delivered that was not. Tests put their own services in place.

class AdvertService {
 public:
  virtual ~AdvertService() = default;
  virtual void Start(const std::string& /*key*/) {}
  virtual bool IsRewardedReady() { return false; }
  // Exactly one of the two calls comes back for every video, from the frame loop.
  virtual void ShowRewarded(std::function<void(int amount)> /*rewarded*/,
                            std::function<void(int code, std::string text)> failed) {
    failed(0, "not available");
  }
  virtual bool IsOfferWallReady() { return false; }
  virtual void ShowOfferWall() {}
};

struct StoreProduct {
  std::string id, title, description, localisedPrice, currency;
  std::string price;  // decimal digits, so that no cent is lost
  bool available = false;
};

class PurchaseService {
 public:
  enum class Outcome { eComplete, ePending };
  struct Events {
    std::function<void(const std::vector<StoreProduct>&)> ready;
    std::function<void(const std::string& reason)> notReady;
    std::function<Outcome(const std::string& productId)> process;  // a paid product; pending ones come again
    std::function<void(const std::string& productId, const std::string& reason)> failed;
  };
  virtual ~PurchaseService() = default;
  virtual void Start(const std::vector<std::string>& /*productIds*/, Events events) {
    events.notReady("not available");
  }
  virtual void Buy(const std::string& /*productId*/) {}
  virtual void Restore() {}
};

class SocialService {
 public:
  struct Reply {
    bool cancelled = false;
    std::string error, text;
  };
  using Answer = std::function<void(const Reply&)>;
  virtual ~SocialService() = default;
  virtual bool IsReady() { return false; }
  virtual void Login(const std::vector<std::string>& /*permissions*/, Answer answer) {
    answer({false, "not available", ""});
  }
  virtual void Logout() {}
  virtual std::string GetUserId() { return ""; }
  virtual void Request(const std::string& /*path*/, const std::string& /*verb*/, Answer answer) {
    answer({false, "not available", ""});
  }
  virtual void Invite(const std::string& /*message*/, const std::string& /*data*/, Answer answer) {
    answer({false, "not available", ""});
  }
};

class PlatformAchievements {
 public:
  virtual ~PlatformAchievements() = default;
  virtual bool SignIn() { return false; }
  virtual void Report(const std::string& /*id*/, double /*percent*/) {}
};

class ReminderService {
 public:
  virtual ~ReminderService() = default;
  virtual void Schedule(int /*id*/, double /*date*/, const std::string& /*text*/) {}
  virtual void CancelAll() {}
};

struct OutsideServices {
  std::unique_ptr<AdvertService> adverts = std::make_unique<AdvertService>();
  std::unique_ptr<PurchaseService> purchases = std::make_unique<PurchaseService>();
  std::unique_ptr<SocialService> social = std::make_unique<SocialService>();
  std::unique_ptr<PlatformAchievements> achievements = std::make_unique<PlatformAchievements>();
  std::unique_ptr<ReminderService> reminders = std::make_unique<ReminderService>();
  static OutsideServices& Get();
};
