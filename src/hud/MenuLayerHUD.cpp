#include "hud/MenuLayerHUD.h"

#include <algorithm>
#include <span>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGDonut.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/MathUtils.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/Game.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "engine/app/Device.h"
#include "engine/drawing/cameras/Camera.h"
#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/widgets/Amounts.h"
#include "hud/widgets/FirstTouch.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "quests/rewards/AchievementsDatabase.h"
#include "quests/tutorial/QuestTypeTutorialBuyPeople.h"
#include "quests/tutorial/QuestTypeTutorialTaskMenu.h"
#include "screens/Pages.h"
#include "screens/shared/MenuLayerMessage.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/platform/MobilePlatform.h"
#include "services/purchases/IAPManager.h"
#include "services/social/SocialNetworkManager.h"
#include "world/SleepingShelter.h"

namespace {

// Pages whose panel covers the left or right side of the screen, and pages that cover all but the wallet and the level.
constexpr std::string_view kLeftMenus[] = {Page::Upgrade};
constexpr std::string_view kRightMenus[] = {Page::Crafting, Page::StoreHouse, Page::ToolShed, Page::Quests,
                                            Page::CampStatus};
constexpr std::string_view kFullScreenMenus[] = {Page::Tasks, Page::GetPeople};

bool isAmong(std::span<const std::string_view> pages, std::string_view page) {
  return std::ranges::find(pages, page) != pages.end();
}

// The current page, or the next one while the page changes.
std::string_view targetPage() {
  const MenuRoot& menus = *MenuRoot::Instance();
  const MenuPage* page = menus.IsChangingMenu() ? menus.GetNextMenu() : menus.GetCurrentMenu();
  return page ? std::string_view(page->GetName()) : std::string_view();
}

bool isRevealed(UIElement element) { return QuestManager::Instance().GetElementVisibility(element); }

void openGetPeople() {
  MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
  if (SleepingShelter* shelter = SleepingShelter::GetInstance())
    GameWorld::GetInstance()->SelectBuilding(shelter, false);
  startPage(Page::GetPeople);
}

void openCrossPromotion() {
  const MobilePlatform::Vendor vendor = MobilePlatform::GetCurrentVendor();
  const bool isApple = vendor == MobilePlatform::eEditor || vendor == MobilePlatform::eApple;
  if (!isApple && vendor != MobilePlatform::eGoogle) return;
  const std::string address =
      SettingsDatabase::Instance().GetStringSetting(isApple ? "CrossPromotionURLIOS" : "CrossPromotionURLGoogle");
  if (address.empty()) return;
  PlayerProfile::Instance().SetCrossPromotionUsed(true);
  if (GameWorld* world = GameWorld::GetInstance()) world->ForceSaveNow();
  Device::OpenAddress(address);
}

}  // namespace

// ---- set-up ----

MenuLayerHUD::~MenuLayerHUD() {
  if (!Kiv::DebugMenu::IsInstanced()) return;
  for (const auto& entry : m_DebugEntries)
    if (entry) Kiv::DebugMenu::Instance().RemoveDebugMenuItem(entry);
}

bool MenuLayerHUD::Instance() {
  const bool isInstanced = MenuLayerHUDBase::Instance();
  m_SelectionTimerDonut = &GetHierarchy()->Create<SVGDonut>();
  m_SelectionTimerDonut->SetTexture("Fill_32");
  m_SelectionTimerDonut->SetFillPercent(0);
  BindGroups();
  m_NotificationWidget.Bind(*this, Scene(), eNotificationWidget);
  m_AlertBanner.Bind(Scene(), *GetSubAnimationPlayer(eAlertPopout));
  m_CompassAndWeather.Bind(Scene());

  EventManager& events = EventManager::Instance();
  for (const std::string_view id :
       {GameEvents::GAME_EVENT_SOCIAL_RECEIVED_MESSAGES, GameEvents::GAME_EVENT_SOCIAL_REMOVED_MESSAGES,
        GameEvents::GAME_EVENT_ACHIEVEMENT_REPORTED, GameEvents::GAME_EVENT_ACHIEVEMENS_LOADED,
        GameEvents::GAME_EVENT_ACHIEVEMENT_CLAIMED})
    events.RegisterForEvent({this, &MenuLayerHUD::OnNotificaionUpdate}, id);
  events.RegisterForEvent({this, &MenuLayerHUD::OnLanguageChanged}, GameEvents::GAME_EVENT_LANGUAGE_SELECTED);

  Kiv::DebugMenu& debug = Kiv::DebugMenu::Instance();
  m_DebugEntries = {debug.AddDebugMenuItem("HUD", "Show alert", [this] { m_AlertBanner.Preview(false); }),
                    debug.AddDebugMenuItem("HUD", "Show alert right", [this] { m_AlertBanner.Preview(true); })};
  return isInstanced;
}

void MenuLayerHUD::BindGroups() {
  Bind(m_XP_Null, "XP_Null");
  Bind(m_XPProgress, "XPProgress");
  Bind(m_XPText, "VAR:XP");
  m_XPText->SetTextBoxType(SVGTextBox_Fit);
  Bind(m_XPLevelText, "VAR:LevelNumber");
  Bind(m_People_Null, "People_Null");
  Bind(m_PeopleText, "VAR:People");
  Bind(m_BuyPeopleButton, "BuyPeopleButton");
  Bind(m_Season_Null, "SeasonPips_NULL");
  constexpr int kDayPips = 7;
  for (int day = 1; day <= kDayPips; day++)
    for (const char* name : {"Pip0#", "PipSlot0#"}) Scene().Get(numbered(name, day)).SetVisible(false);

  Bind(m_Wallet, "Wallet_Null");
  Bind(m_Coins_Null, "Coins_Null");
  Bind(m_CoinText, "VAR:Coins");
  Bind(m_CoinIcon, "CoinIcon");
  Bind(m_CoinStoreButton, "CoinStoreButton");
  Bind(m_Premium_Null, "Premium_Null");
  Bind(m_PremiumText, "VAR:Premium");
  Bind(m_PremiumIcon, "PremiumIcon");
  Bind(m_Premium_IAPButton, "Premium_IAPButton");
  Bind(m_OfferNull, "OfferNull");
  Bind(m_OfferTimeText, "OfferTimeLimit");
  Bind(m_SaleStamp, "SaleStamp");

  Bind(m_Notifications_Null, "Alerts_NULL");
  Bind(m_Alert_Null, "Notifications_NULL");
  Bind(m_Settings_Null, "Settings_NULL");
  Bind(m_Achievments_Null, "Achievements_NULL");
  Bind(m_Inbox_Null, "Inbox_NULL");
  Bind(m_TaskMenuButton, "TaskMenuButton");
  Bind(m_OfferWallButton, "OfferWallButton");
  Bind(m_CrossPromotionButton, "CrossPromotionButton");
  Bind(m_EditModeText, "EditMode");
}

void MenuLayerHUD::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  AdvertisingManager::Instance().PollOfferWallRewards(false);
  ScaleOnTablet({"Left:AlignTop", "Left:Align", "Right:AlignBottom", "Right:AlignTop", "Left:AlignBottom"});
  m_NotificationWidget.Reset();
  m_AlertBanner.Reset();
}

bool MenuLayerHUD::ExitPage(eMenuAction action) {
  return MenuLayerHUDBase::ExitPage(action) && m_NotificationWidget.IsAtRest();
}

void MenuLayerHUD::OnLanguageChanged() {
  m_AlertBanner.OnLanguageChanged();
  m_xpValue = -1;
}

// ---- the frame ----

void MenuLayerHUD::Process() {
  MenuLayerHUDBase::Process();
  if (!HasFocus()) {
    m_SelectionTimerDonut->SetVisible(false);
    ApplyUIMask();
    return;
  }
  const FirstTouch touch(*this);
  AdvertisingManager::Instance().PollOfferWallRewards(false);
  m_Pulse.Step(g_PollRate);
  m_CompassAndWeather.Show(s_ShowCompassAndWeather);
  m_EditModeText->SetVisible(Game::IsEditModeActive());
  UpdateNumbers();
  UpdateOffer();
  UpdateSelectionRing(touch);
  UpdateXPCollectPoint();
  ProcessInput(touch);
  ApplyUIMask();
  s_PremiumIconPos = Vector2(m_PremiumIcon->GetWorldPosition());
  s_CoinIconPos = Vector2(m_CoinIcon->GetWorldPosition());
}

bool MenuLayerHUD::Animate() {
  constexpr float kStampScale = .75f;
  const bool result = MenuLayerHUDBase::Animate();
  if (m_OfferAvailable) m_SaleStamp->SetScale(kStampScale * GetPulseScale());
  m_BuyPeopleButton->SetScale(QuestTypeTutorialBuyPeople::ShouldPulseOnHUD() ? GetPulseScale() : 1);
  return result;
}

float MenuLayerHUD::GetPulseScale() const {
  constexpr float kPulseMin = .95f, kPulseMax = 1.15f;
  return MathUtils::QuickLerp(kPulseMin, kPulseMax,
                              MathUtils::Easing::EaseInOut(m_Pulse.GetRatio(), MathUtils::EasingType::Quadratic));
}

void MenuLayerHUD::UpdateNumbers() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return;
  m_CoinText->SetNumber(Economy::Instance().Coins(), SVGTextNumberFormat_Separated);
  m_PremiumText->SetNumber(Economy::Instance().Premium(), SVGTextNumberFormat_Separated);
  UpdateExperience();

  const PeopleManager& people = world->GetPeopleManager();
  if (const int available = people.GetAvailablePeopleCount(); available != m_PeopleValue) {
    m_PeopleValue = available;
    m_PeopleText->SetText(std::to_string(available) + " / " + std::to_string(people.GetPopulationCount()));
  }
}

// The level can change some frames after the points, when a popup has delayed the level-up.
void MenuLayerHUD::UpdateExperience() {
  const Economy& economy = Economy::Instance();
  if (economy.Xp() == m_xpValue && economy.XpLevel() == m_xpLevel) return;
  m_xpValue = economy.Xp();
  m_xpLevel = economy.XpLevel();
  const int start = economy.XpForPreviousLevel(), needed = economy.XpForNextLevel() - start;
  // At the last level, nothing is left to reach.
  m_XPText->SetText(needed > 0 ? phraseWith("XPThisLevel", {writeAmount(m_xpValue - start), writeAmount(needed)})
                               : writeAmount(m_xpValue) + " " + phrase("XPSymbol"));
  m_XPLevelText->SetNumber(economy.XpLevelTruncated(), SVGTextNumberFormat_General);
  m_XPProgress->SetHorizontalFillCrop(needed > 0 ? m_xpLevel - float(economy.XpLevelTruncated()) : 1);
}

void MenuLayerHUD::UpdateOffer() {
  const Economy& economy = Economy::Instance();
  m_OfferAvailable = economy.GetCurrentOffers() && IAPManager::IsStorePresent();
  if (m_OfferAvailable) showDuration(*m_OfferTimeText, economy.GetSecondsLeftOffers());
}

void MenuLayerHUD::UpdateSelectionRing(const FirstTouch& touch) {
  constexpr float kTapRatio = .1f;  // of the time to hold; a tap is over before that and shows no ring
  const CameraController* camera = CameraController::GetInstance();
  const float ratio = camera ? camera->GetDragSelectionRatio() : 0;
  m_SelectionTimerDonut->SetVisible(ratio > kTapRatio);
  if (ratio <= kTapRatio) return;
  m_SelectionTimerDonut->SetPosition(Vector4(touch.position, 0, 0));
  m_SelectionTimerDonut->SetFillPercent((ratio - kTapRatio) / (1 - kTapRatio));
}

void MenuLayerHUD::UpdateXPCollectPoint() {
  constexpr float kDistance = 20;  // world units in front of the camera
  const CameraController* controller = CameraController::GetInstance();
  const Camera* camera = controller ? controller->GetCamera() : nullptr;
  if (!camera) return;
  const Vector2 pixel = SVGSpaceToScreenSpace(Vector2(m_XP_Null->GetWorldPosition())) *
                        Vector2(camera->GetPixelWidth(), camera->GetPixelHeight());
  s_XPCollectWorldPos = camera->ScreenToWorld(Vector3(pixel, kDistance));
}

// ---- input ----

// While the bell is open, every touch either picks one of its buttons or closes it.
bool MenuLayerHUD::IsTouchOnControl() {
  return MenuLayerHUDBase::IsTouchOnControl() || m_NotificationWidget.IsOpen() ||
         m_AlertBanner.IsTouched(FirstTouch(*this));
}

void MenuLayerHUD::AddCoveredAreas(Areas& areas) const {
  MenuLayerHUDBase::AddCoveredAreas(areas);
  for (SVGEntity* counter : {m_XP_Null, m_People_Null, m_Coins_Null, m_Premium_Null})
    if (counter->IsShown()) areas.push_back(counter->GetBounds());
  if (const auto banner = m_AlertBanner.GetCoveredArea()) areas.push_back(*banner);
}

// A second click would close the bell, which the first one has opened.
bool MenuLayerHUD::IsTouchCovered() {
  return MenuControllers::IsSecondClick() || MenuLayerHUDBase::IsTouchCovered() ||
         MenuLayerSlideOutMenu::IsTouchOnOpenPanel() ||
         (MenuLayerHUDBuildMenu::IsOpen() && MenuLayerHUDBuildMenu::GetInstance()->IsTouchOnControl());
}

void MenuLayerHUD::ProcessInput(FirstTouch touch) {
  touch.began = touch.began && !IsTouchCovered();
  const bool isOnHUD = isOnPage(Page::HUD) && MenuRoot::Instance()->IsVisible();
  if (isOnHUD) {
    m_CompassAndWeather.ProcessCompass(touch);
    if (m_NotificationCounterDirty) UpdateNotificationCounters();
    m_NotificationWidget.Process(touch);
  }
  // A message at the bottom would cover the banner.
  m_AlertBanner.UpdateAlerts(isOnHUD && !MenuLayerMessage::IsAtBottom(), touch, m_NotificationWidget);
  if (isOnHUD) HandleMenuEvent();
}

bool MenuLayerHUD::OnMenuEvent(int code) {
  switch (code) {
    case eNotificationButton:  // the widget follows the touch itself
      return true;
    case eIAP:
      startPage(Page::IAP);
      return true;
    case ePeople:
      openGetPeople();
      return true;
    case eCrossPromotion:
      openCrossPromotion();
      return true;
    case eTaskMenu:
      startPage(Page::Tasks);
      return true;
    case eCoinStore:
      startPage(Page::CoinStore);
      return true;
    case eOfferWallButton:
      AdvertisingManager::Instance().ShowOfferWall();
      return true;
    default:
      return false;
  }
}

// ---- badges ----

void MenuLayerHUD::OnNotificaionUpdate() {
  m_NotificationCounterDirty = true;
  if (!isOnPage(Page::HUD)) UpdateNotificationCounters();
}

void MenuLayerHUD::UpdateNotificationCounters() {
  m_NotificationCounterDirty = false;
  m_NotificationWidget.SetCounts(int(SocialNetworkManager::Instance().GetMessagesForCurrentUser().size()),
                                 AchievementsDatabase::Instance().CountWaitingToClaim());
}

// ---- visibility; when an entity is shown and hidden in one frame, the later call wins ----

void MenuLayerHUD::ApplyUIMask() {
  const std::string_view page = targetPage();
  const bool isOnHUD = page == Page::HUD && !isChangingPage();
  const bool isQuiet = isOnHUD && !isPopupShown();
  const bool canSpendPremium = isOnHUD && isRevealed(UIElement::eHUD_Premium);
  GameWorld* world = GameWorld::GetInstance();

  m_BuyPeopleButton->SetVisible(isQuiet && SleepingShelter::IsFinished());
  m_TaskMenuButton->SetVisible(canSpendPremium && world && !world->GetInProgressBuildings().empty());
  m_TaskMenuButton->SetScale(QuestTypeTutorialTaskMenu::ShouldPulseOnHUD() ? GetPulseScale() : 1);
  m_OfferWallButton->SetVisible(canSpendPremium && AdvertisingManager::Instance().IsOfferWallAvailable());
  m_Premium_IAPButton->SetVisible(isQuiet);
  m_CoinStoreButton->SetVisible(isQuiet);
  m_OfferNull->SetVisible(isQuiet && m_OfferAvailable);
  m_CrossPromotionButton->SetVisible(false);
  MaskByTutorial();
  MaskByPage(page);
}

void MenuLayerHUD::MaskByTutorial() {
  constexpr float kBellIsOpaque = .9f;
  const auto fade = [this](SVGEntity* entity, bool isVisible) { SetEntityVisibilty(entity, isVisible, true); };
  fade(m_Wallet, true);
  fade(m_XP_Null, isRevealed(UIElement::eHUD_XP));
  fade(m_People_Null, isRevealed(UIElement::eHUD_XP));
  fade(m_Premium_Null, isRevealed(UIElement::eHUD_Premium));
  fade(m_Coins_Null, isRevealed(UIElement::eHUD_Coins));
  fade(m_Season_Null, isRevealed(UIElement::eHUD_SeasonPips));
  fade(m_Notifications_Null, isRevealed(UIElement::eHUD_Notifications));
  fade(m_Alert_Null, isRevealed(UIElement::eHUD_Alert));
  const bool hasBell = m_Notifications_Null->GetOpacity() > kBellIsOpaque;
  fade(m_Achievments_Null, hasBell && isRevealed(UIElement::eHUD_Achievements));
  fade(m_Settings_Null, hasBell && isRevealed(UIElement::eHUD_Settings));
  fade(m_Inbox_Null, hasBell && isRevealed(UIElement::eHUD_Inbox));
}

void MenuLayerHUD::MaskByPage(std::string_view page) {
  using Entities = std::initializer_list<SVGEntity*>;
  const auto hide = [this](Entities entities) {
    for (SVGEntity* entity : entities) SetEntityVisibilty(entity, false, false);
  };
  const auto fade = [this](Entities entities, bool isVisible) {
    for (SVGEntity* entity : entities) SetEntityVisibilty(entity, isVisible, true);
  };

  const bool isPanelComing = page == Page::HUD && !isPopupShown() && MenuLayerHUDBuildMenu::IsPanelComing();
  if (isAmong(kLeftMenus, page) || MenuLayerHUDBuildMenu::IsOpen() || isPanelComing) {
    hide({m_XP_Null, m_People_Null, m_TaskMenuButton});
  } else if (isAmong(kRightMenus, page) || isAmong(kFullScreenMenus, page)) {
    if (isAmong(kRightMenus, page)) fade({m_Coins_Null, m_Premium_Null}, isPopupShown());
    hide({m_Settings_Null, m_Inbox_Null, m_Achievments_Null});
    fade({m_Alert_Null}, false);
  } else if (isPopupShown()) {
    fade({m_XP_Null, m_People_Null, m_Alert_Null, m_Notifications_Null, m_Inbox_Null, m_Achievments_Null,
          m_Settings_Null},
         false);
    fade({m_Wallet}, isPopupShown(Popup::Exchange) || isPopupShown(Popup::SpeedUp));
    hide({m_TaskMenuButton});
  }
  if (page != Page::HUD) fade({m_Notifications_Null}, false);  // the bell opens on no other page
}
