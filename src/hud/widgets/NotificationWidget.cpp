/*
 * Runs a small pop-up menu from one touch per frame: Process picks one action from the open flag
 * and the touch, and the private methods carry it out. Bind has to come first, since the rest
 * works through the pointers it fills. The open flag changes at once while the sequences still
 * run, so whatever depends on the picture asks the animation player as well as the flag.
 */
#include "hud/widgets/NotificationWidget.h"

#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuLayer.h"
#include "core/framework/config/GameConfig.h"
#include "hud/widgets/FirstTouch.h"
#include "hud/widgets/Sequences.h"
#include "screens/Pages.h"
#include "services/audio/AudioManager.h"

static constexpr const char *kOpen = "Notifications_Open", *kClose = "Notifications_Close";

void NotificationWidget::Bind(MenuLayer& layer, const SceneBinder& scene, int firstPlayer) {
  scene.Bind(m_Group, "Alerts_NULL");
  scene.Bind(m_AlertGroup, "Notifications_NULL");
  scene.Bind(m_NotificationsWidgetMain, "Notifications_Button");
  m_Player = layer.GetSubAnimationPlayer(firstPlayer);
  m_Options = {{{"Inbox_Button", Page::Inbox, "NotOption1_Select", "NotOption1_DeSelect"},
                {"Achievements_Button", Page::Achievements, "NotOption2_Select", "NotOption2_DeSelect"},
                {"Settings_Button", Page::Settings, "NotOption3_Select", "NotOption3_DeSelect"}}};
  // The number is raised before use, so with firstPlayer 4 the widget itself has player 4 and the
  // buttons have 5, 6 and 7.
  for (int player = firstPlayer; Option & option : m_Options) {
    scene.Bind(option.button, option.name);
    option.player = layer.GetSubAnimationPlayer(++player);
  }
  m_TotalNotifications.Bind(scene, "NotificationsCounter_NULL", "NotificationsCount");
  m_InboxNotifications.Bind(scene, "InboxCounter_NULL", "InboxCount");
  m_AchivementNotifications.Bind(scene, "AchievementsCounter_NULL", "AchievementsCount");
}

void NotificationWidget::Reset() {
  m_NotificationWidgetOpen = false;
  jumpToEnd(*m_Player, kClose);
  for (Option& option : m_Options) {
    option.isFocused = false;
    jumpToEnd(*option.player, option.deselect);
  }
}

void NotificationWidget::SetCounts(int inbox, int achievements) {
  m_InboxNotices = inbox;
  m_AchievementNotices = achievements;
  m_InboxNotifications.SetCount(inbox);
  m_AchivementNotifications.SetCount(achievements);
  m_TotalNotifications.SetCount(inbox + achievements);
}

bool NotificationWidget::IsAtRest() const { return m_Player->Finished(); }
bool NotificationWidget::IsOnMainButton(const FirstTouch& touch) const {
  return touch.IsOn(*m_NotificationsWidgetMain);
}

void NotificationWidget::Process(const FirstTouch& touch) {
  // Kept from before the branches, since a close in this frame is only queued and may not be
  // playing yet when isShowing is worked out.
  const bool wasOpen = IsOpen();
  if (wasOpen && touch.IsAlone())
    FollowTouch(touch);
  else if (wasOpen && touch.count == 0 && touch.hasLifted)
    StartFocusedPage();
  else if (wasOpen && touch.count == 0)
    DropFocus();
  else if (touch.IsNew() && m_Group->IsVisible() && IsOnMainButton(touch))
    Open();
  if (IsOpen()) MenuHost::Get().holdTouch();

  const bool isShowing = wasOpen || IsOpen() || isPlaying(*m_Player, kClose);
  m_AlertGroup->SetShouldFlushText(isShowing);
  // SetCount shows a badge by its number alone. Here it is hidden again while the widget is
  // closed, which is why the two numbers are stored.
  m_InboxNotifications.m_Root->SetVisible(isShowing && m_InboxNotices > 0);
  m_AchivementNotifications.m_Root->SetVisible(isShowing && m_AchievementNotices > 0);
}

void NotificationWidget::Open() {
  m_NotificationWidgetOpen = true;
  // Drops a close that still waits in the queue, or it would follow the opening. An opening that
  // already plays is left to run on.
  m_Player->ClearSequenceQueue();
  if (!isPlaying(*m_Player, kOpen)) queueOnce(*m_Player, kOpen);
}

void NotificationWidget::Close() {
  m_NotificationWidgetOpen = false;
  queueOnce(*m_Player, kClose);
}

void NotificationWidget::FollowTouch(const FirstTouch& touch) {
  // Only the first frame of a touch can close the widget, and only if no button gains focus in it.
  // A finger that slides off a button later just takes the focus away.
  bool isTouchBeside = touch.began;
  // While the widget opens, its buttons move past a finger that is still on the bell.
  if (IsAtRest() || !IsOnMainButton(touch))
    for (Option& option : m_Options) {
      // Skips buttons whose focus already fits the touch, so a resting finger does not restart the
      // sequence or the sound in each frame.
      if (option.isFocused == (option.button->IsShown() && touch.IsOn(*option.button))) continue;
      option.isFocused = !option.isFocused;
      playOnce(*option.player, option.isFocused ? option.select : option.deselect);
      if (!option.isFocused) continue;
      AudioManager::Instance().PlaySFX(GameConfig::SFX_TOUCHDOWN);
      isTouchBeside = false;
    }
  if (isTouchBeside) Close();
}

void NotificationWidget::DropFocus() {
  for (Option& option : m_Options)
    if (std::exchange(option.isFocused, false)) playOnce(*option.player, option.deselect);
}

void NotificationWidget::StartFocusedPage() {
  const auto focused = std::ranges::find_if(m_Options, &Option::isFocused);
  // A finger lifted away from the buttons leaves the widget open, so that a button can be tapped
  // next.
  if (focused == m_Options.end()) return;
  Close();
  MenuControllers::RecordPress();
  startPage(focused->page);
  AudioManager::Instance().PlaySFX(GameConfig::SFX_TOUCHUP);
}
