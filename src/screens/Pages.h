/*
 * Gives each page and popup name one constant, so that a misspelt one fails to compile instead of
 * failing at run time. Pages go to startPage, popups to showPopup and removePopup. The compiler
 * can't compare the text with the screen data, so a renamed page or layer must be changed in both
 * places.
 */
#pragma once
#include "Kiv/Menus/Navigation.h"

// The pages of the game, as content/screens/menus.screen names them.
namespace Page {
// These are plain pointers, so == between two of them compares addresses; compare the text
// instead.
inline constexpr const char* Achievements = "Achievements";
inline constexpr const char* Boot = "Boot";
inline constexpr const char* CampStatus = "CampStatus";
inline constexpr const char* Casino = "Casino";
inline constexpr const char* CoinStore = "CoinStore";
inline constexpr const char* Crafting = "Crafting";
inline constexpr const char* Credits = "Credits";
inline constexpr const char* GetPeople = "GetPeople";
inline constexpr const char* Harvest = "Harvest";
inline constexpr const char* HUD = "HUD";
inline constexpr const char* IAP = "IAP";
inline constexpr const char* Inbox = "Inbox";
inline constexpr const char* LanguageSelect = "LanguageSelect";
inline constexpr const char* LevelUp = "LevelUp";
inline constexpr const char* Quests = "Quests";
inline constexpr const char* Repair = "Repair";
inline constexpr const char* Settings = "Settings";
inline constexpr const char* StoreHouse = "StoreHouse";
inline constexpr const char* Tasks = "Tasks";
inline constexpr const char* ToolShed = "ToolShed";
inline constexpr const char* Upgrade = "Upgrade";
}  // namespace Page

// The popups, by the names of their layers.
namespace Popup {
// Some popups need their subject first: the camp and character name popups store it in their own
// ShowPopup, so open them through that and not by name alone.
inline constexpr const char* CampName = "MenuLayerCampNamePopup";
inline constexpr const char* CharacterName = "MenuLayerCharacterNamePopup";
inline constexpr const char* DailyRewards = "MenuLayerDailyRewardsPopup";
inline constexpr const char* Exchange = "MenuLayerExchangePopup";
inline constexpr const char* Generic = "MenuLayerGenericPopup";
inline constexpr const char* IAPCrate = "MenuLayerIAPCratePopup";
inline constexpr const char* RateApp = "MenuLayerRateAppPopup";
inline constexpr const char* Recycle = "MenuLayerRecyclePopup";
inline constexpr const char* Scavenge = "MenuLayerScavengePopup";
inline constexpr const char* SeasonChanged = "MenuLayerSeasonChangedPopup";
inline constexpr const char* SpeedUp = "MenuLayerSpeedUpPopup";
}  // namespace Popup
