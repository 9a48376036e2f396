#pragma once
#include <string>

class SVGEntity;
class SVGImage;
class SVGText;

// The bar over a building that is busy. The building fills it.
struct ProgressBar {
  SVGEntity* m_BarAnimationScaleNull = nullptr;  // its x scale shows the share that is done
  SVGImage* m_Icon = nullptr;
  SVGText* m_TimeVal = nullptr;
  std::string m_CurrentIcon;
  void SetIcon(const std::string& path);  // only when it differs
};
