/*
 * Keeps a character's states in one list, looked up by their exact class, and creates a missing
 * one when it is first requested. ChangeState only notes the request; Process then leaves the old
 * state, enters the new one and runs it in the same step.
 */
#include "villagers/states/CharacterStateMachine.h"

#include <algorithm>
#include <typeinfo>

#include "core/framework/debug/Debug.h"
#include "villagers/characters/AICharacter.h"
#include "world/Building.h"

AnimationMappings::AnimationID CharacterStateBase::GetInteractionAnimation(const Building& building) {
  const auto& person = m_Character->GetPerson();
  return person ? building.GetAIInteractionAnimation(*person) : AnimationMappings::Interact;
}

// The reference gives the object's real class, so a derived state is not found under its base
// class.
static std::type_index classOf(const CharacterStateBase& state) { return typeid(state); }

CharacterStateBase* CharacterStateMachine::Find(std::type_index state) const {
  const auto found = std::find_if(m_States.begin(), m_States.end(), [&](auto& own) { return classOf(*own) == state; });
  return found == m_States.end() ? nullptr : found->get();
}

std::type_index CharacterStateMachine::GetCurrentState() const { return m_State ? classOf(*m_State) : typeid(void); }

void CharacterStateMachine::AddState(std::unique_ptr<CharacterStateBase> state) {
  if (Find(classOf(*state))) {
    Kiv::Debug::LogError("State already exists");
    return;
  }
  state->SetStateMachine(*this);
  m_States.push_back(std::move(state));
}

bool CharacterStateMachine::ChangeState(std::type_index newState, Maker make) {
  // A refusal leaves an earlier request of the same frame in place.
  if (m_State && !m_State->CanLeaveState(newState)) return false;
  m_NextState = Find(newState);
  if (m_NextState) return true;
  if (!make) {
    Kiv::Debug::LogError("Broken state change!");
    return false;
  }
  AddState(make());
  m_NextState = m_States.back().get();
  return true;
}

void CharacterStateMachine::Process() {
  if (CharacterStateBase* next = m_NextState) {
    if (m_State) m_State->OnExit();
    m_State = next;
    m_State->OnEnter(m_Character);
    // Cleared last, so a request made during OnExit or OnEnter does not survive; states make
    // theirs from Process on.
    m_NextState = nullptr;
  }
  if (m_State) m_State->Process();
}

void CharacterStateMachine::OnCharacterDataChange() {
  if (m_State) m_State->OnCharacterDataChange();
}

// The state objects stay in the list for reuse, but a pending request is dropped.
void CharacterStateMachine::Reset() {
  if (m_State) m_State->OnExit();
  m_State = m_NextState = nullptr;
}

void CharacterStateMachine::OnDespawn() { Reset(); }
