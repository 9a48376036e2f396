/*
 * Checks when a character's state machine leaves, enters and runs its states. The recording states
 * append to one shared string: "+a" on entering, "a" for a step and "-a" on leaving. Step()
 * empties that string, processes the machine once and returns what was recorded, so an expected
 * text shows the exact order of calls.
 */
#include <gtest/gtest.h>
#include <typeinfo>

#include "engine/objects/Scenes.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/states/CharacterStateMachine.h"

namespace {

std::string s_events;

template <char kName>
struct RecordingState : CharacterStateBase {
  void OnEnter(AICharacter& character) override {
    CharacterStateBase::OnEnter(character);
    s_events += std::string("+") + kName;
  }
  void Process() override { s_events += kName; }
  void OnExit() override { s_events += std::string("-") + kName; }
};
using A = RecordingState<'a'>;
using B = RecordingState<'b'>;

struct PermanentState : RecordingState<'s'> {
  // Refuses whatever state is asked for, so ChangeState returns false and no request is stored.
  bool CanLeaveState(std::type_index) const override { return false; }
};

class CharacterStateMachineTest : public ::testing::Test {
 protected:
  ~CharacterStateMachineTest() override { Scenes::Clear(); }
  std::string Step() {
    s_events.clear();
    machine.Process();
    return s_events;
  }
  // Must be declared before the machine, which is constructed with a reference to it.
  AICharacter& character = Scenes::CreateObject("Somebody").AddComponent<AICharacter>();
  CharacterStateMachine machine{character};
};

TEST_F(CharacterStateMachineTest, RequestsTakeEffectAtTheNextStep) {
  EXPECT_EQ(Step(), "");
  EXPECT_TRUE(machine.GetCurrentState() == typeid(void));
  EXPECT_TRUE(machine.ChangeState<A>());
  EXPECT_FALSE(machine.GetState());
  EXPECT_EQ(Step(), "+aa");
  machine.ChangeState<A>();  // never entered: the later request wins
  machine.ChangeState<B>();
  EXPECT_EQ(Step(), "-a+bb");
  EXPECT_TRUE(machine.IsIn<B>());
  const auto* b = machine.GetState<B>();
  machine.ChangeState<B>();
  EXPECT_EQ(Step(), "-b+bb");
  // Changing to the current state leaves and enters it again but keeps the same object.
  EXPECT_EQ(machine.GetState<B>(), b);
  machine.OnDespawn();
  machine.OnDespawn();
  // Only Step() empties the string, so the last step is still in it. The second despawn adds
  // nothing.
  EXPECT_EQ(s_events, "-b+bb-b");
}

TEST_F(CharacterStateMachineTest, RefusesImpossibleChanges) {
  machine.ChangeState<A>();
  EXPECT_FALSE(machine.ChangeState<B>(false));  // there is none yet, and the request before is gone
  EXPECT_EQ(Step(), "");
  machine.ChangeState<PermanentState>();
  Step();
  EXPECT_FALSE(machine.ChangeState<A>());
  EXPECT_EQ(Step(), "s");
}

}  // namespace
