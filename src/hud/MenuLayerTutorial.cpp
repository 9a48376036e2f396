#include "hud/MenuLayerTutorial.h"

void MenuLayerTutorial::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  ScaleOnTablet({"Left:Align", "Right:Align"});
}

void MenuLayerTutorial::Process() {
  MenuLayerHUDBase::Process();
  const SVGSubAnimationPlayer* player = MenuLayer::GetSubAnimationPlayer(0);
  if (HasFocus()) m_Root->SetVisible(player && !player->Finished());
}

SVGSubAnimationPlayer* MenuLayerTutorial::GetSubAnimationPlayer() {
  m_Root->SetVisible(false);
  return MenuLayer::GetSubAnimationPlayer(0);
}
