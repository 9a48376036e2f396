#pragma once
#include <string>

namespace Kiv {

// Switches of the framework and of the vector interface.
struct EngineConfig {
  static constexpr bool USE_AEB_SVG = true;  // scenes load from the binary format
  static constexpr bool SVG_DEBUG_LOAD_TIMES = true;
  static constexpr bool SVG_PARSE_DEBUG_LOGS = false;
  static constexpr bool SVG_CLAMP_ANIMATION_DELTA = true;
  static constexpr float SVG_MAX_ANIMATION_DELTA = 0.08f;  // the largest animation step per frame, in seconds

  static constexpr bool DEBUG_PARSE = false;
  static constexpr bool DEBUG_HTTP = false;
  static constexpr bool DEBUG_ANALYTICS = false;
  static constexpr bool DEBUG_SOCIAL = false;

  // The default for new text elements: the vertical position of a single line does not depend on its glyphs.
  static inline bool SVGTEXT_USE_FIXED_VERTICAL_ALIGNMENT = true;
  // The prefix of the paths of texture pages and resource icons.
  static inline std::string ASSET_MANAGER_ROOT = "AssetManager/";
};

}  // namespace Kiv
