#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The options of the command line, which `--help` explains.
struct ProgramOptions {
  bool help = false;          // only print the list of options
  bool headless = false;      // off-screen rendering, no audio device
  bool fixedStep = false;     // one step per frame, unthrottled; renders only on demand
  bool verbose = false;       // also log diagnostics for developers
  bool gpuPath = false;       // render as on a GPU, also with a software rasteriser
  bool developer = false;     // F1 opens the developer menu
  int width = 0, height = 0;  // 0: fit the display, or 1280x720 without one
  int64_t frames = -1;        // quit after this many frames
  std::string saves{}, data{};
  std::string scene{};  // loaded instead of the game
  std::optional<int64_t> seed{};
  std::optional<double> date{};  // seconds since 1970
  std::string input{}, stats{};
  struct Screenshot {
    std::string file;
    int64_t frame = -1;  // -1: the last frame
  };
  std::vector<Screenshot> screenshots{};

  // Returns false and sets `error` for invalid options.
  bool Read(int count, char** arguments, std::string& error);
  static const std::string& GetHelp();
};
