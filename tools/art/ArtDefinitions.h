#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/SourceLines.h"

// The content of a .art source. Names may contain one * as a wildcard.
struct ArtDefinitions {
  struct Page {
    std::string path;
    int levels = 1;
    std::vector<std::string> sources;  // folders, or single images as FOLDER/NAME
    // Of the longer side in pixels. Later entries override earlier ones.
    std::vector<std::pair<std::string, int>> sizes;
    std::vector<std::pair<std::string, std::string>> aliases;  // an alias and the image that it stands for
    std::vector<std::string> whites;                           // names of plain white images
    SourceLine line;
  };
  struct LooseImages {
    std::string path;
    std::vector<std::string> names;
    int size = 0;  // of the longer side in pixels; 0 keeps the drawn size
    bool packed = false;
    SourceLine line;
  };
  struct Copy {
    std::string path, folder;
    bool packed = false;
  };
  std::vector<Page> pages;
  std::vector<LooseImages> loose;
  std::vector<Copy> copies;

  // Throws SourceError.
  void Read(const std::string& path);
};
