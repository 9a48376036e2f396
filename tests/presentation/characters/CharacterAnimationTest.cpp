#include <gmock/gmock.h>

#include "DataFolder.h"
#include "engine/animation/AnimationClips.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/characters/MeshSequence.h"
#include "presentation/characters/MeshSequencer.h"
#include "presentation/characters/SkinnedCharacterAnimation.h"

namespace {

using Ids = AnimationMappings;

void step(int steps = 1) {
  for (int i = 0; i < steps; i++) {
    Clock::BeginStep(Clock::kStep);
    Scenes::Step();
    Scenes::EndFrame();
  }
}

TEST(AnimationMappingsTest, MapsIdsToNamesAndResourcesToAnimations) {
  EXPECT_STREQ(Ids::GetAnimationName(Ids::Walk), "walk");
  EXPECT_STREQ(Ids::GetAnimationName(Ids::Run), "Run");
  EXPECT_STREQ(Ids::GetAnimationName(Ids::Interact_Scavenge), "Interact_Scavenge");
  EXPECT_STREQ(Ids::GetAnimationName(Ids::Invalid), "");
  for (int id = 0; id <= Ids::Invalid; id++)
    EXPECT_EQ(Ids::FindAnimation(Ids::GetAnimationName(Ids::AnimationID(id))), id);
  struct {
    const char* load;
    int idle, walk;
  } cases[] = {{"", Ids::Idle, Ids::Walk},
               {"Water", Ids::IdleWith_Water, Ids::Carry_Water},
               {"Wood", Ids::IdleWith_Wood, Ids::Carry_Wood},
               {"water", Ids::IdleWith_Box, Ids::Carry_Box},
               {"Corn", Ids::IdleWith_Box, Ids::Carry_Box}};
  for (const auto& [load, idle, walk] : cases) {
    EXPECT_EQ(Ids::GetIdleAnimationForResource(load), idle) << load;
    EXPECT_EQ(Ids::GetWalkAnimationForResource(load), walk) << load;
  }
}

// ---- skinned models ----

std::shared_ptr<const AnimationClip> clip(const std::string& text) {
  return std::make_shared<AnimationClip>(readSourceText(text, "test").at(0));
}

class SkinnedCharacterAnimationTest : public ::testing::Test {
 protected:
  ~SkinnedCharacterAnimationTest() override { Scenes::Clear(); }

  SceneObject& body = Scenes::CreateObject("Rabbit");
  AnimationClips& clips = body.AddComponent<AnimationClips>();
};

TEST_F(SkinnedCharacterAnimationTest, PlaysOneClipAtATimeWithItsSpeedFactor) {
  auto& player = body.AddComponent<SkinnedCharacterAnimation>(std::vector<SkinnedCharacterAnimation::AnimationRemap>{
      {Ids::Walk, clip("clip Hop len=1"), 1.5f, true}, {Ids::Celebrate, clip("clip Dance len=1 once=1"), 0, false}});
  player.PlayAnimation("", true);
  player.PlayAnimation("Hop", true);  // clips are only known by their animation's name
  EXPECT_TRUE(player.IsAnimationFinished());
  EXPECT_EQ(player.GetSpeedModifier(), 1);

  player.PlayAnimation("celebrate", true);
  player.SetSpeedModifier(.5f);
  EXPECT_EQ(player.GetSpeedModifier(), .5f);  // a factor of 0 is ignored
  step(10);
  player.PlayAnimation("walk", false);  // does not interrupt
  player.PlayAnimation("celebrate", true);
  ASSERT_TRUE(player.GetCurrentRemap());
  EXPECT_EQ(player.GetCurrentRemap()->m_RemapID, Ids::Celebrate);
  EXPECT_GT(clips.GetTime(), 0);  // it was not restarted
  step(72);
  EXPECT_TRUE(player.IsAnimationFinished());
  step();
  EXPECT_FALSE(player.GetCurrentRemap());

  player.PlayAnimation("walk", false);
  for (const auto& [wanted, got] : {std::pair(2.f, 3.f), {250.f, 150.f}, {-3.f, 0.f}}) {
    player.SetSpeedModifier(wanted);
    EXPECT_EQ(player.GetSpeedModifier(), got);
  }
}

std::vector<std::string> s_errors;

TEST_F(SkinnedCharacterAnimationTest, UsesTheFirstOfTwoClipsForOneAnimation) {
  setLogListener([](bool, std::string_view text) { s_errors.emplace_back(text); });
  body.AddComponent<SkinnedCharacterAnimation>(std::vector<SkinnedCharacterAnimation::AnimationRemap>{
      {Ids::Idle_Special2, clip("clip Nibble len=2"), 1, true},
      {Ids::Invalid, clip("clip Wink len=1"), 1, true},
      {Ids::Idle_Special2, clip("clip Scratch len=3"), 1, true}});
  setLogListener(nullptr);
  EXPECT_THAT(s_errors, ::testing::ElementsAre("ALREADY HAVE ANIMATION REMAP FOR Idle_Special2  Rabbit"));
  EXPECT_EQ(clips.GetClip("idle_special2")->GetName(), "Nibble");
  EXPECT_FALSE(clips.HasClip(""));
}

// ---- mesh sequences ----

class MeshSequencerTest : public DataFolderTest {
 protected:
  MeshSequencerTest() {
    Write("MeshRendererPrefab.objects", "object Layer { ModelRenderer }");
    addEngineComponents();
  }

  // Frames are told apart by their number of bones: frame 0 has one, frame 1 has two.
  MeshSequenceAnimation& Add(const char* name, std::vector<int> frames) {
    auto animation = std::make_unique<MeshSequenceAnimation>();
    animation->m_Name = name;
    for (int count : frames) {
      auto layer = std::make_unique<MeshSequenceLayer>();
      for (int i = 1; i <= count; i++) {
        auto mesh = std::make_shared<ModelMesh>();
        mesh->bones.resize(size_t(i));
        layer->m_Frames.push_back(std::move(mesh));
      }
      animation->m_MeshSequenceLayers.push_back(std::move(layer));
    }
    set->m_Animations.push_back(std::move(animation));
    return *set->m_Animations.back();
  }
  // The frame that each layer shows, or -1.
  std::vector<int> Shown() const {
    std::vector<int> frames;
    for (const ModelRenderer* layer : body.GetComponentsInTree<ModelRenderer>())
      frames.push_back(layer->GetModel() ? int(layer->GetModel()->bones.size()) - 1 : -1);
    return frames;
  }

  SceneObject& body = Scenes::CreateObject("Rabbit");
  MeshSequencer& player = body.AddComponent<MeshSequencer>();
  std::shared_ptr<MeshSequenceAnimationSet> set = std::make_shared<MeshSequenceAnimationSet>();
};

using ::testing::ElementsAre;

TEST_F(MeshSequencerTest, ShowsTheFrameForTheElapsedTime) {
  Add("walk", {10});
  Add("jump", {10, 4}).m_LoopAnim = false;
  set->m_Animations.push_back(nullptr);  // an entry that could not be loaded
  player.SetAnimationSet(set);
  EXPECT_TRUE(player.IsAnimationFinished());
  EXPECT_FALSE(player.HasAnimation("swim"));
  player.PlayAnimation("swim", true);
  player.PlayAnimation(7, true);
  EXPECT_EQ(player.GetCurrentAnimationIndex(), -1);

  player.PlayAnimation("walk", false);
  EXPECT_THAT(Shown(), ElementsAre(0));  // at once
  step(41);
  EXPECT_THAT(Shown(), ElementsAre(5));  // 15 frames per second, looping after 10
  EXPECT_EQ(player.GetCurrentAnimationFrame(), 15);
  EXPECT_FALSE(player.IsAnimationFinished());

  player.PlayAnimation("jump", false);
  player.SetSpeedModifier(2);
  step(12);
  EXPECT_THAT(Shown(), ElementsAre(9, 3));  // the shorter layer holds its last frame
  step(5);
  EXPECT_TRUE(player.IsAnimationFinished());
  player.SetSpeedModifier(.5f);
  step();
  EXPECT_THAT(Shown(), ElementsAre(3, 3));
  player.PlayAnimation("jump", true);
  EXPECT_FALSE(player.IsAnimationFinished());
  player.SetSpeedModifier(-1);
  step(5);
  EXPECT_THAT(Shown(), ElementsAre(0, 0));
}

TEST_F(MeshSequencerTest, HandlesEmptyLayersAndAdjustsTheirNumber) {
  Add("empty", {}).m_RandomStart = true;
  Add("three", {2, 0, 2});
  Add("one", {2});
  player.SetAnimationSet(set);
  player.PlayAnimation("three", true);
  step(2);
  EXPECT_THAT(Shown(), ElementsAre(0, -1, 0));
  const Ref<SceneObject> last = &body.GetChild(2);
  player.PlayAnimation("one", true);
  step();
  ASSERT_EQ(body.GetChildCount(), 1u);
  EXPECT_EQ(&body.GetChild(0), last.Get());
  player.PlayAnimation("empty", true);
  step(2);
  EXPECT_THAT(Shown(), ElementsAre());
}

TEST_F(MeshSequencerTest, ReplaysAfterADelay) {
  MeshSequenceAnimation& look = Add("look", {3});
  look.m_LoopAnim = false, look.m_RandomReplay = true;
  look.m_RandomReplayMinDelay = 1, look.m_RandomReplayMaxDelay = 1;
  player.SetAnimationSet(set);
  player.PlayAnimation("look", true);
  std::vector<int> replays;  // the steps in which it restarts
  for (int i = 0, before = 0; i < 140; i++) {
    step();
    const int now = Shown().at(0);
    if (now < before) replays.push_back(i);
    before = now;
  }
  ASSERT_EQ(replays.size(), 4u);
  EXPECT_NEAR(replays[0], 8, 1);  // as soon as it has ended
  for (size_t i = 1; i < 4; i++) EXPECT_NEAR(replays[i] - replays[i - 1], 40, 1);
  EXPECT_TRUE(player.IsAnimationFinished());
}

}  // namespace
