#pragma once
#include <array>
#include <string>

#include "core/framework/debug/DebugMenu.h"
#include "hud/MenuLayerHUDBase.h"
#include "hud/widgets/AlertBanner.h"
#include "hud/widgets/CompassAndWeather.h"
#include "hud/widgets/NotificationWidget.h"
#include "hud/widgets/Pulse.h"

class SVGDonut;
class SVGPanel;

// The interface of normal play: level, villagers, wallet, the bell with its alerts, and the buttons for the tasks and
// the shops. It stays on screen beside the panels, and hides what they would cover and what the tutorial has not
// revealed. Its buttons work only on the page "HUD".
class MenuLayerHUD : public MenuLayerHUDBase {
 public:
  enum MenuAction {
    eNotificationButton = 101,
    eIAP = 102,
    ePeople = 103,
    eCrossPromotion = 104,
    eTaskMenu = 105,
    eCoinStore = 106,
    eOfferWallButton = 107
  };
  enum AnimationPlayer {
    eNotificationWidget,
    eNotificationWidgetSelect_Messages,
    eNotificationWidgetSelect_Achievements,
    eNotificationWidgetSelect_Settings,
    eAlertPopout
  };

  static inline bool s_ShowCompassAndWeather = false;  // for developers
  // Where rewards fly to: experience to a point in the world, currencies to points in this layer's scene.
  static inline Vector3 s_XPCollectWorldPos{0};
  static inline Vector2 s_PremiumIconPos{0}, s_CoinIconPos{0};

  ~MenuLayerHUD() override;
  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;
  bool Animate() override;
  bool IsTouchOnControl() override;
  void AddCoveredAreas(Areas& areas) const override;

  void UpdateNotificationCounters();  // recounts the badges on the bell

 private:
  void BindGroups();
  void ModifyOpacityForPopups() override {}  // they do not dim the HUD
  bool IsTouchCovered() override;
  void OnNotificaionUpdate();
  void OnLanguageChanged();

  // The steps of a frame.
  void UpdateNumbers();
  void UpdateExperience();
  void UpdateOffer();
  void UpdateSelectionRing(const FirstTouch& touch);
  void UpdateXPCollectPoint();
  void ProcessInput(FirstTouch touch);
  bool OnMenuEvent(int code) override;
  void ApplyUIMask();
  void MaskByTutorial();
  void MaskByPage(std::string_view page);
  float GetPulseScale() const;

  NotificationWidget m_NotificationWidget;
  bool m_NotificationCounterDirty = true;
  AlertBanner m_AlertBanner;
  CompassAndWeather m_CompassAndWeather;
  Pulse m_Pulse;
  SVGDonut* m_SelectionTimerDonut = nullptr;  // fills while a finger holds a building
  std::array<Kiv::DebugMenu::Entry, 2> m_DebugEntries;

  SVGPanel* m_XPProgress = nullptr;
  SVGText *m_XPText = nullptr, *m_XPLevelText = nullptr, *m_CoinText = nullptr, *m_PremiumText = nullptr;
  SVGText *m_PeopleText = nullptr, *m_EditModeText = nullptr, *m_OfferTimeText = nullptr;
  // The values that the texts show.
  int m_xpValue = -1, m_PeopleValue = -1;
  float m_xpLevel = -1;
  bool m_OfferAvailable = false;

  SVGEntity *m_Wallet = nullptr, *m_Coins_Null = nullptr, *m_Premium_Null = nullptr;
  SVGEntity *m_CoinIcon = nullptr, *m_PremiumIcon = nullptr, *m_OfferNull = nullptr, *m_SaleStamp = nullptr;
  SVGEntity *m_XP_Null = nullptr, *m_People_Null = nullptr, *m_Season_Null = nullptr;
  SVGEntity* m_Notifications_Null = nullptr;  // the bell; the scene calls it "Alerts_NULL"
  SVGEntity* m_Alert_Null = nullptr;          // the banner; the scene calls it "Notifications_NULL"
  SVGEntity *m_Settings_Null = nullptr, *m_Achievments_Null = nullptr, *m_Inbox_Null = nullptr;
  SVGEntity *m_BuyPeopleButton = nullptr, *m_Premium_IAPButton = nullptr, *m_CoinStoreButton = nullptr;
  SVGEntity *m_TaskMenuButton = nullptr, *m_OfferWallButton = nullptr, *m_CrossPromotionButton = nullptr;
};
