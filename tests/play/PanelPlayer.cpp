/*
 * Wraps work in the crafting and harvest panels into single calls for tests, built on the taps,
 * drags and waits of the base player. A typical call taps a building, waits for its panel's page
 * and then presses or drags there, so it expects the village to be in front when it starts. Failed
 * expectations are recorded without an exception, so a helper carries on and may hand back an
 * empty reference or name.
 */
#include "play/PanelPlayer.h"

#include <algorithm>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/jobs/HarvestableBuilding.h"

void PanelPlayer::LoadIdleVillage(const std::string& name) {
  LoadVillage(name);
  for (const Ref<Building>& building : World().GetAllBuildings()) {
    if (auto* field = dynamic_cast<HarvestableBuilding*>(building.Get())) field->CancelHarvesting();
    // The loop walks a copy of the task list, so finishing a task cannot disturb the iteration.
    if (auto* workshop = dynamic_cast<CraftingBuilding*>(building.Get()))
      for (const auto& task : std::vector(workshop->GetCraftingTasks())) workshop->FinishCrafting(task);
  }
  Building::RepairAllBuildings();
  Pass(.1);
}

void PanelPlayer::FinishExpedition() {
  BoatHouse::Instance()->SpeedUpExpedition();
  // Harvesting has to wait for completion, which is polled here; a timeout leaves the function
  // before Harvest().
  ASSERT_TRUE(WaitUntil([] { return BoatHouse::Instance()->HasCompletedExpedition(); }));
  BoatHouse::Instance()->Harvest();
  Settle();
}

Ref<CraftingBuilding> PanelPlayer::OpenWorkshop(std::string_view databaseId) {
  const Ref<Building> workshop = TapBuilding(databaseId);
  EXPECT_TRUE(WaitForPage(Page::Crafting));
  EXPECT_TRUE(WaitUntil([] { return findLayer<MenuLayerHUDCrafting>()->IsFullyOpen(); }));
  return dynamic_cast<CraftingBuilding*>(workshop.Get());
}

std::string PanelPlayer::ShowRecipe(std::string_view recipeId) {
  const auto& recipes = MenuLayerHUDCrafting::GetRecipes();
  // An unknown id gives an index equal to recipes.size(), which skips the loop below and ends in
  // the reported failure.
  const int index = int(std::ranges::find(recipes, recipeId, &CraftingData::m_Id) - recipes.begin());
  const MenuScrollPanel& list = *findLayer<MenuLayerHUDCrafting>()->FindScrollPanel("Recipes");
  // The list reuses a fixed set of rows, so a recipe can appear in one slot only. With 8 rows,
  // recipe 19 belongs to slot 3, and the list is dragged until that slot's virtual index is 19.
  const int slot = index % list.GetNumMenuOptions();
  const MenuOption& row = *list.GetMenuOption(slot);

  for (int drags = 0; drags < 30 && index < int(recipes.size()); drags++) {
    const int shown = list.GetVirtualIndex(slot);
    const Vector2 icon(row.GetEntity()->GetWorldPosition());
    if (shown == index && row.ClipBoxOK(icon)) return row.GetName() + "/RecipeIcon";
    // While the slot shows another recipe, the indices give the direction; once it shows the right
    // one but clipped, the sign of the icon's y decides.
    const bool isBelow = shown == index ? icon.y > 0 : shown < index;
    const Vector2 middle = Screen::PositionOf("HUD_BuildMenu_BG").value_or(Vector2(0));
    Drag(middle, middle + Vector2(0, float(Drawing::GetHeight()) * (isBelow ? .2f : -.2f)));
    Pass(.3);
  }
  ADD_FAILURE() << "The crafting panel does not list " << recipeId;
  return "";
}

void PanelPlayer::DragRecipeToQueue(std::string_view recipeId) { DragEntity(ShowRecipe(recipeId), "Queue"); }

Ref<Building> PanelPlayer::OpenHarvestPanel(std::string_view databaseId, std::string_view option) {
  const Ref<Building> building = TapBuilding(databaseId);
  // A building's only action runs without a second tap.
  if (!WaitUntil([] { return isOnPage(Page::Harvest); }, 1)) PressContextButton(option);
  EXPECT_TRUE(WaitForPage(Page::Harvest));
  return building;
}

Ref<Building> PanelPlayer::SendCrew(std::string_view databaseId, std::string_view option, int people) {
  const Ref<Building> building = OpenHarvestPanel(databaseId, option);
  // The crew is counted from 1, so 3 people press eOne + 2.
  Press(MenuLayerHUDHarvest::eOne + people - 1);
  Press(MenuLayerHUDHarvest::eHarvest);
  EXPECT_TRUE(WaitForPage(Page::HUD));
  return building;
}

void PanelPlayer::Answer(int option) {
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonOne + option);
  Pass(.5);
}
