#pragma once
#include <memory>
#include <typeindex>
#include <vector>

#include "engine/objects/Ref.h"
#include "presentation/characters/AnimationMappings.h"

class AICharacter;
class Building;
class CharacterStateMachine;

// One way to spend the day. States move their character and answer what it looks like meanwhile; who works where and
// carries what belongs to the buildings and the roster, and states only follow that.
//
// A state keeps its values between visits. While it is current it may listen for events, and its exit lets go of them.
class CharacterStateBase : public Referable {
 public:
  using AnimationID = AnimationMappings::AnimationID;

  virtual bool CanLeaveState(std::type_index /*newState*/) const { return true; }
  virtual void OnEnter(AICharacter& character) { m_Character = &character; }
  virtual void Process() {}
  virtual void OnExit() {}
  virtual void OnReturnFromIdle() {}  // called after more than 30 seconds away from the game
  virtual void OnCharacterDataChange() {}

  // The state puts the character where it wants, and nobody walks.
  virtual bool StateOverridesPosition() const { return false; }
  virtual bool IsOnboardBoat() const { return false; }

  virtual AnimationID GetIdleAnimation() { return AnimationMappings::Idle; }
  virtual AnimationID GetInteractionAnimation(const Building& building);
  // True when the state has chosen this frame's animation itself.
  virtual bool OverrideCharacterAnimations() { return false; }

  void SetStateMachine(CharacterStateMachine& machine) { m_StateMachine = &machine; }

 protected:
  // The character owns the machine and the machine its states, so both outlive them.
  CharacterStateMachine* m_StateMachine = nullptr;
  AICharacter* m_Character = nullptr;
};

// Decides what a character does. A request takes effect at the next step, and the last one of a frame wins; asking for
// the current state leaves and enters it again. There is one object of each class of state.
class CharacterStateMachine {
 public:
  explicit CharacterStateMachine(AICharacter& character) : m_Character(character) {}
  ~CharacterStateMachine() { OnDespawn(); }

  // False when the current state can't be left, or the new one is missing and may not be made.
  template <class State>
  bool ChangeState(bool canCreateState = true) {
    return ChangeState(typeid(State), canCreateState ? &Make<State> : nullptr);
  }
  void AddState(std::unique_ptr<CharacterStateBase> state);
  void Process();

  template <class State>
  State* GetState() const {
    return static_cast<State*>(Find(typeid(State)));
  }
  template <class State>
  bool IsIn() const {
    return GetCurrentState() == typeid(State);
  }
  CharacterStateBase* GetState() const { return m_State; }
  std::type_index GetCurrentState() const;  // void without one

  void OnCharacterDataChange();
  void Reset();
  void OnDespawn();  // leaves the current state, once

 private:
  using Maker = std::unique_ptr<CharacterStateBase> (*)();
  template <class State>
  static std::unique_ptr<CharacterStateBase> Make() {
    return std::make_unique<State>();
  }
  bool ChangeState(std::type_index newState, Maker make);
  CharacterStateBase* Find(std::type_index state) const;

  AICharacter& m_Character;
  std::vector<std::unique_ptr<CharacterStateBase>> m_States;
  CharacterStateBase* m_State = nullptr;
  CharacterStateBase* m_NextState = nullptr;
};
