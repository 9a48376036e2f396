/*
 * Fills one card of the build menu from the economy tables and the player's progress, and animates
 * it while it pulses. SetMenuData binds the card's scene nodes once; after that a card can be
 * refreshed for any building. Refresh stores the id, updates the badge and picks the image, then
 * UpdateLayout puts the card into the buildable state, writes count and price, and lets
 * ShowAvailability turn it into an upgradable or locked one. The resulting m_IsLocked decides in
 * CanBePickedAt whether the card can be picked up. Between refreshes only the badge, on an event,
 * and the pulse, in Process, change.
 */
#include "hud/build/MenuOptionBuildMenuItem.h"

#include <algorithm>

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/events/EventManager.h"
#include "economy/EconomyDatabase.h"
#include "economy/ObjectDatabase.h"
#include "economy/TechTree.h"
#include "engine/files/Resources.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/widgets/Amounts.h"

// The image's scale at rest. SetPulsing returns to it and Process multiplies it, so a pulse peaks
// at .65 * 1.2 = .78.
static constexpr float kImageScale = .65f;
static constexpr float kDimmed = .5f;

// Tries the full id first and then drops one character at a time: "Farm12" is looked up as
// "Farm12", "Farm1", "Farm" and "Far". The second loop condition keeps the name from becoming
// empty, so "ab" is tried only as "ab" and "a", and an empty id gives null without any lookup.
std::shared_ptr<Texture> MenuOptionBuildMenuItem::GetBuildingRender(const std::string& databaseId) {
  constexpr size_t kMaxCut = 3;
  for (size_t cut = 0; cut <= kMaxCut && cut < databaseId.size(); cut++) {
    const std::string id = databaseId.substr(0, databaseId.size() - cut);
    if (auto render = Resources::LoadTexture("AssetManager/SVG/PNG/BuildingRenders/" + id)) return render;
  }
  return nullptr;
}

void MenuOptionBuildMenuItem::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  const SceneBinder card(m_SVGEntity);
  card.Bind(m_Root, GetName());
  card.Bind(m_Background, "Background");
  card.Bind(m_SlotOpacityNull, "SlotOpacity_NULL");
  card.Bind(m_Image, "ItemImage");
  card.Bind(m_Label, "ItemName");
  card.Bind(m_Count, "ItemCount");
  card.Bind(m_Description, "VAR:ItemLocked");
  card.Bind(m_UnlockAtText, "UnlockLevel_Text");
  card.Bind(m_CoinsDisplay, "Coins_NULL");
  card.Bind(m_HUD_Icon_Currency, "HUD_Icon_Currency");
  card.Bind(m_Coins, "ItemCoins");
  card.Bind(m_TimeDisplay, "Time_NULL");
  card.Bind(m_Time, "ItemTime");
  card.Bind(m_DateRestrictionText, "DateRestrictionText");
  card.Bind(m_UpgradeButton, "UpgradeButton_NULL");
  card.Bind(m_UpgradeButtonBG, "Lozenge_Button");
  card.Bind(m_UpgradeText, "Upgrade");
  card.Bind(m_PadlockIcon, "PadlockIcon");
  m_Alert.Bind(card, "AlertIcon", "AlertNumber");
  card.Get("UpgradeLevel_Text").SetVisible(false);
  m_DateRestrictionText->SetTextBoxType(SVGTextBox_Fit);
  // Recounts only the badge of the building last stored by Refresh; price, lock state and image
  // wait for the next Refresh.
  EventManager::Instance().RegisterForEvent({this, &MenuOptionBuildMenuItem::RefreshCanBuild},
                                            MenuLayerHUDBuildMenu::REFRESH_CAN_BUILD_EVENT_ID);
}

// An upgradable card counts as locked too, so it cannot be picked up although it is not dimmed.
bool MenuOptionBuildMenuItem::CanBePickedAt(Vector2 point) const {
  return !m_IsLocked && m_Root->IsShown() && ClipBoxOK(point) && m_Background->HitTest(point);
}

// ---- showing a building ----

void MenuOptionBuildMenuItem::Refresh(int index) {
  const std::vector<std::string>& ids = MenuLayerHUDBuildMenu::GetCurrentCategoryData();
  // An index outside the current category is ignored and the card keeps what it showed before.
  if (index >= 0 && index < int(ids.size())) Refresh(ids[size_t(index)]);
}

void MenuOptionBuildMenuItem::Refresh(const std::string& databaseID) {
  // Must be stored before RefreshCanBuild, which reads the id from this member.
  m_CurrentObjectID = databaseID;
  RefreshCanBuild();
  if (databaseID.empty() || ObjectDatabase::Instance().GetBuildingData(databaseID).IsMissing()) {
    m_Root->SetVisible(false);
    return;
  }
  if (const auto render = GetBuildingRender(databaseID))
    m_Image->SetTexture(render, "Custom/SpriteShader");
  else
    m_Image->SetTextureFromPath(GameConfig::BUILDING_FALLBACK_ICON_PATH);
  UpdateLayout(databaseID);
  // The static pulse lists are read here and not in Process, so a change to them shows only after
  // the card's next Refresh.
  SetPulsing(s_HintMenuItemID.empty() ? std::ranges::count(s_PulseItemIDs, databaseID) > 0
                                      : s_HintMenuItemID == databaseID);
}

void MenuOptionBuildMenuItem::RefreshCanBuild() {
  m_Alert.SetCount(TechTree::Instance().GetBuildMenuNotificationCount(m_CurrentObjectID));
}

void MenuOptionBuildMenuItem::UpdateLayout(const std::string& databaseID) {
  m_Label->Touch();
  m_UpgradeText->Touch();
  SetCanBeBuilt();

  const TechTree& techs = TechTree::Instance();
  const EconomyLevelData* row =
      EconomyDatabase::Instance().GetEntry(databaseID, techs.GetBuildingPeakLevel(databaseID));
  const int have = techs.GetBuildingCount(databaseID);
  SetCount(have, techs.GetCampFireBuildLimit(row));
  m_Label->SetTextTag(databaseID);
  m_DateRestrictionText->SetVisible(false);
  if (row) {
    // The price depends on how many of this building the player already has.
    const EconomyLevelData& tier = row->GetTierData(have);
    ShowPrice(tier.BuildCostCoins(), tier.BuildCostPremium(), *row);
    if (row->m_PurchaseDateRestriction.IsSet()) ShowDateRestriction(*row);
  } else {
    m_Coins->SetText("0");
    m_Time->SetText("0");
  }
  // Has to come last: ShowPrice makes the description visible again, so a lock reason set earlier
  // would appear together with it.
  ShowAvailability(databaseID);
}

// The build time and the description come from `row`.
void MenuOptionBuildMenuItem::ShowPrice(int coins, int premium, const EconomyLevelData& row) {
  // A premium price replaces the coin price: 500 coins and 20 premium shows 20 with the premium
  // icon, 500 and 0 shows 500 with the coin icon.
  m_Coins->SetNumber(premium > 0 ? premium : coins, SVGTextNumberFormat_Separated);
  m_HUD_Icon_Currency->SetTexture(premium > 0 ? "HUD_Icon_PremiumCurrency.png" : "HUD_Icon_Currency.png");
  showDuration(*m_Time, row.GetBuildTime());
  SetDescription(row.GetLocalisedDescription());
}

void MenuOptionBuildMenuItem::ShowDateRestriction(const EconomyLevelData& row) {
  m_DateRestrictionText->SetVisible(true);
  // One day left or less gives the "today only" text; from two days on the number is put into the
  // phrase.
  if (const int days = row.GetDateRestrictionDaysLeft(); days < 2)
    m_DateRestrictionText->SetTextTag("BuildingAvailableTodayOnly");
  else
    m_DateRestrictionText->SetText(phraseWith("BuildingAvailableUntil", {std::to_string(days)}));
}

void MenuOptionBuildMenuItem::ShowAvailability(const std::string& databaseID) {
  using Potential = TechTree::UpgradePotential;
  const TechTree& techs = TechTree::Instance();
  const MenuLayerHUDBuildMenu* menu = MenuLayerHUDBuildMenu::GetInstance();
  // Without a menu instance the building is not treated as a decoration.
  const bool isDecoration = menu && menu->GetCurrentCategory() == MenuLayerHUDBuildMenu::eDecorations;
  const Potential potential = techs.GetUpgradePotential(databaseID, true, isDecoration);
  const std::string& reason = potential.GetDisplayString();
  const EconomyLevelData* next =
      EconomyDatabase::Instance().GetEntry(databaseID, techs.GetBuildingPeakLevel(databaseID) + 1);

  switch (potential.GetAvailability()) {
    case Potential::eAvailableToBuild:
      break;
    case Potential::eBuiltAndCanUpgrade:
      if (next) SetUpgradeAvailable(*next);
      break;
    case Potential::eBuiltAndUpgradeLevelLocked:  // with a reason, a finished upgrade waits to be collected
      // A missing row for the next level also takes the second branch, since there is no required
      // level to name.
      if (next && reason.empty())
        SetUpgradeLevelLocked(*next);
      else
        SetUpgradeBuildingLocked(reason);
      break;
    case Potential::eBuildAndUpgradeBuildingLocked:
      SetUpgradeBuildingLocked(reason);
      break;
    case Potential::eCannotBuildYet:
    case Potential::eFullyUpgraded:
    case Potential::eInProgress:
      SetLocked(reason);
      break;
  }
}

void MenuOptionBuildMenuItem::SetCount(int have, int max) {
  m_Count->SetText(std::to_string(have) + " / " + std::to_string(max));
  // With a limit of 0 or 1 the text is still written but transparent; 2 of 5 shows as "2 / 5".
  m_Count->SetOpacity(max < 2 ? 0 : 1);
}

void MenuOptionBuildMenuItem::SetDescription(const std::string& description) {
  m_Description->SetVisible(true);
  m_Description->SetText(description);
}

// ---- states ----

void MenuOptionBuildMenuItem::SetCanBeBuilt() {
  // Resets flags, visibility and opacity, but no texts and no scales; the scales are left to
  // SetPulsing. A state that changes anything else must have it undone here, or it stays on the
  // card for the next building.
  m_IsLocked = false;
  m_Root->SetVisible(true);
  m_Root->SetColour(Colour());
  m_Description->SetVisible(true);
  m_UnlockAtText->SetVisible(false);
  m_CoinsDisplay->SetVisible(true);
  m_TimeDisplay->SetVisible(true);
  m_UpgradeButton->SetVisible(false);
  m_PadlockIcon->SetVisible(false);
  m_SlotOpacityNull->SetOpacity(1);
  m_Image->SetOpacity(1);
}

// Price, time and description now describe the next level. The premium price is passed as 0, so
// coins are shown. Locking stops the drag and leaves the upgrade button as the way to act.
void MenuOptionBuildMenuItem::SetUpgradeAvailable(const EconomyLevelData& nextLevel) {
  m_IsLocked = true;
  ShowPrice(nextLevel.BuildCostCoins(), 0, nextLevel);
  m_UpgradeButton->SetVisible(true);
  m_UpgradeButtonBG->SetTexture("Lozenge_Button.png");
}

void MenuOptionBuildMenuItem::SetUpgradeLevelLocked(const EconomyLevelData& nextLevel) {
  SetUpgradeBuildingLocked(phraseWith("UpgradeAtLevel", {std::to_string(nextLevel.m_PreReqLevel)}));
}

// Dims the image alone and adds the padlock, whereas SetLocked dims the slot node and shows no
// padlock.
void MenuOptionBuildMenuItem::SetUpgradeBuildingLocked(const std::string& description) {
  ReplacePriceBy(description);
  m_PadlockIcon->SetVisible(true);
  m_Image->SetOpacity(kDimmed);
}

void MenuOptionBuildMenuItem::SetLocked(const std::string& reason) {
  ReplacePriceBy(reason);
  m_SlotOpacityNull->SetOpacity(kDimmed);
}

// Without a reason the description stays.
void MenuOptionBuildMenuItem::ReplacePriceBy(const std::string& reason) {
  m_IsLocked = true;
  m_CoinsDisplay->SetVisible(false);
  m_TimeDisplay->SetVisible(false);
  // Exactly one of description and reason is visible.
  m_Description->SetVisible(reason.empty());
  m_UnlockAtText->SetVisible(!reason.empty());
  m_UnlockAtText->SetText(reason);
}

// ---- pulse ----

void MenuOptionBuildMenuItem::SetPulsing(bool shouldPulse) {
  m_IsPulsingImage = shouldPulse;
  // Both scales are reset because Process may have left either one enlarged, and it no longer
  // touches them once the pulse is off.
  m_UpgradeButton->SetScale(1);
  m_Image->SetScale(kImageScale);
}

void MenuOptionBuildMenuItem::Process() {
  constexpr float kPulseMax = 1.2f;
  MenuOption::Process();
  if (!m_IsPulsingImage) return;
  m_Pulse.Step(g_PollRate);
  // The quadratic ease-in starts slowly: at a ratio of .5 it gives .25, so the scale is 1.05 and
  // the image is drawn at .6825.
  const float scale = MathUtils::QuickLerp(
      1, kPulseMax, MathUtils::Easing::EaseIn(m_Pulse.GetRatio(), MathUtils::EasingType::Quadratic));
  // A card with a visible upgrade button cannot be dragged, so the button pulses in place of the
  // image.
  if (m_UpgradeButton->IsVisible())
    m_UpgradeButton->SetScale(scale);
  else
    m_Image->SetScale(kImageScale * scale);
}
