#pragma once
#include <functional>
#include <string>

// Callbacks from the menus into the game. The game sets them at start-up; until then they return neutral defaults.
struct MenuHost {
  static MenuHost& Get() {
    static MenuHost s_host;
    return s_host;
  }

  std::function<void(const std::string& sound)> playSound = [](const std::string&) {};
  // A video covers everything. Asked once a frame by each layer that would take touches.
  std::function<bool()> isVideoPlaying = [] { return false; };
  // Makes the world camera ignore the current touches until all of them have ended.
  std::function<void()> holdTouch = [] {};

  // ---- the load screen ----
  enum Season { eSpring, eSummer, eAutumn, eWinter };
  enum Download { eIdle, eCheckingForUpdates, eDownloadingUpdates };
  std::function<int()> getBootSeason = [] { return int(eSpring); };
  std::function<bool()> areTablesReady = [] { return true; };
  std::function<int()> getDownload = [] { return int(eIdle); };  // of tables, while they are not ready
};
