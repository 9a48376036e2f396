#include "screens/MenuLayerTaskMenu.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "screens/shop/PearlShortage.h"
#include "services/audio/AudioManager.h"
#include "world/Building.h"

bool MenuLayerTaskMenu::Instance() {
  const bool isInstanced = MenuLayerQXMenu::Instance();
  Bind(m_SpeedUpAllNull, "SpeedUpAllNull");
  Bind(m_SpeedUpAllPrice, "SpeedUpAllPrice");
  m_ScrollPanel = FindScrollPanel("Scroll_Null");
  return isInstanced;
}

void MenuLayerTaskMenu::EnterPage() {
  MenuLayerQXMenu::EnterPage();
  AudioManager::Instance().PlaySFX("SFX_MenuSwipe");
  FetchTaskData();
}

void MenuLayerTaskMenu::Process() {
  MenuLayerQXMenu::Process();
  if (!HasFocus()) return;
  if (GameClock::GetGameTime() != m_LastRefresh) RecalculatePrices();
  HandleMenuEvent();
}

// ---- the list ----

// Every building is asked, because a workshop with a finished product does not count as being in progress although its
// other recipes still run.
void MenuLayerTaskMenu::FetchTaskData() {
  s_TaskData.clear();
  for (const Ref<Building>& building : GameWorld::GetInstance()->GetAllBuildings())
    if (building) building->AddToTaskMenu(s_TaskData);
  RecalculatePrices();
}

void MenuLayerTaskMenu::RecalculatePrices() {
  const auto isPriced = [](const TaskData& task) { return task.m_Callback && task.m_TimeLeftCallback; };
  for (TaskData& task : s_TaskData) task.Reprice();
  std::erase_if(s_TaskData, [&](const TaskData& task) { return isPriced(task) && task.m_TimeLeft <= 0; });
  std::ranges::stable_sort(s_TaskData, {}, &TaskData::m_TimeLeft);

  m_TotalPrice = 0;
  for (const TaskData& task : s_TaskData) m_TotalPrice += isPriced(task) ? task.m_PremiumCost : 0;
  const bool hasSeveral = s_TaskData.size() > 1;
  if (hasSeveral) m_TotalPrice = int(m_BuyAllRate * float(m_TotalPrice));
  m_SpeedUpAllNull->SetVisible(hasSeveral);
  m_SpeedUpAllPrice->SetNumber(m_TotalPrice, SVGTextNumberFormat_Separated);

  m_ScrollPanel->SetVirtualSize(int(s_TaskData.size()));
  m_ScrollPanel->RefreshItems();
  m_LastRefresh = GameClock::GetGameTime();
  // Finishing the last task may have started another page, such as the level-up, which must not be overruled.
  if (s_TaskData.empty() && !isChangingPage()) returnToIsland();
}

// ---- paying ----

bool MenuLayerTaskMenu::OnMenuEvent(int code) {
  if (code == eExit)
    returnToIsland();
  else if (code == eAll)
    SpeedUpAll();
  else if (code >= eTask0 && code <= eTask7)
    SpeedUpTask(size_t(m_ScrollPanel->GetVirtualIndex(code - eTask0)));
  else
    return false;
  return true;
}

bool MenuLayerTaskMenu::TakePremium(int price) {
  Economy& economy = Economy::Instance();
  if (economy.Premium() < price) {
    offerPearlStore();
    return false;
  }
  economy.SetPremium(economy.Premium() - price);
  GameWorld::GetInstance()->RequestAutoSave();
  return true;
}

void MenuLayerTaskMenu::SpeedUpTask(size_t index) {
  // The next row moves up to the position of a paid one, where a double click would pay it, too.
  if (index >= s_TaskData.size() || MenuControllers::WasPressedAgain()) return;
  const TaskData& task = s_TaskData[index];
  // The rows are refreshed once a second, so this one may have ended since. Then it goes for free.
  if (!task.HasEnded() && !TakePremium(task.m_PremiumCost)) return;
  task.Finish();
  s_TaskData.erase(s_TaskData.begin() + ptrdiff_t(index));
  RecalculatePrices();
}

void MenuLayerTaskMenu::SpeedUpAll() {
  if (MenuControllers::WasPressedAgain() || !TakePremium(m_TotalPrice)) return;
  std::for_each(s_TaskData.rbegin(), s_TaskData.rend(), [](const TaskData& task) { task.Finish(); });
  FetchTaskData();
}
