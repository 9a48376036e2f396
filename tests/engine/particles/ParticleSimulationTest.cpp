/*
 * The tests write small effects as text, run them in steps of a fortieth of a second and measure
 * the outcome, either by the number of living particles or by the corners of the quads they are
 * drawn with. The text goes through the same reader as an effect file, so its line numbers matter
 * to the test of the error messages. Wind and ground height are shared by all simulations and stay
 * set, so the tests that depend on them set them before the first step.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "engine/base/Clock.h"
#include "engine/files/Resources.h"
#include "engine/particles/ParticleSimulation.h"

namespace {

constexpr int kSecond = 40;  // in steps

class Particles : public ::testing::Test {
 protected:
  Particles() { Resources::SetFolder(dataFolder()); }

  static ParticleSimulation make(const std::string& emitters) {
    return ParticleSimulation(
        ParticleEffect::Read(readSourceText("effect Test {\n" + emitters + "\n}", "test.effects"))[0]);
  }
  static std::vector<ParticleVertex> quads(const ParticleSimulation& simulation) {
    std::vector<ParticleVertex> vertices;
    simulation.AddQuads(ParticleView{.position = {0, 0, -10}}, vertices);
    return vertices;
  }
  static Vector3 middle(const std::vector<ParticleVertex>& vertices) {
    // Corners 0 and 3 lie opposite each other, so their average is the centre of the first quad.
    // There has to be at least one.
    return (vertices[0].position + vertices[3].position) * .5f;
  }
};

TEST_F(Particles, AreEmittedAtTheirRateAndExpire) {
  auto simulation =
      make("emitter a {\n image Bead\n rate 20 1\n life .5\n}\nemitter b {\n image Bead\n burst 7 .51\n life .3\n}");
  const Matrix4 transform = identityMatrix();
  std::vector<size_t> counts;
  for (int step = 1; step <= 2 * kSecond; step++) {
    simulation.Step(transform, nullptr, true);
    if (step % 10 == 0) counts.push_back(simulation.GetCount());
  }
  // The count at every quarter second: 20 particles a second that live half a second, and a burst of seven between
  // 0.51 and 0.81 s.
  const size_t wanted[] = {5, 10, 17, 10, 5, 0, 0, 0};
  // For example, at .75 s there are 20 * .5 = 10 particles of a and the 7 of b. Emitter a stops
  // after one second, so half of its particles are left at 1.25 s. One more or less is allowed for
  // a particle that is born or expires right at a count.
  for (size_t i = 0; i < 8; i++) EXPECT_NEAR(double(counts[i]), double(wanted[i]), 1) << i;
  simulation.Restart();
  EXPECT_TRUE(simulation.HasMore());
}

TEST_F(Particles, FollowSpeedGravityWindAndDrag) {
  struct Case {
    const char* what;
    const char* words;
    Vector3 after;  // one second, from an emitter at 1, 0, 0
  };
  // The expected places follow from the laws of motion: with gravity 2 * 1 - 4 / 2 = 0, with wind
  // 1 + .5 * 2 = 2, with drag 2 * (1 - 1/e) = 1.264. The last particle reaches the ground at -1
  // after a quarter second and stays there.
  for (const Case& test : {Case{"straight on", "aim 0 1 0\n speed 2", {1, 2, 0}},
                           Case{"down in the end", "aim 0 1 0\n speed 2\n gravity 4", {1, 0, 0}},
                           Case{"with the wind", "wind .5", {2, 0, 0}},
                           Case{"ever slower", "aim 0 1 0\n speed 2\n drag 1", {1, 1.264f, 0}},
                           Case{"on land", "aim 0 -1 0\n speed 4\n land rest 9", {1, -1, 0}}}) {
    ParticleSurroundings::Get().wind = {2, 0, 0};
    ParticleSurroundings::Get().groundHeight = [](float, float) { return -1.f; };
    auto simulation =
        make(std::string("emitter a {\n image Bead\n burst 1\n life 9\n size .01\n ") + test.words + "\n}");
    const Matrix4 transform = placement({1, 0, 0}, identityRotation());
    for (int step = 0; step <= kSecond; step++) simulation.Step(transform, nullptr, true);
    ASSERT_EQ(simulation.GetCount(), 1u) << test.what;
    // At a speed of 2 a particle covers .05 in one step, so the tolerance of .1 forgives two steps
    // but no wrong law.
    EXPECT_LT(distance(middle(quads(simulation)), test.after), .1f) << test.what;
  }
}

TEST_F(Particles, ScaleWithTheirObject) {
  auto simulation = make("emitter a {\n image Bead\n burst 1\n at 1 0 0\n size .1\n}");
  simulation.Step(placement(Vector3(0), identityRotation(), Vector3(2)), nullptr, true);
  const auto corners = quads(simulation);
  ASSERT_EQ(corners.size(), 4u);
  EXPECT_NEAR(middle(corners).x, 2, .05f);
  // The size reaches from the middle to an edge, so the width is 2 * .1, doubled again by the
  // object's scale.
  EXPECT_NEAR(corners[1].position.x - corners[0].position.x, .4f, .01f);
}

TEST_F(Particles, EmitOthersWhereTheyLand) {
  ParticleSurroundings::Get().groundHeight = [](float, float) { return 0.f; };
  auto simulation = make(
      "emitter a {\n image Bead\n burst 2\n at 0 1 0\n aim 0 -1 0\n speed 4\n life 9\n land b 3 c\n}\n"
      "emitter b {\n image Bead\n life 1\n}\nemitter c {\n image Bead\n life 1\n}");
  // Falling from a height of 1 at speed 4 takes a quarter second, half the time simulated. Each of
  // the two particles is then replaced by four, which live for a second and so are still there to
  // be counted: 2 * 4 = 8.
  for (int step = 0; step < kSecond / 2; step++) simulation.Step(identityMatrix(), nullptr, true);
  EXPECT_EQ(simulation.GetCount(), 8u);
}

TEST_F(Particles, OfWeatherFollowTheCamera) {
  ParticleView view{.level = -100};
  auto simulation =
      make("emitter a {\n image Bead\n shape view 10 20\n rate 400\n life 9\n aim 0 -1 0\n speed 30\n size .01\n}");
  for (int step = 0; step < kSecond; step++) {
    view.position.x += 1;  // the camera moves, and the rain with it
    simulation.Step(identityMatrix(), &view, true);
  }
  std::vector<ParticleVertex> vertices;
  simulation.AddQuads(view, vertices);
  // A second at 400 particles makes about 400 quads of four corners each, none old enough to
  // expire. At least three quarters of them must be in the drawn list, although the camera has
  // travelled 40 units meanwhile.
  EXPECT_GT(vertices.size() / 4, 400 * 3 / 4u);
}

TEST_F(Particles, ReportErrorsInTheirSource) {
  const std::pair<const char*, const char*> cases[] = {
      {"emitter a {\n image Bead\n colour nosuchcolour\n}", "test.effects:4: there is no colour nosuchcolour"},
      {"emitter a {\n image Bead\n wobble 3\n}", "test.effects:4: an emitter has no key \"wobble\""},
      {"emitter a {\n image Bead\n land z 3\n}", "test.effects:1: there is no emitter z"},
      {"emitter a {\n life 3\n}", "test.effects:2: emitter a has no image"}};
  // The try block is the whole body of the loop. A text that is read without an error goes on to
  // the failure; one that throws skips it and has its complete message compared.
  for (auto& [text, reason] : cases) try {
      make(text);
      ADD_FAILURE() << text;
    } catch (const SourceError& error) {
      EXPECT_STREQ(error.what(), reason);
    }
  // The game's own effects are valid.
  for (const char* name : {"Weather/HeavyRain", "CampFire/Sparks4", "FX_FishingSpot"})
    EXPECT_TRUE(ParticleEffect::Find(name)) << name;
  // An unknown name gives an empty result and does not throw.
  EXPECT_FALSE(ParticleEffect::Find("Weather/Frogs"));
}

}  // namespace
