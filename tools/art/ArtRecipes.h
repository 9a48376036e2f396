#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/SourceLines.h"

// What a .art source asks for. Names may hold one * that stands for any letters.
struct ArtRecipes {
  struct Page {
    std::string path;
    int levels = 1;
    std::vector<std::string> sources;                          // folders, or FOLDER/NAME
    std::vector<std::pair<std::string, int>> sizes;            // of the longer side in pixels; a later line wins
    std::vector<std::pair<std::string, std::string>> aliases;  // a name and the drawing it stands for
    std::vector<std::string> whites;
    SourceLine line;
  };
  struct Loose {
    std::string path;
    std::vector<std::string> names;
    int size = 0;  // 0: as drawn
    bool packed = false;
    SourceLine line;
  };
  struct Copy {
    std::string path, folder;
    bool packed = false;
  };
  std::vector<Page> pages;
  std::vector<Loose> loose;
  std::vector<Copy> copies;

  // Throws SourceError.
  void Read(const std::string& path);
};

// Whether a name fits a pattern; `rest` receives what the * stands for.
bool fitsPattern(const std::string& name, const std::string& pattern, std::string* rest = nullptr);
