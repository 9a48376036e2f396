#pragma once
#include <string>
#include <vector>

#include "ArtRecipes.h"
#include "Drawings.h"

// Packs drawings onto one texture, or several when they do not fit, and says in an XML file where each lies.
class TexturePage {
 public:
  // Throws SourceError.
  TexturePage(const ArtRecipes::Page& recipe, const Drawings& drawings);

  // Writes PATH.xml and PATH.pixels; further textures as PATH2.pixels and so on. Throws SourceError.
  void Write(const std::string& path) const;

 private:
  struct Picture {
    std::vector<std::string> names;  // its own first
    Surface surface;
    int x = 0, y = 0, texture = 0;
  };
  void Take(const Drawings& drawings);
  void AddAliases();
  void Arrange();
  int HeightOf(int texture) const;

  const ArtRecipes::Page& m_recipe;
  std::vector<Picture> m_pictures;
  int m_gap;  // round each picture, filled with its edge, so that neighbours never mix
  int m_textures = 0;
};
