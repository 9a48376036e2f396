#pragma once
#include <cairo.h>
#include <memory>
#include <string>

// The glyph outlines of an installed typeface. Lengths are fractions of the font size, and y grows up from the
// baseline.
class Typeface {
 public:
  // Searches the folder and its subfolders for a typeface such as Cantarell-Bold. Throws std::runtime_error when it is
  // missing.
  Typeface(const std::string& folder, const std::string& name);
  ~Typeface();

  struct GlyphMetrics {
    float advance = 0;
    float left = 0, right = 0, bottom = 0, top = 0;  // of the outline; all 0 for a space
  };
  bool Has(char32_t code) const;
  GlyphMetrics Measure(char32_t code) const;
  // Adds the outline to the painter's path, with the pen at the origin and y downwards.
  void AddOutline(char32_t code, cairo_t* painter) const;

 private:
  struct Face;
  std::unique_ptr<Face> m_face;
};
