#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/framework/Singleton.h"
#include "core/framework/debug/DebugMenu.h"
#include "engine/services/OutsideServices.h"
#include "services/social/SocialMessage.h"

class Json;

// The link to the social network: logging in, sharing, and gifts and requests between friends. Received messages are
// fetched, saved with the player's profile and then deleted on the network; the inbox panel shows and removes them.
//
// Answers arrive in later frames. An error, but not a cancel, shows the "service unavailable" popup.
class SocialNetworkManager : public Singleton<SocialNetworkManager> {
 public:
  // Whether this build has a social network at all. Without one, no screen offers to sign in or to share.
  static bool IsNetworkPresent();

  void Initalize();
  bool IsInitialized() const;
  void Login();
  void Logout();
  bool IsLoggedIn() const;
  const std::string& GetUsername() const { return m_UserName; }  // empty until the network has told it

  // Without a recipient the player picks friends in the network's own dialog.
  void Share();
  void Gift();
  void Gift(const std::string& to);
  void Request();
  void Invite();

  bool CanFetchMessages() const;
  void FetchMessages(bool force);  // raises "fbfetch", and "fbreciv" however the fetch ends
  bool IsFetchingMessages() const { return m_FetchingMessages; }
  int64_t GetLastMessageFetchTime() const { return m_LastMessageFetchTime; }  // game time
  void DeleteParsedMessages();

  const std::vector<SocialMessage>& GetMessagesForCurrentUser() const;  // empty while logged out
  void RemoveMessage(const std::string& messageId);

  void Serialize(Json& data) const;
  void DeSerialize(const Json& token);

  static void ShowPoupOnError(const SocialService::Reply& result);

 private:
  using Reply = SocialService::Reply;
  enum class Shown { eBeforeInit, eAfterInit, eLoggedOut, eLoggedIn };
  struct DebugEntry {
    Kiv::DebugMenu::Entry entry;
    Shown when;
  };

  friend Singleton;
  SocialNetworkManager();
  void UpdateDebugEntries();

  void OnInit();
  void OnLogin(const Reply& result);
  void RequestProfile();
  void OnProfile(const Reply& result);
  void SendGift(std::vector<std::string> recipients);
  void SendAppRequest(const SocialService::AppRequest& request);
  static void SendInvite(const Reply& login);
  void OnGetMessages(const std::string& userId, const Reply& result);
  void StoreMessage(const std::string& owner, SocialMessage message);
  void ForgetDeletedMessages(const Json& listed);  // the messages that the network still lists
  bool IsInInbox(const std::string& messageId) const;
  void AdoptRestoredMessages();

  bool m_FetchingMessages = false;
  int64_t m_LastMessageFetchTime = 0;
  std::string m_UserName;
  // The ids of all messages that are in the inbox or that the network may still hold. Without those of claimed
  // messages, a gift whose deletion failed could be claimed again.
  std::vector<std::string> m_MessageIDs;
  // The messages by user id. The save holds no user ids, so restored messages wait under the recipient's display name.
  OrderedMap<std::vector<SocialMessage>> m_Messages;
  const std::vector<std::string> m_ReadPermissions{"public_profile", "user_friends", "email"}, m_PublishPermissions;
  std::vector<DebugEntry> m_DebugEntries;
};
