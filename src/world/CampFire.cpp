#include "world/CampFire.h"

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/Debug.h"
#include "core/framework/EventManager.h"
#include "core/framework/GameEvents.h"
#include "core/shell/CloudDatabaseManager.h"
#include "core/shell/GameWorld.h"
#include "economy/StatsManager.h"
#include "engine/objects/Scenes.h"
#include "quests/QuestManager.h"
#include "screens/HUDPanels.h"

Ref<CampFire> CampFire::s_Instance;
CampFire* CampFire::GetInstance() { return s_Instance.Get(); }
bool CampFire::IsGathering() { return s_Instance && s_Instance->IsGatherAtFireEnabled(); }

void CampFire::OnStart() {
  if (s_Instance && s_Instance != this)
    Kiv::Debug::LogWarning("There are multiple camp fires, the most recent one will be used");
  s_Instance = this;
  Building::OnStart();
  m_CampFireVFX = Scenes::Instantiate("Prefabs/Effects/CampFire/CampFireVFX", &GetObject());
  PlaceFlames();
}

void CampFire::OnDestroy() { Building::OnDestroy(); }

void CampFire::ExtractDBProperties() {
  Building::ExtractDBProperties();
  m_CampFirePos = {GetDatabaseObjectProperty("FirePosX").AsFloat(), 0.1f,
                   GetDatabaseObjectProperty("FirePosZ").AsFloat()};
  if (m_CampFireVFX) m_CampFireVFX->SetLocalPosition(m_CampFirePos);
  StatsManager::Instance().SetStat("BuildCampFire", float(GetLevel()));
}

// The flames stand where the body has its hearth, however it is turned.
void CampFire::PlaceFlames() {
  if (m_CampFireVFX) m_CampFireVFX->SetLocalPosition(rotate(fromEuler(0, GetAssetRotation() + 180, 0), m_CampFirePos));
}

void CampFire::SetAssetRotation(float y) {
  Building::SetAssetRotation(y);
  PlaceFlames();
}

void CampFire::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return;
  Building::OnStep();
  const bool burns = !IsInBuildOrUpgradeState();
  if (!m_CampFireVFX || burns == m_CampFireEnabled) return;
  m_CampFireVFX->SetActive(burns);
  m_CampFireEnabled = burns;
}

void CampFire::OnBuildingMoved() {
  Building::OnBuildingMoved();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_CAMP_FIRE_MOVED);
}

bool CampFire::Harvest() {
  Building::Harvest();
  return true;
}

void CampFire::ShowWhenSelected() {
  if (ShowRepairMenu(false, "")) return;
  MenuRoot* menus = MenuRoot::Instance();
  if (menus && IsNotBeingBuilt() && menus->GetCurrentMenuName() != "CampStatus" &&
      QuestManager::Instance().GetElementVisibility(UIElement::eHUD_QuestBoard))
    menus->StartMenu("Quests");
}

void CampFire::AddContextButtons(std::vector<ContextButton>& buttons) {
  const MenuRoot* menus = MenuRoot::Instance();
  if (menus && menus->IsChangingMenu()) return;
  Building::AddContextButtons(buttons);
  const QuestManager& quests = QuestManager::Instance();
  const bool isKnown = quests.GetElementVisibility(UIElement::eContext_CampFireInfo) ||
                       quests.GetElementVisibility(UIElement::eHUD_People);
  if (!menus || !IsNotBeingBuilt() || !isKnown) return;
  const std::string page = menus->GetCurrentMenuName();
  if (page == "Quests" || page == "Upgrade")
    buttons.emplace_back("CampStatus", ContextButton::Icon::Info, true);
  else if (page == "CampStatus")
    buttons.emplace_back("QuestBoard", ContextButton::Icon::Quests, true);
}

void CampFire::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "CampStatus") MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::eCamp);
  if (MenuRoot* menus = MenuRoot::Instance(); menus && button.m_ID == "QuestBoard") menus->StartMenu("Quests");
}

// ---- the table ----

CampFireDatabase& CampFireDatabase::Instance() {
  static CampFireDatabase instance;
  return instance;
}

void CampFireDatabase::LoadDatabase() {
  LoadFromData(CloudDatabaseManager::Instance().GetDatabase("Settings.CampFire"), true);
}

void CampFireDatabase::ParseRow(const CSVRow& entry) {
  CampFireLevel level;
  level.m_ID = entry.GetString("ID");
  level.m_Index = entry.GetInteger("ID");
  level.m_MinWellBeing = entry.GetNumber("WellBeing");
  level.m_ParticlePrefab = entry.GetString("ParticlesPrefab");
  level.m_UIImage = entry.GetString("UIImage");
  level.m_FlamesHeight = entry.GetNumber("FlamesHeight");
  level.m_FlamesVariance = entry.GetNumber("FlamesVariance");
  level.m_FlamesSideBySide = entry.GetNumber("FlamesSideBySide");
  level.m_CharacterMood = entry.GetInteger("CharacterMood");
  if (!level.m_ID.empty()) m_Levels.push_back(std::move(level));
}

const CampFireDatabase::CampFireLevel* CampFireDatabase::GetLevelData(float wellbeing) const {
  if (m_Levels.empty()) return nullptr;
  const CampFireLevel* level = &m_Levels.front();
  for (const CampFireLevel& row : m_Levels)
    if (row.m_MinWellBeing <= wellbeing) level = &row;
  return level;
}
