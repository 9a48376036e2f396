/*
 * Runs the social session over OutsideServices and keeps the inbox. Once the service has started
 * or a user has logged in, the profile is requested, and its name leads restored messages to the
 * user's id. A fetch stores new messages, saves the profile and only then asks the network to
 * delete them. A claimed message leaves m_Messages, but its id stays in m_MessageIDs until a fetch
 * shows that the network no longer lists it.
 */
#include "services/social/SocialNetworkManager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/Deployment.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Random.h"
#include "engine/files/Json.h"
#include "screens/popups/PopupData.h"
#include "services/platform/MobilePlatform.h"

using Kiv::Debug;

namespace {

SocialService& socialService() { return *OutsideServices::Get().social; }

void ignoreReply(const SocialService::Reply&) {}

void showServiceUnavailable() { queueNotice("ServiceUnavailable_Title", "ServiceUnavailable"); }

const std::string& storePageAddress() {
  const Deployment& deployment = Deployment::Get();
  switch (MobilePlatform::GetCurrentVendor()) {
    case MobilePlatform::eGoogle:
      return deployment.storePageAndroid;
    case MobilePlatform::eAmazon:
      return deployment.storePageAmazon;
    default:
      return deployment.storePage;
  }
}

const std::string& randomPostcardAddress() {
  const int number = Random::Range(0, GameConfig::SOCIAL_POSTCARDS_COUNT);
  return SettingsDatabase::Instance().GetStringSetting("FB_SHARE_LINK_IMAGE_" + std::to_string(number));
}

// Builds the text that the receiver's InterpretData reads: "randomGift" and "true" become
// "randomGift:true".
std::string payload(std::string_view key, std::string_view value) {
  SocialData data;
  data.AddData(key, value);
  return data.ToString();
}

}  // namespace

// ---- the developer menu ----

SocialNetworkManager::SocialNetworkManager() {
  if (!GameConfig::SOCIAL_ENABLED) return;
  Kiv::DebugMenu& menu = Kiv::DebugMenu::Instance();
  const auto add = [&](const char* title, Shown when, std::function<void()> command) {
    m_DebugEntries.push_back({menu.AddDebugMenuItem("ONLINE/SOCIAL", title, std::move(command)), when});
  };
  add("Init", Shown::eBeforeInit, [this] { Initalize(); });
  add("Login", Shown::eLoggedOut, [this] { Login(); });
  add("Logout", Shown::eLoggedIn, [this] { Logout(); });
  add("Share", Shown::eAfterInit, [this] { Share(); });
  add("Invite", Shown::eAfterInit, [this] { Invite(); });
  add("Request", Shown::eAfterInit, [this] { Request(); });
  add("Gift", Shown::eAfterInit, [this] { Gift(); });
  add("Print Messages", Shown::eAfterInit, [this] { FetchMessages(true); });
  add("Delete Messages", Shown::eAfterInit, [this] { DeleteParsedMessages(); });
  // Not kept in m_DebugEntries, so UpdateDebugEntries never hides it.
  menu.AddDebugMenuItem("ONLINE", "Store Unavailable Popup", showServiceUnavailable);
  UpdateDebugEntries();
}

// Must run after each change of the session's state, as the menu does not follow the service by
// itself. Before initialization just "Init" shows; afterwards the eAfterInit entries and one of
// "Login" and "Logout".
void SocialNetworkManager::UpdateDebugEntries() {
  const auto isShown = [this](Shown when) {
    if (!IsInitialized()) return when == Shown::eBeforeInit;
    return when == Shown::eAfterInit || when == (IsLoggedIn() ? Shown::eLoggedIn : Shown::eLoggedOut);
  };
  for (const auto& [entry, when] : m_DebugEntries) entry->m_IsHidden = !isShown(when);
}

// ---- the session ----

bool SocialNetworkManager::IsNetworkPresent() { return GameConfig::SOCIAL_ENABLED && socialService().IsPresent(); }
bool SocialNetworkManager::IsInitialized() const { return socialService().IsInitialized(); }
bool SocialNetworkManager::IsLoggedIn() const { return !socialService().GetUserId().empty(); }

void SocialNetworkManager::Initalize() {
  if (!GameConfig::SOCIAL_ENABLED) return;
  // A restart drops the state of the former session, so a fetch that was never answered cannot
  // block CanFetchMessages.
  m_FetchingMessages = false;
  m_LastMessageFetchTime = 0;
  m_UserName.clear();
  socialService().Start([this] { OnInit(); });
  UpdateDebugEntries();
}

void SocialNetworkManager::OnInit() {
  if (IsInitialized()) {
    socialService().ActivateApp();
    if (IsLoggedIn()) RequestProfile();
  } else {
    Debug::Log("Failed to Initialize the social network");
  }
  // Not forced, so the cooldown holds; the user's name may still be on its way.
  if (IsLoggedIn()) FetchMessages(false);
  UpdateDebugEntries();
}

void SocialNetworkManager::Login() {
  if (GameConfig::SOCIAL_ENABLED)
    socialService().LoginToRead(m_ReadPermissions, [this](const Reply& result) { OnLogin(result); });
}

void SocialNetworkManager::OnLogin(const Reply& result) {
  if (IsLoggedIn()) {
    Debug::Log("Logged in as ", socialService().GetUserId());
    for (const std::string& permission : socialService().GetGrantedPermissions()) Debug::Log("Granted ", permission);
    RequestProfile();
  } else {
    ShowPoupOnError(result);
    Debug::Log("User cancelled login");
  }
  UpdateDebugEntries();
}

void SocialNetworkManager::Logout() {
  if (!GameConfig::SOCIAL_ENABLED) return;
  // Comes first, as UpdateDebugEntries asks the service whether a user is logged in. m_Messages is
  // left alone: GetMessagesForCurrentUser returns an empty list without a user, and finds the
  // messages again at the next login.
  socialService().Logout();
  UpdateDebugEntries();
  m_UserName.clear();
  // The HUD's badge must stop counting this user's messages.
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_SOCIAL_REMOVED_MESSAGES);
}

// An answer that arrives after its user has logged out is dropped.
void SocialNetworkManager::RequestProfile() {
  // The id is copied when the request leaves. If user 1 asks and user 2 is logged in when the
  // answer comes, the ids differ, and 1's name cannot pull 1's restored messages into 2's inbox.
  socialService().Request("/me", SocialService::Method::eGet,
                          [this, userId = socialService().GetUserId()](const Reply& result) {
                            if (userId == socialService().GetUserId()) OnProfile(result);
                          });
}

void SocialNetworkManager::OnProfile(const Reply& result) {
  if (!result.Succeeded()) {
    Debug::Log("Error fetching profile");
    return;
  }
  m_UserName = Json::Parse(result.text)["name"].AsText(m_UserName);
  AdoptRestoredMessages();
}

void SocialNetworkManager::ShowPoupOnError(const Reply& result) {
  if (!result.cancelled && !result.error.empty()) showServiceUnavailable();
}

// ---- sending ----

void SocialNetworkManager::Share() {
  if (!GameConfig::SOCIAL_ENABLED) return;
  const std::string level = std::to_string(Economy::Instance().XpLevelTruncated());
  const SocialService::Link link{storePageAddress(), phrase("Title"), phraseWith("FBShareMessage", {level}),
                                 randomPostcardAddress()};
  // The share does not wait for this login, unlike Invite, which goes on in the login's callback.
  socialService().LoginToPublish(m_PublishPermissions, ignoreReply);
  socialService().ShareLink(link, [](const Reply& result) {
    if (!result.Succeeded()) Debug::Log("ShareLink Error: ", result.error);
    ShowPoupOnError(result);
  });
}

void SocialNetworkManager::Gift() { SendGift({}); }
void SocialNetworkManager::Gift(const std::string& to) { SendGift({to}); }

void SocialNetworkManager::SendGift(std::vector<std::string> recipients) {
  SendAppRequest({"FBGiftMessage", SocialService::AppRequest::eSend, Deployment::Get().socialGiftObjectId,
                  std::move(recipients), payload("randomGift", "true"), phrase("FBGiftInstructions")});
}

void SocialNetworkManager::Request() {
  SendAppRequest({"FBRequestMessage",
                  SocialService::AppRequest::eAskFor,
                  Deployment::Get().socialGiftObjectId,
                  {},
                  payload("request", "randomGift"),
                  phrase("FBGiftRequest")});
}

void SocialNetworkManager::SendAppRequest(const SocialService::AppRequest& request) {
  if (!GameConfig::SOCIAL_ENABLED) return;
  socialService().LoginToPublish(m_PublishPermissions, ignoreReply);
  socialService().SendAppRequest(request, [](const Reply& result) {
    Debug::Log("App request answered: ", result.text);
    ShowPoupOnError(result);
  });
}

void SocialNetworkManager::Invite() {
  if (GameConfig::SOCIAL_ENABLED) socialService().LoginToPublish(m_PublishPermissions, SendInvite);
}

void SocialNetworkManager::SendInvite(const Reply& login) {
  if (login.Succeeded())
    socialService().Invite(Deployment::Get().socialAppLink, randomPostcardAddress(), ShowPoupOnError);
  ShowPoupOnError(login);
}

// ---- receiving ----

bool SocialNetworkManager::CanFetchMessages() const {
  // The cooldown runs from the end of the last fetch, failed or not. With a cooldown of 60, a
  // fetch that ended at 1000 allows the next from 1060 on.
  return !m_FetchingMessages &&
         GameClock::GetGameTime() - m_LastMessageFetchTime >= GameConfig::SOCIAL_MESSAGE_FETCH_COOLDOWN;
}

void SocialNetworkManager::FetchMessages(bool force) {
  // A forced fetch passes over both the cooldown and a fetch under way, but still needs a user, as
  // the request path starts with the id.
  if (!GameConfig::SOCIAL_ENABLED || (!force && !CanFetchMessages()) || !IsLoggedIn()) return;
  m_FetchingMessages = true;
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_SOCIAL_FETCHING_MESSAGES);
  if (m_UserName.empty() && !m_Messages.IsEmpty()) RequestProfile();  // restored messages may be waiting for the name
  // Kept for the answer: the messages belong to the user who asked, even if another is logged in
  // by then.
  const std::string userId = socialService().GetUserId();
  socialService().Request(userId + "/apprequests", SocialService::Method::eGet,
                          [this, userId](const Reply& result) { OnGetMessages(userId, result); });
}

void SocialNetworkManager::OnGetMessages(const std::string& userId, const Reply& result) {
  Debug::Log("Fetched messages ", result.text);
  const Json reply = Json::Parse(result.text);
  // A failed or malformed answer stores and deletes nothing, yet the steps after this block still
  // end the fetch, so the flag cannot stay set.
  if (result.Succeeded() && reply["data"].IsArray()) {
    ForgetDeletedMessages(reply["data"]);
    for (const auto& [name, request] : reply["data"].Members()) {
      SocialMessage message(request);
      // The save files messages by m_To alone. One stored while the name is unknown keeps it
      // empty, and after a restart it is adopted as a message without recipient.
      if (message.m_To.empty()) message.m_To = m_UserName;
      StoreMessage(userId, std::move(message));
    }
    // Saved first: once they are deleted on the network, the profile has the only copy.
    PlayerProfile::Instance().Save();
    // Covers all known ids and not just the new ones, so deletions that failed earlier are tried
    // again.
    DeleteParsedMessages();
  }
  m_FetchingMessages = false;
  m_LastMessageFetchTime = GameClock::GetGameTime();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_SOCIAL_RECEIVED_MESSAGES);
}

// A message whose deletion failed comes again with the next fetch, so known ids are skipped.
void SocialNetworkManager::StoreMessage(const std::string& owner, SocialMessage message) {
  if (message.m_Message.empty() || message.m_MsgID.empty() || std::ranges::count(m_MessageIDs, message.m_MsgID) > 0)
    return;
  // Must precede the move below, which takes the id out of the message.
  m_MessageIDs.push_back(message.m_MsgID);
  m_Messages[owner].push_back(std::move(message));
}

void SocialNetworkManager::ForgetDeletedMessages(const Json& listed) {
  // An id goes only when the network has stopped listing it and the inbox no longer holds it.
  // Suppose 7 and 8 are claimed and the network lists just 8: 7 is forgotten, while 8 stays so
  // that StoreMessage skips it.
  std::erase_if(m_MessageIDs, [&](const std::string& id) {
    const auto hasId = [&](const auto& member) { return member.value["id"].AsText() == id; };
    return std::ranges::none_of(listed.Members(), hasId) && !IsInInbox(id);
  });
}

void SocialNetworkManager::DeleteParsedMessages() {
  if (!GameConfig::SOCIAL_ENABLED) return;
  // The ids stay in m_MessageIDs, as the replies are ignored; ForgetDeletedMessages drops them
  // once a later list shows the deletion.
  for (const std::string& id : m_MessageIDs) socialService().Request(id, SocialService::Method::eDelete, ignoreReply);
}

const std::vector<SocialMessage>& SocialNetworkManager::GetMessagesForCurrentUser() const {
  static const std::vector<SocialMessage> kNone;
  const auto* messages = IsLoggedIn() ? m_Messages.Find(socialService().GetUserId()) : nullptr;
  return messages ? *messages : kNone;
}

bool SocialNetworkManager::IsInInbox(const std::string& messageId) const {
  return std::ranges::any_of(m_Messages, [&](const auto& entry) {
    return std::ranges::count(entry.second, messageId, &SocialMessage::m_MsgID) > 0;
  });
}

// Searches the lists of all users, since the caller gives no owner. The id stays in m_MessageIDs,
// so the message is not stored again while the network still lists it.
void SocialNetworkManager::RemoveMessage(const std::string& messageId) {
  for (auto& [owner, messages] : m_Messages)
    std::erase_if(messages, [&](const SocialMessage& message) { return message.m_MsgID == messageId; });
}

// ---- saving ----

void SocialNetworkManager::Serialize(Json& data) const {
  // Each owner's messages become one nameless inner array; on loading, the m_To of each message
  // takes the place of the owner's id.
  Json owners = Json::Array();
  for (const auto& [owner, messages] : m_Messages) {
    Json list = Json::Array();
    for (const SocialMessage& message : messages) {
      Json object;
      message.Serialize(object);
      list.Add(std::move(object));
    }
    owners.Add(std::move(list));
  }
  data.Set(SaveGameFormat::GetOptimisedID("fbMsgs"), std::move(owners));

  // Inbox messages need no entry here, because DeSerialize regains their ids through StoreMessage.
  // For ids 1, 2 and 3 with only 2 in the inbox, this writes 1 and 3.
  Json claimed = Json::Array();
  for (const std::string& id : m_MessageIDs)
    if (!IsInInbox(id)) claimed.Add(id);
  if (claimed.Size() > 0) data.Set("claimed", std::move(claimed));
}

void SocialNetworkManager::DeSerialize(const Json& token) {
  // Both are emptied first: StoreMessage would skip a saved message whose id was still known.
  m_Messages.Clear();
  m_MessageIDs.clear();
  for (const auto& [owner, list] : SaveGameFormat::GetProperty(token, "fbMsgs").Members()) {
    for (const auto& [name, object] : list.Members()) {
      SocialMessage message;
      message.DeSerialize(object);
      // A copy, because StoreMessage takes the owner by reference and the message is moved in the
      // same call.
      const std::string recipient = message.m_To;
      StoreMessage(recipient, std::move(message));
    }
  }
  for (const auto& [name, id] : token["claimed"].Members()) m_MessageIDs.push_back(id.AsText());
}

// Moves the restored messages from the user's display name to the user's id. Those that name no recipient go with them.
void SocialNetworkManager::AdoptRestoredMessages() {
  const std::string userId = socialService().GetUserId();
  // The empty name collects messages without recipient. Messages under other names stay where they
  // are until their own user's profile arrives.
  for (const std::string& name : {m_UserName, std::string()}) {
    const auto* restored = m_Messages.Find(name);
    // Moving a list onto itself would end with its removal.
    if (!restored || name == userId) continue;
    std::vector<SocialMessage>& messages = m_Messages[userId];
    // Restored messages go in front of fetched ones: with a and b restored and c fetched, the list
    // becomes a, b, c.
    messages.insert(messages.begin(), restored->begin(), restored->end());
    m_Messages.Remove(name);
    EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_SOCIAL_RECEIVED_MESSAGES);
  }
}
