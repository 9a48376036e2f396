#pragma once
#include "world/Building.h"

struct PopupData;

// A decorative building, which the player can sell.
class Decoration : public Building {
 public:
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  bool ShouldReOpenBuildMenuOnPurchase() const override { return true; }  // players usually buy several in a row
  Vector3 GetPlotMarkerLocalOffset() const override { return {0, 0.002f, 0}; }

  void ConfirmSale();  // asks the player for confirmation
  void OnConfirmSale(const PopupData& data);
};
