#pragma once
#include <string_view>

// The ids of the events that systems share; a comment names the data that an event carries. The quest tables use the
// same ids ("event:bldcmplt"), so they must not change.
struct GameEvents {
  static constexpr std::string_view GAME_EVENT_ID_SELECT_BUILDING = "SelectBuilding";  // the building
  static constexpr std::string_view GAME_EVENT_ID_CLEAR_SELECTION = "ClearSelection";
  static constexpr std::string_view GAME_EVENT_CAMP_FIRE_MOVED = "cfmove";
  static constexpr std::string_view GAME_EVENT_BUILDING_MOVED = "bmove";  // the building
  static constexpr std::string_view GAME_EVENT_BUILDING_PICKEDUP = "bup";
  static constexpr std::string_view GAME_EVENT_SEASON_CHANGE = "season";
  static constexpr std::string_view GAME_EVENT_DAMAGE_ALL_BUILDINGS = "dmgall";  // the damage
  static constexpr std::string_view GAME_EVENT_REPAIR_ALL_BUILDINGS = "repall";
  static constexpr std::string_view GAME_EVENT_LOD_DISABLE_ALL_BUILDING_RENDERERS = "loddisall";
  static constexpr std::string_view GAME_EVENT_REFRESH_ALL_BUILDINGS = "refall";
  static constexpr std::string_view GAME_EVENT_QUESTS_REFRESHED = "qstref";
  static constexpr std::string_view GAME_EVENT_QUESTS_CLAIMED = "qstClaim";
  static constexpr std::string_view GAME_EVENT_QUEST_COMPLETE = "qstComp";
  static constexpr std::string_view GAME_EVENT_SOCIAL_FETCHING_MESSAGES = "fbfetch";
  static constexpr std::string_view GAME_EVENT_SOCIAL_RECEIVED_MESSAGES = "fbreciv";
  static constexpr std::string_view GAME_EVENT_SOCIAL_REMOVED_MESSAGES = "fbremv";
  static constexpr std::string_view GAME_EVENT_OPEN_HARVEST = "opnhvst";  // the id of the building
  static constexpr std::string_view GAME_EVENT_OPEN_STORE = "opnstore";
  static constexpr std::string_view GAME_EVENT_OPEN_SPEEDUP = "openspd";
  static constexpr std::string_view GAME_EVENT_OPEN_MISSING_MATERIALS = "opnmissm";
  static constexpr std::string_view GAME_EVENT_HARVEST_COMPLETE = "hvstcmp";
  static constexpr std::string_view GAME_EVENT_HARVEST_RETURNED = "hvstret";
  static constexpr std::string_view GAME_EVENT_HARVEST_COLLECTED = "hvstcol";  // the id of the resource
  static constexpr std::string_view GAME_EVENT_STORE_FULL = "strful";
  static constexpr std::string_view GAME_EVENT_BUILDING_SELECTED = "bsel";  // the id of the building
  static constexpr std::string_view GAME_EVENT_JETTY_CLICKED = "jtyclik";
  static constexpr std::string_view GAME_EVENT_BUILDING_COMPLETE = "bldcmplt";  // the id of the building
  static constexpr std::string_view GAME_EVENT_STAT_UPDATED = "statup";         // the id of the statistic
  static constexpr std::string_view GAME_EVENT_ACHIEVEMENT_REPORTED = "achvrep";
  static constexpr std::string_view GAME_EVENT_ACHIEVEMENT_CLAIMED = "achClaim";
  static constexpr std::string_view GAME_EVENT_ACHIEVEMENS_LOADED = "achvload";
  static constexpr std::string_view GAME_EVENT_QUEUE_LOCAL_NOTIFICATIONS = "queLN";
  static constexpr std::string_view GAME_EVENT_LEVEL_UP_CLOSED = "lvlClose";
  static constexpr std::string_view GAME_EVENT_LANGUAGE_SELECTED = "langSel";
  static constexpr std::string_view GAME_EVENT_IAP_SUCCESS = "iapy";
};
