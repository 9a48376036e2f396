#pragma once
#include "presentation/effects/BillboardObject.h"

// The camp fire's flame as a billboard. It rises and grows with the wellbeing of the camp.
class CampFireBillboard : public BillboardObject {
 public:
  void OnStep() override;
};
