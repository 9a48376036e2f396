#include "core/shell/Game.h"

#include <cmath>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuOption.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/CloudDatabaseManager.h"
#include "core/shell/DeveloperCommands.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/OwedReward.h"
#include "economy/StatsManager.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/LODManager.h"
#include "quests/QuestManager.h"
#include "quests/alerts/GameAlertManager.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerDailyRewardsPopup.h"
#include "screens/popups/PopupData.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerLanguageSelect.h"
#include "screens/wheel/MenuLayerCasino.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/audio/AudioManager.h"
#include "services/platform/FullScreenVideoPlayer.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

static_assert(Clock::kStep == 1.f / GameConfig::TARGET_FRAMERATE, "several motions are defined per step");

Game::Game() = default;
Game::~Game() = default;

void Game::OnCreate() {
  s_Instance = this;
  GetObject().KeepAcrossScenes();
  const auto add = [this](SceneID id, const char* file, std::unique_ptr<SceneController> controller) {
    m_Scenes.push_back(std::make_unique<SceneInfo>(SceneInfo{id, file, std::move(controller)}));
  };
  add(eNone, "", std::make_unique<SceneController>());
  add(eInGame, "GameWorld", std::make_unique<SceneControllerInGame>());
  m_CurrentScene = GetSceneInfo(eNone);
  ServeMenus();
}

// Sets the hooks through which the menu framework calls the game.
void Game::ServeMenus() {
  MenuHost& host = MenuHost::Get();
  MenuOption::m_DefaultButtonTouchDownSFX = GameConfig::SFX_TOUCHDOWN;
  MenuOption::m_DefaultButtonPressSFX = GameConfig::SFX_TOUCHUP;
  host.playSound = [](const std::string& sound) { AudioManager::Instance().PlaySFX(sound); };
  host.isVideoPlaying = FullScreenVideoPlayer::IsBusy;
  host.holdTouch = [] {
    if (CameraController* camera = CameraController::GetInstance()) camera->SetMenusHasTouch();
  };
  host.getBootSeason = [] { return int(PlayerProfile::Instance().GetBootSeason()); };
  host.areTablesReady = [] { return !IsInstanced() || Instance()->IsCloudSyncDone(); };
  host.getDownload = [] { return int(CloudDatabaseManager::Instance().GetCurrentState()); };
}

// ---- the frame ----

void Game::OnStep() {
  const bool areMenusHidden = Kiv::DebugMenu::Instance().IsOpen() || (m_commands && m_commands->AreMenusHidden());
  if (MenuRoot* menus = MenuRoot::Instance()) menus->SetVisible(!areMenusHidden);
  AudioManager::Instance().Process();
  if (Input::WasKeyPressed("Escape")) HandleAndroidBackButton(Page::HUD);
  if (!StepBoot()) return;
  ShowLoadScreen();
  ProcessManagers();
  RefreshDebugMenu();
}

void Game::ShowLoadScreen() {
  m_showloading = m_DesiredShowLoading;
  if (MenuLayerLoadScreen* screen = MenuLayerLoadScreen::GetInstance()) screen->SetLoadScreen(m_showloading);
}

// These run from the first frame on, before the tables and the village are loaded.
void Game::ProcessManagers() {
  AdvertisingManager::Instance().Process();
  LODManager::Instance().Update();
  if (WeatherManager::IsInstanced()) WeatherManager::Instance().Process();
  StatsManager::Instance().Process();
  QuestManager::Instance().Update();
  GameAlertManager::Instance().Update();
  DailyRewardsManager::Instance().Update();
  CloudDatabaseManager::Instance().Process();
  PlayerProfile::Instance().Process();
}

void Game::OnLateStep() {
  if (SceneController* controller = GetCurrentSceneController()) controller->LateProcess();
}

void Game::OnGui() {
  StatsManager::Instance().OnGui();
  if (SceneController* controller = GetCurrentSceneController()) controller->DrawImmediateGUI();
  DrawSplash();
  AdvertisingManager::Instance().OnGui();
}

bool Game::IsEditModeActive() {
  using C = GameCheats;
  return C::BUILD_MENU_IS_FREE && C::CAN_BUILD_ANYTHING && C::CAN_REMOVE_ANYTHING && C::CAN_SELECT_ANYTHING &&
         C::CAN_MOVE_ANYTHING && C::LAYOUT_SCAVEGABLES && C::BYPASS_BUILD_TIMES;
}

void Game::RegisterDebugMenu() {
  Economy::Instance().CreateDebugEntries();
  Kiv::DebugMenu::Instance().AllowSecretTaps(true);
  m_commands = std::make_unique<DeveloperCommands>();
}

void Game::RefreshDebugMenu() {
  if (m_commands) m_commands->Refresh();
}

// ---- back key ----

void Game::HandleAndroidBackButton(const std::string& defaultMenuName) {
  // The key has no effect until the player sees the island.
  MenuRoot* menus = MenuRoot::Instance();
  if (!menus || m_GameState != eInScene || m_showloading || menus->IsChangingMenu()) return;
  // On a page without the spotlight, a letterbox that was about to leave stands still.
  const MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance();
  if (spotlight && spotlight->IsActive() && (spotlight->IsSpotVisible() || spotlight->IsLetterboxVisible())) return;

  if (MenuLayerHUDBuildMenu::IsOpen()) {
    MenuLayerHUDBuildMenu::GetInstance()->Hide();
    return;
  }
  if (auto* gift = findLayer<MenuLayerDailyRewardsPopup>();
      gift && isPopupShown(Popup::DailyRewards) && gift->HasFocus()) {
    gift->Claim();
    return;
  }
  if (menus->IsPopupShown() || menus->IsPopupQueued()) {
    if (menus->IsPopupShown()) menus->RemovePopup();
    return;
  }
  // Some pages must be left through their own exit button.
  constexpr std::pair<const char*, int> kExits[] = {
      {Page::Casino, MenuLayerCasino::eExit},
      {Page::Crafting, MenuLayerHUDCrafting::eExit},
      {Page::Upgrade, MenuLayerHUDUpgrade::eExit},
      {Page::LanguageSelect, MenuLayerLanguageSelect::eConfirm},
  };
  const std::string page = menus->GetCurrentMenuName();
  for (const auto& [name, event] : kExits) {
    if (page != name) continue;
    menus->GetMenuVars().SetMenuEvent(event);
    return;
  }
  GameWorld* world = GameWorld::GetInstance();
  if (page != defaultMenuName) {
    // A ruin stays selected after its repair panel, because only its menu can free the villagers who work there.
    const Ref<Building> selected = world ? world->GetSelectedBuilding() : Ref<Building>();
    const bool staysSelected = page == Page::Repair && selected && selected->IsDestroyed();
    if (world && !staysSelected) world->CancelCurrentSelection();
    menus->StartMenu(defaultMenuName);
    return;
  }
  // This includes a new building that was dropped where it cannot stand.
  if (const Ref<Building> dragged = world ? world->GetDraggingBuilding() : Ref<Building>()) {
    dragged->CancelPlacement();
    return;
  }
  queueQuestion("QuitTitle", "QuitMessage", {{"Yes", [](PopupData&) { Device::Quit(); }}, {"No"}});
}

// ---- pause ----

void Game::OnPause(bool paused) {
  PlayerProfile::Instance().GameNotifications().CancelAllLocalNotifications();
  CameraController* camera = CameraController::GetInstance();
  if (camera) camera->OnLoseFocus();
  const GameWorld* world = GameWorld::GetInstance();
  if (paused) {
    if (world) SaveBeforePause();
  } else {
    if (world && world->IsFullyLoaded()) AdvertisingManager::Instance().PollOfferWallRewards(false);
    if (camera) camera->ResetTouchData();
  }
  AdvertisingManager::Instance().OnPause(paused);
}

void Game::SaveBeforePause() {
  GameWorld& world = *GameWorld::GetInstance();
  if (world.IsFullyLoaded()) {
    OwedReward::PayAll();
    world.ForceSaveNow();
  }
  if (Economy::Instance().XpLevelTruncated() < GameConfig::NOTIFICATION_MIN_LEVEL) return;
  QueueReminders();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_QUEUE_LOCAL_NOTIFICATIONS);
}

// Reminds the player tomorrow morning and evening, unless the daily gift is not due by then: its day begins at midnight
// UTC, which is later than the morning in the far east.
void Game::QueueReminders() {
  constexpr double kHour = 3600, kDay = 24 * kHour;
  const double now = Clock::GetDate() + Clock::GetLocalOffset();
  const double tomorrow = (std::floor(now / kDay) + 1) * kDay;
  for (const auto& [hour, tag] : {std::pair{18, "LNDailyRewardPM"}, {8, "LNDailyRewardAM"}}) {
    const double time = tomorrow + hour * kHour;
    const auto gameDay = int64_t(std::floor((GameClock::GetGameDateTime() + time - now) / kDay));
    if (DailyRewardsManager::Instance().WillRewardBeAvailable(gameDay))
      PlayerProfile::Instance().GameNotifications().QueueLocalNotification(GameNotifications::eReminder, time,
                                                                           phrase(tag, tag), tag);
  }
}
