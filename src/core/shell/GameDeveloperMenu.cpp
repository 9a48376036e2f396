/*
 * Fills the debug menu and keeps its titles up to date. RegisterDebugMenu creates the entries
 * during boot, and RefreshDebugMenu rewrites titles from the live values while the menu is open.
 * Commands run much later than their registration, so they look up the village at the moment of
 * the tap and hold pointers or references just to things that outlive the menu, such as global
 * switches and fields of Game. Two destructive commands need a second tap, for which
 * AddConfirmedCommand and RefreshConfirmedCommand share a countdown.
 */
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/DictionaryManager.h"
#include "core/framework/GameCheats.h"
#include "core/shell/Game.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Numbers.h"
#include "hud/MenuLayerHUD.h"
#include "quests/GameAlertManager.h"
#include "screens/SharedLayers.h"
#include "services/MobilePlatform.h"
#include "world/Building.h"

namespace {

using Command = std::function<void()>;
// The returned entry is the handle for changing the title later. Callers with a fixed title drop
// it.
Kiv::DebugMenu::Entry add(const char* path, std::string title, Command command) {
  return Kiv::DebugMenu::Instance().AddDebugMenuItem(path, std::move(title), std::move(command));
}

// A command that does nothing until there is a village.
template <class Act>
Command inWorld(const Act& act) {
  // The action is copied, since the argument is usually a temporary that is gone when the command
  // runs. The world is looked up at each run because it may not exist yet at registration.
  return [act] {
    if (GameWorld* world = GameWorld::GetInstance()) act(*world);
  };
}

// One row for a global switch. The pointer leads to the switch itself, so a change made elsewhere,
// such as by toggleEditMode, shows up in the title too.
struct CheatSwitch {
  const char *path, *prefix;
  bool* isOn;
};
// A new row is all that a new switch needs: RegisterSwitches and RefreshDebugMenu both work from
// this table.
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

// All switches that somebody needs who lays out the village; changes are kept while it is on.
void toggleEditMode() {
  // All seven switches get the same new value instead of being flipped one by one, so they agree
  // afterwards even if some had been changed separately.
  const bool on = !Game::IsEditModeActive();
  for (bool* cheat : {&GameCheats::BUILD_MENU_IS_FREE, &GameCheats::CAN_BUILD_ANYTHING,
                      &GameCheats::CAN_REMOVE_ANYTHING, &GameCheats::CAN_SELECT_ANYTHING,
                      &GameCheats::CAN_MOVE_ANYTHING, &GameCheats::LAYOUT_SCAVEGABLES, &GameCheats::BYPASS_BUILD_TIMES})
    *cheat = on;
  // Automatic saving follows the mode in both directions: leaving edit mode switches it off,
  // whatever it was before.
  if (GameWorld* world = GameWorld::GetInstance()) world->SetAutoSave(on);
}

void showTestMessage(MenuLayerMessage::Location location) {
  constexpr int kMostWaiting = 4;
  // The count is taken before the new message is added: with 4 waiting one more is queued, with 5
  // the call does nothing.
  if (MenuLayerMessage::GetMessageQueueCount() <= kMostWaiting)
    MenuLayerMessage::QueueMessage("Test Message: Tap to dismiss", location, -1);
}

// A command whose title ends in the state of a switch.
void addToggle(const char* path, const char* prefix, const char* firstTitle, bool& isOn) {
  // The command has to change its own entry, which exists only after add has received the command.
  // A shared pointer that is filled afterwards solves this.
  auto entry = std::make_shared<Kiv::DebugMenu::Entry>();
  *entry = add(path, firstTitle, [entry, prefix, &isOn] {
    // The title is rewritten on a tap and not by RefreshDebugMenu, so firstTitle shows until then.
    // A switch with the prefix "HideMenus:" that was off becomes "HideMenus:On" with the first
    // tap.
    isOn = !isOn;
    (*entry)->m_Title = std::string(prefix) + (isOn ? "On" : "Off");
  });
}

}  // namespace

// Runs as one of the steps of LoadNextMenuList. The entry handles in Game are empty before that,
// which RefreshDebugMenu checks.
void Game::RegisterDebugMenu() {
  Economy::Instance().CreateDebugEntries();
  Kiv::DebugMenu::Instance().AllowSecretTaps(true);
  RegisterSwitches();
  RegisterWorldCommands();
  RegisterInterfaceCommands();
}

void Game::RegisterSwitches() {
  // The titles are empty here because RefreshDebugMenu writes them, from the prefix and the
  // current value, while the menu is open.
  for (const CheatSwitch& cheat : kSwitches)
    m_switches.push_back({add(cheat.path, "", [isOn = cheat.isOn] { *isOn = !*isOn; }), cheat.prefix, cheat.isOn});
}

void Game::RegisterWorldCommands() {
  // This label and "autoSave" below are placeholders until the first refresh replaces them with a
  // title that includes the state.
  m_DebugMenuEntryEditMode = add("WORLD", "EditMode", toggleEditMode);
  // "UnloadWorld" is the label at registration. "UNLOAD WORLD" is the title that
  // RefreshConfirmedCommand shows between confirmations.
  AddConfirmedCommand(m_unloadWorld, "UNLOAD WORLD", "UnloadWorld",
                      inWorld([](GameWorld& world) { world.UnloadWorld(); }));
  AddConfirmedCommand(m_loadDefaultWorld, "RESET GAME", "defaultWorld", inWorld([](GameWorld& world) {
                        world.LoadDefaultWorld();
                        // Closing the menu also makes RefreshDebugMenu clear both countdowns.
                        Kiv::DebugMenu::Instance().Close();
                      }));
  m_DebugMenuEntryAutoSave =
      add("WORLD", "autoSave", inWorld([](GameWorld& world) { world.SetAutoSave(!world.AutoSave()); }));
  add("WORLD", "Save Now", inWorld([](GameWorld& world) {
        // The village and the profile are saved separately, so both calls are needed to keep the
        // current state of each.
        world.SaveWorld(GameWorld::GameDefaultSavePath(), true, false);
        PlayerProfile::Instance().Save();
      }));

  // The capture "path = path" makes a copy under the same name, as lambdas cannot capture
  // structured bindings directly before C++20. The same form is used for the lists below.
  for (const auto& [title, path] : {std::pair{"Start", "Levels/defaultWorld"},
                                    {"Early Game", "Levels/EarlyGame"},
                                    {"Mid Game", "Levels/MidGame"},
                                    {"Late Game", "Levels/LateGame"}})
    add("WORLD/LoadDemoWorld", title, inWorld([path = path](GameWorld& world) {
          world.LoadWorldFromResources(path);
          Kiv::DebugMenu::Instance().Close();
        }));

  // All times are in seconds: a day is 86400 and a week 604800. Going back uses the same call with
  // a negative value, -3600.
  constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  for (const auto& [title, seconds] : {std::pair{"FastForward 30 Sec", 30},
                                       {"FastForward 1 Min", kMinute},
                                       {"FastForward 5Min", 5 * kMinute},
                                       {"FastForward 1Hr", kHour},
                                       {"FastForward 1Day", kDay},
                                       {"FastForward 1Week", 7 * kDay},
                                       {"GoBack 1 Hour", -kHour}})
    add("TIME", title, [seconds = seconds] { PlayerProfile::Instance().FastForwardTime(seconds); });

  // The titles become "-10" to "-10000". These commands call static functions of Building, so they
  // are not wrapped in inWorld.
  for (const int damage : {10, 50, 100, 1000, 10000})
    add("WORLD/DAMAGE-AllBuildings", "-" + std::to_string(damage),
        [damage] { Building::DamageAllBuildings(float(damage)); });
  add("WORLD/DAMAGE-AllBuildings", "Repair", Building::RepairAllBuildings);
  add("ECONOMY/PEOPLE", "Spawn a Person", inWorld([](GameWorld& world) { world.GetPeopleManager().DBGSpawnPerson(); }));
  add("ECONOMY/PEOPLE", "Despawn An Idle Person",
      inWorld([](GameWorld& world) { world.GetPeopleManager().DBGKillIdlePerson(); }));
}

void Game::RegisterInterfaceCommands() {
  using Message = MenuLayerMessage;
  // A local array, so the "Queue All" command below captures a copy of it that lives as long as
  // the command.
  constexpr std::pair<const char*, Message::Location> kPlaces[] = {{"Tutorial Btm", Message::eTutorialBottom},
                                                                   {"Tutorial Left", Message::eTutorialLeft},
                                                                   {"Tutorial Right", Message::eTutorialRight},
                                                                   {"Objective", Message::eObjective},
                                                                   {"Narrator", Message::eNarrator}};
  add("HUD/TEST MESSAGES", "Queue All", [kPlaces] {
    for (const auto& [title, place] : kPlaces) showTestMessage(place);
  });
  for (const auto& [title, place] : kPlaces)
    add("HUD/TEST MESSAGES", title, [place = place] { showTestMessage(place); });

  add("HUD", "Select Language", [] {
    MenuRoot* menus = MenuRoot::Instance();
    if (!menus) return;
    // The current menu has to be noted before StartMenu replaces it, or the language menu would
    // not know where to return.
    MenuLayerLanguageSelect::SetPreviousMenu(menus->GetCurrentMenuName());
    menus->StartMenu("LanguageSelect");
  });
  add("HUD", "Trigger Chatter", inWorld([](GameWorld& world) {
        // The alert is attached to the object of the tool shed, so without that building nothing
        // happens.
        if (Building* shed = world.FindBuildingByID("ToolShed"))
          GameAlertManager::Instance().AddPriorityAlert(phrase("MASTER_FISHER_Title"), phrase("MSG_Butcher_neg_1"),
                                                        &shed->GetObject());
      }));
  addToggle("HUD", "ShowAllQuests", "ShowAllCampfireQuests", GameCheats::SHOW_ALL_QUESTS_AT_BOARD);
  addToggle("HUD", "Weather&Compass:", "Weather&Compass:Off", MenuLayerHUD::s_ShowCompassAndWeather);
  addToggle("HUD", "HideMenus:", "HideMenus:Off", m_DebugHideMenus);
  add("PERMISSIONS", "Run Test", [] {
    AndroidPermissions::Instance().RequestPermissions(
        {"android.permission.WRITE_EXTERNAL_STORAGE"},
        {"Access to external storage is required to save essential game data"});
  });
}

// Registers a command that runs on the second of two quick taps. The command object is captured by
// reference and must outlive the menu entry, which holds for the fields of Game passed here.
void Game::AddConfirmedCommand(ConfirmedCommand& command, const char* title, const char* label, Command act) {
  command.title = title;
  command.entry = add("WORLD", label, [&command, act = std::move(act)] {
    constexpr float kTimeToConfirm = .5f;  // seconds
    // Without a village a tap does not even start the countdown.
    if (!GameWorld::GetInstance()) return;
    // A first tap sets the countdown to 0.5. A second tap 0.3 seconds later finds about 0.2 left
    // and runs the action. After 0.6 seconds it finds a value below 0 and counts as a first tap
    // again.
    const bool isConfirmed = command.timeLeft > 0;
    // The countdown is cleared before the action runs, so a third tap has to be confirmed anew.
    command.timeLeft = isConfirmed ? 0 : kTimeToConfirm;
    if (isConfirmed) act();
  });
}

// Called once per refresh, as it takes the time of one frame off the countdown. While time is left
// the title reads "CONFIRM " with the remaining seconds, otherwise it is the normal title.
void Game::RefreshConfirmedCommand(ConfirmedCommand& command) {
  command.timeLeft -= Clock::GetDelta();
  command.entry->m_Title = command.title;
  if (command.timeLeft <= 0) return;
  command.entry->m_Title = "CONFIRM ";
  appendNumber(command.entry->m_Title, command.timeLeft);
}

// Titles tell how things stand, for as long as somebody can read them.
void Game::RefreshDebugMenu() {
  // One handle stands for all of them, since RegisterDebugMenu creates them in a single call.
  // Clearing the countdowns while the menu is closed means that a tap made before closing cannot
  // confirm one made after reopening.
  if (!Kiv::DebugMenu::Instance().IsOpen() || !m_unloadWorld.entry) {
    m_unloadWorld.timeLeft = m_loadDefaultWorld.timeLeft = 0;
    return;
  }
  for (const Switch& cheat : m_switches)
    cheat.entry->m_Title = std::string(cheat.prefix) + (*cheat.isOn ? "True" : "False");
  const GameWorld* world = GameWorld::GetInstance();
  m_DebugMenuEntryEditMode->m_Title = IsEditModeActive() ? "EDIT MODE: ON" : "EDIT MODE: OFF";
  m_DebugMenuEntryAutoSave->m_Title = world && world->AutoSave() ? "AutoSave (ON)" : "AutoSave (OFF)";
  RefreshConfirmedCommand(m_unloadWorld);
  RefreshConfirmedCommand(m_loadDefaultWorld);
}
