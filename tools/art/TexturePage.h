#pragma once
#include <string>
#include <vector>

#include "ArtDefinitions.h"
#include "Drawings.h"

// Packs images into one or more textures and writes an XML file with their positions.
class TexturePage {
 public:
  // Throws SourceError.
  TexturePage(const ArtDefinitions::Page& definition, const Drawings& drawings);

  // Writes PATH.xml and PATH.pixels; further textures as PATH2.pixels and so on. Throws SourceError.
  void Write(const std::string& path) const;

 private:
  struct Image {
    std::vector<std::string> names;  // its own name first, then its aliases
    Surface surface;
    int x = 0, y = 0, texture = 0;
  };
  void AddImages(const Drawings& drawings);
  void AddAliases();
  void Pack();
  int HeightOf(int texture) const;

  const ArtDefinitions::Page& m_definition;
  std::vector<Image> m_images;
  int m_gap;  // around each image, filled with its edge pixels, so that mip levels do not mix neighbours
  int m_textures = 0;
};
