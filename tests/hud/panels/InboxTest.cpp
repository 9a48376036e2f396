/*
 * Drives the inbox page, once without a social network and otherwise against a fake one, whose
 * waiting messages and answers the tests set. A message passes from the fake into the list of
 * SocialNetworkManager and leaves it when its row is claimed or answered. Restarts between these
 * steps show what was saved.
 */
#include "economy/Economy.h"
#include "hud/panels/MenuLayerHUDInbox.h"
#include "play/FakeServices.h"
#include "play/MenuPlayer.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "services/social/SocialNetworkManager.h"

namespace {

using Panel = MenuLayerHUDInbox;

size_t countMessages() { return SocialNetworkManager::Instance().GetMessagesForCurrentUser().size(); }

class InboxWithoutNetwork : public MenuPlayer {
 protected:
  void Open() {
    OpenFromBell(Page::Inbox);
    EXPECT_TRUE(WaitForPage(Page::Inbox));
  }
  void Leave() {
    PressBack();
    EXPECT_TRUE(WaitForPage(Page::HUD));
  }
};

class Inbox : public InboxWithoutNetwork {
 protected:
  // The half second lets the fake answer and the page list its messages, which the tests read
  // right after this call.
  void OpenAndSignIn() {
    Open();
    Press(Panel::eFBLogin);
    Pass(.5);
  }
  // Needs a gift in the first row and room in the store, otherwise the scavenge popup does not
  // come.
  void ClaimGift() {
    Press(Panel::eClaim1);
    EXPECT_TRUE(WaitForPopup(Popup::Scavenge));
    Press(MenuLayerScavengePopup::eExit);
    EXPECT_TRUE(WaitForPage(Page::Inbox));
  }

  FakeServices m_services;
  // Binds to a part of m_services, which therefore has to be declared first.
  FakeSocialNetwork& m_network = m_services.social;
};

TEST_F(InboxWithoutNetwork, SaysSoAndCanOnlyBeClosed) {
  Open();
  Screenshot("inbox-absent");
  EXPECT_TRUE(Screen::Shows("NoNetwork"));
  EXPECT_FALSE(Screen::Shows("FBNoMessages") || Screen::Shows("FBNotLoggedIn"));
  EXPECT_EQ(Screen::GetButtons().size(), 1u);
  Press(Panel::eExit);
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(Inbox, SendsOnlyAfterASignInThatSucceeded) {
  Open();
  Screenshot("inbox-signed-out");
  // Pressed while signed out, so nothing may be sent. Of the two sign-ins that follow, the
  // cancelled one passes silently and the failed one shows a popup.
  Press(Panel::eFBGift);
  m_network.answer = FakeAnswer::eCancel;
  Press(Panel::eFBLogin);
  Pass(1);
  EXPECT_FALSE(isPopupShown());
  m_network.answer = FakeAnswer::eFail;
  Press(Panel::eFBLogin);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonOne);
  ASSERT_TRUE(WaitForPage(Page::Inbox));
  EXPECT_TRUE(m_network.sent.empty());

  m_network.answer = FakeAnswer::eSucceed;
  // Signing in has to come first. The gift and the request become entries 0 and 1, while the
  // invitation is counted apart.
  for (const int code : {Panel::eFBLogin, Panel::eFBGift, Panel::eFBRequest, Panel::eFBInvite}) Press(code);
  Screenshot("inbox-empty");
  ASSERT_EQ(m_network.sent.size(), 2u);
  EXPECT_EQ(m_network.sent[0].data, "randomGift:true");
  EXPECT_EQ(m_network.sent[1].data, "request:randomGift");
  EXPECT_EQ(m_network.invitations, 1);
  Leave();
}

TEST_F(Inbox, AGiftIsKeptOverARestartAndClaimedOnce) {
  m_network.ReceiveGift("Mara");
  OpenAndSignIn();
  EXPECT_EQ(Screen::Read("Card0/Message_Title"), "A gift from Mara");
  // Nothing waits at the fake any more, so the gift claimed after the restart comes from the saved
  // game.
  EXPECT_TRUE(m_network.waiting.empty());

  ASSERT_TRUE(Restart());
  Settle();
  const int stock = Economy::Instance().GetStoreUsed();
  Open();
  ClaimGift();
  EXPECT_TRUE(Screen::Shows("FBNoMessages"));
  ASSERT_TRUE(Restart());
  Settle();
  EXPECT_EQ(countMessages(), 0u);
  EXPECT_EQ(Economy::Instance().GetStoreUsed(), stock + 1);
}

TEST_F(Inbox, AGiftThatTheServerFailsToDeleteDoesNotComeAgain) {
  // With a failed deletion and a doubled answer, one gift could be listed again. It must count
  // once before the claim and not at all after reopening the page or restarting.
  m_network.failsToDelete = true;
  m_network.answer = FakeAnswer::eSucceedTwice;
  m_network.ReceiveGift("Mara");
  OpenAndSignIn();
  ASSERT_TRUE(Restart());
  Settle();
  Open();
  EXPECT_EQ(countMessages(), 1u);
  ClaimGift();
  Leave();
  Open();
  EXPECT_EQ(countMessages(), 0u);
  ASSERT_TRUE(Restart());
  Settle();
  Open();
  EXPECT_EQ(countMessages(), 0u);
}

TEST_F(Inbox, AGiftWaitsWhileTheStoreIsFull) {
  m_network.ReceiveGift("Mara");
  // Adding the whole capacity fills the store whatever it held before.
  Economy::Instance().ModifyResourceAmount("Rope", Economy::Instance().GetStoreCapacity(), false);
  OpenAndSignIn();
  Press(Panel::eClaim1);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("inbox-store-full");
  EXPECT_EQ(countMessages(), 1u);
}

TEST_F(Inbox, ALongListScrollsAndEachButtonAnswersItsOwnRow) {
  m_network.ReceiveGift("Mara");
  for (const char* name :
       {"Tom", "Zoë", "Пётр", "Maximiliane Featherstonehaugh-Cholmondeley of Windermere", "Ines", "Kofi"})
    m_network.ReceiveRequest(name);
  m_network.isHoldingAnswers = m_network.isLoggedIn = true;
  Open();
  Screenshot("inbox-fetching");
  EXPECT_TRUE(Screen::Shows("Loading_Spinner"));
  m_network.isHoldingAnswers = false;
  Pass(.2);
  Screenshot("inbox-list");
  EXPECT_FALSE(Screen::Shows("Loading_Spinner"));

  // Read before the first drag moves the cards. One gift and six requests make seven rows;
  // answering the last leaves 6.
  const Vector2 from = *Screen::PositionOf("Card3/Message_Icon"), to = *Screen::PositionOf("Card0/Message_Icon");
  for (int i = 0; i < 2; i++) Drag(from, to);
  Pass(2);
  Screenshot("inbox-scrolled");
  Press(Panel::eClaim1 + 1);  // the second card is recycled as the seventh row
  ASSERT_EQ(m_network.sent.size(), 1u);
  EXPECT_EQ(m_network.sent[0].recipients, std::vector<std::string>{"id of Kofi"});
  Pass(2);
  Screenshot("inbox-answered");
  EXPECT_EQ(countMessages(), 6u);
}

TEST_F(Inbox, MalformedMessagesNeitherStopTheFetchNorStayForEver) {
  // Neither a number, a null, an object with only an id nor one with fields of the wrong type may
  // be listed. The 2 counted below come from Receive.
  for (const char* json : {"7", "null", R"({"id":"a"})", R"({"id":{},"message":[],"from":3,"data":9})"})
    m_network.waiting.push_back({"", json});
  m_network.Receive("Mallory", "FBGiftMessage", "noColon,randomGift:perhaps,randomGift:true,,:");
  m_network.Receive("Mara", "FBGiftMessage", "noColon,randomGift:TRUE:extra");
  OpenAndSignIn();
  ASSERT_EQ(countMessages(), 2u);
  EXPECT_FALSE(Screen::Shows("Loading_Spinner"));

  // The first claim removes its message without a reward. The other one moves up, and the same
  // button then pays the gift.
  Press(Panel::eClaim1);
  Pass(1);
  EXPECT_FALSE(isPopupShown());
  ClaimGift();
  EXPECT_EQ(countMessages(), 0u);
}

}  // namespace
