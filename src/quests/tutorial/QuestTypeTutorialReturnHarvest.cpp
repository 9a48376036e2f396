/*
 * Follows one harvest from the gatherer to the store and on to its collection. Two events report a
 * finished harvest and a collected resource, while Process polls the roster, the store and the
 * buildings, so progress is noticed even when an event came before the step was listening. The
 * phases up to eWaitForCollect need a harvest that is still under way; if it has vanished, Process
 * either accepts the stock or repeats the step before. After the collection the step saves, pauses
 * briefly and finishes.
 */
#include "quests/tutorial/QuestTypeTutorialReturnHarvest.h"

#include <algorithm>

#include "Kiv/Menus/Navigation.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "engine/base/Clock.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/jobs/HarvestableBuilding.h"
#include "world/Store.h"

namespace {

constexpr float kNarratorSeconds = 9;

// The last one of the roster; null when nobody carries it.
const PeopleManager::Person* findCarrier(const std::string& resource) {
  const PeopleManager::Person* carrier = nullptr;
  for (const auto& person : GameWorld::GetInstance()->GetPeopleManager().GetAllPeople())
    if (person->IsCarryingResource() && person->GetCarryingResourceID() == resource) carrier = person.get();
  return carrier;
}

bool isPendingAtStore(const std::string& resource) {
  // Without a store nothing can be pending.
  const Store* store = Store::GetInstance();
  return store && store->GetPendingResources().Has(resource);
}

bool isOnItsWay(const std::string& resource) {
  // Looks only for a running action, not for what it yields, so a harvest of another resource
  // counts too.
  const auto isHarvested = [](const Ref<Building>& building) {
    const auto* source = dynamic_cast<HarvestableBuilding*>(building.Get());
    return source && source->GetRunningAction();
  };
  return findCarrier(resource) || isPendingAtStore(resource) ||
         std::ranges::any_of(GameWorld::GetInstance()->GetAllBuildings(), isHarvested);
}

}  // namespace

void QuestTypeTutorialReturnHarvest::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialReturnHarvest::OnComplete}, GameEvents::GAME_EVENT_HARVEST_COMPLETE);
  Lesson::Listen({this, &QuestTypeTutorialReturnHarvest::OnCollected}, GameEvents::GAME_EVENT_HARVEST_COLLECTED);
  Kiv::Debug::Assert(!GetResource().empty(), "Tutorial step ", data.m_Id, " names no resource in its DATA");
}

// Every harvest raises this event. The letterbox goes only when the awaited resource arrives, so it must be on its way.
void QuestTypeTutorialReturnHarvest::OnComplete() {
  if (m_Phase != eWaitForHarvest || !findCarrier(GetResource())) return;
  // Only water gets the letterbox and the narrator; other resources just move on to the next
  // phase.
  if (GetResource() == GameConfig::RESOURCE_ID_WATER) {
    m_Lesson.SetLetterBox(true);
    Lesson::Say("TutorialReturnHarvest", MenuLayerMessage::eNarrator, kNarratorSeconds);
  }
  m_Phase = eWaitForReturn;
}

void QuestTypeTutorialReturnHarvest::OnCollected(const EventData& resourceId) {
  // A collection ends the wait unless somebody whom the camera has not followed yet still carries
  // the resource. Then the camera follows that carrier and the step waits on.
  if (m_Phase <= eWaitForCollect && eventText(resourceId) == GetResource() && !TrackResourceCarrier())
    m_Phase = eHighlightCampFire;
}

bool QuestTypeTutorialReturnHarvest::TrackResourceCarrier() {
  // One carrier is followed per run of the step. After that this returns false even if others
  // carry the resource.
  const PeopleManager::Person* carrier = m_HasFoundCarrier ? nullptr : findCarrier(GetResource());
  if (!carrier) return false;
  m_HasFoundCarrier = true;
  m_Lesson.FollowCharacter(carrier->GetAICharacter().Get());
  return true;
}

void QuestTypeTutorialReturnHarvest::Process() {
  QuestType::Process();
  // This test comes first, because the phases below would wait forever for a harvest that no
  // longer exists.
  if (m_Phase <= eWaitForCollect && !isOnItsWay(GetResource())) {
    if (Economy::Instance().GetResourceAmount(GetResource()) > 0)
      m_Phase = eHighlightCampFire;  // it was collected before the step had seen a carrier
    else
      QuestManager::Instance().RepeatTutorialQuest(Data().m_PreReq);  // the player has called the villagers back
  } else if (m_Phase <= eWaitForReturn && isPendingAtStore(GetResource())) {
    // Reached from eWaitForHarvest too, when the load arrives at the store before a carrier was
    // noticed.
    m_Lesson.SetLetterBox(false);
    m_Phase = eWaitForCollect;
  } else if (m_Phase == eWaitForReturn) {
    // Tried every frame, since the first attempt may find no carrier. Once one was found the call
    // does nothing.
    TrackResourceCarrier();
  } else if (m_Phase == eHighlightCampFire) {
    m_Lesson.SetLetterBox(false);
    m_Lesson.FollowCharacter(nullptr);
    // The phase changes before the save is requested, so that the save records the harvest as
    // collected.
    m_Phase = eDone;
    GameWorld::GetInstance()->RequestAutoSave();
  } else if (m_Phase == eDone && Lesson::IsSpotInPosition()) {
    Finish();
  }
}

void QuestTypeTutorialReturnHarvest::Finish() {
  // Runs only while the spot is in position. Opening the quest page cuts the pause short.
  m_StateTimer -= Clock::GetDelta();
  if (m_StateTimer > 0 && !isOnPage(Page::Quests)) return;
  Lesson::Reveal({UIElement::eAction_HarvestEntryPoint});
  m_State = Claimed;
}

void QuestTypeTutorialReturnHarvest::Serialize(Json& object) const {
  QuestType::Serialize(object);
  // Stored as a number, so reordering the enum would change the meaning of existing saves.
  object.Set("Phase", int(m_Phase));
}

// Once the harvest is collected there is none to wait for, so only the earlier phases start over.
void QuestTypeTutorialReturnHarvest::DeSerialize(const Json& token) {
  QuestType::DeSerialize(token);
  // A saved 3 or 4 becomes eDone, and 0 to 2 become eWaitForHarvest. If the load was already at
  // the store, the next Process moves straight on to eWaitForCollect.
  m_Phase = token["Phase"].AsInt() >= eHighlightCampFire ? eDone : eWaitForHarvest;
}
