/*
 * Gives a few buildings behaviour of their own on top of Building: a panel that opens on
 * selection, extra context buttons, or a saved value. AddContextButtons offers a button under an
 * ID, and OnContextButton acts when that ID comes back, so the two strings must match. The camp's
 * sign only passes its name on; its board redraws itself in its own step when the text has
 * changed. The wheel compares game days to hand out its free spin, and shows waiting spins as
 * something to harvest.
 */
#include "world/SmallBuildings.h"

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/SVGImage.h"
#include "Kiv/SVG/SVGText.h"
#include "Kiv/SVG/TextToTexture.h"
#include "core/framework/Debug.h"
#include "core/framework/GameClock.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Resources.h"
#include "screens/HUDPanels.h"

static bool isOnPage(std::string_view name) {
  const MenuRoot* menus = MenuRoot::Instance();
  return menus && menus->GetCurrentMenuName() == name;
}

static void startPage(const std::string& name, bool forceReEnter = false) {
  if (MenuRoot* menus = MenuRoot::Instance()) menus->StartMenu(name, forceReEnter);
}

// ---- shelter ----

Ref<SleepingShelter> SleepingShelter::s_Instance;
SleepingShelter* SleepingShelter::GetInstance() { return s_Instance.Get(); }

void SleepingShelter::OnStart() {
  // A second start of the same shelter is not a second shelter, so it gives no warning.
  if (s_Instance && s_Instance != this)
    Kiv::Debug::LogWarning("There are multiple SleepingShelters, the most recent one will be used");
  s_Instance = this;
  m_ShowLabel = true;
  Building::OnStart();
}

void SleepingShelter::OnDestroy() { Building::OnDestroy(); }

void SleepingShelter::ShowWhenSelected() {
  // The repair menu has priority: if it reports true, the list of people stays closed.
  if (!ShowRepairMenu(false, "") && IsNotBeingBuilt() && !isOnPage("CampStatus"))
    MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
}

void SleepingShelter::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  if (Economy::Instance().XpLevelTruncated() >= 2 && !isOnPage("CampStatus"))
    buttons.emplace_back("People", ContextButton::Icon::People, true);
}

void SleepingShelter::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "People") MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
}

// ---- tool shed ----

void ToolShed::ShowWhenSelected() {
  if (ShowRepairMenu(false, "ToolShed")) return;
  // The store sets this mode to its inventory, so it has to be set again before the page starts.
  MenuLayerHUDStoreHouse::SetMode(MenuLayerHUDStoreHouse::eTools);
  startPage("ToolShed", true);
}

// ---- decorations ----

void Decoration::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  if (!IsInBuildOrUpgradeState()) buttons.emplace_back("SellDecor", ContextButton::Icon::Sell, true);
}

void Decoration::OnContextButton(const ContextButton& button) {
  // A sale is handled entirely here; Building sees only the other buttons.
  if (button.m_ID == "SellDecor")
    ConfirmSale();
  else
    Building::OnContextButton(button);
}

void Decoration::ConfirmSale() {
  MenuLayerGenericPopup::PopupData question;
  question.m_Title = "SellDecorPopupTitle";
  question.m_Message = "SellDecorPopupMsg";
  question.AddOption(
      "Yes",
      [self = Ref<Decoration>(this)](const MenuLayerGenericPopup::PopupData& data) {
        // The popup can outlive the decoration, in which case the reference is null and the answer
        // is ignored.
        if (self) self->OnConfirmSale(data);
      },
      "SVG/PNG/Lozenge_Button.png");
  question.AddOption("No", nullptr, "SVG/PNG/Lozenge_Button.png");
  MenuLayerGenericPopup::QueuePopup(std::move(question));
}

void Decoration::OnConfirmSale(const MenuLayerGenericPopup::PopupData&) { SellBuilding(); }

// ---- the camp's sign ----

void VillageSign::SetName(const std::string& name) {
  m_Name = name;
  // The sign is looked up on first use. If it is not there yet, the name is kept and a later call
  // searches again.
  if (!m_Sign) m_Sign = GetObject().GetComponentInTree<TavrinSign>();
  if (m_Sign) m_Sign->m_DesiredText = m_Name;
}

void VillageSign::OnAssetsReloaded() {
  // Forces a new search, as the sign found earlier may belong to the model from before the reload.
  m_Sign = {};
  SetName(std::string(m_Name));
}

void VillageSign::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  buttons.emplace_back("NameCamp", "SVG/PNG/HUDIconContext_Info_White.png");
  buttons.back().m_Title = "NameCamp";
}

void VillageSign::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "NameCamp") MenuLayerCampNamePopup::ShowPopup(true);
}

void VillageSign::Serialize(Json& data) { data.Set("CampName", m_Name); }

void VillageSign::DeSerialize(const Json& data) {
  if (data.IsMissing()) return;
  Building::DeSerialize(data);
  // A save without a name leaves the current one in place.
  if (data.Has("CampName")) SetName(data["CampName"].AsText());
}

void TavrinSign::Describe(ComponentFields<TavrinSign>& fields) {
  fields.Add("m_StretchHeight", &TavrinSign::m_StretchHeight).Add("m_Colour", &TavrinSign::m_Colour);
}

void TavrinSign::OnCreate() {
  m_Renderer = GetObject().GetComponent<Renderer>();
  // Hidden until OnStep has written a first text.
  if (m_Renderer) m_Renderer->SetEnabled(false);
}

void TavrinSign::OnStep() {
  if (m_DesiredText == m_CurrentText) return;
  m_CurrentText = m_DesiredText;  // a text that cannot be written is not tried again every frame
  Material* board = m_Renderer ? m_Renderer->GetOwnMaterial() : nullptr;
  if (!board) return;
  if (!m_Texture) m_Texture = Texture::Create("VillageSign", 512, 512, Colour{0, 0, 0, 1});
  // Held in a local because WriteText gets only the bare pointer to it.
  const auto background = Resources::LoadTexture("WorldEffects/signbg");
  const bool isWritten = TextToTexture::WriteText(m_DesiredText, *m_Texture, "QXBody", m_StretchHeight, m_Colour,
                                                  {background.get(), Vector2(5, 2), true});
  if (!isWritten) return;
  board->m_Texture = m_Texture;
  m_Renderer->SetEnabled(true);
}

// ---- prize wheel ----

static bool isWheelOpen() {
  return Economy::Instance().XpLevelTruncated() >= SettingsDatabase::Instance().GetIntSetting("CASINO_MIN_XP_LEVEL");
}

void Casino::OnStep() {
  Building::OnStep();
  const int today = int(GameClock::GetGameDay());
  if (today == m_GameDayLastUpdate) return;
  // The day is noted even if spins are left. With 2 spins on day 10, both used that day, the next
  // free one comes on day 11.
  m_GameDayLastUpdate = today;
  // Otherwise a reload could bring back the older day and give the spin again.
  SaveDataDirty();
  Economy& economy = Economy::Instance();
  // Free spins do not pile up: 0 becomes 1, while 3 stays 3.
  if (economy.CasinoSpins() > 0) return;
  economy.SetCasinoSpins(1);
  economy.SetCasinoIsLowValueMode(true);
}

void Casino::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  if (isWheelOpen() && !IsInBuildOrUpgradeState())
    buttons.emplace_back("PlaySpinner", ContextButton::Icon::Casino, true);
}

void Casino::OnContextButton(const ContextButton& button) {
  if (!isWheelOpen()) return;
  if (button.m_ID == "PlaySpinner")
    startPage("Casino");
  else
    Building::OnContextButton(button);
}

bool Casino::HasHarvestAction() const {
  const bool hasSpin = m_BuildState == eBuildState_Idle && Economy::Instance().CasinoSpins() >= 1;
  return isWheelOpen() && (Building::HasHarvestAction() || hasSpin);
}

void Casino::SetHarvestItem(MenuLayerHUDProgressIndicators::HarvestItem& item) {
  const int spins = Economy::Instance().CasinoSpins();
  // Building's own harvest is shown first; the spin icon appears only when there is none.
  if (Building::HasHarvestAction() || m_BuildState != eBuildState_Idle || spins < 1) {
    Building::SetHarvestItem(item);
    return;
  }
  item.SetIcon("SVG/PNG/CasinoIcon.png");
  if (item.m_Label) item.m_Label->SetText("");
  if (item.m_Number) item.m_Number->SetText(std::to_string(spins));
  if (item.m_Icon) item.m_Icon->SetPositionY(-41);
  item.RefreshBG();
}

bool Casino::Harvest() {
  // Outside the idle state a harvest belongs to Building. When idle, this only opens the page and
  // takes no spin.
  if (m_BuildState != eBuildState_Idle) return Building::Harvest();
  startPage("Casino");
  return true;
}

void Casino::Serialize(Json& data) { data.Set("m_GameDayLastUpdate", m_GameDayLastUpdate); }

void Casino::DeSerialize(const Json& data) {
  Building::DeSerialize(data);
  // Without a saved day the value stays as it is, at first -1, which makes the next step start a
  // new day.
  m_GameDayLastUpdate = data["m_GameDayLastUpdate"].AsInt(m_GameDayLastUpdate);
}
