#pragma once
#include "world/Building.h"

// Keeps the tools, and shows them when it is selected.
class ToolShed : public Building {
 public:
  void ShowWhenSelected() override;
};
