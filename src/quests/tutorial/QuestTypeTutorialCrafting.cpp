/*
 * Leads the player through one recipe: open the panel of the building, look at the recipe, look at
 * the queue, then drag the recipe. Process() checks what can end or reset the lesson and leaves
 * the rest to ProcessPhase(). From eHighlightRecipe on, a requested craft finishes the lesson
 * whatever the phase, while a closed panel or a lack of free villagers sends it back to eStartUp.
 * These checks compare phases with >=, so the order of the Phase values matters.
 */
#include "quests/tutorial/QuestTypeTutorialCrafting.h"

#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "hud/MenuLayerTutorial.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "world/Building.h"

namespace {

MenuLayerHUDCrafting& craftingPanel() { return *findLayer<MenuLayerHUDCrafting>(); }

// The recipe itself is added to the whitelist after this has been switched on.
void restrictRecipes(bool restricted) {
  // craftingPanel() dereferences the layer without a check, so a missing panel has to be caught
  // first.
  if (!findLayer<MenuLayerHUDCrafting>()) return;
  craftingPanel().ClearRecipeWhitelist();
  craftingPanel().SetTutorialBlocked(restricted);  // no recipes while no villager is free
  MenuLayerHUDCrafting::TagRefreshNeeded();
}

}  // namespace

void QuestTypeTutorialCrafting::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  const std::vector<std::string> parts = splitCell(data.m_Data, ':');
  // Exactly two parts are accepted: "Kitchen:BrewBerryTea" gives the building Kitchen and the
  // recipe BrewBerryTea, and m_IsWorkshop is false.
  if (parts.size() != 2) return;
  m_BuildingId = parts[0];
  m_RecipeId = parts[1];
  m_IsWorkshop = m_BuildingId == "Workshop";
}

void QuestTypeTutorialCrafting::Process() {
  QuestType::Process();
  // An unknown recipe has to be caught before the phases run, because HighlightRecipe() and
  // ShowDragGesture() dereference the result of the same lookup.
  if (!CraftingDatabase::Instance().GetRecipeById(m_RecipeId)) {
    Kiv::Debug::LogError("Incorrect data for TutorialCrafting quest");
    m_Phase = eDone;
  }
  if (m_Phase == eDone) {
    m_State = Claimed;
    return;
  }

  const Ref<Building>& selected = GameWorld::GetInstance()->GetSelectedBuilding();
  const bool isSelected = selected && selected->GetDatabaseID() == m_BuildingId;
  if (m_Phase >= eHighlightRecipe) {
    Lesson::BlockWorldTouches();
    // The player need not wait for the hand to show how it is done.
    if (craftingPanel().CraftingWasRequestedThisVisit()) return OnRecipeDropped();
    // If the drop has taken the last free villager, testing this before the request would restart
    // the lesson instead of completing it.
    if (!isOnPage(Page::Crafting) || Lesson::CountFreeVillagers() == 0) return StartOver();
  }
  if (isSelected)
    ProcessPhase(*selected);
  else
    StartOver();
}

void QuestTypeTutorialCrafting::ProcessPhase(const Building& workshop) {
  const bool isPlayerReady = Lesson::IsSpotInPosition() && Lesson::IsBannerEmpty();
  switch (m_Phase) {
    case eStartUp:
      if (workshop.IsInBuildOrUpgradeState()) return;
      m_Lesson.Set(restrictRecipes, true);
      craftingPanel().WhitelistRecipe(m_RecipeId);
      m_Phase = eWaitForMenu;
      return;
    case eWaitForMenu:
      MenuOptionRecipeCard::s_HintMenuItemID.clear();
      // Nobody free or a panel that is still opening only means waiting here, since the reset for
      // a lack of villagers applies from eHighlightRecipe on.
      if (isOnPage(Page::Crafting) && Lesson::CountFreeVillagers() > 0 && craftingPanel().IsFullyOpen())
        HighlightRecipe();
      return;
    case eHighlightRecipe:
      if (isPlayerReady && craftingPanel().IsShowingTray()) HighlightQueue();
      return;
    case eHighlightMaterials:
      if (!isPlayerReady) return;
      m_Lesson.HideSpot();
      m_Phase = eHighlightDragItem;
      return;
    case eHighlightDragItem:
      if (isPlayerReady) ShowDragGesture();
      return;
    case eWaitForCrafting:
      // A second way to finish, beside the request check in Process(): the workshop itself already
      // has work in progress.
      if (Lesson::IsBannerEmpty() && workshop.HasInProgressAction()) OnRecipeDropped();
      return;
    case eDone:
      return;
  }
}

void QuestTypeTutorialCrafting::HighlightRecipe() {
  // Done before the player is shown the recipe, so that missing ingredients do not hold up the
  // lesson.
  Economy::Instance().TopUpResources(*CraftingDatabase::Instance().GetRecipeById(m_RecipeId));
  MenuLayerHUDCrafting::TagRefreshNeeded();  // the list is empty if the panel opened while everybody was busy
  m_Lesson.AllowOnly(craftingPanel(), MenuLayerHUDCrafting::eRecipe0);
  Lesson::Say(m_IsWorkshop ? "TutorialCraftingWorkshop1" : "TutorialCraftingKitchen1", MenuLayerMessage::eTutorialLeft);
  m_Lesson.SpotOn(Lesson::FindEntity(craftingPanel(), "RecipeIcon"), 600);
  m_Lesson.ShowTapIcon();
  m_Phase = eHighlightRecipe;
}

void QuestTypeTutorialCrafting::HighlightQueue() {
  Lesson::Say(m_IsWorkshop ? "TutorialCraftingWorkshop2" : "TutorialCraftingKitchen2", MenuLayerMessage::eTutorialLeft);
  m_Lesson.ShowTapIcon(false);
  m_Lesson.SpotOn(Lesson::FindEntity(craftingPanel(), "Queue"), 1100);
  m_Phase = eHighlightMaterials;
}

void QuestTypeTutorialCrafting::ShowDragGesture() {
  const CraftingData& recipe = *CraftingDatabase::Instance().GetRecipeById(m_RecipeId);
  findLayer<MenuLayerTutorial>()->SetCraftedItem(recipe.m_ProductId);
  m_Lesson.ShowGesture("CraftRecipe");
  m_Phase = eWaitForCrafting;
}

// Can be called in each phase from eHighlightRecipe to eWaitForCrafting, so it ends the gesture
// and hides the spot whether or not they are showing. The next Process() finds eDone and claims
// the quest.
void QuestTypeTutorialCrafting::OnRecipeDropped() {
  m_Lesson.EndGesture();
  m_Lesson.HideSpot();
  returnToIsland();
  Lesson::ClearBanner();
  Lesson::Say("TutorialCraftingWorkshop3", MenuLayerMessage::eTutorialRight, 6);
  m_Phase = eDone;
}

// Other workshops share the panel, so it must work normally again.
void QuestTypeTutorialCrafting::StartOver() {
  // Process() calls this in every frame in which the building is not selected, so a lesson that
  // has not begun has nothing to undo.
  if (m_Phase == eStartUp) return;
  // Before eHighlightRecipe the lesson has said nothing, so a banner on the screen belongs to
  // something else and stays.
  if (m_Phase >= eHighlightRecipe) Lesson::ClearBanner();
  m_Lesson.EndGesture();
  m_Lesson.HideSpot();
  m_Lesson.AllowAll(craftingPanel());
  m_Lesson.Set(restrictRecipes, false);
  m_Phase = eStartUp;
}
