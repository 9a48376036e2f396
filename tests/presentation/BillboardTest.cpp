#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/objects/Scenes.h"
#include "presentation/BillboardObject.h"

namespace {

struct Glow : BillboardObject {
  bool IsShown() const { return m_Billboard && m_Billboard->IsShown(); }
};

}  // namespace

TEST(Billboard, GoesOutWithTheFireThatItBelongsTo) {
  Scenes::CreateObject("Billboards").AddComponent<BillboadManager>();
  SceneObject& fire = Scenes::CreateObject("Fire");
  auto& glow = Scenes::CreateObject("Glow", &fire).AddComponent<Glow>();
  glow.m_LoopingEffect = true;
  for (int i = 0; i < 40; i++) {
    Clock::BeginStep(Clock::kStep);
    Scenes::Step();
  }
  EXPECT_TRUE(glow.IsShown());
  fire.SetActive(false);
  EXPECT_FALSE(glow.IsShown());
  fire.SetActive(true);
  EXPECT_TRUE(glow.IsShown());
  Scenes::Clear();
}
