/*
 * Grants the daily free spin and leads the player to the casino page from a context button or the
 * collect bubble. OnStep acts once per game day, and the last day checked is saved so that
 * reloading on the same day grants nothing more. The spin count itself lives in Economy, where the
 * bubble's methods read it.
 */
#include "world/Casino.h"

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "screens/Pages.h"

static bool isWheelUnlocked() {
  return Economy::Instance().XpLevelTruncated() >= SettingsDatabase::Instance().GetIntSetting("CASINO_MIN_XP_LEVEL");
}

void Casino::OnStep() {
  Building::OnStep();
  const int today = int(GameClock::GetGameDay());
  if (today == m_GameDayLastUpdate) return;
  // The day is marked before the spins are checked. If 2 spins are left when the day begins, using
  // them up later that day brings no free one until the next day.
  m_GameDayLastUpdate = today;
  SaveDataDirty();
  Economy& economy = Economy::Instance();
  if (economy.CasinoSpins() > 0) return;
  economy.SetCasinoSpins(1);
  economy.SetCasinoIsLowValueMode(true);
}

void Casino::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  if (isWheelUnlocked() && !IsInBuildOrUpgradeState())
    buttons.emplace_back("PlaySpinner", ContextButton::Icon::Casino, true);
}

void Casino::OnContextButton(const ContextButton& button) {
  if (!isWheelUnlocked()) return;
  if (button.m_ID == "PlaySpinner")
    startPage(Page::Casino);
  else
    Building::OnContextButton(button);
}

// ---- available spins appear in a collect bubble ----

bool Casino::HasHarvestAction() const {
  const bool hasSpin = m_BuildState == eBuildState_Idle && Economy::Instance().CasinoSpins() >= 1;
  return (hasSpin || Building::HasHarvestAction()) && isWheelUnlocked();
}

void Casino::SetHarvestItem(HarvestItem& item) {
  const int spins = Economy::Instance().CasinoSpins();
  // Uses the same test as HasHarvestAction, so the bubble shows a spin count only when a spin is
  // what it offers.
  if (m_BuildState != eBuildState_Idle || spins < 1) {
    Building::SetHarvestItem(item);
    return;
  }
  item.SetIcon("SVG/PNG/CasinoIcon.png");
  item.m_Label->SetText("");
  item.m_Number->SetText(std::to_string(spins));
  item.m_Icon->SetPositionY(HarvestItem::m_HarvestIconPosYWithNumber);
  item.RefreshBG();
}

bool Casino::Harvest() {
  if (m_BuildState != eBuildState_Idle) return Building::Harvest();
  // Opening the page takes no spin; the count stays as it is.
  startPage(Page::Casino);
  return true;
}

// ---- saving ----

void Casino::Serialize(Json& data) { data.Set("m_GameDayLastUpdate", m_GameDayLastUpdate); }

void Casino::DeSerialize(const Json& data) {
  Building::DeSerialize(data);
  // Without a saved value the current one stays.
  m_GameDayLastUpdate = data["m_GameDayLastUpdate"].AsInt(m_GameDayLastUpdate);
}
