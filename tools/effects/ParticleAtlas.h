#pragma once
#include <map>
#include <string>

#include "Painting.h"

// A texture atlas with the images of all particles, so that all effects can be drawn in one batch.
class ParticleAtlas {
 public:
  void Add(const std::string& name, const Surface& image) { m_images[name] = image; }

  // Packs the images into FILE.pixels and writes their positions to FILE.images. Throws SourceError.
  //
  //   page WIDTH HEIGHT
  //   image NAME X Y WIDTH HEIGHT      # pixels from the bottom left
  void Write(const std::string& file) const;

 private:
  std::map<std::string, Surface> m_images;
};
