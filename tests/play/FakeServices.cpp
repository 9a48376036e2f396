#include "play/FakeServices.h"

#include <algorithm>
#include <sstream>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "engine/files/Json.h"
#include "services/platform/MobilePlatform.h"
#include "services/purchases/IAPDatabase.h"

// ---- adverts ----

void FakeAdverts::ShowRewarded() {
  videosShown++;
  if (Succeeds()) AnswerLater([this] { m_events.rewarded(1); });
  if (answer == FakeAnswer::eFail) AnswerLater([this] { m_events.showFailed(509, "no connection"); });
}

// ---- purchases ----

void FakeStore::Start(const std::vector<ProductDefinition>& products, Events events) {
  m_events = std::move(events);
  catalogue.clear();
  for (const ProductDefinition& product : products) {
    const std::string price = IAPDatabase::Instance().GetProductData(product.id)->m_Price.substr(1);
    catalogue.push_back({product.id, product.storeIds.front().second, phrase(product.id, product.id) + " (Tavrin)",
                         phrase(product.id + "_Desc", ""), "£" + price, "GBP", price, true});
  }
  if (!Succeeds()) return AnswerLater([this] { m_events.notReady("no connection"); });
  AnswerLater([this] { m_events.ready(catalogue); });
  for (const StorePurchase& purchase : std::exchange(pending, {})) Deliver(purchase);
}

void FakeStore::Buy(const std::string& productId) {
  const StoreProduct product = *std::ranges::find(catalogue, productId, &StoreProduct::id);
  if (Succeeds()) return Deliver({product, "transaction " + std::to_string(++m_transactions)});
  const char* reason = answer == FakeAnswer::eCancel ? "UserCancelled" : "PaymentDeclined";
  AnswerLater([this, product, reason] { m_events.failed(product, reason); });
}

void FakeStore::Restore(std::function<void(bool)> reply) {
  for (const StorePurchase& purchase : std::exchange(pending, {})) Deliver(purchase);
  AnswerLater([reply] { reply(true); });
}

void FakeStore::Deliver(const StorePurchase& purchase) {
  AnswerLater([this, purchase] {
    if (m_events.paid(purchase) == Outcome::ePending) pending.push_back(purchase);
  });
}

// ---- the social network ----

void FakeSocialNetwork::Start(std::function<void()> done) {
  AnswerLater([this, done] {
    m_isInitialized = true;
    done();
  });
}

void FakeSocialNetwork::ReplyLater(const Answer& reply, std::string text) {
  const Reply result{answer == FakeAnswer::eCancel, answer == FakeAnswer::eFail ? "no connection" : "",
                     Succeeds() ? std::move(text) : ""};
  AnswerLater([reply, result] { reply(result); });
}

void FakeSocialNetwork::LoginToRead(const std::vector<std::string>&, Answer reply) {
  ReplyLater([this, reply](const Reply& result) {
    isLoggedIn = result.Succeeded();
    reply(result);
  });
}

void FakeSocialNetwork::Request(const std::string& path, Method method, Answer reply) {
  if (method == Method::eDelete) {
    if (!failsToDelete) std::erase_if(waiting, [&](const Message& message) { return message.id == path; });
    return ReplyLater(reply);
  }
  if (path == "/me") return ReplyLater(reply, std::string(R"({"name":")") + kUserName + R"("})");
  std::string list;
  for (const Message& message : waiting) list += (list.empty() ? "" : ",") + message.json;
  ReplyLater(reply, R"({"data":[)" + list + "]}");
}

void FakeSocialNetwork::ShareLink(const Link& link, Answer reply) {
  if (Succeeds()) shared.push_back(link);
  ReplyLater(reply);
}

void FakeSocialNetwork::SendAppRequest(const AppRequest& request, Answer reply) {
  if (Succeeds()) sent.push_back(request);
  ReplyLater(reply);
}

void FakeSocialNetwork::Invite(const std::string&, const std::string&, Answer reply) {
  if (Succeeds()) invitations++;
  ReplyLater(reply);
}

void FakeSocialNetwork::Receive(const std::string& from, const std::string& text, const std::string& data) {
  const std::string id = "message " + std::to_string(++m_messages);
  Json message, sender, recipient;
  sender.Set("name", from);
  sender.Set("id", "id of " + from);
  recipient.Set("name", kUserName);
  message.Set("id", id);
  message.Set("message", text);
  message.Set("from", sender);
  message.Set("to", recipient);
  message.Set("data", data);
  waiting.push_back({id, message.Write()});
}

// ---- achievements and push messages ----

void FakeAchievements::SignIn(std::function<void(bool)> reply) {
  AnswerLater([reply, success = Succeeds()] { reply(success); });
}

void FakeAchievements::Load(std::function<void(const std::vector<Progress>&)> reply) {
  AnswerLater([this, reply] { reply(reported); });
}

void FakeAchievements::Report(const std::string& id, double percent, std::function<void(bool)> reply) {
  if (Succeeds()) reported.push_back({id, percent, "2024-06-01"});
  AnswerLater([reply, success = Succeeds()] { reply(success); });
}

void FakePush::CheckDependencies(std::function<void(const std::string&)> reply) {
  AnswerLater([reply, success = Succeeds()] { reply(success ? "" : "UnavailableMissing"); });
}

FakeServices::~FakeServices() {
  OutsideServices::Get() = {};
  MobilePlatform::SetVendor(std::nullopt);
}

// ---- analytics ----

AnalyticsLog::AnalyticsLog() {
  Analytics::Instance().SetObserver([this](const AnalyticsEvent& event) { m_events.push_back(event); });
}

AnalyticsLog::~AnalyticsLog() { Analytics::Instance().SetObserver({}); }

int AnalyticsLog::Count(std::string_view eventId) const {
  return int(std::ranges::count(m_events, eventId, &AnalyticsEvent::GetEventID));
}

std::string AnalyticsLog::Read(std::string_view eventId, std::string_view key) const {
  const auto event = std::ranges::find(m_events.rbegin(), m_events.rend(), eventId, &AnalyticsEvent::GetEventID);
  const AnalyticsEvent::Value* value = event == m_events.rend() ? nullptr : event->FindParameter(key);
  std::ostringstream text;
  if (value) std::visit([&](const auto& content) { text << std::boolalpha << content; }, *value);
  return text.str();
}
