#pragma once
#include <array>

#include "hud/widgets/NotificationCounter.h"

class MenuLayer;
class SVGSubAnimationPlayer;
struct FirstTouch;

// The bell in the corner of the HUD. A touch on it shows the buttons for the inbox, the achievements and the settings.
// The player can slide the finger from the bell to a button or tap the button afterwards; lifting the finger there
// starts its page.
class NotificationWidget {
 public:
  // Opening and closing play on the layer's sub-animation player `firstPlayer`, and the three buttons on the next ones.
  void Bind(MenuLayer& layer, const SceneBinder& scene, int firstPlayer);
  void Reset();  // closed, at rest, with no button focused
  void Process(const FirstTouch& touch);
  void SetCounts(int inbox, int achievements);

  bool IsOpen() const { return m_NotificationWidgetOpen; }
  bool IsAtRest() const;
  bool IsOnMainButton(const FirstTouch& touch) const;

 private:
  struct Option {
    const char *name, *page, *select, *deselect;
    SVGEntity* button = nullptr;
    SVGSubAnimationPlayer* player = nullptr;
    bool isFocused = false;  // the finger rests on it
  };

  void Open();
  void Close();
  void FollowTouch(const FirstTouch& touch);
  void DropFocus();  // after a touch that was cancelled
  void StartFocusedPage();

  std::array<Option, 3> m_Options;
  SVGEntity *m_Group = nullptr, *m_NotificationsWidgetMain = nullptr, *m_AlertGroup = nullptr;
  SVGSubAnimationPlayer* m_Player = nullptr;
  bool m_NotificationWidgetOpen = false;
  NotificationCounter m_TotalNotifications, m_InboxNotifications, m_AchivementNotifications;
  int m_InboxNotices = 0, m_AchievementNotices = 0;
};
