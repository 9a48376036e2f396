#include "hud/MenuLayerTutorial.h"

#include "Kiv/SVG/scene/SVGImage.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"

void MenuLayerTutorial::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  ScaleOnTablet({"Left:Align", "Left:AlignBottom", "Right:Align"});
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

void MenuLayerTutorial::SetPlacedBuilding(const std::string& buildingId) {
  if (const EconomyLevelData* row = EconomyDatabase::Instance().GetEntry(buildingId, 1))
    row->LoadBuildingRender(Scene().Get<SVGImage>("PlacedBuilding"));
}

void MenuLayerTutorial::SetCraftedItem(const std::string& resourceId) {
  Economy::Instance().SetResourceIcon(Scene().Get<SVGImage>("CraftedItem"), resourceId);
}
