#pragma once
#include <algorithm>
#include <functional>
#include <vector>

#include "Kiv/Menus/MenuRoot.h"
#include "economy/Economy.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/WholeGame.h"
#include "screens/Pages.h"
#include "screens/popups/PopupData.h"
#include "world/Building.h"

// Opens each of the game's screens over the late village, with real contents.
struct BenchScreen {
  const char* name;
  std::function<void()> open;
};

inline Building* selectBuilding(const char* id, bool opensPanel) {
  Building* building = GameWorld::GetInstance()->FindBuildingByID(id);
  if (!building) std::abort();
  GameWorld::GetInstance()->SelectBuilding(building, opensPanel);
  return building;
}

// The HUD and the panels beside the island.
inline std::vector<BenchScreen> panels() {
  return {{"HUD", [] {}},
          {"BuildMenu", [] { MenuLayerHUDBuildMenu::GetInstance()->Show(); }},
          {"Crafting", [] { selectBuilding("Workshop", true); }},
          {"Harvest", [] { selectBuilding("BoatHouse", false), startPage(Page::Harvest); }},
          {"Quests", [] { selectBuilding("CampFire", true); }},
          {"CampStatus", [] { selectBuilding("Shelter1", true); }},
          {"StoreHouse", [] { selectBuilding("Store", true); }},
          {"ToolShed", [] { selectBuilding("ToolShed", true); }},
          {"Upgrade", [] {
             Building* store = selectBuilding("Store", false);
             store->SetLevel(1);  // at its last level the panel would offer no upgrade
             findLayer<MenuLayerHUDUpgrade>()->SetBuilding(store);
             startPage(Page::Upgrade);
           }}};
}

inline std::vector<BenchScreen> allScreens() {
  std::vector<BenchScreen> screens = panels();
  for (const char* page : {Page::Tasks, Page::GetPeople, Page::CoinStore, Page::IAP, Page::Casino, Page::Achievements,
                           Page::Inbox, Page::Settings, Page::LanguageSelect, Page::Credits, Page::LevelUp})
    screens.push_back({page, [page] { startPage(page); }});
  screens.push_back({"Notice", [] { queueNotice("QuitTitle", "QuitMessage"); }});
  screens.push_back(
      {"SpeedUp", [] { Economy::Instance().SpeedUpTask([] {}, [] { return 600; }, "SpeedUpExpedition"); }});
  screens.push_back(
      {"Exchange", [] { Economy::Instance().SpendResources(std::make_shared<ResourceBundle>("Plank", 9999)); }});
  return screens;
}

// Closes all panels and popups, including those that the game shows at the start.
inline void returnToHUD(const std::function<void()>& step) {
  for (int frame = 0; frame < 160; frame++) {
    removePopup({});
    if (frame % 40 == 0) {
      GameWorld::GetInstance()->CancelCurrentSelection();
      if (MenuLayerHUDBuildMenu::IsOpen()) MenuLayerHUDBuildMenu::GetInstance()->Hide();
      startPage(Page::HUD);
    }
    step();
  }
}

inline double median(std::vector<double> values) {
  std::ranges::sort(values);
  return values[values.size() / 2];
}
