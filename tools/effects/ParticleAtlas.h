#pragma once
#include <map>
#include <string>

#include "Painting.h"

// A texture atlas with the images of all particles, so that all effects can be drawn in one batch.
class ParticleAtlas {
 public:
  // Adds an SVG drawing at its own size. Throws SourceError when it cannot be read.
  void Add(const std::string& name, const std::string& file);

  // Packs the images into FILE.pixels and writes their positions to FILE.images:
  //
  //   page WIDTH HEIGHT
  //   image NAME X Y WIDTH HEIGHT      # pixels from the bottom left
  void Write(const std::string& file) const;

 private:
  struct Image {
    Surface surface;
    int width, height;
  };
  std::map<std::string, Image> m_images;
};
