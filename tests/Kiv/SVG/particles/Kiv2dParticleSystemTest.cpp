/*
 * Takes a particle system from JSON settings to drawn sprites. Load writes a one-emitter file and
 * loads it, Pass advances time in small steps, and the tests then read the live particle count or
 * the corners recorded by the test renderer. Particles, triggers and offsets carry over between
 * the statements of a test, so their order matters.
 */
#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/particles/Kiv2dParticleSystem.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "engine/files/Json.h"

namespace {

class Kiv2dParticleSystemTest : public SceneTest {
 protected:
  Kiv2dParticleEmitter& Load(const std::string& settings) {
    Write("2DVFX/Test.json", "{\"Emitters\":[{" + settings + "}]}");
    m_system.LoadSystem("2DVFX/Test");
    return *m_system.GetEmitters().at(0);
  }
  // The running sum of the steps ends the loop, so Pass(.1f) makes two updates and Pass(1) about
  // twenty.
  int Pass(float seconds) {
    for (float passed = 0; passed < seconds; passed += .05f) m_system.Update(.05f);
    return m_system.GetNumActiveParticles();
  }
  Kiv2dParticleSystem m_system;
};

TEST_F(Kiv2dParticleSystemTest, EmittersRespectDelayLifetimeAndLimits) {
  Load(R"("m_MaxParticles":500,"m_EmissionRate":5000)");
  EXPECT_EQ(Pass(1), 150);
  Load(R"("m_EmissionRate":-5)");
  EXPECT_EQ(Pass(1), 0);
  // Counted from the trigger, this burst emits from second 1 to 3. Pass(4) ends near 4.9 with
  // about 20 particles, ten per second for two seconds. With a life of 9 the last one dies near
  // 12, before Pass(10) ends near 14.9.
  Load(R"("m_LoopingEmitter":false,"m_EmitterStartDelay":1,"m_EmitterLifeTime":2,"m_MinParticleLifeTime":9,
          "m_MaxParticleLifeTime":9)");
  EXPECT_EQ(Pass(1), 0) << "it waits for a trigger";
  m_system.TriggerEmitters();
  EXPECT_EQ(Pass(.9f), 0);
  EXPECT_NEAR(Pass(4), 20, 1);
  EXPECT_TRUE(m_system.HasActiveEmitters());
  EXPECT_EQ(Pass(10), 0);
  EXPECT_FALSE(m_system.HasActiveEmitters());

  m_system.TriggerEmitters();
  EXPECT_GT(Pass(1.5f), 0);
  // The clear comes about 1.5 seconds into a burst that would otherwise emit until 3.
  m_system.ClearAllParticles();
  EXPECT_EQ(Pass(1), 0) << "a cleared burst does not go on";
}

TEST_F(Kiv2dParticleSystemTest, AllSystemsShareTheParticleBudgetOfAFrame) {
  Load(R"("m_EmissionRate":1000)");
  Pass(1);
  Kiv2dParticleSystem::SetParticleRenderLimit(true, 100);
  m_system.Render(&m_renderer);
  EXPECT_EQ(m_renderer.m_Clips.size(), 100u);
  m_system.Render(&m_renderer);
  EXPECT_EQ(m_renderer.m_Clips.size(), 100u);
}

TEST_F(Kiv2dParticleSystemTest, ParticlesGrowAndPlayTheirTextureFrames) {
  Kiv2dParticleEmitter& emitter = Load(R"("m_EmissionRate":0,"m_EmitterShape":0,"m_WorldSpaceParticles":false,
      "m_MinParticleLifeTime":4,"m_MaxParticleLifeTime":4,"m_UVAnimationEnabled":true,"m_UVAnimationFrameRate":1,
      "m_UVAnimationNumFramesX":2,"m_UVAnimationNumFramesY":2,"m_EulerRotationAcceleration":0,"m_MaxSpeed":0)");
  emitter.m_MinStartSize = emitter.m_MaxStartSize = Vector2(10);
  emitter.m_MinEndSize = emitter.m_MaxEndSize = Vector2(50);
  emitter.SetTexture(Material::Create(""), {.5f, 0}, {1, 1});
  emitter.EmitParticle({0, 0});
  const auto upperLeftAfter = [&](float seconds) {
    m_renderer.ClearSprites();
    m_system.Update(seconds);
    m_system.Render(&m_renderer);
    return Vector4(m_renderer.m_Corners.at(0).position, m_renderer.m_Corners[0].uv);
  };
  // Size 10 reaches 10 from the centre and grows to 50 in 4 seconds, so by 10 per second. The
  // texture region holds 2 by 2 frames of .25 by .5: frame 1 starts at u .75, frame 2 wraps to the
  // second row.
  EXPECT_EQ(upperLeftAfter(0), Vector4(-10, 10, .5f, 1));
  EXPECT_EQ(upperLeftAfter(1), Vector4(-20, 20, .75f, 1));
  m_system.SetRootOffset({100, 0});
  EXPECT_EQ(upperLeftAfter(1), Vector4(70, 30, .5f, .5f)) << "it follows its emitter";
}

TEST_F(Kiv2dParticleSystemTest, EmittersMadeInCodeTolerateInvalidSettings) {
  Kiv2dParticleEmitter& emitter = m_system.CreateEmitter("Art/Missing.png", false);
  EXPECT_EQ(emitter.m_TexturePath, "SVG/PNG/Missing");
  emitter.m_EmissionRate = INFINITY;
  EXPECT_EQ(Pass(.1f), 0);
  emitter.m_EmissionRate = 1e30f;
  EXPECT_EQ(Pass(.1f), 300);
  m_system.Render(&m_renderer);
  m_renderer.ClearSprites();
  m_system.Render(&m_renderer);
  EXPECT_EQ(m_renderer.m_Corners.at(0).colour, ColourBytes()) << "without an image they are pink only once";
}

TEST_F(Kiv2dParticleSystemTest, LegacyAndCurrentKeysCombine) {
  Kiv2dParticleEmitter& emitter =
      Load(R"("m_EulerRotation":30,"m_EulerRotationMax":60,"m_RGBColourStart":{"r":1,"g":0,"b":0,"a":1},
              "m_RGBColourEnd":{"r":0,"g":0,"b":0,"a":0})");
  // The single key m_EulerRotation fills the minimum, and the start and end colours become a
  // gradient whose middle is their average.
  EXPECT_EQ(emitter.m_EulerRotationMin, 30);
  EXPECT_EQ(emitter.m_EulerRotationMax, 60);
  EXPECT_EQ(emitter.m_Gradient.GetCurrentColour(.5f), (Colour{.5f, 0, 0, .5f}));
  const std::string path = m_folder + "/saved.json";
  ASSERT_TRUE(m_system.SaveSystem(path));
  Kiv2dParticleSystem copy;
  copy.LoadSystem(path, true);
  EXPECT_EQ(copy.GetEmitters().at(0)->Serialize(), emitter.Serialize());
}

}  // namespace
