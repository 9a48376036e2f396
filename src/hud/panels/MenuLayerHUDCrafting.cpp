#include "hud/panels/MenuLayerHUDCrafting.h"

#include <algorithm>
#include <tuple>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/MathUtils.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "hud/panels/crafting/RecipeRules.h"
#include "hud/widgets/Sequences.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeGather.h"
#include "screens/Pages.h"
#include "screens/popups/PopupData.h"
#include "services/audio/AudioManager.h"
#include "villagers/jobs/CraftingBuilding.h"

namespace {

constexpr int kHintLifetime = 15;                // seconds of game time
constexpr float kGestureDistanceSquared = 5000;  // scene units; from here on a touch either drags or scrolls

// The queue lies to the left of the list. Movements that go almost straight down are meant to scroll.
bool pointsTowardsQueue(Vector2 movement) {
  const float degrees = glm::degrees(MathUtils::GetBearing(Vector3(movement, 0)));  // clockwise from straight up
  return degrees > 190 && degrees < 360;
}

}  // namespace

MenuLayerHUDCrafting::~MenuLayerHUDCrafting() {
  m_FilteredRecipes.clear();
  m_ItemOffsets.Restart();
  m_IsShowing = m_RefreshRequired = false;
  MenuOptionRecipeCard::s_HintMenuItemID.clear();
}

void MenuLayerHUDCrafting::SetHintMenuItem(const std::string& productId) {
  MenuOptionRecipeCard::s_HintMenuItemID = productId;
  MenuOptionRecipeCard::m_HintAssignedTime = GameClock::GetGameTime();
}

// ---- opening and closing ----

bool MenuLayerHUDCrafting::Instance() {
  const bool isInstanced = MenuLayerSlideOutMenu::Instance();
  m_ScrollPanel = FindScrollPanel("Recipes");
  m_RecipeCards = m_ScrollPanel->GetMenuOptions<MenuOptionRecipeCard>();
  for (int i = 0; QueueCard & card : m_QueueCards) card.Bind(Scene().Within(numbered("Queue#", i++)));
  for (int i = 0; IngredientCard & card : m_IngredientCards) card.Bind(Scene(), i++);
  Bind(m_QueueTarget, "Queue");
  Bind(m_DragCard, "DragCard");
  Bind(m_Title, "BuildingName");
  Bind(m_RecipeName, "VAR:ItemName");
  Bind(m_NoRecipeTitle, "NoRecipeTitle");
  Bind(m_WarningText, "WarningText");
  for (SVGText* title : {m_Title, m_RecipeName}) title->SetTextBoxType(SVGTextBox_Fit);
  for (const char* background : {"HUD_BuildMenu_BG", "DialogTitle_BG1"})
    Scene().Get(background).SetShouldFlushText(true);
  return isInstanced;
}

void MenuLayerHUDCrafting::EnterPage() {
  MenuLayerSlideOutMenu::EnterPage();
  if (GameClock::GetGameTime() - MenuOptionRecipeCard::m_HintAssignedTime > kHintLifetime)
    MenuOptionRecipeCard::s_HintMenuItemID.clear();
  RefreshRequestedItems();
  m_ItemOffsets.Restart();
  m_IsShowing = true;
  m_SelectedBuilding = dynamic_cast<CraftingBuilding*>(m_InstigatingBuilding.Get());
  if (!m_SelectedBuilding) {  // the player has tapped elsewhere while the page was changing
    Kiv::Debug::LogWarning("Selected building must not be null!");
    return startPage(Page::HUD);
  }

  for (int slot = 1; int& price : m_SlotPrices)
    price = SettingsDatabase::Instance().GetIntSetting(numbered("CRAFTING_SLOT_PREMIUM_COST_#", slot++));
  UpdateItems();
  EndDrag();
  ScaleOnTablet({"Right:TopAlign", "Right:BottomAlign", "DragCard"});

  m_TrayShown = false;
  SetOutAnimation("CraftMenu_Out2");
  playOnce(*GetSubAnimationPlayer(eDetails), "CraftMenu_In");
  if (!m_SelectedBuilding->GetCraftingTasks().empty() || m_SelectedBuilding->CountSuspendedTasks() > 0) OpenTray();
  m_AutoScrollUsed = false;
}

bool MenuLayerHUDCrafting::ExitPage(eMenuAction action) {
  if (!MenuLayerSlideOutMenu::ExitPage(action)) return false;
  m_SelectedRecipe = nullptr;
  m_IsShowing = m_CraftRequestedThisVisit = false;
  // "Go to" for one of this panel's own ingredients sets a hint and then re-enters the page, so that hint must survive.
  if (MenuRoot::Instance()->GetNextMenuName() != Page::Crafting) MenuOptionRecipeCard::s_HintMenuItemID.clear();
  return true;
}

void MenuLayerHUDCrafting::OpenTray() {
  if (m_TrayShown) return;
  m_TrayShown = true;
  SetOutAnimation("CraftMenu_Out");
  queueOnce(*GetSubAnimationPlayer(eDetails), "CraftSlotsMenu_In");
  AudioManager::Instance().PlaySFX("SFX_MenuSwipe");
}

bool MenuLayerHUDCrafting::IsShowingTray() { return m_TrayShown && GetSubAnimationPlayer(eDetails)->Finished(); }

bool MenuLayerHUDCrafting::IsFullyOpen() {
  return GetSubAnimationPlayer(eDetails)->Finished() && m_ItemOffsets.IsFinished();
}

// ---- what it shows ----

void MenuLayerHUDCrafting::RefreshRequestedItems() {
  m_RequestedItems.clear();
  const auto quests = QuestManager::Instance().GetActiveQuests();  // a copy, since IsComplete may raise events
  for (const auto& quest : quests)
    if (dynamic_cast<const QuestTypeGather*>(quest.get()) && !quest->IsComplete())
      m_RequestedItems.insert(quest->Data().m_ItemNeeded);
}

// Products that quests ask for come first. Within both parts the order is available, locked, tools already owned.
MenuLayerHUDCrafting::Recipes MenuLayerHUDCrafting::ListRecipes() const {
  if (m_TutorialBlocked && GameWorld::GetInstance()->GetPeopleManager().GetAvailablePeopleCount() <= 0) return {};

  const CraftingDatabase& database = CraftingDatabase::Instance();
  const EconomyLevelData* level = m_SelectedBuilding->GetEconomyData();
  Recipes recipes = level ? database.GetBuildingRecipes(level->m_CraftingBuildingType) : Recipes();
  if (recipes.empty()) recipes = database.GetBuildingRecipes(m_SelectedBuilding->GetDatabaseID());

  std::erase_if(recipes, [this](const CraftingData* recipe) {
    const bool isAllowed = m_RecipeWhitelist.empty() || m_RecipeWhitelist.contains(recipe->m_Id);
    const bool isCapped = !makesOwnedTool(*recipe) && TechTree::IsTechSoftCapped(recipe->m_UnlocksAtXpLevel);
    return !RecipeShouldBeShown(*recipe) || !isAllowed || isCapped;
  });
  std::ranges::stable_sort(recipes, {}, [this](const CraftingData* recipe) {
    const bool isOwnedTool = makesOwnedTool(*recipe);
    const bool isLocked = !isOwnedTool && !RecipeIsUnlocked(*recipe, *m_SelectedBuilding);
    return std::tuple(!IsItemRequested(recipe->m_ProductId), isOwnedTool, isLocked);
  });
  return recipes;
}

void MenuLayerHUDCrafting::UpdateItems() {
  for (MenuOptionRecipeCard* row : m_RecipeCards) row->m_RecipeCard.SetVisible(false);
  m_FilteredRecipes.clear();
  if (!m_SelectedBuilding) return;

  m_Title->SetText(phraseWith(
      "BuildingLevel", {phrase(m_SelectedBuilding->GetDatabaseID()), std::to_string(m_SelectedBuilding->GetLevel())}));
  m_FilteredRecipes = ListRecipes();
  m_ItemOffsets.SetCount(m_FilteredRecipes.size());
  m_ScrollPanel->SetVirtualSize(int(m_FilteredRecipes.size()));
  m_ScrollPanel->RefreshItems();
  UpdateQueue();
  UpdateSelectedRecipe();
}

void MenuLayerHUDCrafting::UpdateSelectedRecipe() {
  m_RecipeName->SetVisible(m_SelectedRecipe != nullptr);
  m_NoRecipeTitle->SetVisible(!m_SelectedRecipe);
  if (!m_SelectedRecipe) {
    for (IngredientCard& card : m_IngredientCards) card.DisableItem();
    m_DragCard->SetVisible(false);
    return;
  }
  const CraftingData& recipe = *m_SelectedRecipe;
  Economy::Instance().SetResourceIcon(*m_DragCard, recipe.m_ProductId);
  m_RecipeName->SetTextTag(recipe.m_ProductId);
  for (size_t i = 0; const auto& [id, quantity] : recipe.m_Ingredients) m_IngredientCards[i++].SetItem(id, quantity);
  m_IngredientCards[kPeopleCard].SetItem("People", 1);
  m_IngredientCards[kToolCard].SetTool(recipe.m_ToolId);
}

void MenuLayerHUDCrafting::UpdateQueue() {
  static_assert(kQueueSlots == GameConfig::MAX_CRAFTING_SLOTS);
  const int unlocked = m_SelectedBuilding->CraftingSlotsUnlocked();
  const std::vector<TaskPtr>& tasks = m_SelectedBuilding->GetCraftingTasks();
  const size_t used = tasks.size() + m_SelectedBuilding->CountSuspendedTasks();
  const bool comesWithUpgrade = m_SelectedBuilding->IsLastSlotOnItsWay();
  for (size_t i = 0; i < kQueueSlots; i++) {
    QueueCard& card = m_QueueCards[i];
    card.SetLocked(int(i) >= unlocked,
                   comesWithUpgrade ? m_SelectedBuilding->GetPriceOfUpgradeTimeLeft() : m_SlotPrices[i]);
    if (i < tasks.size())
      card.SetRecipe(tasks[i]);
    else if (i < used)
      card.SetSuspended();
    else
      card.SetAvailable();
  }
}

// ---- each frame ----

void MenuLayerHUDCrafting::Process() {
  MenuLayerSlideOutMenu::Process();
  if (!m_SelectedBuilding) return;
  if (!HasFocus()) {
    m_RefreshRequired = true;
    EndDrag();  // or the tap that closes a popup would count as the drop
    return;
  }
  if (m_RefreshRequired) UpdateItems();
  m_RefreshRequired = false;

  if (GetAnimationPlayer().IsComplete()) m_ItemOffsets.Step(g_PollRate);
  ScrollToHint();
  m_WarningText->SetVisible(Economy::Instance().IsStoreFull());
  HandleMenuEvent();
  ProcessTouch();
  UpdateQueue();
  for (size_t i = 0; i < kToolCard; i++) m_IngredientCards[i].UpdateQuantity();
  m_ScrollPanel->SetProcessEnabled(!m_LockScroller);
}

void MenuLayerHUDCrafting::ScrollToHint() {
  const std::string& hint = MenuOptionRecipeCard::s_HintMenuItemID;
  if (m_AutoScrollUsed || hint.empty()) return;
  const auto hinted = std::ranges::find(m_FilteredRecipes, hint, &CraftingData::m_ProductId);
  if (hinted == m_FilteredRecipes.end()) return;
  m_ScrollPanel->ScrollToIndex(int(hinted - m_FilteredRecipes.begin()), .5f);
  m_AutoScrollUsed = true;
}

// ---- buttons ----

bool MenuLayerHUDCrafting::OnMenuEvent(int code) {
  if (code == eExit) {
    CloseMenu(Page::HUD);
  } else if (code >= eIngredient0 && code <= eIngredient3) {
    ShowSourceOf(m_IngredientCards[size_t(code - eIngredient0)]);
  } else if (code == eTool) {
    ShowSourceOf(m_IngredientCards[kToolCard]);
  } else if (code >= eQueue0 && code <= eQueue4) {
    if (const size_t slot = size_t(code - eQueue0); slot < kQueueSlots) OnQueueSlotTapped(m_QueueCards[slot]);
  } else if (code >= eRecipe0 && code <= eRecipe4) {
    m_DragCard->SetVisible(false);
  } else {
    return false;
  }
  return true;
}

void MenuLayerHUDCrafting::ShowSourceOf(const IngredientCard& card) {
  if (!card.m_ResourceID.empty()) TechTree::Instance().ShowResourceSourcePopup(card.m_ResourceID);
}

void MenuLayerHUDCrafting::OnQueueSlotTapped(const QueueCard& card) {
  const TaskPtr task = card.GetRecipe();
  if (card.IsRecipeComplete())
    OnHarvest(task);
  else if (card.HasRecipe())
    OfferSpeedUpOrDiscard(task);
  else if (card.IsSuspended())
    OfferToDiscardSuspended();
  else if (card.IsLocked())
    m_SelectedBuilding->PurchaseCraftingSlot();
}

void MenuLayerHUDCrafting::OnHarvest(const TaskPtr& task) {
  Economy& economy = Economy::Instance();
  const bool needsSpace = !SettingsDatabase::Instance().IsItemATool(task->m_CraftingData->m_ProductId);
  if (needsSpace && economy.IsStoreFull())
    return queueQuestion(
        "", "StoreFull",
        {{"Discard", [job = Job{m_SelectedBuilding, task}](PopupData&) { OnCancel(job); }}, {"Cancel"}});
  economy.HarvestCraftingTask(*m_SelectedBuilding, task);
  AudioManager::Instance().PlaySFX("SFX_PositiveSmall");
}

void MenuLayerHUDCrafting::OfferSpeedUpOrDiscard(const TaskPtr& task) {
  const Job job{m_SelectedBuilding, task};
  PopupData choice("Crafting", "SpeedUpOrCancel");
  choice.m_UpdateCallback = [job](PopupData& data) { data.m_ForceClosed = job.task->GetTimeRemaining() <= 0; };
  choice.AddOption("Cancel");
  choice.AddOption("Discard", [job](PopupData&) { OnCancel(job); });
  choice.AddOption("SpeedUp", [job](PopupData&) { OnRequestSpeedUp(job); }, PopupData::kGreenButton);
  queuePopup(std::move(choice));
}

void MenuLayerHUDCrafting::OfferToDiscardSuspended() {
  const auto discard = [building = m_SelectedBuilding](PopupData&) {
    if (building) building->DiscardSuspendedTask();
  };
  queueQuestion("Crafting", "CraftingSuspended", {{"Cancel"}, {"Discard", discard}});
}

void MenuLayerHUDCrafting::OnCancel(const Job& job) {
  if (job.building) job.building->FinishCrafting(job.task);
}

void MenuLayerHUDCrafting::OnRequestSpeedUp(const Job& job) {
  Economy::Instance().SpeedUpTask([job] { OnSpeedUp(job); }, [job] { return job.task->GetTimeRemaining(); },
                                  "SpeedUpCrafting");
}

void MenuLayerHUDCrafting::OnSpeedUp(const Job& job) {
  if (!job.building) return;
  job.task->SpeedUp();
  job.building->CompleteCrafting();
}

// ---- dragging a recipe onto the queue ----

void MenuLayerHUDCrafting::ProcessTouch() {
  const TouchData& touch = MenuControllers::GetTouchData(0);
  const Vector2 position = GetSVGPos();
  if (!m_Dragging) {
    if (touch.touchThisFrame) PickUpCard(position);
  } else if (touch.touchDown) {
    DragCard(position);
  } else {
    EndDrag();
    if (touch.releaseThisFrame && IsShowingTray() && m_QueueTarget->HitTest(position)) RequestCraft();
  }
}

void MenuLayerHUDCrafting::PickUpCard(Vector2 touch) {
  for (int slot = 0; MenuOptionRecipeCard * row : m_RecipeCards) {
    const RecipeCard& card = row->m_RecipeCard;
    const size_t index = size_t(m_ScrollPanel->GetVirtualIndex(slot++));
    if (index >= m_FilteredRecipes.size() || !row->ClipBoxOK(touch) || !card.m_Image->HitTest(touch)) continue;

    OpenTray();
    m_SelectedRecipe = m_FilteredRecipes[index];
    UpdateSelectedRecipe();
    m_SelectedFromPosition = touch;
    // When the card is touched beside its icon, the dragged icon comes to the finger.
    const Vector2 reach = Vector2(card.m_Image->GetSize()) / 2.f;
    m_TouchOffset = glm::clamp(Vector2(card.m_Root->GetWorldPosition()) - touch, -reach, reach);
    if (card.m_IsLocked) return;

    m_Dragging = true;
    m_DragCard->SetVisible(true);
    DragCard(touch);
    PlayTouchAudio();
    return;
  }
}

void MenuLayerHUDCrafting::DragCard(Vector2 touch) {
  MenuHost::Get().holdTouch();
  m_DragCard->SetPosition(Vector4(touch + m_TouchOffset, 0, 0));
  m_DragCard->SetColour(Colour());
  if (m_QueueTarget->HitTest(touch)) {
    const CraftingData& recipe = *m_SelectedRecipe;
    const bool canCraft =
        RecipeIsUnlocked(recipe, *m_SelectedBuilding) && RecipeShouldBeShown(recipe) && RecipeIsAffordable(recipe);
    m_DragCard->SetColour(canCraft ? GameConfig::COLOR_OK : GameConfig::COLOR_WARNING);
  }

  const Vector2 movement = touch - m_SelectedFromPosition;
  if (m_LockScroller || glm::dot(movement, movement) < kGestureDistanceSquared) return;
  if (!pointsTowardsQueue(movement)) return EndDrag();
  m_LockScroller = true;
  m_ScrollPanel->SetVelocity(Vector3(0));  // or the list would glide on after the drop
}

void MenuLayerHUDCrafting::EndDrag() {
  m_DragCard->SetVisible(false);
  m_Dragging = m_LockScroller = false;
}

void MenuLayerHUDCrafting::RequestCraft() {
  m_CraftRequestedThisVisit = true;
  if (!m_SelectedBuilding->HasRoomInQueue()) return;

  const CraftingData& recipe = *m_SelectedRecipe;
  if (m_SelectedBuilding->IsBeingRepaired() || m_SelectedBuilding->IsDestroyed()) {
    m_SelectedBuilding->AttemptRepair();
  } else if (PlayerHasTool(recipe)) {
    const auto cost = std::make_shared<ResourceBundle>();
    if (!GameCheats::CRAFTING_IS_FREE) cost->PopulateFromCraftData(recipe);
    Economy::Instance().SpendResources(
        cost, [this, building = m_SelectedBuilding, &recipe] { OnSpendResources(building, recipe); });
    AudioManager::Instance().PlaySFX("SFX_ButtonPress");
  } else {
    queueNotice("ToolMissing_Title", phraseWith("ToolMissing_Msg", {phrase(recipe.m_ToolId)}));
  }
}

void MenuLayerHUDCrafting::OnSpendResources(const Ref<CraftingBuilding>& building, const CraftingData& recipe) {
  if (!building) return;
  building->StartCrafting(recipe, 1);
  UpdateItems();
  GameWorld::GetInstance()->RequestAutoSave();
}
