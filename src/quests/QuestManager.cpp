#include "quests/QuestManager.h"

#include <algorithm>

#include "Kiv/Menus/Navigation.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/Game.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "hud/MenuLayerTutorial.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestDatabase.h"
#include "quests/StoryDatabase.h"
#include "quests/tutorial/QuestTypeTutorialCompleteQuest.h"
#include "quests/tutorial/QuestTypeTutorialHarvest.h"
#include "quests/types/QuestTypeRegistry.h"
#include "screens/Pages.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "services/analytics/AnalyticsEvent.h"
#include "world/CampFire.h"

namespace {

template <class Step>
bool hasStep(const QuestManager::Quests& steps) {
  return GameConfig::TUTORIAL_ENABLED &&
         std::ranges::any_of(steps, [](const auto& step) { return dynamic_cast<const Step*>(step.get()) != nullptr; });
}

const std::string& firstFilledCell(const QuestManager::Quests& steps, std::string QuestData::* cell) {
  static const std::string none;
  for (const auto& step : steps)
    if (const std::string& text = step->Data().*cell; !text.empty()) return text;
  return none;
}

}  // namespace

QuestManager::QuestManager() {
  AddDebugMenuItems();
  EventManager::Instance().RegisterForEvent({this, &QuestManager::OnLevelUpClosed},
                                            GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
}

void QuestManager::AddDebugMenuItems() {
  Kiv::DebugMenu& menu = Kiv::DebugMenu::Instance();
  menu.AddDebugMenuItem("QUESTS", "Clear Quests", [this] { Reset(); });
  menu.AddDebugMenuItem("QUESTS", "Reset Tutorial", [this] {
    EndTutorialDisplay();
    Economy::Instance().ResetEconomy();
    ResetTutorial();
    Reset();
  });
  menu.AddDebugMenuItem("QUESTS", "Skip Tutorial", [this] { SkipTutorial(); });
}

// The board comes first: the quest lesson must see the statistic of a claim before it sees the level-up page that the
// same claim may open.
void QuestManager::Update() {
  StoryDatabase::Instance().Update();
  const GameWorld* world = GameWorld::GetInstance();
  if (!m_IsUpdateEnabled || !world || !world->IsFullyLoaded()) return;
  if (m_GameDayLastQuestCompleted < 0) m_GameDayLastQuestCompleted = int(GameClock::GetGameDay());

  UpdateCampQuests();
  if (GameConfig::TUTORIAL_ENABLED && !Game::IsEditModeActive()) UpdateTutorial();
  if (m_AllowQuestRefresh) RefillCampQuests();
}

std::shared_ptr<QuestType> QuestManager::CreateQuest(const QuestData& row) {
  std::shared_ptr<QuestType> quest = QuestTypeRegistry::Create(row.m_QuestType);
  quest->Init(row, Economy::Instance().XpLevelTruncated());
  return quest;
}

void QuestManager::MarkComplete(std::string_view id) {
  if (!id.empty()) m_CompletedQuests[id] = true;
}

bool QuestManager::ApplySkipRule(const QuestData& row) {
  if (!IsQuestComplete(row.m_SkipIfComplete)) return false;
  MarkComplete(row.m_Id);
  return true;
}

bool QuestManager::Contains(const Quests& quests, std::string_view id) {
  return std::ranges::any_of(quests, [id](const auto& quest) { return quest->Data().m_Id == id; });
}

// ---- the tutorial ----

void QuestManager::UpdateTutorial() {
  for (size_t i = m_ActiveTutorialQuests.size(); i-- > 0;) {
    QuestType& step = *m_ActiveTutorialQuests[i];
    const QuestType::QuestState state = step.GetState();
    if (state == QuestType::Active || state == QuestType::Complete)
      step.Process();
    else if (state == QuestType::Claimed)
      RetireTutorialQuest(i);
    else
      Kiv::Debug::LogWarning("Unhandled QuestState in QuestManager: ", state);
  }
  if (m_ActiveTutorialQuests.empty() && TopUpTutorialQuests()) GameWorld::GetInstance()->RequestAutoSave();
}

void QuestManager::RetireTutorialQuest(size_t index) {
  QuestType& step = *m_ActiveTutorialQuests[index];
  AnalyticsEvent event("questComplete");
  event.SetParameter("questID", step.Data().m_Id);
  Analytics::Instance().RecordEvent(event);

  step.Release();
  MarkComplete(step.Data().m_Id);
  m_ActiveTutorialQuests.erase(m_ActiveTutorialQuests.begin() + ptrdiff_t(index));
  TopUpTutorialQuests();
}

bool QuestManager::TopUpTutorialQuests() {
  if (!GameConfig::TUTORIAL_ENABLED) return false;
  const size_t before = m_ActiveTutorialQuests.size();
  for (const QuestData& row : QuestDatabase::Instance().GetTutorialQuests()) {
    if (IsQuestComplete(row.m_Id) || ApplySkipRule(row)) continue;
    if (!row.m_PreReq.empty() && !IsQuestComplete(row.m_PreReq)) continue;
    if (Contains(m_ActiveTutorialQuests, row.m_Id)) continue;
    m_ActiveTutorialQuests.push_back(CreateQuest(row));
    // The player may have done already what the step asks for. Then the rows below must not announce it.
    if (m_ActiveTutorialQuests.back()->IsComplete()) MarkComplete(row.m_Id);
  }
  return m_ActiveTutorialQuests.size() > before;
}

void QuestManager::RepeatTutorialQuest(std::string_view id) {
  if (!IsQuestComplete(id)) return;
  m_CompletedQuests.Remove(id);
  TopUpTutorialQuests();
}

void QuestManager::DropTutorialQuests() {
  for (; !m_ActiveTutorialQuests.empty(); m_ActiveTutorialQuests.pop_back()) m_ActiveTutorialQuests.back()->Release();
}

void QuestManager::EndTutorialDisplay() {
  StoryDatabase::Instance().DropStories();
  if (MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance()) {
    spotlight->HideSpot(true, true);
    spotlight->SetLetterBox(false);
  }
  if (MenuLayerTutorial* gestures = findLayer<MenuLayerTutorial>())
    if (SVGSubAnimationPlayer* player = gestures->GetSubAnimationPlayer()) player->Stop();
  if (CameraController* camera = CameraController::GetInstance()) camera->SetFocusOnCharacter(nullptr);
}

void QuestManager::SkipTutorial() {
  for (const QuestData& row : QuestDatabase::Instance().GetTutorialQuests()) MarkComplete(row.m_Id);
  EndTutorialDisplay();  // first, since a dropped opening sends the camera to the camp
  while (!m_ActiveTutorialQuests.empty()) RetireTutorialQuest(m_ActiveTutorialQuests.size() - 1);
  m_ShouldShowLoading = false;
  if (GameWorld* world = GameWorld::GetInstance()) {
    world->SetAutoSave(true);
    world->RequestAutoSave();
  }
}

void QuestManager::ResetTutorial() {
  DropTutorialQuests();
  m_CompletedQuests.Clear();
  m_UIElementVisible.reset();
  GameWorld* world = GameWorld::GetInstance();
  if (CampFire* fire = CampFire::GetInstance(); fire && world) world->RemoveBuilding(fire);
}

// ---- queries ----

bool QuestManager::IsTutorialQuestComplete(std::string_view id) const {
  return !GameConfig::TUTORIAL_ENABLED || IsTutorialComplete() || IsQuestComplete(id);
}

bool QuestManager::IsTutorialHarvestQuestActive() const {
  return hasStep<QuestTypeTutorialHarvest>(m_ActiveTutorialQuests);
}

bool QuestManager::IsTutorialQuestBoardQuestActive() const {
  return hasStep<QuestTypeTutorialCompleteQuest>(m_ActiveTutorialQuests);
}

const std::string& QuestManager::GetQuestChatterTag() const {
  return firstFilledCell(m_ActiveTutorialQuests, &QuestData::m_Chatter);
}

const std::string& QuestManager::GetQuestBuildingFocusId() const {
  return firstFilledCell(m_ActiveTutorialQuests, &QuestData::m_BuildingFocus);
}

bool QuestManager::GetElementVisibility(UIElement element) const {
  if (isOnPage(Page::Casino))
    return element == UIElement::eHUD_XP || element == UIElement::eHUD_Premium || element == UIElement::eHUD_Coins;
  return m_UIElementVisible[size_t(element)] || IsTutorialQuestComplete("TutorialKitchenCraftin") ||
         Game::IsEditModeActive();
}
