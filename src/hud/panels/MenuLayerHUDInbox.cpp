/*
 * Keeps the message page in step with the social service. While the page has focus, each frame
 * compares the sign-in state with the one last seen and redraws the buttons and notices from it.
 * Two service events drive the list: one starts the spinner, the other refills the static
 * m_Messages. The rows of the scroll panel follow the order of that vector, so a pressed row leads
 * back to its message. A claim changes the service's own list first and then reloads this copy.
 */
#include "hud/panels/MenuLayerHUDInbox.h"

#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "hud/widgets/Sequences.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "services/audio/AudioManager.h"
#include "services/social/SocialNetworkManager.h"

bool MenuLayerHUDInbox::Instance() {
  const bool isInstanced = MenuLayerQXMenu::Instance();
  Scene().Get("ScrollArea").SetClipBox(true, true);
  Bind(m_Login, "FB_Login");
  Bind(m_FriendButtonRow, "FriendButtons");
  Bind(m_LoadingSpinner, "Loading_Spinner");
  Bind(m_NoMessages, "FBNoMessages");
  Bind(m_NotLoggedIn, "FBNotLoggedIn");
  Bind(m_NoNetwork, "NoNetwork");
  Bind(m_EmptyIcon, "EmptyIcon");
  SVGText& loginLabel = Scene().Get<SVGText>("Log_In");
  loginLabel.SetAutoFontSize(loginLabel.GetTextBoxSize(), 35, 60);
  m_ScrollPanel = FindScrollPanel("Scroll_Null");
  Kiv::Debug::Assert(m_ScrollPanel, "The inbox has no list called Scroll_Null");

  EventManager& events = EventManager::Instance();
  events.RegisterForEvent({this, &MenuLayerHUDInbox::OnFetchingMessages},
                          GameEvents::GAME_EVENT_SOCIAL_FETCHING_MESSAGES);
  events.RegisterForEvent({this, &MenuLayerHUDInbox::OnRetrievedMessages},
                          GameEvents::GAME_EVENT_SOCIAL_RECEIVED_MESSAGES);
  return isInstanced;
}

void MenuLayerHUDInbox::EnterPage() {
  MenuLayerQXMenu::EnterPage();
  AudioManager::Instance().PlaySFX("SFX_MenuSwipe");
  // m_Messages is static and may still hold the messages of the last visit, so both the list and
  // the vector are emptied before anything new arrives.
  if (m_ScrollPanel) m_ScrollPanel->SetVirtualSize(0);
  m_Messages.clear();
  m_LoadingSpinner->SetVisible(false);

  SocialNetworkManager& social = SocialNetworkManager::Instance();
  // Storing the state here keeps the first Process from taking it for a change and fetching again.
  // A signed-out player starts no fetch, so the list is filled at once with what the service
  // holds.
  m_LoggedIn = social.IsLoggedIn();
  if (m_LoggedIn)
    social.FetchMessages(true);
  else
    OnRetrievedMessages();
  RefreshButtons(m_LoggedIn);
  RefreshNotices(m_LoggedIn);
}

void MenuLayerHUDInbox::Close() { returnToIsland(); }

// ---- the list ----

void MenuLayerHUDInbox::OnFetchingMessages() {
  m_LoadingSpinner->SetVisible(true);
  playLooping(*GetSubAnimationPlayer(eSpinner), "Loading_Loop");
}

void MenuLayerHUDInbox::OnRetrievedMessages() {
  const SocialNetworkManager& social = SocialNetworkManager::Instance();
  m_Messages = social.GetMessagesForCurrentUser();
  if (m_ScrollPanel) {
    m_ScrollPanel->SetVirtualSize(int(m_Messages.size()));
    m_ScrollPanel->RefreshItems();
  }
  // The rows are refreshed even while a fetch is still running, but the spinner goes on turning
  // until none is.
  if (social.IsFetchingMessages()) return;
  m_LoadingSpinner->SetVisible(false);
  GetSubAnimationPlayer(eSpinner)->Stop();
}

// ---- the frame ----

void MenuLayerHUDInbox::Process() {
  MenuLayerQXMenu::Process();
  if (!HasFocus()) return;
  SocialNetworkManager& social = SocialNetworkManager::Instance();
  const bool isLoggedIn = social.IsLoggedIn();
  // Login in OnMenuEvent reports no result, so signing in shows up here as a difference from the
  // stored state. Signing out takes the same path.
  if (isLoggedIn != m_LoggedIn) {
    m_LoggedIn = isLoggedIn;
    OnRetrievedMessages();  // the fetch may be refused because the last one was only just now
    social.FetchMessages(false);
  }
  RefreshButtons(isLoggedIn);
  RefreshNotices(isLoggedIn);
  HandleMenuEvent();
}

void MenuLayerHUDInbox::RefreshButtons(bool isLoggedIn) {
  constexpr float kHalfButtonSpacing = 210;  // scene units; shifts the row so that the sign-in button fits beside it
  const bool hasNetwork = SocialNetworkManager::IsNetworkPresent();
  m_Login->SetVisible(hasNetwork && !isLoggedIn);
  m_FriendButtonRow->SetVisible(hasNetwork);
  // Signed out, the row stands at 210 and half opaque, and OnMenuEvent swallows its presses.
  // Signed in, it returns to 0 and full opacity.
  m_FriendButtonRow->SetPositionX(isLoggedIn ? 0 : kHalfButtonSpacing);
  m_FriendButtonRow->SetOpacity(isLoggedIn ? 1 : .5f);
}

void MenuLayerHUDInbox::RefreshNotices(bool isLoggedIn) {
  const bool hasNetwork = SocialNetworkManager::IsNetworkPresent();
  // An empty list counts as empty only once no fetch is running, so no notice flashes up during
  // loading. With a network but no sign-in, two notices appear together: no messages and not
  // logged in.
  const bool isEmpty = m_Messages.empty() && !SocialNetworkManager::Instance().IsFetchingMessages();
  m_EmptyIcon->SetVisible(isEmpty);
  m_NoMessages->SetVisible(isEmpty && hasNetwork);
  m_NotLoggedIn->SetVisible(isEmpty && hasNetwork && !isLoggedIn);
  m_NoNetwork->SetVisible(isEmpty && !hasNetwork);
}

bool MenuLayerHUDInbox::OnMenuEvent(int code) {
  SocialNetworkManager& social = SocialNetworkManager::Instance();
  switch (code) {
    case eExit:
      Close();
      return true;
    case eFBLogin:
      social.Login();
      return true;
    case eFBGift:
      if (m_LoggedIn) social.Gift();
      return true;
    case eFBRequest:
      if (m_LoggedIn) social.Request();
      return true;
    case eFBInvite:
      if (m_LoggedIn) social.Invite();
      return true;
    default:
      // The claim codes run in row order: 1222 - 1220 gives slot 2, the third visible row.
      if (code < eClaim1 || code > eClaim5) return false;
      Claim(code - eClaim1);
      return true;
  }
}

void MenuLayerHUDInbox::Claim(int slot) {
  // A slot is a place on the screen, and the panel turns it into an index in the whole list.
  // Without a panel the index equals the size, and a negative one becomes huge as size_t, so the
  // check below rejects both.
  const size_t row = m_ScrollPanel ? size_t(m_ScrollPanel->GetVirtualIndex(slot)) : m_Messages.size();
  if (row >= m_Messages.size()) return;
  const SocialMessage message = m_Messages[row];
  const bool isMeaningless = !message.ContainsRandomGift() && !message.ContainsGiftRequest();
  // Both calls run before the test, since joining them with || would skip SendGift after a
  // successful claim. A message with neither gift nor request is removed too, as nothing could
  // ever settle it. If both calls fail on a real one, it stays for another try.
  const bool isClaimed = message.ClaimGift();
  const bool isAnswered = message.SendGift();
  if (isClaimed || isAnswered || isMeaningless) {
    SocialNetworkManager::Instance().RemoveMessage(message.m_MsgID);
    // The reward and the shorter inbox are saved together, so that a crash neither loses nor repeats the gift.
    if (GameWorld* world = GameWorld::GetInstance()) world->ForceSaveNow();
  }
  OnRetrievedMessages();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_SOCIAL_REMOVED_MESSAGES);
}
