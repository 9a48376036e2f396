#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "economy/Person.h"
#include "engine/files/Json.h"
#include "engine/objects/SceneObject.h"
#include "presentation/characters/AnimationMappings.h"
#include "world/Season.h"

class Building;
class CharacterStateMachine;
class MeshSequencer;
class Renderer;
class SkinnedCharacterAnimation;
class NavAgent;

// A villager's character on the island; animals derive from it.
//
// Its states (CharacterStateMachine) decide where it goes and what it does there. The character follows the path,
// turns, plays the matching animation and uses the season's model. When it is not walking it is pinned to its target,
// so move it only through the functions below.
//
// It is implemented in three files: AICharacter.cpp (lifecycle and updates), CharacterMovement.cpp (walking, turning
// and the choice of animation) and CharacterLook.cpp (the model and its animations).
class AICharacter : public Component {
 public:
  using AnimationID = AnimationMappings::AnimationID;

  AICharacter();
  ~AICharacter() override;
  void OnStart() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnDestroy() override;

  // ---- identity ----
  void SetDefaults(const std::string& databaseID, const Ref<Building>& building);
  void SetCharacterAsset(const std::string& characterID);  // changes its appearance
  const PersonPtr& GetPerson() const { return m_Person; }  // none for animals
  void SetPerson(PersonPtr person) { m_Person = std::move(person); }
  const Ref<Building>& GetParentBuilding() const { return m_ParentBuilding; }      // the owner of an animal
  CharacterStateMachine* GetStateMachine() const { return m_StateMachine.get(); }  // null before its first step
  Vector3 GetPosition() const;

  // A character inside a building is invisible.
  bool IsInsideBuilding() const { return m_InsideBuilding; }
  void SetInsideBuilding(bool inside);
  bool IsOnboardBoat() const;

  // All characters celebrate while this is on.
  static bool GetGlobalCelebration() { return s_IsPerformingGlobalCelebration; }
  static void SetGlobalCelebration(bool on) { s_IsPerformingGlobalCelebration = on; }
  void Celebrate();         // this character alone, for a few seconds
  void OnReturnFromIdle();  // catches up after time away by jumping to its destination

  // ---- movement ----
  // Positions are snapped to the nearest walkable point.
  void MoveToLocation(Vector3 location);
  // Calls `pick` until it returns a location at which no other character stands or is about to stand.
  void MoveToFreeLocation(const std::function<Vector3()>& pick) { MoveToLocation(FindFreeLocation(pick)); }
  // Walks to one of the building's free visit points.
  void VisitBuilding(Building& building) { MoveToLocation(FindVisitPoint(building)); }
  void TeleportToLocation(Vector3 location);
  void TeleportToTargetLocation() { TeleportToLocation(m_TargetPosition); }
  void CancelMovement();
  bool IsTravelling() const { return m_Travelling; }
  float GetDistanceToDesiredLocaiton() const;
  bool NavMeshDone();  // true after some time at the end of its path; call once per late step
  void LookAt(Vector3 target);

  // ---- animation ----
  void PlayAnimation(AnimationID id, bool restart);
  void PlayAnimationByName(std::string_view anim, bool restart);
  bool IsAnimationFinished() const;  // true without a model
  bool HasAnimation(std::string_view anim) const;
  std::string GetCurrentAnimation() const;  // these four apply to mesh sequences only
  int GetCurrentAnimationIndex() const;
  void SetCurrentAnimationIndex(int index);
  int GetCurrentAnimationFrame() const;
  float GetAnimationSpeed() const;
  void SetAnimationSpeed(float speed);
  AnimationID GetCurrentAnimationMapping() const;  // of skinned models

  void RefreshAssets();
  bool NeedsNewModel() const;  // after a change of appearance or season, or on leaving a building
  void HidePropBones();
  static void HidePropBones(const SceneObject& model);
  // Reads the seasonal variant of an appearance property, falling back to the general one.
  static std::string GetSeasonalString(const Json& look, const std::string& name, Season season);
  void SetUpAnimations(MeshSequencer* sequencer, const Json& data);
  // The animations are cached by id; without an id they are built each time.
  static void SetUpMeshSequencerAnimations(MeshSequencer* sequencer, const Json& data, const std::string& cacheID);

 protected:
  // Runs in the first step to set the starting position and state.
  virtual void Initialise();
  // Runs in each late step: continues a walk, or plays the animation of the current state.
  virtual void RefreshAnimations();

  void StepStates();
  bool StateOverridesPosition() const;
  // `beside`: only locations from which this building is within reach.
  Vector3 FindFreeLocation(const std::function<Vector3()>& pick, const Building* beside = nullptr) const;
  bool IsWalkOver();  // call it once per late step of a walk
  void StopTravelling(AnimationID idle);
  // One late step of a walk. The animation speed follows the actual speed; a blocked character plays `standing`.
  void StepWalk(AnimationID walking, AnimationID standing, float speed);
  void StandAtTarget();
  void PlayIdleAnimation(AnimationID withoutState);

  std::unique_ptr<CharacterStateMachine> m_StateMachine;
  PersonPtr m_Person;
  Ref<Building> m_ParentBuilding;
  std::string m_DatabaseID = "FemaleA";
  bool m_Initialised = false, m_AssetsInvalid = true;
  float m_WalkSpeed = 1, m_RunSpeed = 1.85f;  // units a second
  Vector3 m_TargetPosition{0};
  bool m_Travelling = false;

 private:
  void Despawn();
  void JoinGroupActivity();
  void PlaceForFirstTime();
  void PlaceForTutorial();
  void ShowShadow(bool shown);

  Vector3 FindVisitPoint(Building& building) const;
  bool IsTakenByAnother(Vector3 location) const;
  bool CanStopHere() const;
  void LeaveNewBuilding();
  bool Walk();  // false once it has arrived
  bool IsOffScreen() const;
  void PlayWorkAnimation(const Building& building);
  void UpdateProps();
  const std::string& GetCarriedResource() const;

  std::string GetSeasonalString(const std::string& name) const;  // for the current season

  Season m_AssetsSeason = Season::eUnknown;
  int m_Level = 1;  // the appearance level; there is only one
  Json m_CharacterDatabaseObject;
  Ref<SceneObject> m_RenderAsset;
  Ref<MeshSequencer> m_MeshSequenceAnimation;
  Ref<SkinnedCharacterAnimation> m_SkinnedAnimation;
  bool m_InsideBuilding = false;
  Ref<Renderer> m_Shadow;

  Ref<NavAgent> m_NavMeshAgent;
  int m_TravellingFrames = 0, m_NavMeshFinishedFrames = 0;  // late steps
  uint32_t m_NavMeshVersion = 0;  // for which the character was last known to stand outside all walls
  Vector3 m_PreviousFramePos{0};
  Quaternion m_DesiredRotation{1, 0, 0, 0};

  AnimationID m_RequestedAnimation = AnimationMappings::Invalid;  // the last one that was played
  // Counts as the end of the current animation, because most animations loop and never end by themselves.
  bool m_AnimationIsReplaceable = false;
  float m_PropsVisible = 0.1f;  // seconds for which an animation without tools goes on hiding them
  int64_t m_LastUpdateTimeCheck = -1;

  static bool s_IsPerformingGlobalCelebration;
};
