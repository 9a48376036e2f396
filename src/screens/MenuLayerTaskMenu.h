#pragma once
#include <cstdint>
#include <vector>

#include "Kiv/Menus/MenuLayerQXMenu.h"
#include "screens/TaskData.h"

// Lists every running task of the village, the soonest first. The player can finish one for pearls, or all of them at
// a discount. The menu returns to the HUD when no task is left.
class MenuLayerTaskMenu : public MenuLayerQXMenu {
 public:
  using TaskData = ::TaskData;
  enum MenuAction { eExit = 1501, eAll = 1502, eTask0 = 1510, eTask1, eTask2, eTask3, eTask4, eTask5, eTask6, eTask7 };

  ~MenuLayerTaskMenu() override { s_TaskData.clear(); }

  static const std::vector<TaskData>& GetTaskData() { return s_TaskData; }  // in the order of the list

  bool Instance() override;
  void EnterPage() override;
  void Process() override;

 private:
  static constexpr float m_BuyAllRate = .9f;

  void FetchTaskData();
  void RecalculatePrices();  // also drops the tasks that have ended, and refreshes the rows

  bool OnMenuEvent(int code) override;
  static bool TakePremium(int price);  // false, after offering the store, when the player has too little
  void SpeedUpTask(size_t index);
  void SpeedUpAll();

  static inline std::vector<TaskData> s_TaskData;

  SVGEntity* m_SpeedUpAllNull = nullptr;
  SVGText* m_SpeedUpAllPrice = nullptr;
  MenuScrollPanel* m_ScrollPanel = nullptr;
  int64_t m_LastRefresh = -1;  // game time
  int m_TotalPrice = 0;
};
