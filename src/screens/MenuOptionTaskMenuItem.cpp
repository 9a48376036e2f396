/*
 * Fills one row of the task list from the entry of the menu's shared vector at the row's index.
 * SetMenuData must run first, as it binds the parts that Refresh writes to. The price dates from
 * the last Reprice, whereas the time left is asked afresh.
 */
#include "screens/MenuOptionTaskMenuItem.h"

#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "hud/widgets/Amounts.h"
#include "screens/MenuLayerTaskMenu.h"

void MenuOptionTaskMenuItem::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  const SceneBinder row(GetEntity());
  row.Bind(m_Icon, "Icon");
  row.Bind(m_Title, "Title");
  row.Bind(m_TimeLeft, "TimeLeft");
  row.Bind(m_Price, "Price");
  row.Bind(m_ProgressBar, "Progress_Null");
  row.Bind(m_SpeedUpButton, "SpeedUpButton");
  row.Bind(m_CountFill, "ProgressFill");
  m_Title->SetTextBoxType(SVGTextBox_Fit);
}

void MenuOptionTaskMenuItem::Refresh(int index) {
  MenuOption::Refresh(index);
  const std::vector<TaskData>& tasks = MenuLayerTaskMenu::GetTaskData();
  // Past the end the row keeps its old contents. A negative index becomes huge in the cast and is
  // caught, too.
  if (size_t(index) >= tasks.size()) return;
  const TaskData& task = tasks[size_t(index)];
  m_Title->SetText(task.m_BuildingName + ":" + task.m_LocalisedTaskName);
  m_Price->SetNumber(task.m_PremiumCost, SVGTextNumberFormat_Separated);
  ShowIcon(task.m_IconPath);
  ShowProgress(task);
}

// Resource icons are on the texture pages, whereas building renders are separate files.
void MenuOptionTaskMenuItem::ShowIcon(const std::string& path) {
  if (MenuRoot::Instance()->GetTexturePages()->GetTextureMapping(imageNameOf(path)))
    m_Icon->SetTexture(path);
  else
    m_Icon->SetTextureFromPath(path);
}

void MenuOptionTaskMenuItem::ShowProgress(const TaskData& task) {
  const int secondsLeft = task.m_TimeLeftCallback ? task.m_TimeLeftCallback() : 0;
  const bool isRunning = secondsLeft > 0;
  m_TimeLeft->SetVisible(isRunning);
  m_ProgressBar->SetVisible(isRunning);
  // A task without a time callback has no bar but keeps its button.
  m_SpeedUpButton->SetVisible(isRunning || !task.m_TimeLeftCallback);
  if (!isRunning) return;
  showDuration(*m_TimeLeft, secondsLeft);
  // With 50 of 200 seconds left the crop is 1 - 0.25 = 0.75. The max prevents a division by zero,
  // the clamp a negative crop when more time is left than the duration.
  m_CountFill->SetHorizontalFillCrop(clamp01(1 - float(secondsLeft) / float(std::max(task.m_TaskDurationSeconds, 1))));
}
