#pragma once
#include "world/Building.h"

// Where the villagers sleep. Opens the list of people.
class SleepingShelter : public Building {
 public:
  static SleepingShelter* GetInstance();  // the last one made, or null

  void OnStart() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void ShowWhenSelected() override;

 private:
  static Ref<SleepingShelter> s_Instance;
};
