#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/framework/debug/DebugMenu.h"

// What developers can do to the whole game: cheats, prepared villages, the clock, damage, test messages. Systems of
// their own add their own commands. They stand in the developer menu for as long as this lives.
class DeveloperCommands {
 public:
  DeveloperCommands();
  ~DeveloperCommands();
  DeveloperCommands(const DeveloperCommands&) = delete;
  DeveloperCommands& operator=(const DeveloperCommands&) = delete;

  // Once a frame: titles tell how things stand, for as long as somebody can read them.
  void Refresh();
  bool AreMenusHidden() const { return m_DebugHideMenus; }

 private:
  using Entry = Kiv::DebugMenu::Entry;
  using Command = std::function<void()>;
  using Title = std::function<std::string()>;

  void AddSwitches();
  void AddWorldCommands();
  void AddInterfaceCommands();

  Entry Add(const char* path, std::string title, Command command);
  // Its title changes by itself.
  void Add(const char* path, const char* firstTitle, Command command, Title title);
  // Destroys something: a second press within half a second does it.
  void AddConfirmed(const char* firstTitle, const char* title, float& timeLeft, const Command& command);
  // Turns a switch that its title shows from the first press on.
  void AddToggle(const char* firstTitle, const char* prefix, bool& isOn);

  std::vector<Entry> m_entries;
  std::vector<std::pair<Entry, Title>> m_titles;
  float m_UnloadWorldConfirm = 0, m_LoadDefaultWorldConfirm = 0;  // seconds left for the second press
  bool m_DebugHideMenus = false;
};
