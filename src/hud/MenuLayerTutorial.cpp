/*
 * Shows gesture animations and bends one of them to fit the world. The scene's sequences animate
 * everything except the path of the placing hand, which LateProcess computes from the card's
 * position, the building site and an animated progress value. A lesson chooses what the hand
 * carries, then plays a sequence on the player from GetSubAnimationPlayer.
 */
#include "hud/MenuLayerTutorial.h"

#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "hud/widgets/Sequences.h"
#include "presentation/camera/CameraController.h"

bool MenuLayerTutorial::Instance() {
  const bool isInstanced = MenuLayerHUDBase::Instance();
  Bind(m_PlacingHand, "PlaceFan");
  Bind(m_PlacingProgress, "PlaceProgress");
  // This has to be read before LateProcess first moves the hand, as the scene's own position is
  // lost from then on.
  m_CardPosition = Vector2(m_PlacingHand->GetPosition());
  return isInstanced;
}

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

// The tray is attached to the left edge of the screen and the site to the island, so the way between them depends on
// the shape of the window.
void MenuLayerTutorial::LateProcess() {
  MenuLayerHUDBase::LateProcess();
  const CameraController* camera = CameraController::GetInstance();
  if (!camera || !m_PlacingHand->IsShown()) return;
  const Vector2 site = WorldSpaceToSVGSpace(m_BuildingSite, *camera->GetCamera());
  const Matrix4& group = m_PlacingHand->Parent()->GetWorldMatrix();
  // Turns the site into the coordinates of the hand's parent by taking off its translation and
  // dividing by its scale. With the parent at x = 100 and a scale of 2, a site at 300 becomes 100.
  // The x scale serves both axes, so the parent must be scaled evenly and not rotated.
  const Vector2 goal = (site - Vector2(group[3])) / group[0].x;
  // The opacity of m_PlacingProgress serves as a number: 0 puts the hand at the card, 1 at the
  // site.
  m_PlacingHand->SetPosition(Vector4(glm::mix(m_CardPosition, goal, m_PlacingProgress->GetOpacity()), 0, 0));
}

SVGSubAnimationPlayer* MenuLayerTutorial::GetSubAnimationPlayer() {
  m_Root->SetVisible(false);
  return MenuLayer::GetSubAnimationPlayer(0);
}

void MenuLayerTutorial::SetPlacedBuilding(const std::string& buildingId, Vector3 site) {
  m_BuildingSite = site;
  if (const EconomyLevelData* row = EconomyDatabase::Instance().GetEntry(buildingId, 1))
    row->LoadBuildingRender(Scene().Get<SVGImage>("PlacedBuilding"));
}

void MenuLayerTutorial::SetCraftedItem(const std::string& resourceId) {
  Economy::Instance().SetResourceIcon(Scene().Get<SVGImage>("CraftedItem"), resourceId);
}
