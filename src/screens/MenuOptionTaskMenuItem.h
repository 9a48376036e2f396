#pragma once
#include <string>

#include "Kiv/Menus/MenuOption.h"

class SVGImage;
class SVGPanel;
class SVGText;
struct TaskData;

// A recycled row of the task menu: one running task with its progress and the price of finishing it.
class MenuOptionTaskMenuItem : public MenuOption {
 public:
  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;

 private:
  void ShowIcon(const std::string& path);
  void ShowProgress(const TaskData& task);

  SVGImage* m_Icon = nullptr;
  SVGText *m_Title = nullptr, *m_TimeLeft = nullptr, *m_Price = nullptr;
  SVGEntity *m_ProgressBar = nullptr, *m_SpeedUpButton = nullptr;
  SVGPanel* m_CountFill = nullptr;
};
