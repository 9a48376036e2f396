#pragma once
#include <array>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/panels/crafting/IngredientCard.h"
#include "hud/panels/crafting/MenuOptionRecipeCard.h"
#include "hud/panels/crafting/QueueCard.h"
#include "hud/widgets/RowReveal.h"

class CraftingBuilding;

// The panel of a workshop: a scrolling list of recipes, and a tray with the selected recipe's requirements and the
// building's queue. Dragging a recipe's icon onto the queue pays for it and starts the job. A tap on a queue slot
// collects, speeds up or discards its job, or buys the slot.
class MenuLayerHUDCrafting : public MenuLayerSlideOutMenu {
 public:
  using QueueCard = ::QueueCard;
  using IngredientCard = ::IngredientCard;
  using Recipes = std::vector<const CraftingData*>;
  enum MenuAction {
    eExit = 801,
    eIngredient0 = 810,
    eIngredient1,
    eIngredient2,
    eIngredient3,
    eTool = 815,
    eQueue0 = 820,
    eQueue1,
    eQueue2,
    eQueue3,
    eQueue4,
    eRecipe0 = 830,
    eRecipe1,
    eRecipe2,
    eRecipe3,
    eRecipe4
  };
  enum AnimPlayer { eDetails = 0 };

  ~MenuLayerHUDCrafting() override;

  // If the panel opens within the next 15 seconds, it scrolls to the recipe for this product and lets it pulse.
  static void SetHintMenuItem(const std::string& productId);
  static void TagRefreshNeeded() { m_RefreshRequired = true; }      // rebuilds the list in the next frame with focus
  static const Recipes& GetRecipes() { return m_FilteredRecipes; }  // in the order of the list
  static bool IsShowing() { return m_IsShowing; }
  // 1 while that card is still hidden, 0 once it has slid in.
  static float GetItemHideRatio(int index) { return m_ItemOffsets.GetHideRatio(index); }

  void OpenTray();
  bool IsShowingTray();  // it has finished sliding in
  bool IsFullyOpen();

  // ---- for the tutorial; the restrictions outlast page changes and apply when the list is next rebuilt ----
  bool CraftingWasRequestedThisVisit() const { return m_CraftRequestedThisVisit; }
  void SetTutorialBlocked(bool blocked) { m_TutorialBlocked = blocked; }  // no recipes while no villager is free
  void WhitelistRecipe(const std::string& recipeId) { m_RecipeWhitelist.insert(recipeId); }
  void ClearRecipeWhitelist() { m_RecipeWhitelist.clear(); }  // an empty one allows every recipe

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  using TaskPtr = std::shared_ptr<CraftingTask>;
  // What a popup's callback acts on. The player answers later, when the queue may have moved on.
  struct Job {
    Ref<CraftingBuilding> building;
    TaskPtr task;
  };
  static constexpr size_t kQueueSlots = 4;
  static constexpr size_t kPeopleCard = 4, kToolCard = 5;  // they follow the four ingredients

  void RefreshRequestedItems();
  bool IsItemRequested(const std::string& productId) const { return m_RequestedItems.contains(productId); }
  Recipes ListRecipes() const;
  void UpdateItems();
  void OnNewLevel() override { UpdateItems(); }
  void UpdateSelectedRecipe();
  void UpdateQueue();
  void ScrollToHint();

  bool OnMenuEvent(int code) override;
  void ShowSourceOf(const IngredientCard& card);
  void OnQueueSlotTapped(const QueueCard& card);
  void OnHarvest(const TaskPtr& task);
  void OfferSpeedUpOrDiscard(const TaskPtr& task);
  void OfferToDiscardSuspended();
  static void OnCancel(const Job& job);
  static void OnRequestSpeedUp(const Job& job);
  static void OnSpeedUp(const Job& job);

  void ProcessTouch();
  void PickUpCard(Vector2 touch);
  void DragCard(Vector2 touch);
  void EndDrag();
  void RequestCraft();
  void OnSpendResources(const Ref<CraftingBuilding>& building, const CraftingData& recipe);

  static inline Recipes m_FilteredRecipes;
  static inline RowReveal m_ItemOffsets;
  static inline bool m_IsShowing = false, m_RefreshRequired = false;

  MenuScrollPanel* m_ScrollPanel = nullptr;
  std::vector<MenuOptionRecipeCard*> m_RecipeCards;  // the rows of the scroll panel
  std::array<QueueCard, kQueueSlots> m_QueueCards;
  std::array<IngredientCard, kToolCard + 1> m_IngredientCards;
  SVGEntity* m_QueueTarget = nullptr;  // where a recipe is dropped
  SVGImage* m_DragCard = nullptr;
  SVGText *m_Title = nullptr, *m_RecipeName = nullptr, *m_NoRecipeTitle = nullptr, *m_WarningText = nullptr;

  Ref<CraftingBuilding> m_SelectedBuilding;
  const CraftingData* m_SelectedRecipe = nullptr;  // the one touched last
  std::array<int, kQueueSlots> m_SlotPrices{};
  std::set<std::string> m_RequestedItems;  // the products that open quests ask for
  bool m_TrayShown = false, m_AutoScrollUsed = false, m_CraftRequestedThisVisit = false;

  bool m_Dragging = false;
  bool m_LockScroller = false;  // the gesture has turned out to be a drag towards the queue
  Vector2 m_SelectedFromPosition{0}, m_TouchOffset{0};

  std::set<std::string> m_RecipeWhitelist;
  bool m_TutorialBlocked = false;
};
