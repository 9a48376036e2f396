#pragma once
#include "world/Building.h"

// The villagers' shelter. Selecting it opens the list of villagers.
class SleepingShelter : public Building {
 public:
  static SleepingShelter* GetInstance();  // the newest one, or null
  // Before the first shelter is finished, the camp cannot take in new villagers.
  static bool IsFinished() { return s_Instance && s_Instance->GetBuildState() >= eBuildState_Idle; }

  // Gives the shelter a level that the player has bought with pearls. This also finishes its running upgrade or repair.
  void RaiseTo(int level);

  void OnStart() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void ShowWhenSelected() override;

 private:
  static Ref<SleepingShelter> s_Instance;
};
