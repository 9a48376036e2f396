#pragma once
#include <map>
#include <string>
#include <vector>

#include "Painting.h"

// A collection of source drawings, found by name: SVG files, and PNG files for images that were rendered elsewhere.
class Drawings {
 public:
  // Throws SourceError when two drawings have the same name.
  void AddTree(const std::string& root);

  bool Has(const std::string& name) const { return m_drawings.contains(name); }
  // The sorted names of the drawings in a folder below a root, or of a single one given as FOLDER/NAME.
  std::vector<std::string> Below(const std::string& source) const;
  std::vector<std::string> All() const;

  // Paints a drawing; `longerSide` is its size in pixels, 0 for its original size. Throws SourceError.
  Surface Paint(const std::string& name, int longerSide = 0) const;
  // Paints a drawing into a rectangle of this size at the origin of the cairo context. Throws SourceError.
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
