#pragma once
#include <memory>
#include <typeindex>
#include <vector>

#include "engine/objects/Ref.h"
#include "presentation/characters/AnimationMappings.h"

class AICharacter;
class Building;
class CharacterStateMachine;

// One activity of a character, such as working or celebrating. A state moves its character and chooses its animations.
// It only reads where the villager works and what it carries: buildings and the roster decide that.
//
// A state object is reused, so it keeps its values. It may register for events in OnEnter and removes them in OnExit.
class CharacterStateBase : public Referable {
 public:
  using AnimationID = AnimationMappings::AnimationID;

  virtual bool CanLeaveState(std::type_index /*newState*/) const { return true; }
  virtual void OnEnter(AICharacter& character) { m_Character = &character; }
  virtual void Process() {}
  virtual void OnExit() {}
  virtual void OnReturnFromIdle() {}  // called after more than 30 seconds away from the game
  virtual void OnCharacterDataChange() {}

  // True when the state sets the character's position itself, which stops all walking.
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

// Holds a character's states, one object of each class, and switches between them. A request takes effect at the next
// step, and the last request of a frame wins. Requesting the current state leaves and enters it again.
class CharacterStateMachine {
 public:
  explicit CharacterStateMachine(AICharacter& character) : m_Character(character) {}
  ~CharacterStateMachine() { OnDespawn(); }

  // Returns false when the current state cannot be left, or when the new one does not exist and may not be created.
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
  void OnDespawn();  // leaves the current state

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
