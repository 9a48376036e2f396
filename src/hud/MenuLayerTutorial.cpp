#include "hud/MenuLayerTutorial.h"

#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "hud/widgets/Sequences.h"

void MenuLayerTutorial::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  ScaleOnTablet({"Left:Align", "Left:AlignBottom", "Right:Align"});
  HideAllGestures();
}

// Another page may have cut a gesture short, which would then show beside the next one.
void MenuLayerTutorial::HideAllGestures() {
  const SVGAnimationResource& sequences = *GetAnimationPlayer().GetAnimationResource();
  for (int i = 0; i < sequences.GetNumSequences(); i++)
    if (const std::string& name = sequences.GetSequence(i)->GetName(); name.ends_with("_Out"))
      jumpToEnd(*MenuLayer::GetSubAnimationPlayer(0), name);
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
