/*
 * Drives the camp fire's effects through experience points and direct triggers, and counts the
 * child objects that appear. The effects are children of the flames and destroy themselves, so the
 * first test counts living children by name after time has passed. The second builds the flame
 * from template text in several sizes and counts its draw calls in a recorded frame.
 */
#include "RecordingGraphics.h"
#include "economy/Economy.h"
#include "economy/ProgressionTables.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/particles/ParticleSystem.h"
#include "presentation/FlatLandFixture.h"
#include "presentation/effects/CampFireVFX.h"
#include "world/CampFireDatabase.h"

using CampFireEffectsTest = FlatLandFixture;

TEST_F(CampFireEffectsTest, FlaresUpWhenMuchExperienceIsGainedAtOnce) {
  ExperienceDatabase::Instance().LoadDatabase();
  CampFireDatabase::Instance().LoadDatabase();
  Economy& economy = Economy::Instance();
  // A tenth of the way from level 5 to level 6 is the yardstick: a gain of one point less must not
  // cause a boost, and a gain of two tenths must.
  const int start = economy.GetXpForLevel(5), tenth = (economy.GetXpForLevel(6) - start) / 10;
  economy.SetXp(start);
  economy.RefreshXpLevel();

  SceneObject* fire = Scenes::Instantiate("Prefabs/Effects/CampFire/CampFireVFX");
  ASSERT_TRUE(fire);
  const auto* flames = fire->GetComponentInTree<CampFireVFX>();
  const auto count = [&](const char* effect) {
    const auto& children = flames->GetObject().GetChildren();
    // A destroyed child may still be in the list, so only living ones count.
    return std::count_if(children.begin(), children.end(),
                         [&](const SceneObject* child) { return child->IsAlive() && child->GetName() == effect; });
  };
  Seconds(7);
  EXPECT_EQ(flames->GetObject().GetComponentsInTree<ParticleSystem>().size(), 1u)
      << "the effect of its wellbeing level";
  economy.SetXp(economy.Xp() + tenth - 1);
  Seconds(7);
  EXPECT_EQ(count("VFX_CampFireParticlesBoost"), 0);
  economy.SetXp(economy.Xp() + tenth * 2);
  // Looks once a second instead of waiting a fixed time, because the boost could be over again by
  // the end of a long wait.
  for (int seconds = 0; seconds < 8 && !count("VFX_CampFireParticlesBoost"); seconds++) Seconds(1);
  EXPECT_EQ(count("VFX_CampFireParticlesBoost"), 1);

  CampFireVFX::s_CampFireVFX->TriggerSmallBoostVFX();
  // The boost from above is still there, and this adds two more without a step in between. The
  // count stays 1 because the replaced ones are no longer alive.
  CampFireVFX::s_CampFireVFX->TriggerBoostVFX();
  CampFireVFX::s_CampFireVFX->TriggerBoostVFX();
  EXPECT_EQ(count("VFX_ActionComplete"), 1);
  EXPECT_EQ(count("VFX_CampFireParticlesBoost"), 1) << "a new one replaces the previous one";
  Seconds(6);
  EXPECT_EQ(count("VFX_ActionComplete") + count("VFX_CampFireParticlesBoost"), 0) << "they destroy themselves";
}

TEST_F(CampFireEffectsTest, TheFlameMeshAcceptsAnySize) {
  Drawing::SetGraphics(std::make_unique<RecordingGraphics>());
  auto& graphics = static_cast<RecordingGraphics&>(Drawing::GetGraphics());
  // Pairs of a size and its expected draw calls. Very wide or narrow flames still take one call,
  // and a size with a zero takes none.
  for (const auto& [size, draws] : {std::pair{"1.2,1.2", 1u}, {"1,9", 1u}, {"9,1", 1u}, {"0,1", 0u}}) {
    const auto source = ObjectTemplate::Read(
        std::string("object Fire { CampFireVFX m_MeshAnimEnabled=1 m_mat=Materials/Flame m_Size=") + size + " }",
        "Fire.objects");
    SceneObject& fire = Scenes::Instantiate(source);
    Steps(8);
    Drawing::RenderFrame(false);
    Steps(1);
    // Drops what was recorded so far, so that the count covers the next frame alone.
    graphics.m_calls.clear();
    Drawing::RenderFrame(true);
    EXPECT_EQ(graphics.GetDraws("World/Flame").size(), draws) << size;
    fire.Destroy();
  }
}
