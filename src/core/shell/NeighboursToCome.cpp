// Answers for the rooms of the game that are not built yet: panels, popups, quests and outside services. Each answer is
// the neutral one, so that nothing waits for ever: the HUD is the page, no popup shows, lessons are over, nothing
// loads, experience is credited at once. Whoever builds a room deletes its lines here.
#include <algorithm>

#include "Kiv/Menus/MenuClasses.h"
#include "core/shell/GameComponents.h"
#include "economy/Economy.h"
#include "economy/ResourceBundle.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "hud/MenuLayerHUD.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/build/MenuOptionBuildMenuItem.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "quests/QuestManager.h"
#include "quests/QuestTables.h"
#include "quests/alerts/GameAlertManager.h"
#include "quests/alerts/GameNotifications.h"
#include "quests/rewards/AchievementManager.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "screens/HUDPanels.h"
#include "screens/Popups.h"
#include "screens/SharedLayers.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/ABTestingManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/platform/MobilePlatform.h"
#include "services/purchases/IAPManager.h"
#include "services/social/SocialNetworkManager.h"
#include "world/Building.h"

void addLayersToCome() {
  MenuClasses::s_StillToCome = {"MenuLayer2DParticles",
                                "MenuLayer2DSpotlight",
                                "MenuLayerCampNamePopup",
                                "MenuLayerCasino",
                                "MenuLayerCharacterNamePopup",
                                "MenuLayerCoinStore",
                                "MenuLayerCredits",
                                "MenuLayerDailyRewardsPopup",
                                "MenuLayerExchangePopup",
                                "MenuLayerGenericPopup",
                                "MenuLayerGetPeople",
                                "MenuLayerHUD",
                                "MenuLayerHUDAchievements",
                                "MenuLayerHUDBuildMenu",
                                "MenuLayerHUDCampStatus",
                                "MenuLayerHUDContext",
                                "MenuLayerHUDCrafting",
                                "MenuLayerHUDHarvest",
                                "MenuLayerHUDInbox",
                                "MenuLayerHUDLevelUp",
                                "MenuLayerHUDProgressIndicators",
                                "MenuLayerHUDQuestBoard",
                                "MenuLayerHUDRepair",
                                "MenuLayerHUDSettings",
                                "MenuLayerHUDStoreHouse",
                                "MenuLayerHUDToolShed",
                                "MenuLayerHUDUpgrade",
                                "MenuLayerIAP",
                                "MenuLayerIAPCratePopup",
                                "MenuLayerLanguageSelect",
                                "MenuLayerMessage",
                                "MenuLayerParticles",
                                "MenuLayerRateAppPopup",
                                "MenuLayerRecyclePopup",
                                "MenuLayerScavengePopup",
                                "MenuLayerSeasonChangedPopup",
                                "MenuLayerSpeedUpPopup",
                                "MenuLayerTaskMenu",
                                "MenuLayerTutorial"};
}

// ---- HUD ----

bool MenuLayerHUD::s_ShowCompassAndWeather = false;

MenuLayerHUDBuildMenu* MenuLayerHUDBuildMenu::GetInstance() { return nullptr; }
bool MenuLayerHUDBuildMenu::IsOpen() { return false; }
void MenuLayerHUDBuildMenu::ShowOnEnter() {}
void MenuLayerHUDBuildMenu::Show() {}
void MenuLayerHUDBuildMenu::Hide() {}
void MenuLayerHUDBuildMenu::SetHintMenuItem(const std::string&) {}
bool MenuLayerHUDBuildMenu::DoesItemExist(const std::string&) { return false; }
const std::vector<std::string>& MenuLayerHUDBuildMenu::GetFilteredBuildingData(std::string_view, bool) {
  static const std::vector<std::string> none;
  return none;
}
void MenuLayerHUDBuildMenu::RequestRefreshCanBeBuiltNotifications() {}

using Indicators = MenuLayerHUDProgressIndicators;
void Indicators::ProgressBar::SetIcon(const std::string& path) { m_CurrentIcon = path; }
void Indicators::HarvestItem::SetIcon(const std::string& path) { m_CurrentIcon = path; }
void Indicators::HarvestItem::RefreshBG() {}
void Indicators::HarvestItem::RefreshBG(SVGText*, SVGPanel*) {}
Indicators::BuildingLabel* Indicators::AllocateBuildingLabel() { return nullptr; }
void Indicators::ReleaseBuildingLabel(BuildingLabel*) {}
void Indicators::ShowFloatAwayText(const Ref<Building>&, const std::string&, FloatAwayStyle) {}
void Indicators::ShowFloatAwayText(Vector3, const std::string&, FloatAwayStyle) {}
void Indicators::ShowFloatAwayTextTag(const Ref<Building>&, const std::string&, FloatAwayStyle) {}
void Indicators::ShowFloatAwayIcon(const Ref<Building>&, const std::string&, int) {}
void Indicators::CacheAutoSellFloatAwayText(const Ref<Building>&, int) {}
void Indicators::TriggerResourceFlyToStore(Vector3, const std::string&) {}
void Indicators::TriggerXPFlyToHUD(Vector3, int amount) { Economy::Instance().AwardXP(amount); }

std::shared_ptr<Texture> MenuOptionBuildMenuItem::GetBuildingRender(const std::string& databaseId) {
  for (std::string id = databaseId; !id.empty(); id.pop_back())
    if (auto picture = Resources::LoadTexture("AssetManager/SVG/PNG/BuildingRenders/" + id)) return picture;
  return nullptr;
}

// ---- panels and shared layers ----

void MenuLayerHUDCampStatus::OpenMenu(Tab) {}
void MenuLayerHUDCrafting::SetHintMenuItem(const std::string&) {}
void MenuLayerHUDCrafting::TagRefreshNeeded() {}
void MenuLayerHUDLevelUp::SetRewards(const ResourceBundle&) {}
bool MenuLayerHUDLevelUp::IsShowing() { return false; }
void MenuLayerHUDRepair::ShowMenu(const Ref<Building>&, const std::string&) {}
void MenuLayerHUDStoreHouse::SetMode(Display) {}
void MenuLayerHUDUpgrade::SetBuilding(const Ref<Building>&) {}

MenuLayer2DSpotlight* MenuLayer2DSpotlight::GetInstance() { return nullptr; }
bool MenuLayer2DSpotlight::IsSpotVisible() const { return false; }
bool MenuLayer2DSpotlight::IsLetterboxVisible() const { return false; }
float MenuLayer2DSpotlight::GetLetterboxInterpRatio() const { return 0; }
void MenuLayerLanguageSelect::SetPreviousMenu(const std::string&) {}
int MenuLayerMessage::GetMessageQueueCount() { return 0; }
void MenuLayerMessage::QueueMessage(const std::string&, Location, float) {}
MenuLayerParticles* MenuLayerParticles::GetInstance() { return nullptr; }
void MenuLayerParticles::AwardPremium(int, Vector2, float) {}
void MenuLayerParticles::AwardCoins(int, Vector2, float) {}
int MenuLayerParticles::GetPendingCoins() const { return 0; }
int MenuLayerParticles::GetPendingPremium() const { return 0; }

// ---- popups ----

void MenuLayerGenericPopup::PopupData::AddOption(std::string label, GenericPopupCallback callback,
                                                 std::string background) {
  m_Options.push_back({std::move(label), std::move(background), std::move(callback)});
}
void MenuLayerGenericPopup::QueuePopup(PopupData) {}
void MenuLayerCampNamePopup::ShowPopup(const Ref<VillageSign>&) {}
void MenuLayerExchangePopup::SetData(std::shared_ptr<const ResourceBundle>, std::function<void()>,
                                     std::function<void()>) {}
Vector2 MenuLayerIAP::GetLastPressedButtonPosition() { return Vector2(0); }
void MenuLayerIAPCratePopup::SetData(std::shared_ptr<const ResourceBundle>, OnClaimed) {}
void MenuLayerScavengePopup::SetData(std::shared_ptr<const ResourceBundle>) {}
void MenuLayerSpeedUpPopup::SetData(SpeedUpConfirmDelegate, SpeedUpActionTimeLeftDelegate, std::string) {}

MenuLayerTaskMenu::TaskData::TaskData(const Ref<Building>& building,
                                      MenuLayerSpeedUpPopup::SpeedUpConfirmDelegate callback,
                                      MenuLayerSpeedUpPopup::SpeedUpActionTimeLeftDelegate timeLeftUpdate,
                                      std::string icon, const std::string& taskName, int duration)
    : m_Building(building),
      m_Callback(std::move(callback)),
      m_TimeLeftUpdate(std::move(timeLeftUpdate)),
      m_Icon(std::move(icon)),
      m_TaskName(taskName),
      m_Duration(duration) {}

// ---- quests ----

int QuestData::CalculateRewardCoins(int) const { return 0; }
int QuestData::CalculateRewardPremium(int) const { return 0; }
int QuestData::CalculateRewardXp(int) const { return 0; }
int QuestTypeGather::GetQuantityRemaining() const { return 0; }
bool QuestTypeTutorialControls::s_BlockBuildingSelection = false;

QuestManager& QuestManager::Instance() {
  static QuestManager instance;
  return instance;
}
void QuestManager::Process() {}
void QuestManager::SetUpdatesEnabled(bool) {}
bool QuestManager::ShouldShowLoading() const { return false; }
const std::vector<std::shared_ptr<QuestType>>& QuestManager::GetActiveQuests() const { return m_activeQuests; }
void QuestManager::RefreshQuests() {}
int QuestManager::GetDaysSinceLastQuestCompleted() const { return 0; }
bool QuestManager::IsQuestComplete(std::string_view) const { return true; }
bool QuestManager::IsTutorialQuestComplete(std::string_view) const { return true; }
bool QuestManager::IsTutorialHarvestQuestActive() const { return false; }
bool QuestManager::GetElementVisibility(UIElement) const { return true; }
bool QuestManager::IsNonInteractiveMode() const { return false; }
void QuestManager::SetNonInteractiveMode(bool) {}
std::string QuestManager::GetQuestChatterTag() const { return ""; }
std::string QuestManager::GetQuestBuildingFocusId() const { return ""; }
bool QuestManager::HasMessageBeenSeen(std::string_view tag) const {
  return std::find(m_seenMessages.begin(), m_seenMessages.end(), tag) != m_seenMessages.end();
}
void QuestManager::TagMessageSeen(std::string_view tag) {
  if (!HasMessageBeenSeen(tag)) m_seenMessages.emplace_back(tag);
}
void QuestManager::Serialize(Json&) const {}
void QuestManager::DeSerialize(const Json&) {}
void QuestManager::Reset() {}
void QuestManager::ResetTutorial() {}
void QuestManager::Unload() {}

void QuestDatabase::LoadDatabase() {}
void StoryDatabase::LoadDatabase() {}
void DailyRewardDatabase::LoadDatabase() {}
void AchievementsDatabase::LoadDatabase() {}
void AchievementsDatabase::Serialize(Json&) {}
void AchievementsDatabase::DeSerialize(const Json&) {}

AchievementManager& AchievementManager::Instance() {
  static AchievementManager instance;
  return instance;
}
void AchievementManager::Authenticate() {}
void AchievementManager::ReportProgressIfRequired() {}

DailyRewardsManager& DailyRewardsManager::Instance() {
  static DailyRewardsManager instance;
  return instance;
}
void DailyRewardsManager::Process() {}
void DailyRewardsManager::Serialize(Json&) const {}
void DailyRewardsManager::DeSerialize(const Json&) {}
bool RewardCrate::OnTap() { return false; }

GameAlertManager& GameAlertManager::Instance() {
  static GameAlertManager instance;
  return instance;
}
void GameAlertManager::Process() {}
void GameAlertManager::AddAlert(const std::string&, const std::string&, const Ref<SceneObject>&) {}
void GameAlertManager::AddAlert(const std::string&, const Ref<Building>&) {}
void GameAlertManager::AddPriorityAlert(const std::string&, const std::string&, const Ref<SceneObject>&) {}

void GameNotifications::QueueLocalNotification(Category, double, const std::string&, const std::string&) {}
void GameNotifications::CancelAllLocalNotifications() {}
void GameNotifications::Serialize(Json& saveData) const {
  Json categories = Json::Array();
  for (bool enabled : m_enabled) categories.Add(enabled);
  saveData.Set("LNCat", std::move(categories));
}
void GameNotifications::DeSerialize(const Json& saveData) {
  const Json& categories = saveData["LNCat"];
  for (size_t i = 0; i < std::min(categories.Size(), m_enabled.size()); i++) m_enabled[i] = categories[i].AsBool(true);
}

// ---- outside services ----

void AnalyticsEvent::SetParameter(const char*, Value) {}
void AnalyticsEvent::AddResources(const ResourceBundle&) {}
Analytics& Analytics::Instance() {
  static Analytics instance;
  return instance;
}

static bool s_abTestingExists = false;
ABTestingManager& ABTestingManager::Instance() {
  static ABTestingManager instance;
  s_abTestingExists = true;
  return instance;
}
bool ABTestingManager::IsInstanced() { return s_abTestingExists; }
std::optional<std::string> ABTestingManager::GetSettingOverride(std::string_view) const { return std::nullopt; }

AdvertisingManager& AdvertisingManager::Instance() {
  static AdvertisingManager instance;
  return instance;
}
void AdvertisingManager::InitAdNetwork() {}
void AdvertisingManager::Process() {}
void AdvertisingManager::OnGui() {}
void AdvertisingManager::PollOfferWallRewards(bool) {}
bool AdvertisingManager::IsOfferWallAvailable() const { return false; }
void AdvertisingManager::ShowOfferWall() {}
void AdvertisingManager::Serialize(Json&) const {}
void AdvertisingManager::DeSerialize(const Json&) {}

void IAPDatabase::LoadDatabase() {}
void CoinPackDatabase::LoadDatabase() {}
OffersDatabase& OffersDatabase::Instance() {
  static OffersDatabase instance;
  return instance;
}
void OffersDatabase::LoadDatabase() {}
IAPManager& IAPManager::Instance() {
  static IAPManager instance;
  return instance;
}
void IAPManager::InitializeProducts() {}
std::string IAPManager::GetCurrencyLocale() const { return ""; }
std::shared_ptr<ResourceBundle> IAPManager::GetIAPCrate() {
  if (!m_crate) m_crate = std::make_shared<ResourceBundle>();
  return m_crate;
}
void IAPManager::ClearIAPCrate() { m_crate = nullptr; }

SocialNetworkManager& SocialNetworkManager::Instance() {
  static SocialNetworkManager instance;
  return instance;
}
void SocialNetworkManager::Initalize() {}
bool SocialNetworkManager::CanFetchMessages() const { return false; }
void SocialNetworkManager::FetchMessages(bool) {}
long SocialNetworkManager::GetLastMessageFetchTime() const { return 0; }
void SocialNetworkManager::Serialize(Json&) const {}
void SocialNetworkManager::DeSerialize(const Json&) {}

MobilePlatform::Vendor MobilePlatform::GetCurrentVendor() { return eUnknown; }
AndroidPermissions& AndroidPermissions::Instance() {
  static AndroidPermissions instance;
  return instance;
}
bool FullScreenVideoPlayer::IsBusy() { return false; }
