#pragma once
#include <memory>

class CraftingData;
class CraftingTask;
class SceneBinder;
class SVGImage;
class SVGText;

// One slot of the crafting panel's queue: for sale, empty, or holding a running, finished or suspended task.
class QueueCard {
 public:
  void Bind(const SceneBinder& slot);

  // A refresh calls SetLocked first, and then SetRecipe, SetSuspended or SetAvailable.
  void SetLocked(bool isLocked, int cost);
  void SetRecipe(const std::shared_ptr<CraftingTask>& task);
  void SetSuspended();  // holds a task whose recipe is missing
  void SetAvailable();
  void SetHidden();

  bool HasRecipe() const { return m_Task != nullptr; }
  const std::shared_ptr<CraftingTask>& GetRecipe() const { return m_Task; }
  bool IsLocked() const { return m_Locked; }
  bool IsSuspended() const { return m_Suspended; }
  bool IsRecipeComplete() const;

 private:
  SVGImage *m_Image = nullptr, *m_SpeedUpIcon = nullptr, *m_PremiumIcon = nullptr;
  SVGText *m_Time = nullptr, *m_QueueReady = nullptr, *m_Qty = nullptr;
  SVGText *m_Instruction = nullptr, *m_PremiumCost = nullptr;
  std::shared_ptr<CraftingTask> m_Task;
  const CraftingData* m_IconRecipe = nullptr;  // whose product m_Image shows, so that it is not looked up every frame
  bool m_Locked = false, m_Suspended = false;
};
