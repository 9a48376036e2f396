#pragma once
#include <functional>
#include <string>

// What the menus ask of the game above them. The game fills it in at start-up; until then the world is silent, at rest
// and up to date.
struct MenuHost {
  static MenuHost& Get() {
    static MenuHost s_host;
    return s_host;
  }

  std::function<void(const std::string& sound)> playSound = [](const std::string&) {};
  // A video covers everything. Asked once a frame by each layer that would take touches.
  std::function<bool()> isVideoPlaying = [] { return false; };
  // The world's camera must leave the fingers alone until all of them are lifted.
  std::function<void()> holdTouch = [] {};

  // ---- the load screen ----
  enum Season { eSpring, eSummer, eAutumn, eWinter };
  enum Download { eIdle, eCheckingForUpdates, eDownloadingUpdates };
  std::function<int()> getBootSeason = [] { return int(eSpring); };
  std::function<bool()> areTablesReady = [] { return true; };
  std::function<int()> getDownload = [] { return int(eIdle); };  // of tables, while they are not ready
};
