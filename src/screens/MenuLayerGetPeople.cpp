#include "screens/MenuLayerGetPeople.h"

#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/MathUtils.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/widgets/Amounts.h"
#include "hud/widgets/Portrait.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerCharacterNamePopup.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/shop/PearlShortage.h"
#include "services/audio/AudioManager.h"
#include "world/SleepingShelter.h"

namespace {

constexpr float kPersonIconSize = 137, kPersonScale = .88f;
constexpr float kRefreshDelay = .1f;  // seconds

PeopleManager& people() { return GameWorld::GetInstance()->GetPeopleManager(); }

SVGImage& addSlotImage(SVGEntity& slot, const char* texture) {
  SVGImage& image = slot.Create<SVGImage>();
  image.SetSize(Vector2(kPersonIconSize));
  image.SetAnchor(Vector2(-kPersonIconSize / 2));
  image.SetTexture(texture);
  return image;
}

void showSilhouette(SVGImage& icon) {
  icon.SetTexture(kAnonymousPortrait);
  icon.SetColour({0, 0, 0, .5f});
}

void showPadlock(SVGImage& icon) {
  icon.SetTexture("SVG/PNG/PadlockIcon.png");
  icon.SetScale(Vector4(.6f * kPersonScale, kPersonScale, 1, 1));
}

// What it costs in pearls to have a level of the shelter at once: its coins, its materials and its build time. If the
// player has already paid for it and it is being built, only the rest of the time is left to pay.
int premiumPriceOf(const EconomyLevelData& level, SleepingShelter& shelter) {
  if (shelter.IsInBuildOrUpgradeState() && shelter.GetBuildTargetLevel() >= level.m_Level)
    return shelter.GetPriceOfUpgradeTimeLeft();
  const Economy& economy = Economy::Instance();
  int price = economy.ConvertTimeToPremium(level.GetBuildTime()) + economy.CoinsToPremium(level.BuildCostCoins()) +
              level.BuildCostPremium();
  for (const auto& [id, amount] : level.m_ResourceCosts) price += economy.GetPremiumCostForResource(id, amount);
  return price;
}

void askAtOnce(const char* title, std::string message, const char* okLabel, PopupData::GenericPopupCallback onOK) {
  PopupData question(title, std::move(message));
  question.m_ShowBackgroundGradient = false;
  question.AddOption("Cancel");
  question.AddOption(okLabel, std::move(onOK), PopupData::kGreenButton);
  MenuLayerGenericPopup::ForceShowPopup(std::move(question));
}

}  // namespace

bool MenuLayerGetPeople::Instance() {
  const bool isInstanced = MenuLayerQXMenu::Instance();
  m_PartialHideUnderPopups = true;
  Bind(m_BuyCamperLozenge, "Large_Lozenge_Button2");
  Bind(m_BuyCamperNull, "BuyCamperNull");
  Bind(m_BuyCamperPrice, "BuyCamper_Price");
  Bind(m_BuyCamperCoinIcon, "HUD_Icon_Currency");
  Bind(m_BuyCamperLabel, "BuyCamper");
  m_BuyCamperLabelX = m_BuyCamperLabel->GetPosition().x;
  Bind(m_Capacity, "Var:Capacity");
  Bind(m_NumCampers, "Var:NumCampers");
  Bind(m_UpgradeSheltersCampCapacityLabel, "UpgradeSheltersCampCapacity");
  return isInstanced;
}

void MenuLayerGetPeople::EnterPage() {
  MenuLayerQXMenu::EnterPage();
  m_SomeoneBought = m_AttemptBuy = false;
  if (!m_Slots.front().m_Root) BuildGrid();
  for (Slot& slot : m_Slots) slot.m_AnimRatio = 1;
  Refresh(false);
}

bool MenuLayerGetPeople::ExitPage(eMenuAction action) {
  if (!MenuLayerQXMenu::ExitPage(action)) return false;
  if (std::exchange(m_SomeoneBought, false)) MenuLayerHUDProgressIndicators::ForceCharacterMessageRefresh();
  return true;
}

// ---- what it shows ----

void MenuLayerGetPeople::BuildGrid() {
  constexpr int kColumns = 7, kRows = 5;
  constexpr float kSpacing = 1.1f * kPersonIconSize;
  const Vector4 origin(-(kColumns - 1) * kSpacing / 2, 75 - kRows * kSpacing / 2, 0, 0);
  SVGEntity& grid = Scene().Get("Campers_NULL");
  grid.SetPosition(origin);
  Scene().Get("Backgrounds_Null").SetPosition(origin);

  for (int i = 0; Slot & slot : m_Slots) {
    slot.m_Root = &grid.Create<SVGEntity>();
    slot.m_Root->SetPosition(Vector4(i % kColumns, i / kColumns, 0, 0) * kSpacing);
    addSlotImage(*slot.m_Root, "SVG/PNG/HUD_BuildItem_ThumbFrame.png");
    slot.m_Icon = &addSlotImage(*slot.m_Root, kAnonymousPortrait);
    AddOption(slot.m_Root, numbered("SetIntProperty( MenuEvent, #)", ePeople + i++));
  }
}

void MenuLayerGetPeople::Refresh(bool animateNewPeople) {
  const PeopleManager::People& villagers = people().GetAllPeople();
  const int cap = people().GetPopCap(), population = int(villagers.size());
  m_RefreshNeeded = false;
  m_Capacity->SetNumber(cap, SVGTextNumberFormat_General);
  m_NumCampers->SetNumber(population, SVGTextNumberFormat_General);
  m_UpgradeSheltersCampCapacityLabel->SetVisible(cap < GameConfig::POPULATION_CAP);
  RefreshBuyButton(population, cap);

  for (int i = 0; Slot & slot : m_Slots) {
    slot.m_Root->SetOpacity(1);
    slot.m_Icon->SetColour({1, 1, 1, 1});
    slot.m_Icon->SetScale(kPersonScale);
    if (i < population)
      ShowVillager(slot, *villagers[size_t(i)], animateNewPeople);
    else if (i < cap)
      showSilhouette(*slot.m_Icon);
    else
      showPadlock(*slot.m_Icon);
    i++;
  }
}

void MenuLayerGetPeople::RefreshBuyButton(int population, int cap) {
  m_FreeSpace = std::max(0, cap - population);
  m_BuyCamperPriceCoins = SettingsDatabase::Instance().GetNewPersonCost(population);
  const bool hasSpace = m_FreeSpace > 0;
  m_BuyCamperNull->SetVisible(population < GameConfig::POPULATION_CAP);
  m_BuyCamperLozenge->SetOpacity(hasSpace ? 1 : .25f);
  m_BuyCamperLabel->SetTextTag(hasSpace ? "BuyCamper" : "CampFull");
  m_BuyCamperLabel->SetPositionX(hasSpace ? m_BuyCamperLabelX : m_BuyCamperLozenge->GetPosition().x);
  m_BuyCamperCoinIcon->SetVisible(hasSpace);
  m_BuyCamperPrice->SetVisible(hasSpace);
  m_BuyCamperPrice->SetNumber(m_BuyCamperPriceCoins, SVGTextNumberFormat_Separated);
}

// A newcomer stays a silhouette until the screen has slid in and can reveal them.
void MenuLayerGetPeople::ShowVillager(Slot& slot, PeopleManager::Person& person, bool animateNewPeople) {
  if (!person.m_RevealedOnShelterMenu && !animateNewPeople) {
    showSilhouette(*slot.m_Icon);
    m_RefreshInTime = kRefreshDelay;
    return;
  }
  showPortrait(*slot.m_Icon, person);
  if (!std::exchange(person.m_RevealedOnShelterMenu, true)) RevealAnim(slot);
}

void MenuLayerGetPeople::RevealAnim(Slot& slot) {
  if (!slot.m_ParticleSystem) slot.m_ParticleSystem = &slot.m_Icon->Create<SVGParticleSystem>();
  slot.m_ParticleSystem->LoadSystem("2DVFX/Achieve_Gold");
  slot.m_ParticleSystem->Trigger();
  AudioManager::Instance().PlaySFX("SFX_PositiveLarge");
  slot.m_AnimRatio = 0;
  m_SomeoneBought = true;
}

// A portrait swells to twice its size and shrinks back.
void MenuLayerGetPeople::ProcessReveals() {
  constexpr float kSeconds = .25f;
  for (Slot& slot : m_Slots) {
    if (slot.m_AnimRatio >= 1) continue;
    slot.m_AnimRatio = std::min(slot.m_AnimRatio + g_PollRate / kSeconds, 1.f);
    const bool isGrowing = slot.m_AnimRatio < .5f;
    const float eased =
        MathUtils::Easing::EaseIn(2 * slot.m_AnimRatio - (isGrowing ? 0 : 1), MathUtils::EasingType::Quadratic);
    slot.m_Icon->SetScale(kPersonScale * (isGrowing ? 1 + eased : 2 - eased));
  }
}

// ---- what the player does ----

void MenuLayerGetPeople::Process() {
  MenuLayerQXMenu::Process();
  if (isPopupShown()) m_RefreshInTime = kRefreshDelay;  // whatever it does is shown once it has closed
  if (!HasFocus()) return;

  if (m_RefreshNeeded) Refresh(true);
  HandleMenuEvent();
  if (m_RefreshInTime > 0 && GetAnimState() == eAnim_Idle) {
    m_RefreshInTime -= g_PollRate;
    if (m_RefreshInTime <= 0) m_RefreshNeeded = true;
  }
  ProcessReveals();
  ProcessPurchase();
}

bool MenuLayerGetPeople::OnMenuEvent(int code) {
  if (code == eBuy)
    m_AttemptBuy |= !MenuControllers::WasPressedAgain();
  else if (code == eExit)
    MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
  else if (code >= ePeople && code < ePeople + int(m_Slots.size()))
    OnSlotPressed(code - ePeople);
  else
    return false;
  return true;
}

void MenuLayerGetPeople::OnSlotPressed(int index) {
  m_Slots[size_t(index)].m_Root->SetOpacity(.1f);  // until the next refresh
  m_RefreshInTime = kRefreshDelay;
  const int cap = people().GetPopCap(), population = people().GetPopulationCount();
  if (index >= cap)
    OfferShelterUpgrade(std::max(cap, population));
  else if (index < population)
    MenuLayerCharacterNamePopup::ShowPopup(people().GetAllPeople()[size_t(index)]);
  else
    AskToBuy();
}

// ---- a new villager ----

void MenuLayerGetPeople::AskToBuy() {
  askAtOnce("BuySettlerPopupTitle", phraseWith("BuySettlerPopup", {writeAmount(m_BuyCamperPriceCoins)}), "OK",
            [this](PopupData&) { m_AttemptBuy = true; });
}

// A purchase waits for a pending refresh, or a double click would buy beyond the cap and at the old price.
void MenuLayerGetPeople::ProcessPurchase() {
  const bool isUpToDate = m_RefreshInTime <= 0 && !m_RefreshNeeded;
  if (!m_AttemptBuy || !isUpToDate || GetAnimState() != eAnim_Idle) return;
  if (isPopupShown() || MenuRoot::Instance()->IsPopupQueued()) return;
  m_AttemptBuy = false;
  if (m_FreeSpace <= 0) return;
  auto cost = std::make_shared<ResourceBundle>();
  cost->m_Coins = m_BuyCamperPriceCoins;
  Economy::Instance().SpendResources(std::move(cost), [this] { ConfirmBuy(); });
}

void MenuLayerGetPeople::ConfirmBuy() {
  people().TriggerPopulationIncrease(1, false);
  GameWorld::GetInstance()->RequestAutoSave();
  m_RefreshInTime = .5f;
}

// ---- a bigger shelter ----

void MenuLayerGetPeople::OfferShelterUpgrade(int villagersToExceed) {
  SleepingShelter* shelter = SleepingShelter::GetInstance();
  if (!shelter) return;
  if (shelter->HasUpgradeAction()) {  // the builders have finished since the page was opened
    shelter->Harvest();
    return;
  }
  const EconomyLevelData* offer = shelter->GetEconomyDataForLevel(shelter->GetLevel() + 1);
  while (offer && offer->m_PopCap <= villagersToExceed) offer = shelter->GetEconomyDataForLevel(offer->m_Level + 1);
  if (!offer) return;

  const int cost = premiumPriceOf(*offer, *shelter), gained = offer->m_PopCap - villagersToExceed;
  askAtOnce("GetSpacePopupTitle",
            phraseWith("UpgradeSheltersCampCapacityPopup", {writeAmount(cost), std::to_string(gained)}), "Ok",
            [this, level = offer->m_Level, cost](PopupData&) { UpgradeShelterConfirm(level, cost); });
}

void MenuLayerGetPeople::UpgradeShelterConfirm(int level, int askedPrice) {
  SleepingShelter* shelter = SleepingShelter::GetInstance();
  const EconomyLevelData* row = shelter ? shelter->GetEconomyDataForLevel(level) : nullptr;
  if (!row) return;
  Economy& economy = Economy::Instance();
  const int cost = std::min(askedPrice, premiumPriceOf(*row, *shelter));  // builders go on while the question is open
  if (economy.Premium() < cost) return GoToStorePopup();
  economy.SetPremium(economy.Premium() - cost);
  shelter->RaiseTo(level);
  m_RefreshInTime = .01f;
}

void MenuLayerGetPeople::GoToStorePopup() { offerPearlStore(AnswerOrder::eYesFirst); }
