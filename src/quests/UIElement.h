#pragma once

// Interface elements that the tutorial reveals one after the other. The numbers are saved, so they never change.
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
  eIndicators_HealthBars = 12,
  eIndicators_FloatAwayText = 13,
  eIndicators_HarvestIcons = 14,
  eInidcators_ProgressBars = 15,
  eContext_Remove = 16,
  eContext_Sell = 17,
  eContext_CampFireInfo = 18,
  eContext_Scavenge = 19,
  eContext_Harvest = 20,
  eMenu_StoreHouse = 21,
  eMenu_ToolShed = 22,
  eAction_HarvestEntryPoint = 23,
  eContext_SpeedUp = 24,
  eHUDCampFire_Notification = 25,
  eHUD_QuestBoard = 26,
  eCount = 27
};
