#pragma once
#include <string>
#include <string_view>

#include "core/framework/MathUtils.h"
#include "core/framework/config/Deployment.h"

// Compile-time constants. Values for tuning are in the settings tables, developer switches in GameCheats.
struct GameConfig {
  // ---- the village ----
  static constexpr int LEVEL_CAP_SOFT = 100;  // of the player's experience level
  static constexpr int MIN_NUM_OF_PEOPLE = 5;
  static constexpr int POPULATION_CAP = 35;
  static constexpr int MAX_CRAFTING_SLOTS = 4;  // per workshop
  static constexpr int DAYS_PER_SEASON = 3;
  static constexpr const char* RESOURCE_ID_WATER = "Water";
  static constexpr bool ENABLE_BOAT_HOUSE_AUTO_SPAWN = true;
  static constexpr bool DISABLE_1_3_NEW_BUILDINGS = false;
  // For switching off single buildings. At present none is.
  static bool IsBuildingDisabled(std::string_view /*databaseID*/) { return false; }

  // ---- quests and levels ----
  static inline bool TUTORIAL_ENABLED = true;
  static constexpr int TUTORIAL_LEVEL_BLOCK = 3;
  static constexpr bool QUEST_MANAGER_REPORT_FILTER_RESULTS = false;
  // The number of simultaneous camp quests. The economy supplies it through the hook once it exists.
  static int MAX_ACTIVE_QUESTS() { return s_MaxActiveQuests ? s_MaxActiveQuests() : 5; }
  static inline int (*s_MaxActiveQuests)() = nullptr;

  // ---- frames and saves ----
  static constexpr int TARGET_FRAMERATE = 40;  // frames per second
  static constexpr int BUILDINGS_TO_LOAD_PER_FRAME = 5;
  static constexpr const char* GAME_WORLD_DEFAULT_FILE_NAME = "GameWorldSave9.dat";
  static constexpr int SECONDS_TO_ASSUME_NEW_SESSION = 30;

  // ---- interface ----
  static constexpr Colour COLOR_WARNING = MathUtils::ColorFromRGBA(255, 0, 0, 255);  // unaffordable, locked
  static constexpr Colour COLOR_OK = MathUtils::ColorFromRGBA(0, 255, 0, 255);       // affordable
  static constexpr Colour COLOR_CONFIRM = MathUtils::ColorFromRGBA(0, 255, 0, 255);  // a building may stand here
  static constexpr float HUD_MENU_FADE_SPEED = 4;                                    // fraction a second
  static constexpr float QX_MENU_FADE_TME = 0.25f;                                   // seconds
  static constexpr float FLOAT_AWAY_LIFETIME = 1.75f;                                // seconds
  static constexpr float FLOAT_AWAY_SPEED = 2.25f;                                   // metres a second
  static constexpr float IPAD_ASPECT_SCALE = 0.8f;
  static constexpr float IPAD_ASPECT_SCALE_HARVEST_MENU = 0.86f;
  static constexpr float PIXEL_C_ASPECT_SCALE = 0.95f;
  static constexpr const char* BUILDING_FALLBACK_ICON_PATH = "SVG/PNG/BuildingRenders/TestCube_3x3";
  static constexpr bool ENABLE_SELECTION_POST_EFFECT = false;
  static constexpr bool ENABLE_PEOPLE_MENU = true;
  static constexpr bool ENABLE_TASK_MENU = true;
  static constexpr bool USE_PROFANITY_FILTER = false;  // for names that the player types
  static constexpr bool DEBUG_MENU_ALLOWED = false;
  static constexpr bool DEBUG_TAPS_ALLOWED_OUTSIDE_SETTINGS = true;

  // ---- sound ----
  static constexpr float AUDIO_VOLUME_MUSIC = 0.5f;
  static constexpr float AUDIO_VOLUME_SFX = 0.25f;
  static constexpr const char* SFX_TOUCHDOWN = "SFX_ButtonTouchDown";
  static constexpr const char* SFX_TOUCHUP = "SFX_ButtonPress";
  static constexpr float AUDIO_LISTENER_HEIGHT_MIN = -10;
  static constexpr float AUDIO_LISTENER_HEIGHT_MAX = 35;

  // ---- external services ----
  static constexpr int NOTIFICATION_MIN_LEVEL = 2;
  static constexpr int ADVERTS_MIN_XP_LEVEL = 3;
  static constexpr bool ENABLE_CROSS_PROMOTION = false;
  static inline bool IAP_ENABLED = true;
  static constexpr int IAP_CHEST_MAX_ITEM_COUNT = 5;
  static inline bool SOCIAL_ENABLED = true;
  static constexpr int SOCIAL_POSTCARDS_COUNT = 5;
  static constexpr int SOCIAL_MESSAGE_FETCH_COOLDOWN = 30;     // seconds of game time, at least
  static constexpr int SOCIAL_MESSAGE_FETCH_FREQUENCY = 1800;  // seconds of game time
  static constexpr bool VIDEO_ADS_TEST_MODE = true;
  static const std::string& AD_NETWORK_APP_KEY() { return Deployment::Get().adNetworkKey; }
  static const std::string& VIDEO_ADS_GAME_ID_IOS() { return Deployment::Get().videoAdsGameIdIos; }
  static const std::string& VIDEO_ADS_GAME_ID_ANDROID() { return Deployment::Get().videoAdsGameIdAndroid; }
  static const std::string& OFFERWALL_APP_ID(bool isAmazon) {
    return isAmazon ? Deployment::Get().offerWallAppIdAmazon : Deployment::Get().offerWallAppId;
  }
  static const std::string& OFFERWALL_SECURITY_TOKEN(bool isAmazon) {
    return isAmazon ? Deployment::Get().offerWallTokenAmazon : Deployment::Get().offerWallToken;
  }

  // The folder of the data tables on the content server, and of their local copies below the save folder.
  static constexpr const char* DATABASE_CLOUD_DIRECTORY = "/TavrinDBv1_4_0/";
  static const std::string& LIVE_SERVER_ADDRESS() { return Deployment::Get().liveServer; }
  static const std::string& STAGING_SERVER_ADDRESS() { return Deployment::Get().stagingServer; }

  // ---- the weight of each loading step on the progress bar ----
  static constexpr int LOADING_NUM_TASKS_DATABASE_STATE = 100;
  static constexpr int NUM_LOADING_NUM_TASKS_DATABASE_STATE = 24;
  static constexpr int LOADING_NUM_TASKS_MENUXML_STATE = 150;
  static constexpr int NUM_LOADING_NUM_TASKS_MENUXML_STATE = 17;
  static constexpr int LOADING_NUM_TASKS_STATE_eGameState_LoadFullMenus2 = 10;
  static constexpr int LOADING_NUM_TASKS_LOAD_SUB_SCENE = 200;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_LOADDATA = 200;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_ECONOMY = 100;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_PEOPLE_MANAGER = 100;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_OBSTACLE_MANAGER = 100;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_WEATHER_MANAGER = 100;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_QUESTS_MANAGER = 200;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_SCAVENGE_MANAGER = 150;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_POST_PROCESS = 200;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_STATS_MANAGER = 100;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_BUILDING = 10;
  static constexpr int LOADING_NUM_TASKS_GAMEWORLD_MAX_BUILDINGS = 800;
  static constexpr int LOADING_TOTAL_TASKS =
      LOADING_NUM_TASKS_DATABASE_STATE * NUM_LOADING_NUM_TASKS_DATABASE_STATE +
      LOADING_NUM_TASKS_MENUXML_STATE * NUM_LOADING_NUM_TASKS_MENUXML_STATE +
      LOADING_NUM_TASKS_STATE_eGameState_LoadFullMenus2 + LOADING_NUM_TASKS_LOAD_SUB_SCENE +
      LOADING_NUM_TASKS_GAMEWORLD_LOADDATA + LOADING_NUM_TASKS_GAMEWORLD_ECONOMY +
      LOADING_NUM_TASKS_GAMEWORLD_PEOPLE_MANAGER + LOADING_NUM_TASKS_GAMEWORLD_OBSTACLE_MANAGER +
      LOADING_NUM_TASKS_GAMEWORLD_WEATHER_MANAGER + LOADING_NUM_TASKS_GAMEWORLD_QUESTS_MANAGER +
      LOADING_NUM_TASKS_GAMEWORLD_STATS_MANAGER + LOADING_NUM_TASKS_GAMEWORLD_SCAVENGE_MANAGER +
      LOADING_NUM_TASKS_GAMEWORLD_POST_PROCESS +
      LOADING_NUM_TASKS_GAMEWORLD_BUILDING * LOADING_NUM_TASKS_GAMEWORLD_MAX_BUILDINGS;
  static_assert(LOADING_TOTAL_TASKS == 14410);
};
