#pragma once
#include "world/Building.h"

// The prize wheel. It gives one free spin a day when none is left, and can be used from a certain player level on.
class Casino : public Building {
 public:
  void OnStep() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  bool HasHarvestAction() const override;
  void SetHarvestItem(HarvestItem& item) override;
  bool Harvest() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

 private:
  int m_GameDayLastUpdate = -1;  // the day of the last check for a free spin
};
