#pragma once
#include <string>

class SVGImage;
class SVGPanel;
class SVGText;

// The bubble over a building that has something to collect.
struct HarvestItem {
  SVGText* m_Label = nullptr;
  SVGText* m_Number = nullptr;
  SVGImage* m_Icon = nullptr;
  SVGPanel* m_BG = nullptr;
  std::string m_CurrentIcon;
  void SetIcon(const std::string& path);
  void RefreshBG();  // fits the background to the label, or hides it
  static void RefreshBG(SVGText* text, SVGPanel* panel);
};
