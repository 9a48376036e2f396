/*
 * Runs the start of the program as a state machine: StepBoot handles the state in m_GameState once
 * per call, and the state or its helper decides when to move on. Tables and menu lists are loaded
 * one per call so that the load screen can keep drawing. DrawSplash and TransitionToLoadScreen
 * share two fields: the first stamps the time at which the splash appeared, the second waits from
 * that time and then runs the fade which the first draws. After boot the same machine goes on,
 * with eLoadSubScene while a scene loads and eInScene while it runs.
 */
#include <algorithm>
#include <iterator>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/PlatformUtils.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/BootTables.h"
#include "core/shell/CloudDatabaseManager.h"
#include "core/shell/Game.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"
#include "presentation/camera/LODManager.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/ABTestingManager.h"
#include "services/analytics/Analytics.h"
#include "services/audio/AudioManager.h"
#include "services/platform/AndroidPermissions.h"
#include "services/purchases/IAPManager.h"
#include "services/social/SocialNetworkManager.h"

namespace {

// The boot does not get past eGameState_CheckPermissions until CheckPermissions returns true for
// this list, so an entry added here can hold up the start.
const std::vector<std::string> kPermissions = {"android.permission.WRITE_EXTERNAL_STORAGE"};
const std::vector<std::string> kPermissionReasons = {
    "Access to external storage is required to save essential game data"};

}  // namespace

// Whether this step loads something. Loading steps run without waiting for the next regular frame.
static bool isLoadingStep(Game::GameState state) {
  // This relies on the order of the enum: a state placed after eGameState_LoadDatabases counts as
  // loading. eInScene is the exception, since there it depends on the village.
  if (state != Game::eInScene) return state >= Game::eGameState_LoadDatabases;
  // In a scene, steps are hurried while the village loads behind a fully visible load screen.
  // While that screen is still fading in, regular frames continue.
  const GameWorld* world = GameWorld::GetInstance();
  const MenuLayerLoadScreen* screen = MenuLayerLoadScreen::GetInstance();
  return world && !world->IsFullyLoaded() && screen && screen->IsFullyVisible();
}

// Returns false while permission requests are pending or when a permission was refused, and true
// in every other state.
bool Game::StepBoot() {
  if (isLoadingStep(m_GameState)) Device::RequestImmediateStep();
  AndroidPermissions& permissions = AndroidPermissions::Instance();
  switch (m_GameState) {
    case eGameState_RequestPermissions:
      // The counter goes up with each refusal, so the first round uses the plain request and later
      // rounds use the variant with settings.
      if (m_AndroidPermissionRequests == 0)
        permissions.RequestPermissions(kPermissions, kPermissionReasons);
      else
        permissions.RequestPermissionsWithSettings(kPermissions, kPermissionReasons);
      m_GameState = eGameState_CheckPermissions;
      break;
    case eGameState_CheckPermissions:
      // Answers arrive over later frames. The state stays as it is meanwhile, so the request is
      // not repeated.
      if (!permissions.HasProcessedAllRequests()) {
        Kiv::Debug::Log("[AndroidPermissions] Waiting on pending requests");
        return false;
      }
      Kiv::Debug::Log("[AndroidPermissions] No pending requests");
      // A refusal leads back to the request, and there is no limit to the number of rounds.
      if (!permissions.CheckPermissions(kPermissions)) {
        m_AndroidPermissionRequests++;
        m_GameState = eGameState_RequestPermissions;
        return false;
      }
      m_GameState = eGameState_Boot;
      break;
    case eGameState_Boot:
      // With a counter that starts at 0, the first two calls just count and the third moves on.
      if (++m_StateFrameCounder == 3) m_GameState = eGameState_LoadTech;
      break;
    case eGameState_LoadTech:
      LODManager::Instance().Init();
      if (MenuRoot* menus = MenuRoot::Instance()) menus->LoadDictionary();
      m_GameState = eGameState_LoadProfile;
      break;
    case eGameState_LoadProfile:
      PlayerProfile::Instance().Load();
      MenuLayerLoadScreen::LoadSplash();
      m_GameState = eGameState_LoadBootMenus;
      break;
    case eGameState_LoadBootMenus:
      if (MenuRoot* menus = MenuRoot::Instance()) menus->BootStrapInit("UI/BootMenus.xml");
      m_GameState = eGameState_WaitForLoadScreen;
      break;
    // Spends one step without work, so the transition begins a frame after the boot menus were set
    // up.
    case eGameState_WaitForLoadScreen:
      m_GameState = eGameState_TransitionToLoadScreen;
      break;
    case eGameState_TransitionToLoadScreen:
      TransitionToLoadScreen();
      break;
    case eGameState_StartCloudSync:
      CloudDatabaseManager::Instance().Init();
      Analytics::Instance().InitService();
      m_GameState = eGameState_WaitForCloudSync;
      break;
    case eGameState_WaitForCloudSync:
      // Polled once per step until the manager is idle, with no time limit here. The test for the
      // A/B data below works the same way.
      if (CloudDatabaseManager::Instance().GetCurrentState() == CloudDatabaseManager::eIdle)
        m_GameState = eGameState_StartABTestSync;
      break;
    case eGameState_StartABTestSync:
      ABTestingManager::Instance().FetchABTest();
      m_GameState = eGameState_WaitForABTestSync;
      break;
    case eGameState_WaitForABTestSync:
      if (ABTestingManager::Instance().GetCurrentState() == ABTestingManager::eIdle)
        m_GameState = eGameState_LoadDatabases;
      break;
    case eGameState_LoadDatabases:
      // From here on, most states leave the choice of the next state to their helper, which stays
      // in the state for as many steps as it needs.
      LoadNextDatabase();
      break;
    case eGameState_LoadFullMenus1:
      LoadNextMenuList();
      break;
    case eGameState_LoadFullMenus2:
      AudioManager::Instance().SetMasterVolume(GameConfig::AUDIO_VOLUME_MUSIC);
      AudioManager::Instance().SetSFXMasterVolume(GameConfig::AUDIO_VOLUME_SFX);
      MenuLayerLoadScreen::CompleteTasks(GameConfig::LOADING_NUM_TASKS_STATE_eGameState_LoadFullMenus2);
      m_GameState = eEnterFirstScene;
      break;
    case eEnterFirstScene:
      EnterFirstScene();
      break;
    case eLoadSubScene:
      StepSubSceneLoad();
      break;
    case eInScene:
      ProcessInScene();
      break;
  }
  return true;
}

// Called once per step until the splash has faded and the load screen is fully visible.
void Game::TransitionToLoadScreen() {
  constexpr double kSplashTime = 2;  // seconds, at least
  constexpr float kFadeSpeed = 5;    // a second
  // A negative time means that DrawSplash has not drawn yet. The two seconds therefore count from
  // the first splash frame and not from the start of the program.
  if (m_TimeOfFirstSplashFrame < 0 || Clock::GetRealTime() - m_TimeOfFirstSplashFrame <= kSplashTime) return;
  // A fade from 1 to 0 takes 1 / 5 = 0.2 seconds. The value goes on falling below 0 while the load
  // screen appears, which is why its readers compare with <= 0 or clamp.
  m_SplashToLoadTransition -= kFadeSpeed * Clock::GetDelta();
  if (m_SplashToLoadTransition > 0) return;
  MenuLayerLoadScreen* screen = MenuLayerLoadScreen::GetInstance();
  // Without a load screen the boot continues at once, as there is nothing to wait for.
  if (screen) {
    screen->EnableLogo();
    if (!screen->IsFullyVisible()) return;
    // The bar needs its total before the following states report their shares through
    // CompleteTasks.
    screen->ResetLoadingBar();
    screen->AddTasks(GameConfig::LOADING_TOTAL_TASKS);
  }
  m_GameState = eGameState_StartCloudSync;
}

void Game::LoadNextDatabase() {
  // One table per call. The list needs at least one entry, because it is indexed before its size
  // is compared. With three entries the calls run 0, 1 and 2, and the third call leaves the
  // counter at 3, which ends the state.
  getTableLoadSteps()[size_t(m_DatabasesLoadSubstate++)]();
  MenuLayerLoadScreen::CompleteTasks(GameConfig::LOADING_NUM_TASKS_DATABASE_STATE);
  if (m_DatabasesLoadSubstate == int(getTableLoadSteps().size())) m_GameState = eGameState_LoadFullMenus1;
}

// Each menu list takes several frames itself.
void Game::LoadNextMenuList() {
  MenuRoot* menus = MenuRoot::Instance();
  // Returns before the counter changes, so the same step is tried again in the next frame until
  // the previous list is complete.
  if (menus && !menus->PollAdditiveMenuListLoad()) return;
  // With four lists kAfterLists is 5: step 0 runs the second stage, steps 1 to 4 load lists 0 to
  // 3, step 5 registers the debug menu, step 6 releases resources and step 7 leaves the state.
  constexpr int kFirstList = 1, kAfterLists = kFirstList + int(std::size(MenuRoot::c_MenuLists));
  const int step = m_LoadMenusSubstate++;
  if (step < kFirstList) {
    if (menus) menus->SecondStageInit();
  } else if (step < kAfterLists) {
    if (menus) menus->LoadAdditiveMenuList(MenuRoot::c_MenuLists[step - kFirstList], true);
  } else if (step == kAfterLists) {
    RegisterDebugMenu();
  } else if (step == kAfterLists + 1) {
    Resources::ReleaseUnused();
  } else {
    m_GameState = eGameState_LoadFullMenus2;
  }
  // Reported once for each step that got past the poll, the last one included: eight times with
  // four lists. A step added above changes the sum that the loading bar receives.
  MenuLayerLoadScreen::CompleteTasks(GameConfig::LOADING_NUM_TASKS_MENUXML_STATE);
}

// LoadSubScene itself sets m_GameState to eLoadSubScene when it accepts the request, so no state
// is assigned here.
void Game::EnterFirstScene() {
  AdvertisingManager::Instance().InitAdNetwork();
  if (Scenes::Find("/SceneRoot"))
    logError("AppRoot is likely in the sub-scene this is NOT supported , check the scene structure");
  else
    LoadSubScene(s_FirstScene, true);
}

void Game::StepSubSceneLoad() {
  // The first step after a request starts the load, and the following ones poll it.
  if (m_PendingLoadScene) {
    LoadPendingSubScene();
    return;
  }
  if (!PollLoading()) return;
  // This comes after PollLoading has made the scene current and begun its controller, and it is
  // repeated for each scene that is loaded.
  SocialNetworkManager::Instance().Initalize();
  MenuLayerLoadScreen::CompleteTasks(GameConfig::LOADING_NUM_TASKS_LOAD_SUB_SCENE);
  m_GameState = eInScene;
}

void Game::ProcessInScene() {
  if (SceneController* controller = GetCurrentSceneController()) {
    controller->Process();
    // Leaving here also keeps m_DesiredShowLoading at the true that LoadSubScene has just set; the
    // old controller would overwrite it below.
    if (m_GameState != eInScene) return;  // another scene is being loaded
    m_DesiredShowLoading = controller->ShouldShowLoading();
  }
  const GameWorld* world = GameWorld::GetInstance();
  // The products wait for a loaded village, and the flag keeps later frames and later villages
  // from initializing them again.
  if (!m_InitalizedIAP && world && world->IsFullyLoaded()) {
    IAPManager::Instance().InitializeProducts();
    m_InitalizedIAP = true;
  }
  SocialNetworkManager& friends = SocialNetworkManager::Instance();
  const int64_t sinceLastFetch = PlayerProfile::Instance().GetGameTime() - friends.GetLastMessageFetchTime();
  if (friends.CanFetchMessages() && sinceLastFetch >= GameConfig::SOCIAL_MESSAGE_FETCH_FREQUENCY)
    friends.FetchMessages(false);
}

// ---- the splash ----

// Draws the splash image on a white background until the load screen is ready. The image fades out first, then the
// background.
void Game::DrawSplash() {
  // The load screen has taken over, so the reference to the image is dropped.
  if (MenuLayerLoadScreen::GetInstance() && m_SplashToLoadTransition <= 0) {
    m_LoadingImage = nullptr;
    return;
  }
  if (m_SceneLoaded && !m_showloading) return;
  // The first call loads the image and starts the clock that TransitionToLoadScreen waits for.
  if (m_TimeOfFirstSplashFrame < 0) {
    m_LoadingImage = PlatformUtils::LoadTexture("UI/splash", true);
    m_TimeOfFirstSplashFrame = Clock::GetRealTime();
  }
  constexpr float kImageGone = .3f;  // the point of the transition at which only the background is left
  // At a transition of 0.65 the background is clamped to 1 and the image is at 0.35 / 0.7 = 0.5.
  // At 0.15 the background is at 0.5 and the image is gone.
  const float backgroundAlpha = std::clamp(m_SplashToLoadTransition / kImageGone, 0.f, 1.f);
  const float imageAlpha = std::max((m_SplashToLoadTransition - kImageGone) / (1 - kImageGone), 0.f);
  const float width = float(ImmediateGui::GetWidth()), height = float(ImmediateGui::GetHeight());
  ImmediateGui::DrawFill({0, 0, width, height}, {1, 1, 1, backgroundAlpha});
  // The image is twice as wide as high and fills at most 90% of the screen. On 1920 x 1080 the
  // height is 0.9 * min(960, 1080) = 864 and the width 1728, which leaves margins of 96 and 108.
  const float imageHeight = .9f * std::min(width / 2, height), imageWidth = 2 * imageHeight;
  ImmediateGui::DrawTexture({(width - imageWidth) / 2, (height - imageHeight) / 2, imageWidth, imageHeight},
                            m_LoadingImage, {1, 1, 1, imageAlpha});
}
