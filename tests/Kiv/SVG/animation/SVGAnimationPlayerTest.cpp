/*
 * Playback is tested on a door that slides from 0 to 10 and back, from the choice of a sequence to
 * the position in the scene. One binary file serves as scene and as animation, and binding
 * connects the track named "Door" with the group of that name. Pass() advances a player in small
 * steps and writes each pose to the scene, so most results can be read from Door(). Some tests use
 * an Animator or a queueing player directly.
 */
#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/animation/SVGAnimationPlayer.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/animation/SVGSubAnimationPlayer.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/scene/SVGImage.h"

namespace {

// A scene with a sliding door: "Open" moves it by 10 a second for a second, "Shut" brings it back.
class SVGAnimationPlayerTest : public SceneTest {
 protected:
  SVGAnimationPlayerTest() {
    SceneBytes bytes;
    bytes.Entity(1, "Door", 1);
    bytes.Entity(1 | 16, "Anchor", 1);
    bytes.Entity(2, "Handle");
    // Takes index 0, so the door's layer is number 1, which both tracks refer to.
    bytes.Layer("(unused)");
    bytes.Layer("Door");
    bytes.Frame(0, 0), bytes.Frame(10, 10);
    // Frames 0 and 1 belong to "Open", 2 and 3 to "Shut". A track names its layer, its number of
    // frames and its first frame: {1, 2, 2} for "Shut".
    bytes.Frame(0, 10), bytes.Frame(10, 0);
    bytes.Sequence("Open", 10, {{1, 2, 0}});
    bytes.Sequence("Shut", 10, {{1, 2, 2}});
    m_scene.ParseAEB(bytes.File());
    m_door = m_scene.FindGroup("Door");
    m_animation.ParseAEB(bytes.File());
    m_player.SetAnimationResource(&m_animation);
    m_player.BindToHierarchy(&m_scene.GetHierarchy());
  }
  float Door() { return m_door->GetPosition().x; }
  template <class Player>
  float Pass(Player& player, float seconds) {
    // Adding a half rounds to the nearest count, because .15f / .05f may come out just below 3.
    // Steps of .05 also stay below the .08 to which the player limits a long frame.
    for (int steps = int(seconds / .05f + .5f); steps > 0; steps--) {
      player.Animate(.05f);
      // Animate() only advances the time and the pose. The door moves when the pose is written to
      // the hierarchy.
      player.UpdateHierarchy();
    }
    return Door();
  }
  SVGResource m_scene;
  SVGGroup* m_door = nullptr;
  SVGAnimationResource m_animation;
  SVGAnimationPlayer m_player;
};

TEST_F(SVGAnimationPlayerTest, WithoutLoopingASequenceEndsInItsLastPose) {
  // Case does not matter in the name of a sequence.
  ASSERT_TRUE(m_player.PlaySequence("open"));
  m_player.Looping(false);
  EXPECT_FALSE(m_player.IsComplete());
  EXPECT_NEAR(Pass(m_player, .5f), 5, .01);
  EXPECT_EQ(Pass(m_player, .6f), 10);
  EXPECT_TRUE(m_player.IsComplete());
  EXPECT_FALSE(m_player.IsPlaying());
  EXPECT_FALSE(m_player.PlaySequence("Nowhere"));
  m_player.PlaySequence(0);
  m_player.Animate(10);
  EXPECT_FLOAT_EQ(m_player.GetSequenceTime(), .08f) << "the time step is limited, so that a long frame causes no jump";
}

TEST_F(SVGAnimationPlayerTest, SettingANewAnimationForgetsTheOldOne) {
  m_player.PlaySequence("Open");
  SVGAnimationResource empty;
  m_player.SetAnimationResource(&empty);
  // This destroys the sequence that was playing. The player must not hold a pointer to it any
  // longer.
  m_animation = {};
  EXPECT_EQ(Pass(m_player, 1), 0);
  EXPECT_TRUE(m_player.IsComplete());
}

TEST_F(SVGAnimationPlayerTest, TimeWrapsAtBothEnds) {
  const SVGAnimation* open = m_animation.FindSequence("Open");
  // The sequence lasts one second. 2.5 leaves .5 after two rounds, and -.25 becomes .75 after one
  // round backwards. Exactly 1 is still the end of the first round and does not wrap.
  const struct {
    float time, stays;
    int rounds;
  } cases[] = {{2.5f, .5f, 2}, {-.25f, .75f, 1}, {1, 1, 0}, {0, 0, 0}, {-1, 0, 1}};
  for (auto [time, stays, rounds] : cases) {
    Animator animator;
    animator.SetAnimation(open);
    animator.SetTime(time);
    EXPECT_FLOAT_EQ(animator.GetTime(), stays) << time;
    EXPECT_EQ(animator.GetLoopCount(), rounds) << time;
  }
  Animator quantized;
  quantized.SetAnimation(open);
  // At 10 frames a second, the time shown moves in steps of .1. The first .05 is not lost:
  // together with the second it completes a frame.
  quantized.SetQuantized(true);
  quantized.Advance(.05f);
  EXPECT_EQ(quantized.GetTime(), 0);
  quantized.Advance(.05f);
  EXPECT_FLOAT_EQ(quantized.GetTime(), .1f);
}

TEST_F(SVGAnimationPlayerTest, PosesAreInterpolatedBetweenKeys) {
  // Two keys at time 1 make a jump from 10 to 20. Time 1 itself still gives the first of them. 1.5
  // lies a quarter of the way from 1 to 3, so x is 20 + .25 * 20 = 25. The last case goes back
  // from 3.5 to 2, so the search for the key must also work backwards.
  SVGAnimation sequence(3);
  for (auto [time, x] : {std::pair(1.f, 10.f), {1, 20}, {3, 40}})
    sequence.GetNode(0).AddKey({time, {.m_Position = {x, 0}}});
  // This later key makes the sequence last until 4. Otherwise 3.5 would wrap instead of holding
  // node 0 at its last key. Node 2 has no keys at all.
  sequence.GetNode(1).AddKey({4, {}});
  Animator animator;
  animator.SetAnimation(&sequence);
  const struct {
    float time, x;
    int key;
    float weight;
  } cases[] = {{.5f, 10, 0, 0}, {1, 10, 0, 0}, {1.5f, 25, 1, .25f}, {3.5f, 40, 2, 0}, {2, 30, 1, .5f}};
  for (auto [time, x, key, weight] : cases) {
    animator.SetTime(time);
    animator.Update();
    const AnimState& state = animator.GetState(0);
    EXPECT_EQ(state.Output()->m_Position.x, x) << time;
    EXPECT_EQ(state.GetCurrentKeyFrame(), key) << time;
    EXPECT_EQ(state.GetCurrentTimeDelta(), weight) << time;
  }
}

TEST_F(SVGAnimationPlayerTest, EmptyTracksAndNullSequencesMoveNothing) {
  SVGAnimation empty(1);
  // Connects the door's layer 1 with node 0, which has no keys. The door is therefore bound but
  // must stay where it was put.
  empty.SetRemap(1, 0);
  m_door->SetPositionX(7);
  m_player.PlaySequence(&empty);
  EXPECT_EQ(Pass(m_player, .1f), 7);
  m_player.PlaySequence("Open");
  EXPECT_FALSE(m_player.PlaySequence(m_animation.FindSequence("Nowhere")));
  EXPECT_NEAR(Pass(m_player, .5f), 5, .01) << "the running sequence continues";
}

TEST_F(SVGAnimationPlayerTest, InvalidXmlStopsTheReader) {
  // Only one name is bound, so track 1 is already out of range. "Sound" stands before the damage
  // and "Behind" after it, which shows that reading stops in between.
  const auto load = [&](SVGAnimationResource& resource, const std::string& rest) {
    Write("AssetManager/SVG/Door.xml",
          "<animation version='2'><meta><binding><b name='Door'/></binding></meta>"
          "<sequence name='Sound'/>" +
              rest + "</animation>");
    return resource.Load("Door.xml");
  };
  for (const char* damage :
       {"<sequence duration='long'/>", "<sequence tracks='1.5'/>", "<sequence><track id='1'/></sequence>",
        "<sequence><track id='-1'/></sequence>", "<sequence><track><frame time='x'/></track></sequence>"}) {
    SVGAnimationResource resource;
    EXPECT_FALSE(load(resource, damage + std::string("<sequence name='Behind'/>"))) << damage;
    EXPECT_TRUE(resource.FindSequence("Sound") && !resource.FindSequence("Behind")) << damage;
  }
  m_player.PlaySequence("Open");
  // An unreadable number within a position does not make the load fail, unlike one in an
  // attribute. The running sequence must survive the growth of the list, as the player points to
  // it.
  EXPECT_TRUE(load(m_animation, "<sequence><track><frame><p>1 x 0</p></frame></track></sequence>"));
  EXPECT_EQ(m_player.GetCurrentSequence(), m_animation.GetSequence(0))
      << "loading a second file keeps the sequences of the first";
}

TEST_F(SVGAnimationPlayerTest, QueuedSequencesPlayInTurn) {
  SVGSubAnimationPlayer player(&m_animation, &m_scene.GetHierarchy());
  // The last argument delays the start by .2 seconds, so .15 later the door has not moved. After
  // 1.2 seconds in total the door has just reached 10.
  player.PlaySequence("Open", 0, 1, false, .2f);
  player.QueueSequence("Shut", 2, 1, false, 0);
  player.QueueSequence("Open", 0, 1, true, 0);
  EXPECT_EQ(Pass(player, .15f), 0) << "it waits";
  EXPECT_EQ(Pass(player, 1.05f), 10);
  EXPECT_TRUE(player.IsSequenceInQueue("Shut"));
  // "Shut" plays two rounds of one second, so only the held "Open" is left.
  Pass(player, 2.1f);
  EXPECT_EQ(player.GetQueueLength(), 1);
  EXPECT_EQ(Pass(player, 3), 10);
  EXPECT_FALSE(player.Finished()) << "the last one holds its pose";
  player.Stop();
  EXPECT_TRUE(player.Finished());
  // Endless and backwards. StopLooping() lets the current round run out, which takes a second at
  // most.
  player.PlaySequence("Shut", -1, -1, false, 0);
  Pass(player, 5);
  player.StopLooping();
  Pass(player, 1.1f);
  EXPECT_TRUE(player.Finished());
  EXPECT_EQ(Door(), 10) << "backwards, it ends at its start";
}

// This is how one animation serves all buttons, whatever their entities are called.
TEST_F(SVGAnimationPlayerTest, ASingleTrackMovesTheWholeGroup) {
  SVGGroup& door = *m_door;
  m_animation.ClearRemaps();
  m_player.BindToGroup(&door, false);
  EXPECT_NE(door.GetAnimationId(), 0) << "the group itself has the track's name";
  door.SetName("Button");
  // Clears what the first binding set, so that the second one has to bind the group without help
  // from its name.
  door.SetAnimationId(0);
  m_player.BindToGroup(&door, false);
  m_player.PlaySequence("Open");
  Pass(m_player, .5f);
  // The track moves the offset, which leaves the button's own position as the scene placed it.
  EXPECT_NEAR(door.GetOffset().x, 5, .01);
}

}  // namespace
