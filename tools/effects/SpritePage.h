#pragma once
#include <map>
#include <string>

#include "Painting.h"

// The pictures of all particles on one page, so that everything that flies through the air is drawn at once.
class SpritePage {
 public:
  // Takes a drawing (SVG) at its own size, a pixel for a unit. Throws SourceError when it cannot be read.
  void Add(const std::string& name, const std::string& file);

  // Packs the pictures and writes them as FILE.pixels, and as FILE.images where each one lies:
  //
  //   page WIDTH HEIGHT
  //   image NAME X Y WIDTH HEIGHT      # pixels from the bottom left
  void Write(const std::string& file) const;

 private:
  struct Picture {
    Surface surface;
    int width, height;
  };
  std::map<std::string, Picture> m_pictures;
};
