/*
 * Maps a wellbeing of 0 to 100 to height and scale: 50 gives a height of .632 and a scale of .562.
 */
#include "presentation/effects/CampFireBillboard.h"

#include "economy/StatsManager.h"
#include "engine/objects/SceneObject.h"

void CampFireBillboard::OnStep() {
  BillboardObject::OnStep();
  const float share = clamp01(StatsManager::Instance().GetWellBeing() / 100);
  GetObject().SetLocalPosition({0, lerp(.264f, 1, share), 0});
  GetObject().SetLocalScale(Vector3(lerp(.124f, 1, share)));
}
