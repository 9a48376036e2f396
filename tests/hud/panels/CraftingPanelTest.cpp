/*
 * Plays the crafting panel by dragging recipes onto the queue and answering its questions, then
 * checks stock, pearls, free villagers and jobs. A job takes its ingredients and a villager when
 * it is dropped, and keeps its slot until the product is collected or the job is discarded. The
 * first fixture opens the workshop in an idle village with known amounts of grass and rope, so the
 * tests can count from there. The last test starts from a later village and follows slots that
 * come from pearls or from an upgrade.
 */
#include <algorithm>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/EconomyDatabase.h"
#include "engine/drawing/Drawing.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "hud/widgets/Amounts.h"
#include "play/PanelPlayer.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/popups/MenuLayerSpeedUpPopup.h"

namespace {

using Panel = MenuLayerHUDCrafting;

// "MakeRope" turns 3 grass into 2 rope.
class CraftingPanel : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadIdleVillage("EarlyGame");
    // Counted before any job starts, so a villager who is not released later shows up as a
    // difference.
    m_villagers = FreeVillagers();
    Wallet().SetResourceAmount("Grass", 10);
    Wallet().SetResourceAmount("Rope", 0);
    m_workshop = OpenWorkshop();
  }
  // A finished job still counts here until its product is collected or discarded.
  size_t Jobs() const { return m_workshop->GetCraftingTasks().size(); }
  void WaitForProduct() {
    ASSERT_TRUE(WaitUntil([&] { return m_workshop->IsCraftingCompleted(); }, 120));
  }

  Ref<CraftingBuilding> m_workshop;
  int m_villagers = 0;
};

TEST_F(CraftingPanel, RecipesSlideInOneAfterTheOther) {
  // SetUp has left the panel open, so this is where the icon comes to rest.
  const float rest = Screen::PositionOf("Recipe0/RecipeIcon")->x;
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  TapBuilding("Workshop");
  // Catches the panel halfway: the first card is mostly in, but still right of its resting place,
  // and the second has to lag behind it.
  ASSERT_TRUE(WaitUntil([] { return Panel::IsShowing() && Panel::GetItemHideRatio(0) < .5f; }));
  const float first = Screen::PositionOf("Recipe0/RecipeIcon")->x;
  EXPECT_GT(first, rest);
  EXPECT_GT(Screen::PositionOf("Recipe1/RecipeIcon")->x, first);
}

TEST_F(CraftingPanel, ADraggedRecipeIsPaidMadeAndCollected) {
  Screenshot("crafting-list");
  const Vector3 camera = Eye().GetCamera()->GetObject().GetPosition();
  DragRecipeToQueue("MakeRope");
  ASSERT_EQ(Jobs(), 1u);
  EXPECT_EQ(Stock("Grass"), 7);
  EXPECT_EQ(FreeVillagers(), m_villagers - 1);
  // The stock of 10 less the 3 just paid leaves 7, shown against the 3 that another job would
  // need.
  EXPECT_EQ(Screen::Read("IngredientQty0"), "7 / 3");
  EXPECT_TRUE(findLayer<Panel>()->CraftingWasRequestedThisVisit());
  EXPECT_TRUE(findLayer<Panel>()->IsFullyOpen());
  EXPECT_LT(glm::length(Eye().GetCamera()->GetObject().GetPosition() - camera), 1) << "the drag moved the island";
  Screenshot("crafting-running");

  Press(Panel::eQueue0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("crafting-choice");
  // The question stays open while the job runs out, and has to close by itself.
  WaitForProduct();
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  EXPECT_FALSE(isPopupShown()) << "there is nothing left to speed up";
  EXPECT_TRUE(Screen::Shows("Queue0/QueueReady"));

  // A tap on a finished job collects it without a question, unlike the tap on the running one
  // above.
  Press(Panel::eQueue0);
  EXPECT_EQ(Stock("Rope"), 2);
  EXPECT_EQ(Jobs(), 0u);
  EXPECT_EQ(FreeVillagers(), m_villagers);
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_FALSE(World().GetSelectedBuilding());
}

TEST_F(CraftingPanel, ARecipeInTheHandGoesBackWhenAnotherWindowTakesTheFocus) {
  Touch(FingerTouch::eBegan, *Screen::PositionOf(ShowRecipe("MakeRope")));
  Pass(1);  // the tray opens
  Slide(*Screen::PositionOf("Queue"));
  // The finger is over the queue at this moment. Ending the touch would drop the recipe there,
  // while cancelling it must start nothing.
  Input::CancelTouches();
  Pass(.1);
  EXPECT_EQ(Jobs(), 0u);
  EXPECT_FALSE(Screen::Shows("DragCard"));
  DragRecipeToQueue("MakeRope");
  EXPECT_EQ(Jobs(), 1u);
}

TEST_F(CraftingPanel, ARunningJobCanBeDiscardedOrSpedUp) {
  DragRecipeToQueue("MakeRope");
  Press(Panel::eQueue0);
  // For a running job, answer 1 discards it and answer 2 leads to the speed-up popup.
  Answer(1);
  EXPECT_EQ(Jobs(), 0u);
  EXPECT_EQ(Stock("Grass"), 7) << "the ingredients are not returned";
  EXPECT_EQ(FreeVillagers(), m_villagers);

  // The discarded job has left 7 grass, enough for this second one.
  DragRecipeToQueue("MakeRope");
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  OpenWorkshop();
  Pass(.5);
  Screenshot("crafting-reopened");
  const int pearls = Wallet().Premium();
  Press(Panel::eQueue0);
  Answer(2);
  ASSERT_TRUE(WaitForPopup(Popup::SpeedUp));
  Press(MenuLayerSpeedUpPopup::eConfirm);
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  EXPECT_EQ(Wallet().Premium(), pearls - 1);
  // Speeding up also collects the rope, so no further tap on the slot is needed.
  EXPECT_EQ(Stock("Rope"), 2);
  EXPECT_EQ(FreeVillagers(), m_villagers);
}

TEST_F(CraftingPanel, AFullQueueTakesNothingUntilASlotIsBought) {
  Wallet().SetResourceAmount("Grass", 15);
  const int slots = m_workshop->CraftingSlotsUnlocked();
  // One drag more than there are slots. With two slots, three drags take 2 * 3 = 6 of the 15
  // grass, and the third is refused without payment.
  for (int i = 0; i <= slots; i++) DragRecipeToQueue("MakeRope");
  EXPECT_EQ(Stock("Grass"), 15 - 3 * slots);

  // Exactly the price, so the purchase has to bring the pearls down to 0.
  Wallet().SetPremium(m_workshop->GetPremiumCostOfNextCraftingSlot());
  // Slots count from 0, so the number of unlocked ones is also the index of the first locked one.
  EXPECT_EQ(Screen::Read(numbered("Queue#/VAR:CraftSlotCost", slots)), std::to_string(Wallet().Premium()));
  Press(Panel::eQueue3);
  Answer(1);
  EXPECT_EQ(Wallet().Premium(), 0);
  DragRecipeToQueue("MakeRope");
  EXPECT_EQ(int(Jobs()), slots + 1);
}

TEST_F(CraftingPanel, AJobWithoutARecipeKeepsItsSlotUntilItIsDiscarded) {
  // The qualified call saves just the building part, to which a job with a recipe the game does
  // not know is added.
  Json saved = m_workshop->Building::Serialize();
  saved.Set("CTasks", Json::Parse(R"([{"Recipe":"MakeGold","Duration":60,"Workers":[0]}])"));
  // The panel is closed first because loading replaces the jobs it shows.
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  m_workshop->DeSerialize(saved);
  OpenWorkshop();
  Pass(1);
  Screenshot("crafting-suspended");
  // Taken after loading, when the unknown job already occupies a slot.
  const int free = m_workshop->CraftingSlotsFree();
  Press(Panel::eQueue0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Pass(1);
  Screenshot("crafting-suspended-choice");
  Answer(1);
  EXPECT_EQ(m_workshop->CraftingSlotsFree(), free + 1);
}

TEST_F(CraftingPanel, WithAFullStoreTheProductWaitsOrIsDiscarded) {
  DragRecipeToQueue("MakeRope");
  WaitForProduct();
  // One resource at full capacity fills the whole store, so there is no room for the rope. This
  // waits until the job is done, so that the product meets a full store.
  Wallet().SetResourceAmount("Stone", Wallet().GetStoreCapacity());
  Press(Panel::eQueue0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_FALSE(Screen::Shows("TitleBoard")) << "the question has no title";
  Screenshot("crafting-discard");
  // Answer 1 keeps the product waiting in its slot, while answer 0 below throws it away and frees
  // the villager.
  Answer(1);
  EXPECT_EQ(Jobs(), 1u);
  EXPECT_TRUE(Screen::Shows("WarningText"));
  Screenshot("crafting-store-full");

  Press(Panel::eQueue0);
  Answer(0);
  EXPECT_EQ(Jobs(), 0u);
  EXPECT_EQ(Stock("Rope"), 0);
  EXPECT_EQ(FreeVillagers(), m_villagers);
}

TEST_F(CraftingPanel, MissingIngredientsCanBeBoughtButAMissingToolCannot) {
  Wallet().SetResourceAmount("Axe", 0);
  DragRecipeToQueue("MakePlank");
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_EQ(Screen::Read("Var:Message"), phraseWith("ToolMissing_Msg", {phrase("Axe")}));
  Answer(0);
  Screenshot("crafting-tool");
  EXPECT_EQ(Jobs(), 0u);

  // One grass in stock leaves 2 of the 3 to buy. The price is taken beforehand, and the exchange
  // also starts the job: 1 + 2 - 3 = 0.
  Wallet().SetResourceAmount("Grass", 1);
  const int pearlsAfter = Wallet().Premium() - Wallet().GetPremiumCostForResource("Grass", 2);
  DragRecipeToQueue("MakeRope");
  ASSERT_TRUE(WaitForPopup(Popup::Exchange));
  Press(MenuLayerExchangePopup::eExchange);
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  EXPECT_EQ(Jobs(), 1u);
  EXPECT_EQ(Stock("Grass"), 0);
  EXPECT_EQ(Wallet().Premium(), pearlsAfter);
}

TEST_F(CraftingPanel, OwnedToolsComeLastAndLockedCardsCannotBeDragged) {
  const auto& recipes = Panel::GetRecipes();
  // Gives the place in the panel's sorted list, so comparing two results compares their order on
  // the screen.
  const auto positionOf = [&](const char* id) { return std::ranges::find(recipes, id, &CraftingData::m_Id); };
  EXPECT_LT(positionOf("MakeRope"), positionOf("TwistRope")) << "available before locked";
  EXPECT_LT(positionOf("TwistRope"), positionOf("MakeBucket")) << "locked before a tool that is owned";
  EXPECT_EQ(positionOf("SawTimber"), recipes.end()) << "far above the player's level";

  // The drag of a locked card merely selects it, which shows its name but requests no crafting.
  DragRecipeToQueue("MakeBucket");
  EXPECT_EQ(Screen::Read("VAR:ItemName"), phrase("Bucket"));
  EXPECT_FALSE(findLayer<Panel>()->CraftingWasRequestedThisVisit());
  Screenshot("crafting-locked");
}

TEST_F(CraftingPanel, OnlyAVisibleIconMovedToTheLeftIsDragged) {
  const Vector2 icon = *Screen::PositionOf("Recipe0/RecipeIcon"), second = *Screen::PositionOf("Recipe1/RecipeIcon");
  // Heights grow upwards, so the first row minus the second is positive.
  const float rowHeight = icon.y - second.y;
  Touch(FingerTouch::eBegan, icon);
  Slide(icon - Vector2(rowHeight, 0));
  EXPECT_TRUE(Screen::Shows("DragCard"));
  Screenshot("crafting-drag");
  // The finger lifts where the slide ended, which is not over the queue, so no job may start.
  Touch(FingerTouch::eEnded, m_at);

  // The second icon is touched, and the list scrolls the first one up behind the title.
  Drag(second, second + Vector2(0, rowHeight));
  Pass(.5);
  const std::string selected = Screen::Read("VAR:ItemName");
  ASSERT_GT(Screen::PositionOf("Recipe1/RecipeIcon")->y, second.y + rowHeight / 2) << "the list did not scroll";
  // The first icon has moved up to about here, behind the title. A touch on it must neither lift a
  // card nor change the selection.
  Touch(FingerTouch::eBegan, {icon.x, icon.y + rowHeight * .75f});
  EXPECT_FALSE(Screen::Shows("DragCard"));
  EXPECT_EQ(Screen::Read("VAR:ItemName"), selected);
  EXPECT_EQ(Jobs(), 0u);
}

TEST_F(CraftingPanel, ACardCanBeDraggedByItsTextAndItsIconFollowsTheFinger) {
  // The part before the slash names the row, so other parts of the same card can be addressed.
  const std::string icon = ShowRecipe("MakeRope"), row = icon.substr(0, icon.find('/'));
  Touch(FingerTouch::eBegan, *Screen::PositionOf(row + "/RecipeTime"));
  Pass(.7);  // the tray slides in
  // Read after the pause, because the queue moves while the tray slides in.
  const Vector2 queue = *Screen::PositionOf("Queue");
  Slide(queue);
  // The card was taken by its text, some way from the icon, yet it has to be centred on the
  // finger.
  EXPECT_LT(glm::length(*Screen::PositionOf("DragCard") - queue), .1f * float(Drawing::GetHeight()));
  Screenshot("crafting-drag-by-text");
  Touch(FingerTouch::eEnded, m_at);
  Pass(.1);
  EXPECT_EQ(Jobs(), 1u);
}

TEST_F(CraftingPanel, GoToForAnIngredientReopensThePanelOnItsRecipe) {
  Press(ShowRecipe("MakeBucket"));
  Press(Panel::eIngredient1);
  Answer(1);
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  // The hint names the wanted resource rather than a recipe. It is static, so it outlives the
  // panel that is closed and reopened, and leaving the panel has to clear it.
  EXPECT_EQ(MenuOptionRecipeCard::s_HintMenuItemID, "Rope");
  Screenshot("crafting-hint");
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(MenuOptionRecipeCard::s_HintMenuItemID, "");
}

TEST_F(CraftingPanel, ShowsWhoIsFreeAndWhatIsInStockWhileItIsOpen) {
  Press(ShowRecipe("MakePlank"));
  EXPECT_EQ(Screen::Read("IngredientTitle5"), phrase("UI_Tool"));
  EXPECT_EQ(Screen::Read("IngredientQty5"), phrase("Axe"));

  const People& everybody = World().GetPeopleManager().GetAllPeople();
  // A villager who carries something is not free, so the count drops to 0 although nobody works.
  for (const auto& villager : everybody) villager->SetCarryingResource("Wood", 1);
  Pass(.1);
  EXPECT_EQ(Screen::Read("IngredientQty4"), "0 / 1");
  const int wood = Stock("Wood");
  // Delivering frees the villagers and adds one wood each. With 5 villagers and 4 wood, the panel
  // has to show 5 free and 9 wood.
  for (const auto& villager : everybody) Wallet().CollectResourceFromPerson(*villager);
  Pass(.1);
  EXPECT_EQ(Screen::Read("IngredientQty4"), writeAmountOf(m_villagers, 1));
  EXPECT_EQ(Screen::Read("IngredientQty0"), writeAmountOf(wood + m_villagers, 3));
}

using CraftingSlots = PanelPlayer;

// The workshop and the kitchen have two slots. Their next level brings one more, up to the limit of four.
TEST_F(CraftingSlots, AreNotPaidForBothInPearlsAndWithAnUpgrade) {
  LoadIdleVillage("MidGame");
  FinishExpedition();
  ReachLevel(21);
  Wallet().SetPremium(1000);
  const auto buySlots = [this](const char* building, int count) {
    OpenWorkshop(building);
    findLayer<Panel>()->OpenTray();
    // The last slot is pressed each time, but a purchase unlocks the next one: two rounds take the
    // kitchen from two slots to four.
    for (; count > 0; count--) {
      Press(Panel::eQueue3);
      Answer(1);
    }
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  };
  buySlots("Kitchen", 2);
  OpenUpgradePanel("Kitchen");
  EXPECT_FALSE(Screen::Shows("Benefit_Count")) << "it has all slots already";
  Screenshot("upgrade-without-bonus");
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));

  // Three slots leave room for one more, so here the upgrade still has a slot to offer.
  buySlots("Workshop", 1);
  const Ref<Building> workshop = World().FindBuildingByID("Workshop");
  const ResourceBundle cost(*workshop->GetEconomyDataForLevel(workshop->GetLevel() + 1), false);
  // Coins and resources are set to just what the next level costs.
  Wallet().SetCoins(cost.m_Coins);
  for (const auto& [id, amount] : cost.m_Resources) Wallet().SetResourceAmount(id, amount);
  OpenUpgradePanel("Workshop");
  EXPECT_EQ(Screen::Read("Benefit_Count"), "+1");
  // The damage gives the repair below something to do while the upgrade is running.
  workshop->ApplyDamage(workshop->GetMaxHP() / 2);
  Press(MenuLayerHUDUpgrade::eUpgrade);
  ASSERT_TRUE(WaitForPage(Page::HUD));

  workshop->StartRepair();  // which is not what a tap on the slot is about
  const Ref<CraftingBuilding> open = OpenWorkshop();
  findLayer<Panel>()->OpenTray();
  Pass(.1);
  // During the upgrade this slot shows the price of finishing it, which is what the tap has to
  // charge.
  const int pearls = Wallet().Premium(), price = std::stoi(Screen::Read("Queue3/VAR:CraftSlotCost"));
  Press(Panel::eQueue3);
  ASSERT_TRUE(WaitForPopup(Popup::SpeedUp)) << "the last slot comes with the upgrade";
  Press(MenuLayerSpeedUpPopup::eConfirm);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(Wallet().Premium(), pearls - price);
  open->Harvest();
  // Two slots at first, one bought and one from the new level make four. The purchased count stays
  // at 1 because the pearls for the last slot paid for time.
  EXPECT_EQ(open->CraftingSlotsUnlocked(), 4);
  EXPECT_EQ(open->CraftingSlotsPurcahsed(), 1);
}

}  // namespace
