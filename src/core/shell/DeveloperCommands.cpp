#include "core/shell/DeveloperCommands.h"

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameCheats.h"
#include "core/shell/Game.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/PeopleManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "hud/MenuLayerHUD.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/Pages.h"
#include "screens/shared/MenuLayerLanguageSelect.h"
#include "screens/shared/MenuLayerMessage.h"
#include "services/platform/AndroidPermissions.h"
#include "world/Building.h"

namespace {

// Wraps a command that needs the world; without one it does nothing.
template <class Act>
std::function<void()> inWorld(const Act& act) {
  return [act] {
    if (GameWorld* world = GameWorld::GetInstance()) act(*world);
  };
}

// Loads another village in place of the current one, of which a copy is kept.
template <class Load>
std::function<void()> replaceVillage(const Load& load) {
  return inWorld([load](GameWorld& world) {
    if (world.ArchiveSave())
      load(world);
    else
      logError("The village was not replaced, because it could not be saved and copied first.");
    Kiv::DebugMenu::Instance().Close();
  });
}

struct CheatSwitch {
  const char *path, *prefix;
  bool* isOn;
};
const CheatSwitch kSwitches[] = {
    {"CHEATS", "SKIP HARVEST TIME: ", &GameCheats::SKIP_HARVEST_TIME},
    {"CHEATS", "SKIP CRAFTING TIME: ", &GameCheats::SKIP_CRAFTING_TIME},
    {"CHEATS", "FREE CRAFTING: ", &GameCheats::CRAFTING_IS_FREE},
    {"CHEATS", "IGNORE STORE LIMIT: ", &GameCheats::IGNORE_STORE_LIMIT},
    {"CHEATS", "BUILD ANYWHERE: ", &GameCheats::CAN_BUILD_ANYWHERE},
    {"CHEATS/EditMode", "SKIP BUILD TIME: ", &GameCheats::BYPASS_BUILD_TIMES},
    {"CHEATS/EditMode", "FREE BUILD MENU: ", &GameCheats::BUILD_MENU_IS_FREE},
    {"CHEATS/EditMode", "BUILD ANYTHING: ", &GameCheats::CAN_BUILD_ANYTHING},
    {"CHEATS/EditMode", "CAN SELECT ANYTHING: ", &GameCheats::CAN_SELECT_ANYTHING},
    {"CHEATS/EditMode", "CAN MOVE ANYTHING: ", &GameCheats::CAN_MOVE_ANYTHING},
    {"CHEATS/EditMode", "CAN REMOVE ANYTHING: ", &GameCheats::CAN_REMOVE_ANYTHING},
    {"CHEATS/EditMode", "LAYOUT SCAVENGABLES: ", &GameCheats::LAYOUT_SCAVEGABLES},
    {"CHEATS", "OBEY SOFT CAP: ", &GameCheats::OBEY_SOFT_CAP},
    {"CHEATS", "SOAK TEST: ", &GameCheats::SOAK_TEST},
};

// Edit mode combines the switches for laying out a village. It also turns autosave on, and off again when it ends.
void toggleEditMode() {
  const bool on = !Game::IsEditModeActive();
  for (bool* cheat : {&GameCheats::BUILD_MENU_IS_FREE, &GameCheats::CAN_BUILD_ANYTHING,
                      &GameCheats::CAN_REMOVE_ANYTHING, &GameCheats::CAN_SELECT_ANYTHING,
                      &GameCheats::CAN_MOVE_ANYTHING, &GameCheats::LAYOUT_SCAVEGABLES, &GameCheats::BYPASS_BUILD_TIMES})
    *cheat = on;
  if (GameWorld* world = GameWorld::GetInstance()) world->SetAutoSave(on);
}

void showTestMessage(MenuLayerMessage::Location location) {
  constexpr int kMaxQueued = 4;
  if (MenuLayerMessage::GetMessageQueueCount() <= kMaxQueued)
    MenuLayerMessage::QueueMessage("Test Message: Tap to dismiss", location, -1);
}

}  // namespace

DeveloperCommands::DeveloperCommands() {
  AddSwitches();
  AddWorldCommands();
  AddInterfaceCommands();
}

DeveloperCommands::~DeveloperCommands() {
  for (const Entry& entry : m_entries) Kiv::DebugMenu::Instance().RemoveDebugMenuItem(entry);
}

void DeveloperCommands::Refresh() {
  if (!Kiv::DebugMenu::Instance().IsOpen()) {
    m_UnloadWorldConfirm = m_LoadDefaultWorldConfirm = 0;
    return;
  }
  m_UnloadWorldConfirm -= Clock::GetDelta();
  m_LoadDefaultWorldConfirm -= Clock::GetDelta();
  for (const auto& [entry, title] : m_titles) entry->m_Title = title();
}

// ---- the commands ----

void DeveloperCommands::AddSwitches() {
  for (const CheatSwitch& cheat : kSwitches)
    Add(
        cheat.path, "", [isOn = cheat.isOn] { *isOn = !*isOn; },
        [&cheat] { return std::string(cheat.prefix) + (*cheat.isOn ? "True" : "False"); });
}

void DeveloperCommands::AddWorldCommands() {
  Add("WORLD", "EditMode", toggleEditMode,
      [] { return Game::IsEditModeActive() ? "EDIT MODE: ON" : "EDIT MODE: OFF"; });
  AddConfirmed("UnloadWorld", "UNLOAD WORLD", m_UnloadWorldConfirm,
               inWorld([](GameWorld& world) { world.UnloadWorld(); }));
  AddConfirmed("defaultWorld", "RESET GAME", m_LoadDefaultWorldConfirm,
               replaceVillage([](GameWorld& world) { world.LoadDefaultWorld(); }));
  Add("WORLD", "autoSave", inWorld([](GameWorld& world) { world.SetAutoSave(!world.AutoSave()); }), [] {
    const GameWorld* world = GameWorld::GetInstance();
    return world && world->AutoSave() ? "AutoSave (ON)" : "AutoSave (OFF)";
  });
  Add("WORLD", "Save Now", inWorld([](GameWorld& world) {
        world.SaveWorld(GameWorld::GameDefaultSavePath(), true, false);
        PlayerProfile::Instance().Save();
      }));

  for (const auto& [title, path] : {std::pair{"Start", "Levels/defaultWorld"},
                                    {"Early Game", "Levels/EarlyGame"},
                                    {"Mid Game", "Levels/MidGame"},
                                    {"Late Game", "Levels/LateGame"}})
    Add("WORLD/LoadDemoWorld", title,
        replaceVillage([path = path](GameWorld& world) { world.LoadWorldFromResources(path); }));

  constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  for (const auto& [title, seconds] : {std::pair{"FastForward 30 Sec", 30},
                                       {"FastForward 1 Min", kMinute},
                                       {"FastForward 5Min", 5 * kMinute},
                                       {"FastForward 1Hr", kHour},
                                       {"FastForward 1Day", kDay},
                                       {"FastForward 1Week", 7 * kDay},
                                       {"GoBack 1 Hour", -kHour}})
    Add("TIME", title, [seconds = seconds] { PlayerProfile::Instance().FastForwardTime(seconds); });

  for (const int damage : {10, 50, 100, 1000, 10000})
    Add("WORLD/DAMAGE-AllBuildings", "-" + std::to_string(damage),
        [damage] { Building::DamageAllBuildings(float(damage)); });
  Add("WORLD/DAMAGE-AllBuildings", "Repair", Building::RepairAllBuildings);
  Add("ECONOMY/PEOPLE", "Spawn a Person", inWorld([](GameWorld& world) { world.GetPeopleManager().DBGSpawnPerson(); }));
  Add("ECONOMY/PEOPLE", "Despawn An Idle Person",
      inWorld([](GameWorld& world) { world.GetPeopleManager().DBGKillIdlePerson(); }));
}

void DeveloperCommands::AddInterfaceCommands() {
  using Message = MenuLayerMessage;
  constexpr std::pair<const char*, Message::Location> kLocations[] = {{"Tutorial Btm", Message::eTutorialBottom},
                                                                      {"Tutorial Left", Message::eTutorialLeft},
                                                                      {"Tutorial Right", Message::eTutorialRight},
                                                                      {"Objective", Message::eObjective},
                                                                      {"Narrator", Message::eNarrator}};
  Add("HUD/TEST MESSAGES", "Queue All", [kLocations] {
    for (const auto& [title, location] : kLocations) showTestMessage(location);
  });
  for (const auto& [title, location] : kLocations)
    Add("HUD/TEST MESSAGES", title, [location = location] { showTestMessage(location); });

  Add("HUD", "Select Language", [] {
    MenuRoot* menus = MenuRoot::Instance();
    if (!menus) return;
    MenuLayerLanguageSelect::SetPreviousMenu(menus->GetCurrentMenuName());
    menus->StartMenu(Page::LanguageSelect);
  });
  Add("HUD", "Trigger Chatter", inWorld([](GameWorld& world) {
        if (Building* shed = world.FindBuildingByID("ToolShed"))
          GameAlertManager::Instance().AddPriorityAlert(phrase("MASTER_FISHER_Title"), phrase("MSG_Butcher_neg_1"),
                                                        &shed->GetObject());
      }));
  AddToggle("ShowAllCampfireQuests", "ShowAllQuests", GameCheats::SHOW_ALL_QUESTS_AT_BOARD);
  AddToggle("Weather&Compass:Off", "Weather&Compass:", MenuLayerHUD::s_ShowCompassAndWeather);
  AddToggle("HideMenus:Off", "HideMenus:", m_DebugHideMenus);
  // They aim the spotlight, reset scrolling lists and steer the opening flight.
  Add(
      "HUD", "DeveloperKeys:Off",
      [] {
        if (MenuRoot* menus = MenuRoot::Instance())
          menus->SetDevelopmentMenusEnabled(!menus->DevelopmentMenusEnabled());
      },
      [] {
        const MenuRoot* menus = MenuRoot::Instance();
        return menus && menus->DevelopmentMenusEnabled() ? "DeveloperKeys:On" : "DeveloperKeys:Off";
      });
  Add("PERMISSIONS", "Run Test", [] {
    AndroidPermissions::Instance().RequestPermissions(
        {"android.permission.WRITE_EXTERNAL_STORAGE"},
        {"Access to external storage is required to save essential game data"});
  });
}

// ---- adding a command ----

DeveloperCommands::Entry DeveloperCommands::Add(const char* path, std::string title, Command command) {
  m_entries.push_back(Kiv::DebugMenu::Instance().AddDebugMenuItem(path, std::move(title), std::move(command)));
  return m_entries.back();
}

void DeveloperCommands::Add(const char* path, const char* firstTitle, Command command, Title title) {
  m_titles.emplace_back(Add(path, firstTitle, std::move(command)), std::move(title));
}

void DeveloperCommands::AddConfirmed(const char* firstTitle, const char* title, float& timeLeft,
                                     const Command& command) {
  const auto press = [&timeLeft, command] {
    constexpr float kTimeToConfirm = .5f;  // seconds
    if (!GameWorld::GetInstance()) return;
    const bool isConfirmed = timeLeft > 0;
    timeLeft = isConfirmed ? 0 : kTimeToConfirm;
    if (isConfirmed) command();
  };
  Add("WORLD", firstTitle, press, [&timeLeft, title] {
    std::string text = timeLeft > 0 ? "CONFIRM " : title;
    if (timeLeft > 0) appendNumber(text, timeLeft);
    return text;
  });
}

void DeveloperCommands::AddToggle(const char* firstTitle, const char* prefix, bool& isOn) {
  const size_t index = m_entries.size();
  Add("HUD", firstTitle, [this, index, prefix, &isOn] {
    isOn = !isOn;
    m_entries[index]->m_Title = std::string(prefix) + (isOn ? "On" : "Off");
  });
}
