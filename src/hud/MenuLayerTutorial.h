#pragma once
#include "hud/MenuLayerHUDBase.h"

// The layer on which lessons play their hand and gesture animations. It is visible only while one of them runs.
class MenuLayerTutorial : public MenuLayerHUDBase {
 public:
  void EnterPage() override;
  void Process() override;

  // Hides the layer until its next Process, so that the last pose of an earlier sequence never shows.
  SVGSubAnimationPlayer* GetSubAnimationPlayer();

  // Choose what the hand carries in the sequences "PlaceBuilding" and "CraftRecipe".
  void SetPlacedBuilding(const std::string& buildingId);
  void SetCraftedItem(const std::string& resourceId);

 private:
  void HideAllGestures();
};
