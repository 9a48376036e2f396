/*
 * The tests run the object system frame by frame and compare the text it leaves in one shared log.
 * Recording components append "name.hook" at each call, and takeLog() returns the log and empties
 * it, so a comparison covers just what happened since the one before. An action planted in a hook
 * lets a test create, destroy or disable objects while the system is in the middle of a call.
 * After each test the scenes are cleared first and the log second, because clearing can itself
 * record destroy calls.
 */
#include <functional>
#include <gtest/gtest.h>

#include "engine/objects/Scenes.h"

namespace {

std::string s_log;  // the recorded calls, separated by spaces

void record(const std::string& what) { s_log += (s_log.empty() ? "" : " ") + what; }
std::string takeLog() { return std::exchange(s_log, {}); }

// Records all its calls, and runs an action in one of them.
class RecordingComponent : public Component {
 public:
  explicit RecordingComponent(std::string name, int order = eOrderRest) : m_name(std::move(name)), m_order(order) {}
  void OnCreate() override { Happened("create"); }
  void OnStart() override { Happened("start"); }
  void OnStep() override { Happened("step"); }
  void OnLateStep() override { Happened("late"); }
  void OnGui() override { Happened("gui"); }
  void OnPause(bool paused) override { Happened(paused ? "pause" : "resume"); }
  void OnDestroy() override { Happened("destroy"); }
  int GetStepOrder() const override { return m_order; }
  // The late order is the negated step order, so the two can be told apart: in the log below, game
  // steps before menus but comes after it in the late step.
  int GetLateStepOrder() const override { return -m_order; }

  RecordingComponent& At(std::string moment, std::function<void()> act) {
    m_moment = std::move(moment), m_act = std::move(act);
    return *this;
  }

 private:
  void Happened(const std::string& what) {
    record(m_name + "." + what);
    // The action is swapped for an empty one before it runs, so it runs at most once even if it
    // brings about the same hook again. The call is recorded first, which puts "parent.step"
    // before the "parent.destroy" that its action causes.
    if (what == m_moment) std::exchange(m_act, [] {})();
  }
  std::string m_name, m_moment;
  int m_order;
  std::function<void()> m_act = [] {};
};

RecordingComponent& addRecorder(const std::string& name, SceneObject* parent = nullptr, int order = eOrderRest) {
  // OnCreate runs inside AddComponent, so an At("create", ...) on the returned component comes too
  // late.
  return Scenes::CreateObject(name, parent).AddComponent<RecordingComponent>(name, order);
}
void frame() {
  Scenes::Step();
  Scenes::Gui();
  Scenes::EndFrame();
}

class ScenesTest : public ::testing::Test {
 protected:
  void TearDown() override {
    Scenes::Clear();
    takeLog();
  }
};

TEST_F(ScenesTest, HooksAreCalledInOrder) {
  addRecorder("a");
  addRecorder("menus", nullptr, eOrderMenus);
  addRecorder("game", nullptr, eOrderApplication);
  EXPECT_EQ(takeLog(), "a.create menus.create game.create");
  frame();
  // OnStart follows the order of creation. Step, gui and pause follow the step order, and late
  // step its reverse.
  EXPECT_EQ(takeLog(),
            "a.start menus.start game.start game.step menus.step a.step a.late menus.late game.late game.gui menus.gui "
            "a.gui");
  Scenes::Pause(true);
  EXPECT_EQ(takeLog(), "game.pause menus.pause a.pause");
}

TEST_F(ScenesTest, ADestroyedObjectIsNotFoundButFinishesItsCurrentCall) {
  RecordingComponent& parent = addRecorder("parent");
  Ref<RecordingComponent> child = &addRecorder("child", &parent.GetObject());
  Ref<SceneObject> object = &parent.GetObject();
  // This gets the create and start calls out of the way, so that the next log holds nothing but
  // the frame under test.
  frame(), takeLog();

  parent.At("step", [&] {
    parent.GetObject().Destroy();
    // References turn null as soon as Destroy() is called, while the object itself stays usable
    // until its running call has returned.
    EXPECT_FALSE(object);
    EXPECT_FALSE(child);
    EXPECT_EQ(Scenes::Find("parent"), nullptr);
    EXPECT_TRUE(Scenes::FindAll<RecordingComponent>().empty());
    // Code that is still running in the object can use it.
    EXPECT_EQ(parent.GetObject().GetComponent<RecordingComponent>(), &parent);
    EXPECT_NE(parent.GetObject().FindChild("child"), nullptr);
  });
  frame();
  EXPECT_EQ(takeLog(), "parent.step parent.destroy child.destroy");
  EXPECT_EQ(Scenes::GetObjectCount(), 0u);

  // Old references stay null when the memory is reused.
  addRecorder("other");
  EXPECT_FALSE(object || child);
}

TEST_F(ScenesTest, ObjectsCanBeCreatedAndDestroyedInEveryHook) {
  for (const std::string moment : {"create", "start", "step", "late", "gui", "pause", "destroy"}) {
    RecordingComponent& other = addRecorder("other");
    SceneObject& object = Scenes::CreateObject("object");
    auto actor = std::make_unique<RecordingComponent>("actor");
    Ref<RecordingComponent> made;
    // The init capture copies the raw pointer while the unique_ptr still owns the component; the
    // pointer is moved away below. The other captures are locals of this round, and
    // Scenes::Clear() ends the round before they go.
    actor->At(moment, [&, actor = actor.get()] {
      // Even numbers become children of the object and die with it; odd ones stand alone. That
      // leaves 50 of the 100, and the last one made, number 99, is among the survivors, so its
      // reference must still hold.
      for (int i = 0; i < 100; i++) made = &addRecorder("made", i % 2 ? nullptr : &object);
      other.GetObject().Destroy();
      object.AddComponent<RecordingComponent>("late addition");
      actor->Destroy();
      object.Destroy();
    });
    // The component is attached ready-made, with its action already set, because the "create"
    // round needs the action in place when OnCreate runs.
    object.Attach(std::move(actor), ComponentHooks::Of<RecordingComponent>());

    frame();
    Scenes::Pause(true);
    Scenes::EndFrame();
    // In the other rounds the action destroys the object. Here the action waits for the destroy
    // hook, so something else has to set it off.
    if (moment == "destroy") object.Destroy();
    frame();
    EXPECT_EQ(Scenes::GetObjectCount(), 50u) << moment;
    EXPECT_TRUE(made) << moment;
    const std::string all = takeLog();
    EXPECT_NE(all.find("other.destroy"), std::string::npos) << moment;
    EXPECT_NE(all.find("actor.destroy"), std::string::npos) << moment;
    // The first and last occurrence are the same, so the actor was destroyed once, though both it
    // and its object were told to go.
    EXPECT_EQ(all.find("actor.destroy"), all.rfind("actor.destroy")) << moment;
    Scenes::Clear();
    EXPECT_EQ(Scenes::GetObjectCount(), 0u);
    takeLog();
  }
}

TEST_F(ScenesTest, OnStartRunsAfterTheCreatingCallAndBeforeTheFirstStep) {
  addRecorder("maker").At("step", [] {
    RecordingComponent& made = addRecorder("made");
    made.GetObject().SetPosition({1, 2, 3});
    // The position is set after AddComponent has returned, so OnStart can see it only if it runs
    // later than the creating call.
    made.At("start", [&made] { EXPECT_EQ(made.GetObject().GetPosition(), Vector3(1, 2, 3)); });
  });
  frame();
  // An object made during the step phase is started before the late step and gets the late and gui
  // calls of that frame. Its first step comes in the next one.
  EXPECT_EQ(takeLog(),
            "maker.create maker.start maker.step made.create made.start maker.late made.late maker.gui made.gui");
  frame();
  EXPECT_EQ(takeLog(), "maker.step made.step maker.late made.late maker.gui made.gui");
}

TEST_F(ScenesTest, InactiveObjectsAndDisabledComponentsAreNotCalled) {
  RecordingComponent& parent = addRecorder("parent");
  RecordingComponent& child = addRecorder("child", &parent.GetObject());
  parent.GetObject().SetActive(false);
  child.GetObject().SetActive(false);
  // The child's own flag is on again, but its parent is inactive, and that alone keeps the child
  // from being called.
  child.GetObject().SetActive(true);
  frame();
  EXPECT_EQ(takeLog(), "parent.create child.create") << "OnStart waits until the object is active";
  EXPECT_NE(Scenes::Find("parent/child"), nullptr);
  EXPECT_FALSE(child.IsActive());

  parent.GetObject().SetActive(true);
  // Disabling the component in its own OnStart takes effect at once: the parent gets no step in
  // that frame. Its object stays active, so the child runs on.
  parent.At("start", [&] { parent.SetEnabled(false); });
  frame();
  EXPECT_EQ(takeLog(), "parent.start child.start child.step child.late child.gui");
}

TEST_F(ScenesTest, FindsObjectsByNameAndPath) {
  SceneObject& root = Scenes::CreateObject("AppRoot");
  SceneObject& first = Scenes::CreateObject("Arm", &root);
  SceneObject& deep = Scenes::CreateObject("Hand", &first);
  SceneObject& direct = Scenes::CreateObject("Hand", &root);
  SceneObject& second = Scenes::CreateObject("Arm", &root);
  SceneObject& ring = Scenes::CreateObject("Ring", &second);
  // The nearer match wins, although the deeper "Hand" was created earlier and lies under the first
  // child.
  EXPECT_EQ(root.FindRecursive("Hand"), &direct);
  EXPECT_EQ(first.FindRecursive("Hand"), &deep);
  // The first "Arm" has no "Ring", so the search has to go on to the next child of the same name.
  EXPECT_EQ(root.FindPath("Arm/Ring"), &ring);
  EXPECT_EQ(Scenes::Find("AppRoot/Arm/Hand"), &deep);
  EXPECT_EQ(Scenes::Find("Ring"), &ring);
  // A path without a leading slash may begin at any depth. With one it has to begin at an object
  // without a parent, which "Arm" is not.
  EXPECT_EQ(Scenes::Find("Arm/Ring"), &ring);
  EXPECT_EQ(Scenes::Find("/Arm"), nullptr);
  EXPECT_EQ(ring.GetPath(), "/AppRoot/Arm/Ring");
  root.SetName("Renamed");
  EXPECT_EQ(Scenes::Find("/Renamed"), &root);
  direct.Destroy();
  EXPECT_EQ(root.FindRecursive("Hand"), &deep);
}

TEST_F(ScenesTest, AnObjectKeepsItsPositionWhenItsParentChanges) {
  SceneObject& parent = Scenes::CreateObject("parent");
  parent.SetPosition({10, 0, 0});
  parent.SetRotation(fromEuler(0, 90, 0));
  parent.SetLocalScale(Vector3(2));
  SceneObject& child = Scenes::CreateObject("child");
  child.SetPosition({10, 0, 4});
  const uint32_t moves = child.GetMoves();

  // The child is (0, 0, 4) away from the parent. Undoing the turn by 90 degrees makes that (-4, 0,
  // 0), and undoing the scale of 2 makes it (-2, 0, 0).
  child.SetParent(&parent);
  EXPECT_LT(distance(child.GetPosition(), {10, 0, 4}), 1e-5f);
  EXPECT_LT(distance(child.GetLocalPosition(), {-2, 0, 0}), 1e-5f)
      << "the parent is turned right, so forward is to its left";
  EXPECT_NE(child.GetMoves(), moves);
  parent.SetPosition({0, 0, 0});
  EXPECT_LT(distance(child.GetPosition(), {0, 0, 4}), 1e-5f);

  // With false the local position is kept instead, so (-2, 0, 0) now counts from the world's
  // origin.
  child.SetParent(nullptr, false);
  EXPECT_LT(distance(child.GetPosition(), {-2, 0, 0}), 1e-5f);
  // An object cannot become its own parent; the call changes nothing.
  parent.SetParent(&parent);
  EXPECT_EQ(parent.GetParent(), nullptr);
}

TEST_F(ScenesTest, TheMoveCounterChangesWithEveryMoveOfAParent) {
  SceneObject& parent = Scenes::CreateObject("parent");
  SceneObject& child = Scenes::CreateObject("child", &parent);
  for (int i = 1; i < 4; i++) {
    const uint32_t before = child.GetMoves();
    parent.SetPosition({float(i), 0, 0});
    // Callers can rely on the value being different after a move, not on how much it grows.
    // Several rounds show that the child notices every move and not just the first.
    EXPECT_NE(child.GetMoves(), before);
    const uint32_t after = child.GetMoves();
    parent.SetPosition({float(i), 0, 0});
    EXPECT_EQ(child.GetMoves(), after) << "setting the same position is no move";
  }
}

}  // namespace
