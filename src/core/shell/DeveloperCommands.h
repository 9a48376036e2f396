#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/framework/debug/DebugMenu.h"

// The general commands of the developer menu: cheats, prepared villages, the clock, damage and test messages. Other
// systems add their own. The commands are removed when this object is destroyed.
class DeveloperCommands {
 public:
  DeveloperCommands();
  ~DeveloperCommands();
  DeveloperCommands(const DeveloperCommands&) = delete;
  DeveloperCommands& operator=(const DeveloperCommands&) = delete;

  // Called once per frame to update the titles that show a state.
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
  // Adds a command whose title is refreshed automatically.
  void Add(const char* path, const char* firstTitle, Command command, Title title);
  // Adds a destructive command, which needs a second press within half a second.
  void AddConfirmed(const char* firstTitle, const char* title, float& timeLeft, const Command& command);
  // Adds a toggle whose title shows its state after the first press.
  void AddToggle(const char* firstTitle, const char* prefix, bool& isOn);

  std::vector<Entry> m_entries;
  std::vector<std::pair<Entry, Title>> m_titles;
  float m_UnloadWorldConfirm = 0, m_LoadDefaultWorldConfirm = 0;  // seconds left for the second press
  bool m_DebugHideMenus = false;
};
