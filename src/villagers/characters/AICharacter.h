#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "economy/PeopleManager.h"
#include "engine/files/Json.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/characters/AnimationMappings.h"
#include "world/WeatherManager.h"

class Building;
class CharacterStateMachine;
class MeshSequencer;
class Renderer;
class SkinnedCharacterAnimation;
class WalkingAgent;

// The figure on the island that stands for a villager; animals derive from it.
//
// Its states (CharacterStateMachine) decide where it goes and what it does there; the figure walks the way, turns,
// plays the movement that fits and wears the look of the season. A figure that doesn't walk is held to its target, so
// whoever moves one goes through the operations below.
//
// The bodies stand in three files: AICharacter.cpp (life and steps), CharacterMovement.cpp (walking, turning, which
// movement fits), CharacterLook.cpp (the model and what it can play).
class AICharacter : public Component {
 public:
  using PersonPtr = PeopleManager::PersonPtr;
  using AnimationID = AnimationMappings::AnimationID;

  AICharacter();
  ~AICharacter() override;
  void OnStart() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnDestroy() override;

  // ---- who it is ----
  void SetDefaults(const std::string& databaseID, const Ref<Building>& building);
  void SetCharacterAsset(const std::string& characterID);  // another look
  const PersonPtr& GetPerson() const { return m_Person; }  // none for animals
  void SetPerson(PersonPtr person) { m_Person = std::move(person); }
  const Ref<Building>& GetParentBuilding() const { return m_ParentBuilding; }      // the owner of an animal
  CharacterStateMachine* GetStateMachine() const { return m_StateMachine.get(); }  // null before its first step
  Vector3 GetPosition() const;

  // Inside a building it can't be seen.
  bool IsInsideBuilding() const { return m_InsideBuilding; }
  void SetInsideBuilding(bool inside);
  bool IsOnboardBoat() const;

  // Everybody celebrates for as long as it is on.
  static bool GetGlobalCelebration() { return s_IsPerformingGlobalCelebration; }
  static void SetGlobalCelebration(bool on) { s_IsPerformingGlobalCelebration = on; }
  void Celebrate();         // this one alone, for a moment
  void OnReturnFromIdle();  // time has passed without us: be where it was going

  // ---- movement ----
  // Places are taken to the nearest one that can be walked to.
  void MoveToLocation(Vector3 location);
  void TeleportToLocation(Vector3 location);
  Vector3 GetTargetPosition() const { return m_TargetPosition; }
  void TeleportToTargetLocation() { TeleportToLocation(m_TargetPosition); }
  void CancelMovement();
  bool IsTravelling() const { return m_Travelling; }
  float GetDistanceToDesiredLocaiton() const;
  bool NavMeshDone();  // has been at the end of its way for a while; asked once a late step
  void LookAt(Vector3 target);

  // ---- what the model plays ----
  void PlayAnimation(AnimationID id, bool restart);
  void PlayAnimationByName(std::string_view anim, bool restart);
  bool IsAnimationFinished() const;  // true without a model
  bool HasAnimation(std::string_view anim) const;
  std::string GetCurrentAnimation() const;  // these four know mesh sequences only
  int GetCurrentAnimationIndex() const;
  void SetCurrentAnimationIndex(int index);
  int GetCurrentAnimationFrame() const;
  float GetAnimationSpeed() const;
  void SetAnimationSpeed(float speed);
  AnimationID GetCurrentAnimationMapping() const;  // of skinned models

  void RefreshAssets();
  bool NeedsNewModel() const;  // for another look, another season, or because it comes out of a building
  void HidePropBones();
  static void HidePropBones(const SceneObject& model);
  // A property of a look in a season; where it has none for that season, the general one.
  static std::string GetSeasonalString(const Json& look, const std::string& name, WeatherManager::Season season);
  void SetUpAnimations(MeshSequencer* sequencer, const Json& data);
  // Made once for all who share the id, and anew each time without one.
  static void SetUpMeshSequencerAnimations(MeshSequencer* sequencer, const Json& data, const std::string& cacheID);

 protected:
  // Its first step: where it stands and what it does first.
  virtual void Initialise();
  // Each late step: walk on, or stand and do what can be seen of its state.
  virtual void RefreshAnimations();

  void StepStates();
  bool StateOverridesPosition() const;
  bool HasArrived() const { return GetDistanceToDesiredLocaiton() < 0.5f && m_TravellingFrames > 3; }
  void StopTravelling(AnimationID idle);
  // One late step of a walk: the legs go as fast as the body went, or stand while something is in its way.
  void Stride(AnimationID movement, AnimationID standing, float speed);
  void StandAtTarget();
  void ShowIdleness(AnimationID withoutState);

  std::unique_ptr<CharacterStateMachine> m_StateMachine;
  PersonPtr m_Person;
  Ref<Building> m_ParentBuilding;
  std::string m_DatabaseID = "FemaleA";
  bool m_Initialised = false, m_AssetsInvalid = true;
  float m_WalkSpeed = 1, m_RunSpeed = 1.85f;  // units a second
  Vector3 m_TargetPosition{0};
  bool m_Travelling = false;

 private:
  void LeaveWorld();
  void JoinOthers();
  void PlaceForFirstTime();
  void ShowShadow(bool shown);

  bool Walk();  // false once it has arrived
  bool IsOffScreen() const;
  void ShowWork(const Building& building);
  void HidePropsForAWhile();
  const std::string& GetLoad() const;

  std::string GetSeasonalString(const std::string& name) const {
    return GetSeasonalString(m_CharacterDatabaseObject, name, WeatherManager::Instance().GetCurrentSeason());
  }

  WeatherManager::Season m_AssetsSeason = WeatherManager::eUnknown;
  int m_Level = 1;  // of its look; there is only one
  Json m_CharacterDatabaseObject;
  Ref<SceneObject> m_RenderAsset;
  Ref<MeshSequencer> m_MeshSequenceAnimation;
  Ref<SkinnedCharacterAnimation> m_SkinnedAnimation;
  bool m_InsideBuilding = false;
  Ref<Renderer> m_Shadow;

  Ref<WalkingAgent> m_NavMeshAgent;
  int m_TravellingFrames = 0, m_NavMeshFinishedFrames = 0;  // late steps
  Vector3 m_PreviousFramePos{0};
  Quaternion m_DesiredRotation{1, 0, 0, 0};

  AnimationID m_Movement = AnimationMappings::Invalid;  // the last one asked for
  bool m_MovementIsOver = false;  // whatever the model says: most movements go round until they are replaced
  float m_PropsVisible = 0.1f;    // seconds left in which tools are put away
  int64_t m_LastUpdateTimeCheck = -1;

  static bool s_IsPerformingGlobalCelebration;
};
