/*
 * Runs the effects that depend on the weather, from sunlight and lightning to clouds and rain, and
 * a clock's hands. In most tests SetWeather selects a weather, with an optional function that
 * fills in its settings, and the scene then steps so that the components notice it and fade
 * towards it. The waits are therefore part of what is checked. Lightning and light shafts come at
 * varying times, so they are counted over long runs and compared with a range.
 */
#include <algorithm>
#include <map>

#include "engine/drawing/lighting/Lights.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/SoundDevice.h"
#include "presentation/FlatLandFixture.h"
#include "presentation/camera/LODManager.h"
#include "presentation/effects/BillboadManager.h"
#include "presentation/effects/ClockHands.h"
#include "presentation/weather/LightShaft.h"
#include "presentation/weather/LightningEffect.h"
#include "presentation/weather/ScrollingClouds.h"
#include "presentation/weather/SkyLight.h"
#include "presentation/weather/WeatherVFX.h"
#include "services/audio/AudioManager.h"

using WeatherEffectsTest = FlatLandFixture;

TEST_F(WeatherEffectsTest, TheSunFollowsTheWeatherAndLightningFlashes) {
  SceneObject& sky = Scenes::CreateObject("Sky");
  auto& sun = sky.AddComponent<SunLight>();
  sky.AddComponent<SkyLight>();
  auto& lightning = Scenes::CreateObject("Lightning").AddComponent<LightningEffect>();
  SetWeather("Rain", [](WeatherEvent& w) { w.m_SkyLightIntensity = .6f; });
  // Gives the sun time to fade to the new intensity.
  Seconds(8);
  EXPECT_NEAR(sun.m_Intensity, .6f, .01f);
  EXPECT_TRUE(lightning.GetSections().empty());

  SetWeather("Storm", [](WeatherEvent& w) {
    w.m_Lightning = true;
    w.m_SkyLightIntensity = .6f;
  });
  int flashes = 0, boltsAtOnce = 0;
  bool isDark = true;
  std::vector<Vector3> positions;
  for (int step = 0; step < 30 * 40; step++) {
    Steps(1);
    // A bolt is gone again soon, so the largest number seen at any step is kept.
    boltsAtOnce = std::max(boltsAtOnce, int(lightning.GetSections().size()));
    // A flash lasts for several steps, so only the rise above 5 counts. The sun has to fall below
    // 5 before another flash can be counted.
    if (isDark && sun.m_Intensity > 5) {
      flashes++;
      positions.push_back(lightning.GetObject().GetPosition());
    }
    isDark = sun.m_Intensity < 5;
  }
  EXPECT_GE(flashes, 5);  // one every 3 to 6 seconds
  EXPECT_LE(flashes, 9);
  EXPECT_GE(boltsAtOnce, 5) << "a bolt and its forks";
  for (const Vector3& position : positions) {
    // Viewport coordinates run from 0 to 1 across the screen, so these limits keep each strike
    // within the view.
    const Vector3 seen = CameraController::GetInstance()->GetCamera()->WorldToViewport(position);
    EXPECT_GT(std::min(seen.x, seen.y), .1f);
    EXPECT_LT(std::max(seen.x, seen.y), .95f);
  }
  SetWeather("Clear");
  Seconds(8);
  EXPECT_NEAR(sun.m_Intensity, 1, .01f) << "back to the normal intensity";
  EXPECT_TRUE(lightning.GetSections().empty());
}

TEST_F(WeatherEffectsTest, ABoltIsANarrowingStripWithForks) {
  auto& lightning = Scenes::CreateObject("Lightning").AddComponent<LightningEffect>();
  // The loop recognises the bolt among its forks by address, so this reference must still be valid
  // after the forks have been added.
  const auto& bolt = lightning.AddLightning({0, 30, 0}, {0, 0, 0}, 4, 1, 4, .25f);
  EXPECT_EQ(lightning.GetSections().size(), 5u);
  for (const auto& fork : lightning.GetSections()) {
    EXPECT_EQ(fork.m_TimeLeft, bolt.m_TimeLeft);
    // A segment is two triangles, 6 vertices. The bolt has 16 segments, 96 vertices, and a fork
    // has 4 segments, 24 vertices.
    EXPECT_EQ(fork.m_pos.size(), &fork == &bolt ? 16u * 6 : 4u * 6);
  }
  EXPECT_NEAR(distance(bolt.m_pos[0], bolt.m_pos[2]), .25f, .001f);
  EXPECT_NEAR(distance(bolt.m_pos[1], bolt.m_pos[4]), .5f, .001f);
  // Start and end are the same point, so the bolt has no length; the call only has to return.
  lightning.AddLightning({0, 1, 0}, {0, 1, 0}, 2, 1, 0, .1f);  // too short for forks
}

TEST_F(WeatherEffectsTest, ThunderIsNotCutOffByTheNextStrike) {
  Scenes::CreateObject("Lightning").AddComponent<LightningEffect>();
  SetWeather("Storm", [](WeatherEvent& w) { w.m_Lightning = true; });
  AudioManager& audio = AudioManager::Instance();
  // The time for which each sound has been playing; 0 means that it is silent.
  std::map<std::string, float> secondsPlayed{{"SFX_Ligtning1", 0}, {"SFX_Ligtning2", 0}, {"SFX_Ligtning3", 0}};
  int started = 0;
  for (int step = 0; step < 300 * 40; step++) {
    Steps(1);
    // Audio and device advance by the same step as the scene, so playing time can be counted in
    // steps.
    audio.Process();
    SoundDevice::Step(Clock::kStep);
    for (auto& [sound, seconds] : secondsPlayed) {
      if (!audio.IsSFXPlaying(sound)) {
        seconds = 0;
        continue;
      }
      // Counts a sound in its first step only, before its time grows.
      started += seconds == 0;
      seconds += Clock::kStep;
      // A sound that is started again before its end goes on playing beyond its own length. The
      // extra .1 allows for the size of the steps.
      ASSERT_LT(seconds, Resources::LoadSound("Audio/" + sound)->GetLength() + .1f) << sound << " began again";
    }
  }
  // With a strike every 3 to 6 seconds, 300 seconds have room for 50 to 100 of them.
  EXPECT_GT(started, 50);
}

TEST_F(WeatherEffectsTest, CloudsCrossFadeOneWeatherAtATime) {
  SceneObject& sky = Scenes::CreateObject("Sky");
  const auto add = [&](const char* name) -> SceneObject& {
    SceneObject& object = Scenes::CreateObject(name, &sky);
    object.AddComponent<MeshRenderer>().SetSharedMaterial(Material::Create("World/CloudShadow"));
    return object;
  };
  SceneObject &clouds = add("Clouds"), &before = add("Before");
  // The second object shows the outgoing clouds during a fade, and is found by its name.
  clouds.AddComponent<ScrollingClouds>().m_SecondaryClouds = "Before";
  const auto shown = [](const SceneObject& object) {
    return object.GetComponent<Renderer>()->GetSharedMaterial()->m_Texture->GetName();
  };
  SetWeather("Calm");
  Seconds(5);
  // Kept for later: Sunny sets no cloud texture of its own either, so it must lead back to this
  // one.
  const std::string calm = shown(clouds);
  SetWeather("Storm", [](WeatherEvent& w) { w.m_CloudShadow = "WorldEffects/CloudMapStorm"; });
  // One second into the fade, the main object already has the new texture and the second one has
  // taken over the old.
  Seconds(1);
  const std::string storm = shown(clouds);
  EXPECT_NE(storm, calm);
  EXPECT_EQ(shown(before), calm);
  EXPECT_TRUE(before.IsActive());
  SetWeather("Sunny");
  // The fade to the storm is still running when the weather changes again. The new weather has to
  // wait for it: it is not shown after 2 seconds, but it is after 4.
  Seconds(2);
  EXPECT_EQ(shown(clouds), storm);
  Seconds(2);
  EXPECT_EQ(shown(clouds), calm);
  Seconds(4);
  EXPECT_FALSE(before.IsActive());

  LODManager::Instance().SetPostEnabled(false);
  Steps(1);
  EXPECT_FALSE(clouds.GetComponent<Renderer>()->IsEnabled()) << "they are only used by post-processing";
  // The manager is shared, so the setting is put back for the tests that follow.
  LODManager::Instance().SetPostEnabled(true);
}

TEST_F(WeatherEffectsTest, RainEndsWhenTheWeatherChanges) {
  auto& billboards = Scenes::CreateObject("Billboards").AddComponent<BillboadManager>();
  SceneObject& effects = Scenes::CreateObject("Weather");
  effects.AddComponent<WeatherVFX>();
  SetWeather("Rain", [](WeatherEvent& w) {
    w.m_VFX = "Prefabs/Effects/Weather/LightRain";
    w.m_RainImpactRate = 100;
  });
  Steps(1);
  EXPECT_EQ(billboards.GetBillboardCount(), 10u) << "the limit per frame";
  ASSERT_EQ(effects.GetChildCount(), 1u);
  // A Ref can be asked later whether the particle system still exists.
  const Ref<ParticleSystem> rain = effects.GetChild(0).GetComponent<ParticleSystem>();
  EXPECT_TRUE(rain->IsEmitting());

  SetWeather("Snow", [](WeatherEvent& w) { w.m_VFX = "Prefabs/Effects/Weather/LightSnow"; });
  // The rain stops emitting but remains as a child beside the snow, so that drops already in the
  // air can finish.
  Steps(1);
  EXPECT_EQ(effects.GetChildCount(), 2u);
  EXPECT_FALSE(rain->IsEmitting());
  SetWeather("Sun");
  // This weather has no effect of its own. The rain is destroyed by now, and the remaining child
  // is the snow.
  Steps(2);
  EXPECT_FALSE(rain);
  EXPECT_EQ(effects.GetChildCount(), 1u);
}

TEST_F(WeatherEffectsTest, LightShaftsAppearOnlyInSuitableWeather) {
  SceneObject& object = Scenes::CreateObject("Beam");
  auto& renderer = object.AddComponent<MeshRenderer>();
  renderer.SetSharedMaterial(Material::Create("World/LightShaft"));
  object.AddComponent<LightShaft>();
  const auto countShown = [&](int seconds) {
    int shown = 0;
    for (int step = 0; step < seconds * 40; step++) {
      Steps(1);
      shown += renderer.IsEnabled();
    }
    return shown;
  };
  SetWeather("Sun", [](WeatherEvent& w) { w.m_LightShafts = true; });
  // 60 seconds are 2400 steps, so shafts must be visible for more than a sixth of the time, or 10
  // seconds.
  EXPECT_GT(countShown(60), 400);
  SetWeather("Rain");
  // A shaft that is visible at the change gets 2 seconds to disappear before the count has to be
  // 0.
  Seconds(2);
  EXPECT_EQ(countShown(20), 0);
}

TEST_F(WeatherEffectsTest, ClocksShowTheLocalTime) {
  SceneObject& clock = Scenes::CreateObject("Clock");
  SceneObject &hour = Scenes::CreateObject("Hour", &clock), &minute = Scenes::CreateObject("Minute", &clock);
  auto& hands = clock.AddComponent<ClockHands>();
  hands.m_HourHand = "Hour", hands.m_MinuteHand = "Minute";
  // The angle of a hand in degrees, clockwise from 12 as seen from the front (-z).
  const auto angle = [](const SceneObject& hand) {
    // A hand points up in its own space, so turning the up vector gives its tip.
    const Vector3 tip = rotate(hand.GetRotation(), kUp);
    // With x as the first argument, the angle starts at 12 and grows towards 3. Adding 360 before
    // fmod makes it positive: -90 becomes 270.
    return std::fmod(std::atan2(tip.x, tip.y) / kDegrees + 360, 360.f);
  };
  struct Time {
    int hour, minute;
    float hourHand, minuteHand;
  };
  // The hour hand moves 30 degrees an hour and half a degree a minute: 9:15 gives 270 + 7.5 =
  // 277.5. Hours wrap at 12, so 13:30 gives 30 + 15 = 45.
  for (const Time& time : {Time{13, 30, 45, 180}, {0, 30, 15, 180}, {9, 15, 277.5f, 90}}) {
    // The times in the table are local, so the offset is taken off before the clock is set.
    Clock::SetDate(fromCalendar({2024, 6, 1, time.hour, time.minute}) - Clock::GetLocalOffset());
    Steps(2);
    EXPECT_NEAR(angle(hour), time.hourHand, .2f) << time.hour << ":" << time.minute;
    EXPECT_NEAR(angle(minute), time.minuteHand, .2f) << time.hour << ":" << time.minute;
  }
}
