/*
 * Plays a tiny game behind the menus. Each step takes the pending event from the menu mailbox,
 * lets it change the coins, premium, people or open state, and then writes the resulting values
 * into the HUD, the workshop and the question popup. The countdowns and the experience derive from
 * one running time, so none of them needs a counter of its own. The layers must be loaded before
 * Begin, because the lookups here dereference what they find.
 */
#include "app/SampleVillage.h"

#include <algorithm>
#include <string>

#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameConfig.h"
#include "engine/base/Clock.h"

namespace {

enum Event {
  eBell = 101,
  eBuyPremium = 102,
  eBuyPeople = 103,
  eTasks = 105,
  eBuyCoins = 106,
  eCloseWorkshop = 801,
  eFirstRecipe = 830,
  eClosePopup = 10000,
  eNo = 10001,
  eYes = 10002
};

constexpr int kBeds = 12, kRecipes = 5;
// The village starts at 7 * 500 + 280 = 3780 XP, which is level 7 with 280 / 500.
constexpr int kXPPerLevel = 500, kXPPerSecond = 10, kStartXP = 7 * kXPPerLevel + 280;
constexpr int kCraftingTime = 135, kOfferTime = 2 * 3600 + 4 * 60;  // seconds

MenuRoot& menus() { return *MenuRoot::Instance(); }
MenuLayer& hud() { return *menus().GetMenuLayer("MenuLayerHUD"); }
MenuLayer& workshop() { return *menus().GetMenuLayer("MenuLayerHUDCrafting"); }
MenuLayer& question() { return *menus().GetMenuLayer("MenuLayerGenericPopup"); }

template <class Entity = SVGEntity>
Entity& part(MenuLayer& layer, const std::string& name) {
  return *layer.GetHierarchy()->Find<Entity>(name);
}

std::string outOf(int some, int all) { return std::to_string(some) + " / " + std::to_string(all); }

void playBeside(MenuLayer& layer, const char* sequence) {
  layer.PlayLayerSequence(layer.FindSequence(sequence), false, false, false, false, 0);
}

}  // namespace

void SampleVillage::Begin() {
  for (const char* unused : {"IngredientIcon", "IngredientTitle", "IngredientQty"})
    for (const char* number : {"2", "3"}) part(workshop(), std::string(unused) + number).SetVisible(false);
  for (const char* enough : {"IngredientQty0", "IngredientQty4", "IngredientQty5"})
    part<SVGText>(workshop(), enough).SetFillColour(GameConfig::COLOR_OK);
  part<SVGText>(workshop(), "IngredientQty1").SetFillColour(GameConfig::COLOR_WARNING);
  part<SVGText>(question(), "Var:Title").SetTextTag("BuySettlerPopupTitle");
  part(question(), "Exit_Null").SetVisible(SVGVisibility_Inherit);
}

void SampleVillage::Step() {
  m_time += Clock::GetDelta();
  MenuVars& mailbox = menus().GetMenuVars();
  Answer(mailbox.MenuEvent());
  // Without this the same event would be answered again in the next step.
  mailbox.SetMenuEvent(0);
  FadeHUD();
  ShowHUD();
  ShowWorkshop();
  ShowQuestion();
}

void SampleVillage::Answer(int event) {
  switch (event) {
    case eBell:
      return ToggleBell();
    case eBuyPremium:
      m_premium += 25;
      break;
    case eBuyCoins:
      m_coins += 1000;
      break;
    case eBuyPeople:
      menus().QueuePopup(question().GetName());
      break;
    case eYes:
      // Yes pays and then closes the popup just as No does, even when Invite has refused.
      Invite();
      [[fallthrough]];
    case eNo:
    case eClosePopup:
      menus().RemovePopup();
      break;
    case eTasks:
      menus().StartMenu("Crafting");
      break;
    case eCloseWorkshop:
      menus().StartMenu("HUD");
      break;
    default:
      // Events 830 to 834 become rows 0 to 4; other unknown events are ignored.
      if (event >= eFirstRecipe && event < eFirstRecipe + kRecipes) ChooseRecipe(event - eFirstRecipe);
  }
  // Leaving the workshop closes the tray too, so the next recipe plays its opening again. This
  // follows the switch because ChooseRecipe may just have opened the tray, and the way out depends
  // on it.
  m_isTrayOpen = m_isTrayOpen && workshop().IsActive();
  workshop().SetOutAnimation(m_isTrayOpen ? "CraftMenu_Out" : "CraftMenu_Out2");
}

void SampleVillage::ToggleBell() {
  m_isBellOpen = !m_isBellOpen;
  playBeside(hud(), m_isBellOpen ? "Notifications_Open" : "Notifications_Close");
}

void SampleVillage::Invite() {
  if (m_people == kBeds || m_coins < GetVillagerPrice()) return;
  // The price depends on m_people, so it is paid before the count goes up: with 4 people it is
  // 1200 coins, and the next one costs 1500.
  m_coins -= GetVillagerPrice();
  m_people++;
}

void SampleVillage::ChooseRecipe(int row) {
  const SVGText& title = *part(workshop(), "Recipe" + std::to_string(row)).Find<SVGText>("RecipeTitle");
  part<SVGText>(workshop(), "VAR:ItemName").SetTextTag(title.GetText());
  // With the tray already open only the item name changes.
  if (!m_isTrayOpen) playBeside(workshop(), "CraftSlotsMenu_In");
  m_isTrayOpen = true;
}

// It has no sequences to come and go with: it fades, and makes way for popups.
void SampleVillage::FadeHUD() {
  const float goal = hud().IsActive() && !menus().IsPopupShown() ? 1 : 0;
  const float step = GameConfig::HUD_MENU_FADE_SPEED * Clock::GetDelta();
  // The clamp limits the change to one step and also stops it at the goal: from 0.9 towards 1 with
  // a step of 0.25 it adds 0.1.
  m_hudOpacity += std::clamp(goal - m_hudOpacity, -step, step);
  hud().SetViewOpacity(m_hudOpacity);
  menus().GetMenuLayer("MenuLayerHUDBuildMenu")->SetViewOpacity(m_hudOpacity);  // the button in the corner
}

void SampleVillage::ShowHUD() const {
  const auto text = [](const char* name) -> SVGText& { return part<SVGText>(hud(), name); };
  // After 22 seconds this is 3780 + 220 = 4000: level 8 with 0 / 500 and an empty bar.
  const int xp = kStartXP + int(m_time * kXPPerSecond);
  text("VAR:LevelNumber").SetNumber(xp / kXPPerLevel, SVGTextNumberFormat_General);
  text("VAR:XP").SetText(outOf(xp % kXPPerLevel, kXPPerLevel));
  part<SVGPanel>(hud(), "XPProgress").SetHorizontalFillCrop(float(xp % kXPPerLevel) / kXPPerLevel);
  text("VAR:People").SetText(outOf(m_people, kBeds));
  text("VAR:Coins").SetNumber(m_coins, SVGTextNumberFormat_Separated);
  text("VAR:Premium").SetNumber(m_premium, SVGTextNumberFormat_Separated);
  // Counts from 7440 seconds down to 1 and then starts over, so it never shows zero.
  text("OfferTimeLimit").SetNumber(kOfferTime - int(m_time) % kOfferTime, SVGTextNumberFormat_dD_hH_mM_sS_Longest2);

  // Every page shows all its buttons anew; these two have no offers to show.
  for (const char* idle : {"OfferWallButton", "CrossPromotionButton"}) part(hud(), idle).SetVisible(false);
  // What a panel covers would still take touches.
  const bool isCovered = workshop().IsActive();
  for (const char* covered : {"Wallet_Null", "Alerts_NULL", "TaskMenuButton"})
    part(hud(), covered).SetVisible(isCovered ? SVGVisibility_Hidden : SVGVisibility_Inherit);
}

void SampleVillage::ShowWorkshop() const {
  part<SVGText>(workshop(), "BuildingName").SetText(phraseWith("BuildingLevel", {phrase("Workshop"), "2"}));
  part(workshop(), "Queue1")
      .Find<SVGText>("QueueTime")
      ->SetNumber(kCraftingTime - int(m_time) % kCraftingTime, SVGTextNumberFormat_dD_hH_mM_sS_Longest2);
}

void SampleVillage::ShowQuestion() const {
  // After a Yes the price has already risen, for instance from 1200 to 1500, while the popup may
  // still be on its way out.
  if (!question().HasFocus()) return;  // it leaves with the words that it had
  const std::string price = SVGText::FormatNumber(GetVillagerPrice(), SVGTextNumberFormat_Separated);
  part<SVGText>(question(), "Var:Message").SetText(phraseWith("BuySettlerPopup", {price}));
}
