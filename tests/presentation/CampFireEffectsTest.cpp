#include "economy/Economy.h"
#include "economy/ProgressionTables.h"
#include "engine/particles/ParticleSystem.h"
#include "presentation/CampFireVFX.h"
#include "presentation/Meadow.h"
#include "world/CampFireDatabase.h"

TEST_F(Meadow, TheCampFireFlaresUpWhenMuchIsGainedAtOnce) {
  ExperienceDatabase::Instance().LoadDatabase();
  CampFireDatabase::Instance().LoadDatabase();
  Economy& economy = Economy::Instance();
  const int start = economy.GetXpForLevel(5), tenth = (economy.GetXpForLevel(6) - start) / 10;
  economy.SetXp(start);
  economy.RefreshXpLevel();

  SceneObject* fire = Scenes::Instantiate("Prefabs/Effects/CampFire/CampFireVFX");
  ASSERT_TRUE(fire);
  const auto* flames = fire->GetComponentInTree<CampFireVFX>();
  const auto count = [&](const char* effect) {
    const auto& children = flames->GetObject().GetChildren();
    return std::count_if(children.begin(), children.end(),
                         [&](const SceneObject* child) { return child->IsAlive() && child->GetName() == effect; });
  };
  Seconds(7);
  EXPECT_EQ(flames->GetObject().GetComponentsInTree<ParticleSystem>().size(), 1u) << "the sparks of its level";
  economy.SetXp(economy.Xp() + tenth - 1);
  Seconds(7);
  EXPECT_EQ(count("VFX_CampFireParticlesBoost"), 0);
  economy.SetXp(economy.Xp() + tenth * 2);
  for (int seconds = 0; seconds < 8 && !count("VFX_CampFireParticlesBoost"); seconds++) Seconds(1);
  EXPECT_EQ(count("VFX_CampFireParticlesBoost"), 1);

  CampFireVFX::GetInstance()->TriggerSmallBoostVFX();
  CampFireVFX::GetInstance()->TriggerBoostVFX();
  CampFireVFX::GetInstance()->TriggerBoostVFX();
  EXPECT_EQ(count("VFX_ActionComplete"), 1);
  EXPECT_EQ(count("VFX_CampFireParticlesBoost"), 1) << "one takes the place of the other";
  Seconds(6);
  EXPECT_EQ(count("VFX_ActionComplete") + count("VFX_CampFireParticlesBoost"), 0) << "they go by themselves";
}
