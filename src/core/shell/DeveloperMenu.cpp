#include "core/shell/DeveloperMenu.h"

#include "core/framework/debug/DebugMenu.h"

void DeveloperMenu::OnStep() {
  if (s_IsAllowed) Kiv::DebugMenu::Instance().Update();
}

void DeveloperMenu::OnGui() {
  if (s_IsAllowed) Kiv::DebugMenu::Instance().RenderOnGUI();
}
