#pragma once
#include <optional>
#include <string>

#include "services/social/SocialData.h"

class Json;

// One message in the inbox: a gift from a friend, or a friend's request for one.
class SocialMessage {
 public:
  SocialMessage() = default;
  explicit SocialMessage(const Json& request) { Parse(request); }
  void Parse(const Json& request);  // as the network delivers it; members that are missing or malformed are ignored

  bool HasMessageData() const { return m_Data.has_value(); }
  bool ContainsRandomGift() const { return m_ContainsRandomGift; }
  bool ContainsGiftRequest() const { return m_ContainsGiftRequest; }

  // Both return true when the message is used up, and the caller then removes it from the inbox.
  bool ClaimGift() const;  // shows a random reward, or says that the store is full
  bool SendGift() const;   // answers a request

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);

  std::string m_MsgID;
  std::string m_To, m_From;  // display names
  std::string m_FromID;
  std::string m_Message;  // a phrase tag, when the game sent it

 private:
  void InterpretData();

  std::optional<SocialData> m_Data;
  bool m_ContainsRandomGift = false, m_ContainsGiftRequest = false;
};
