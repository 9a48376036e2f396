#pragma once
#include <vector>

#include "Kiv/Menus/MenuLayerQXMenu.h"
#include "services/social/SocialMessage.h"

// The page on which the player signs in to the social network, claims friends' gifts, answers their requests and sends
// gifts, requests and invitations. In a build without a social network it only says so.
class MenuLayerHUDInbox : public MenuLayerQXMenu {
 public:
  enum MenuAction {
    eExit = 1201,
    eFBLogin = 1210,
    eFBGift = 1211,
    eFBRequest = 1212,
    eFBInvite = 1213,
    eClaim1 = 1220,
    eClaim5 = 1224
  };
  enum AnimPlayer { eSpinner = 0 };

  ~MenuLayerHUDInbox() override { m_Messages.clear(); }
  static const std::vector<SocialMessage>& GetMessages() { return m_Messages; }  // as the list shows them

  bool Instance() override;
  void EnterPage() override;
  void Process() override;
  void Close();

 private:
  void OnFetchingMessages();
  void OnRetrievedMessages();
  void RefreshButtons(bool isLoggedIn);
  void RefreshNotices(bool isLoggedIn);
  bool OnMenuEvent(int code) override;
  void Claim(int slot);

  static inline std::vector<SocialMessage> m_Messages;
  bool m_LoggedIn = false;  // as last seen

  SVGEntity *m_Login = nullptr, *m_FriendButtonRow = nullptr;  // the row holds gift, request and invite
  SVGEntity *m_NoMessages = nullptr, *m_NotLoggedIn = nullptr, *m_NoNetwork = nullptr, *m_EmptyIcon = nullptr;
  SVGEntity* m_LoadingSpinner = nullptr;
  MenuScrollPanel* m_ScrollPanel = nullptr;
};
