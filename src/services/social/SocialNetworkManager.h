#pragma once

class Json;

// Gifts and requests between friends.
class SocialNetworkManager {
 public:
  static SocialNetworkManager& Instance();
  void Initalize();
  bool CanFetchMessages() const;
  void FetchMessages(bool force);
  long GetLastMessageFetchTime() const;
  void Serialize(Json& data) const;
  void DeSerialize(const Json& token);
};
