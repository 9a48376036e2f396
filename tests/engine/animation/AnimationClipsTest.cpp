#include <gtest/gtest.h>

#include "engine/animation/AnimationClips.h"
#include "engine/animation/BonePose.h"
#include "engine/base/Clock.h"
#include "engine/objects/Scenes.h"

namespace {

std::shared_ptr<const AnimationClip> clip(const std::string& text) {
  return std::make_shared<AnimationClip>(readSourceText(text, "test").at(0));
}

TEST(AnimationClipTest, InterpolatesSmoothlyBetweenKeysAndLoops) {
  const auto nod = clip("clip nod len=2 { head pitch .25 -10 .75 30\n head y 5\n tail yaw 0 8 }");
  const size_t head = 0;
  EXPECT_FLOAT_EQ(nod->GetOffset(head, .5f).angles.x, -10);
  EXPECT_FLOAT_EQ(nod->GetOffset(head, 1).angles.x, 10);      // halfway between two keys
  EXPECT_FLOAT_EQ(nod->GetOffset(head, 2).angles.x, 10);      // halfway between the last key and the first
  EXPECT_LT(nod->GetOffset(head, .6f).angles.x, -8);          // eases in
  EXPECT_FLOAT_EQ(nod->GetOffset(head, 1.3f).position.y, 5);  // a single value is constant
  const auto wheel = clip("clip turn len=4 steady=1 { wheel roll 0 0 1 360 }");
  EXPECT_FLOAT_EQ(wheel->GetOffset(0, 1).angles.z, 90);
}

TEST(AnimationClipTest, RejectsInvalidClips) {
  for (const char* text :
       {"clip", "clip x len=0", "clip x { head tilt 0 1 }", "clip x { head }", "clip x { head yaw }",
        "clip x { head yaw 0 1 .5 }", "clip x { head yaw .5 1 .2 3 }", "clip x { head yaw 0 1 2 3 }"})
    EXPECT_THROW(clip(text), SourceError) << text;
}

// A body with a head, a hat on the head, and a hammer that is hidden at rest.
class AnimationClipsTest : public ::testing::Test {
 protected:
  AnimationClipsTest() {
    auto model = std::make_shared<ModelMesh>();
    model->bones = {{"root"}, {"head", 0, {0, 1, 0}}, {"hat", 1, {0, 1.5f, 0}}, {"HammerBone", 0, {1, 0, 0}}};
    head.SetLocalPosition({0, 1, 0});
    hat.SetLocalPosition({0, .5f, 0});
    hammer.SetLocalPosition({1, 0, 0});
    hammer.SetLocalScale(Vector3(0));
    renderer.SetModel(model);
    body.AddComponent<BonePose>();
    clips.AddClip(clip("clip bow len=1 { head pitch 90 }"), "bow");
    clips.AddClip(clip("clip work once=1 len=1 { show HammerBone\n head x .5 }"), "work");
  }
  ~AnimationClipsTest() override { Scenes::Clear(); }
  void Step(int steps = 1) {
    for (int i = 0; i < steps; i++) {
      Clock::BeginStep(Clock::kStep);
      Scenes::Step();
      Scenes::EndFrame();
    }
    renderer.m_UpdatePose(renderer);
  }
  Vector3 At(size_t bone, Vector3 point) const { return transformPoint(renderer.m_Pose.at(bone), point); }

  SceneObject& body = Scenes::CreateObject("Body");
  SceneObject &head = Scenes::CreateObject("head", &body), &hat = Scenes::CreateObject("hat", &head);
  SceneObject& hammer = Scenes::CreateObject("HammerBone", &body);
  ModelRenderer& renderer = body.AddComponent<ModelRenderer>();
  AnimationClips& clips = body.AddComponent<AnimationClips>();
};

TEST_F(AnimationClipsTest, MovesBonesWithTheirChildren) {
  Step();
  EXPECT_TRUE(renderer.m_Pose.empty());  // so that it can be drawn as an instance
  ASSERT_TRUE(clips.Play("bow"));
  Step(20);                                                      // the transition to the clip has ended
  EXPECT_LT(distance(At(2, {0, 1.5f, 0}), {0, 1, .5f}), 1e-4f);  // the hat points ahead
  EXPECT_LT(distance(At(1, {0, 1, 0}), {0, 1, 0}), 1e-4f);
  EXPECT_TRUE(renderer.m_Shown.empty());
  clips.Play("work");
  Step(20);
  EXPECT_EQ(renderer.m_Shown, std::vector<std::string>{"HammerBone"});
  EXPECT_LT(distance(At(2, {0, 1.5f, 0}), {.5f, 1.5f, 0}), 1e-4f);  // upright again
}

TEST_F(AnimationClipsTest, ClipsEndOrLoopAtTheirOwnSpeed) {
  EXPECT_FALSE(clips.Play("dance"));
  EXPECT_FALSE(clips.IsPlaying());
  clips.SetSpeed("work", 2);
  clips.Play("work");
  Step(19);
  EXPECT_TRUE(clips.IsPlaying("work"));
  Step(1);
  EXPECT_FALSE(clips.IsPlaying());  // one second of animation at twice the speed
  EXPECT_EQ(clips.GetPlaying(), "");
  clips.Play("bow");
  Step(50);
  EXPECT_TRUE(clips.IsPlaying("bow"));
  EXPECT_NEAR(clips.GetTime(), .25f, 1e-4f);
  EXPECT_EQ(clips.GetSpeed("bow"), 1);
}

// A component that hides a bone in a late step of its own has the last word.
TEST_F(AnimationClipsTest, ALateStepCanHideABone) {
  struct Hide : Component {
    void OnLateStep() override { GetObject().FindRecursive("HammerBone")->SetLocalScale(Vector3(0)); }
  };
  body.AddComponent<Hide>();
  clips.Play("work");
  Step(2);
  EXPECT_TRUE(renderer.m_Shown.empty());
}

}  // namespace
