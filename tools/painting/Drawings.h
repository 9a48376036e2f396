#pragma once
#include <map>
#include <string>
#include <vector>

#include "Painting.h"

// The drawings of some folder trees, by name: SVG, or PNG for what was rendered elsewhere.
class Drawings {
 public:
  // Throws SourceError when two drawings have the same name.
  void AddTree(const std::string& root);

  // Names in the order of the alphabet; `source` is a folder below a root, or FOLDER/NAME.
  std::vector<std::string> Below(const std::string& source) const;
  std::vector<std::string> All() const;

  // Paints a drawing; `longerSide` is its size in pixels, 0 for as large as it was drawn. Throws SourceError.
  Surface Paint(const std::string& name, int longerSide = 0) const;
  // Paints a drawing into a rectangle of this size at the painter's origin. Throws SourceError.
  void PaintOn(cairo_t* painter, const std::string& name, double width, double height) const;

 private:
  struct Art;
  struct Drawing {
    std::string folder, file;
    mutable std::shared_ptr<const Art> art;  // read when first painted
  };
  const Art& Find(const std::string& name) const;

  std::map<std::string, Drawing> m_drawings;
};
