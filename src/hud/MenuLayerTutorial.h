#pragma once
#include "hud/MenuLayerHUDBase.h"

// The layer on which lessons play their hand and gesture animations. It is visible only while one of them runs.
class MenuLayerTutorial : public MenuLayerHUDBase {
 public:
  bool Instance() override;
  void EnterPage() override;
  void Process() override;
  void LateProcess() override;

  // Hides the layer until its next Process, so that the last pose of an earlier sequence never shows.
  SVGSubAnimationPlayer* GetSubAnimationPlayer();

  // Choose what the hand carries in the sequences "PlaceBuilding" and "CraftRecipe". It takes a building to `site`.
  void SetPlacedBuilding(const std::string& buildingId, Vector3 site);
  void SetCraftedItem(const std::string& resourceId);

 private:
  void HideAllGestures();

  SVGEntity *m_PlacingHand = nullptr, *m_PlacingProgress = nullptr;
  Vector2 m_CardPosition{0};  // of the hand, when it takes the building from the tray
  Vector3 m_BuildingSite{0};
};
