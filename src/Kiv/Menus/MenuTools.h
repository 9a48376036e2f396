#pragma once
#include "Kiv/SVG/text/SVGText.h"

// Numbers and times as the interface writes them, for texts that are put together by code.
class MenuTools {
 public:
  static std::string GetFormattedNumber(int number, SVGTextNumberFormat format) {
    return SVGText::FormatNumber(number, format);
  }
};
