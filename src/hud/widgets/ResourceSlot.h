#pragma once
#include <string>

class SceneBinder;
class SVGEntity;
class SVGImage;
class SVGText;

// One item of a cost: its icon, its name and "owned / needed" on a background. In a scene it is the widget `need`: a
// group NAME that holds NAME_Title, NAME_Count, NAME_Icon and NAME_BG.
struct ResourceSlot {
  void Bind(const SceneBinder& scene, const std::string& name);

  void ShowResource(const std::string& resourceId, int required);  // "People" stands for the free villagers
  void UpdateQuantity();                                           // after the player's stock has changed
  void SetEnabled(bool enabled);                                   // a disabled slot shows only a faint background

  SVGEntity* m_Root = nullptr;
  SVGText *m_Title = nullptr, *m_Quantity = nullptr;
  SVGImage* m_Icon = nullptr;
  SVGEntity* m_BG = nullptr;
  std::string m_ResourceID;  // "" while it shows no resource
  int m_Required = 0;
};
