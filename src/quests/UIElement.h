#pragma once

// Parts of the interface that the lessons open one after the other.
enum class UIElement : int {
  eHUD_XP = 0,
  eHUD_Premium = 1,
  eHUD_Coins = 2,
  eHUD_Alert = 3,
  eHUD_Settings = 4,
  eHUD_Inbox = 5,
  eHUD_SeasonPips = 6,
  eHUD_People = 7,
  eHUD_Achievements = 8,
  eHUD_Notifications = 9,
  eBuild_OpenClose = 10,
  eIndicators_CharacterMessages = 11,
  eContext_Remove = 16,
  eContext_CampFireInfo = 18,
  eContext_Harvest = 20,
  eMenu_StoreHouse = 21,
  eAction_HarvestEntryPoint = 23,
  eHUDCampFire_Notification = 25,
  eHUD_QuestBoard = 26
};
