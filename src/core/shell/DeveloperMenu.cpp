#include "core/shell/DeveloperMenu.h"

#include "core/framework/debug/DebugMenu.h"

void DeveloperMenu::OnStep() { Kiv::DebugMenu::Instance().Update(); }
void DeveloperMenu::OnGui() { Kiv::DebugMenu::Instance().RenderOnGUI(); }
