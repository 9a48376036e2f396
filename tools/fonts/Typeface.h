#pragma once
#include <cairo.h>
#include <memory>
#include <string>

// The outlines of an installed typeface. Measures are shares of the letter size, y grows upwards from the line that the
// letters stand on.
class Typeface {
 public:
  // Looks for the file below a folder. Throws std::runtime_error when it is not there.
  Typeface(const std::string& folder, const std::string& file);
  ~Typeface();

  struct Letter {
    float advance = 0;
    float left = 0, right = 0, bottom = 0, top = 0;  // of its ink; all 0 for a blank
  };
  bool Has(char32_t code) const;
  Letter Measure(char32_t code) const;
  // Adds the outline to the painter's path, at its origin and in its units, y downwards.
  void AddOutline(char32_t code, cairo_t* painter) const;

 private:
  struct Face;
  std::unique_ptr<Face> m_face;
};
