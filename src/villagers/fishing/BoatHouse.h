#pragma once
#include "villagers/fishing/BoatHouseDatabase.h"
#include "world/Building.h"

class ParticleSystem;

// Sends villagers on trade expeditions, which bring back a crate. There is always exactly one boat house. The villagers
// gather inside; from level 2 on, its boat sails out and returns in the last minute.
class BoatHouse : public Building {
 public:
  struct ExpeditionData {
    bool IsRunning() const { return m_ExpeditionStarted && !m_ExpeditionFinished; }
    float TimeRemaining() const { return float(m_ExpeditionDurationSeconds - m_ExpeditionTimeElapsed); }

    People m_ExpeditionPeople;
    int m_ExpeditionDurationSeconds = 0, m_ExpeditionTimeElapsed = 0;
    int64_t m_GameTimeLastUpdate = -1;
    bool m_ExpeditionStarted = false;                                 // stays true until the crate is collected
    bool m_ExpeditionFinished = false;                                // the crate waits to be collected
    bool m_AllPeopleArrived = true;                                   // all are inside; the time runs only then
    const BoatHouseDatabase::BoatHouseDatabaseRow* m_Data = nullptr;  // null only while the table is empty
  };
  using ExpeditionPtr = std::shared_ptr<ExpeditionData>;

  static constexpr Vector3 s_DefaultPos{-34, 0.2f, -20};  // where it is created when the saved world has none
  static BoatHouse* Instance();                           // null while no world is loaded

  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

  // ---- expeditions ----
  virtual bool IsExpeditionAllowed() const;
  const ExpeditionPtr& GetExpeditionData();  // the running expedition, or else the next one to offer
  void PopulateNewExpeditionData();
  // The cost must be paid and the people allocated to this building already. `time` is in seconds.
  void StartExpedition(const People& people, int time);
  bool HasInProgressExpedition() const { return m_ExpeditionData && m_ExpeditionData->m_ExpeditionStarted; }
  bool HasCompletedExpedition() const { return m_ExpeditionData && m_ExpeditionData->m_ExpeditionFinished; }
  int GetExpeditionTimeLeft() const;
  void SpeedUpExpedition();
  const std::vector<int>& GetUsedExpeditionIDS() const { return m_UsedExpeditionIDS; }
  bool Harvest() override;
  void TeleportBoat();  // puts the boat where it should be by now

  // ---- for villagers ----
  // The crew of an expedition enters here. Builders and repairers work around the house.
  static constexpr Vector3 s_DoorPosition{-31.6f, 2, -20};
  static bool IsGoingToSea(const Person& person) { return person.GetBuildingAllocationReason() == Person::eHarvesting; }
  bool IsCharacterAtBuilding(const AICharacter& character) const override;
  std::string GetCurrentActionName(const Person& person) const override;
  std::string GetCurrentActionIcon(const Person& person) const override;

  // ---- for the interface ----
  void ShowWhenSelected() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  bool HasInProgressAction() const override;
  bool HasHarvestAction() const override { return Building::HasHarvestAction() || HasCompletedExpedition(); }
  std::string GetHarvestAction() const override { return "TradeCrate"; }
  bool SpeedUpCurrentTask() override;
  bool SetProgressBar(ProgressBar& bar) override;
  void SetHarvestItem(HarvestItem& item) override;
  void AddToTaskMenu(std::vector<TaskData>& taskList) override;

 private:
  void UpdateBoatPresence();
  bool StepExpedition();  // false while a villager has no character yet
  void GatherPeople();
  void StepBoat();
  Vector3 GetBoatDesiredPos();

  static Ref<BoatHouse> s_Instance;
  ExpeditionPtr m_ExpeditionData;
  int m_NumExpeditionsStarted = 0;
  std::vector<int> m_UsedExpeditionIDS;
  Ref<SceneObject> m_Boat;
  Ref<ParticleSystem> m_WakeParticlesOut, m_WakeParticlesHome;
};
