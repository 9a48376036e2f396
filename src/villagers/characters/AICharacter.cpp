/*
 * Runs a villager from its spawn to its removal: its model, its states and its first position. The
 * first step creates the state machine and places the villager, and later steps let group
 * activities replace the current state before that state is processed. Placing sets
 * m_TargetPosition together with the object's position, because a character that stands is pinned
 * to its target. Movement and looks are implemented elsewhere and share these fields.
 */
#include "villagers/characters/AICharacter.h"

#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/SceneObject.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeTutorial.h"
#include "villagers/characters/AIManager.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/states/CharacterStateCelebrate.h"
#include "villagers/states/CharacterStateGatherAtFire.h"
#include "villagers/states/CharacterStateIdle.h"
#include "villagers/states/CharacterStateTutorial.h"
#include "world/CampFire.h"
#include "world/SleepingShelter.h"
#include "world/Store.h"

bool AICharacter::s_IsPerformingGlobalCelebration = false;

AICharacter::AICharacter() = default;
// Defined here because the header only declares CharacterStateMachine, and unique_ptr needs the
// complete type to delete it.
AICharacter::~AICharacter() = default;

// ---- lifecycle ----

void AICharacter::OnStart() {
  m_NavMeshAgent = GetObject().GetComponent<NavAgent>();
  if (!m_NavMeshAgent) {
    // An agent has to be created on the walkable mesh, so the object first moves to the nearest
    // point within 500 units. If there is none, it stays where it is.
    if (Vector3 nearest; NavMesh::FindNearest(GetPosition(), 500, NavMesh::kWalkable, nearest))
      GetObject().SetPosition(nearest);
    m_NavMeshAgent = &GetObject().AddComponent<NavAgent>();
  }
  m_NavMeshAgent->SetEnabled(false);
  if (const SceneObject* shadow = GetObject().FindChild("ShadowPlane")) m_Shadow = shadow->GetComponent<Renderer>();
}

// Leaving the current state removes its event registrations.
void AICharacter::OnDestroy() {
  if (m_StateMachine) m_StateMachine->OnDespawn();
}

void AICharacter::Despawn() {
  // The manager also takes the character off its list, which destroying the object alone would not
  // do.
  if (GameWorld* world = GameWorld::GetInstance())
    world->GetAIManager().DespawnCharacter(this);
  else
    GetObject().Destroy();
}

void AICharacter::SetDefaults(const std::string& databaseID, const Ref<Building>& building) {
  // No need to mark the assets as invalid here: they start out so, and the first step builds the
  // model with this id.
  m_DatabaseID = databaseID;
  m_ParentBuilding = building;
}

void AICharacter::SetCharacterAsset(const std::string& characterID) {
  m_DatabaseID = characterID;
  // Just a mark; the model is replaced in a later step, so several changes in one frame cost one
  // rebuild.
  m_AssetsInvalid = true;
}

Vector3 AICharacter::GetPosition() const { return GetObject().GetPosition(); }

void AICharacter::SetInsideBuilding(bool inside) {
  // Without this, repeated calls with the same value would rebuild the model each time.
  if (inside == m_InsideBuilding) return;
  m_AssetsInvalid = true;
  m_InsideBuilding = inside;
  ShowShadow(!inside);
}

void AICharacter::ShowShadow(bool shown) {
  // The template may have no ShadowPlane, which leaves m_Shadow empty.
  if (m_Shadow) m_Shadow->SetEnabled(shown);
}

// ---- per-frame step ----

void AICharacter::OnStep() {
  // Must come before the next line, which overwrites the time that it compares with.
  if (GameClock::WasAwaySince(m_LastUpdateTimeCheck)) OnReturnFromIdle();
  m_LastUpdateTimeCheck = GameClock::GetGameTime();

  if (m_Person && m_Person->IsDead()) {
    Despawn();
    // The character is being removed, so nothing below may touch its states or model.
    return;
  }
  if (NeedsNewModel()) RefreshAssets();
  if (!m_Person) {
    logInfo("AI CHARACTER NOT ASSIGNEED TO A PERSON , De-spawning");
    Despawn();
  } else if (!m_Initialised) {
    Initialise();
  } else {
    // Relies on Initialise having created the state machine. Coming before StepStates, it lets a
    // newly joined activity run in the same frame.
    JoinGroupActivity();
    StepStates();
  }
}

// Group activities take priority over individual ones. Only the fishing boat's crew stays on board, instead of
// appearing on the shore from one frame to the next.
void AICharacter::JoinGroupActivity() {
  if (IsOnboardBoat()) return;
  // A celebration outranks a gathering at the fire. Both branches change state just once, since
  // entering the same state again each frame would restart it.
  if (s_IsPerformingGlobalCelebration)
    Celebrate();
  else if (CampFire::IsGathering() && !m_StateMachine->IsIn<CharacterStateGatherAtFire>())
    m_StateMachine->ChangeState<CharacterStateGatherAtFire>();
}

void AICharacter::StepStates() {
  // Compares the state before and after processing. When it has changed, the animation of the old
  // state may be cut off instead of playing to its end.
  const CharacterStateBase* before = m_StateMachine->GetState();
  m_StateMachine->Process();
  if (m_StateMachine->GetState() != before) m_AnimationIsReplaceable = true;
}

void AICharacter::Celebrate() {
  // Before the first step there is no state machine, and the call does nothing.
  if (m_StateMachine && !m_StateMachine->IsIn<CharacterStateCelebrate>())
    m_StateMachine->ChangeState<CharacterStateCelebrate>();
}

void AICharacter::OnReturnFromIdle() {
  // A villager that has not been placed yet has nothing to catch up on: Initialise puts it where
  // its activity would have taken it.
  if (!m_Initialised) return;
  if (CharacterStateBase* state = m_StateMachine->GetState()) state->OnReturnFromIdle();
}

bool AICharacter::IsOnboardBoat() const {
  const CharacterStateBase* state = m_StateMachine ? m_StateMachine->GetState() : nullptr;
  return state && state->IsOnboardBoat();
}

// ---- first step ----

void AICharacter::Initialise() {
  m_StateMachine = std::make_unique<CharacterStateMachine>(*this);
  // Idle is the fallback; the placing below may replace it before the state is first processed.
  m_StateMachine->ChangeState<CharacterStateIdle>();
  if (QuestManager::Instance().IsTutorialQuestComplete("TutorialBuildMenu"))
    PlaceForFirstTime();
  else
    PlaceForTutorial();
  StepStates();
  m_Initialised = true;
}

// The first tutorial steps place and move the villagers, possibly before this. After a restart between these steps,
// the villagers wait in the ring around the camp site.
void AICharacter::PlaceForTutorial() {
  m_StateMachine->ChangeState<CharacterStateTutorial>();
  // The target starts at zero, so any other value means that a tutorial step has already moved
  // this villager, and it must not be pulled back to the ring.
  const bool isPlaced = m_TargetPosition != Vector3(0);
  if (isPlaced) return;
  const auto& people = GameWorld::GetInstance()->GetPeopleManager().GetAllPeople();
  const size_t number = size_t(std::ranges::find(people, m_Person) - people.begin());
  TeleportToLocation(QuestTypeTutorial::GetWaitingPosition(number, people.size()));
}

// Places the villager where its current activity would have taken it.
void AICharacter::PlaceForFirstTime() {
  Building* work = m_Person->GetAllocatedBuilding().Get();
  // The cast of a null pointer gives null, so a villager without work is no fisher.
  const bool isFisher = dynamic_cast<const FishingSpot*>(work);  // fishers start at the camp fire and walk to the boat
  Building* building = isFisher ? nullptr : work;
  if (!work && m_Person->IsCarryingResource()) building = Store::GetInstance();
  // Reached without work and without a store to carry goods to. A villager not yet revealed goes
  // to the shelter, the others on a roll above 50, so about half of them; the rest end up at the
  // camp fire. Testing work as well keeps fishers out, whose building is null too.
  if (!work && !building && (!m_Person->m_RevealedInGame || Random::Range(0, 100) > 50)) {
    building = SleepingShelter::GetInstance();
    // Newcomers celebrate their arrival, but only if there is a shelter to come out of.
    if (building && !m_Person->m_RevealedInGame) m_StateMachine->ChangeState<CharacterStateCelebrate>();
  }
  if (!building) building = CampFire::GetInstance();
  if (building) {
    m_TargetPosition = FindVisitPoint(*building);
  } else {
    m_TargetPosition = GameWorld::PutOnTerrain({Random::Range(10.f, 25.f), 0, Random::Range(-5.f, 20.f)});
    if (isFisher) m_TargetPosition.y += 0.1f;
  }
  // Sets the position directly instead of walking there, so that the villager seems to have been
  // there before.
  GetObject().SetPosition(m_TargetPosition);
}
