#pragma once
#include "world/Building.h"

// Selecting the tool shed shows the player's tools.
class ToolShed : public Building {
 public:
  void ShowWhenSelected() override;
};
