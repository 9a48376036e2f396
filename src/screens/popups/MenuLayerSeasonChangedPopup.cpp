/*
 * Shows an icon and two texts for the season that WeatherManager reports when the popup opens.
 * EnterPage builds the texture path and phrase tags from the season's name, so a summer opening
 * uses NewSeasonSummerIntro and NewSeasonSummerPerk.
 */
#include "screens/popups/MenuLayerSeasonChangedPopup.h"

#include <iterator>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "screens/Pages.h"
#include "world/WeatherManager.h"

bool MenuLayerSeasonChangedPopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  Bind(m_Message, "Var:Message");
  Bind(m_Perk, "Var:Perk");
  Bind(m_Icon, "Icon");
  return isInstanced;
}

void MenuLayerSeasonChangedPopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  constexpr const char* kSeasons[] = {"Spring", "Summer", "Autumn", "Winter"};
  const auto index = size_t(WeatherManager::Instance().GetCurrentSeason());
  // The names must stand in the order of the season values. The cast makes a negative value huge,
  // so this one test rejects both ends.
  if (index >= std::size(kSeasons)) return;
  const std::string season = kSeasons[index];
  m_Icon->SetTexture("SVG/PNG/SeasonIcon_" + season);
  m_Message->SetTextTag("NewSeason" + season + "Intro");
  m_Perk->SetTextTag("NewSeason" + season + "Perk");
}

void MenuLayerSeasonChangedPopup::Process() {
  MenuLayerMessageBox::Process();
  if (HasFocus()) MenuHost::Get().holdTouch();
  HandleMenuEvent();
}

bool MenuLayerSeasonChangedPopup::OnMenuEvent(int code) {
  if (code == eExit) Dismiss();
  return code == eExit;
}

void MenuLayerSeasonChangedPopup::Dismiss() { removePopup(Popup::SeasonChanged); }
