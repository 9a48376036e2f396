/*
 * Asks for a star rating and invites only satisfied players to rate the app. The popup opens on
 * the stars, and SubmitStars either switches to the invitation or closes it for good. The answers
 * to the invitation arrive in OnMenuEvent, which updates the player profile, records the choice
 * and dismisses the popup.
 */
#include "screens/popups/MenuLayerRateAppPopup.h"

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/shell/PlayerProfile.h"
#include "hud/widgets/Sequences.h"
#include "screens/Pages.h"
#include "services/analytics/AnalyticsEvent.h"

bool MenuLayerRateAppPopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  Bind(m_StarImages, "#Star", 1);
  Bind(m_ChoiceNull, "ChoiceNull");
  Bind(m_SubmitButton_NULL, "SubmitButton_NULL");
  Bind(m_RateNull, "RateNull");
  Scene().Get<SVGText>("Submit").SetTextBoxType(SVGTextBox_Fit);
  return isInstanced;
}

void MenuLayerRateAppPopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  // The layer may be opened again, so the previous rating and the invitation are reset here.
  SetStars(0);
  ShowInvitation(false);
}

void MenuLayerRateAppPopup::SetStars(int stars) {
  m_NumStars = stars;
  m_SubmitButton_NULL->SetVisible(stars > 0);
  // With no rating yet, all stars are shown; otherwise only the first ones are, so a rating of 3
  // shows three. The submit button appears only with a rating, so zero stars cannot be sent from
  // it.
  for (int i = 0; SVGEntity * star : m_StarImages) star->SetVisible(stars <= 0 || i++ < stars);
}

// The stars are hidden meanwhile, or they would take touches through the invitation.
void MenuLayerRateAppPopup::ShowInvitation(bool isShown) {
  m_RateNull->SetVisible(isShown);
  m_ChoiceNull->SetVisible(!isShown);
}

void MenuLayerRateAppPopup::Process() {
  MenuLayerMessageBox::Process();
  if (HasFocus()) MenuHost::Get().holdTouch();
  HandleMenuEvent();
}

bool MenuLayerRateAppPopup::OnMenuEvent(int code) {
  PlayerProfile& profile = PlayerProfile::Instance();
  if (code == eExit) {
    // Closing with the exit button is recorded but leaves the profile unchanged, unlike the three
    // answers below.
    SendDeceisionAnalytic("DismissX");
    Dismiss();
  } else if (code >= eStar1 && code <= eStar5) {
    // The subtraction relies on the star codes being consecutive: the first gives 1, the fifth 5.
    SetStars(code - eStar1 + 1);
  } else if (code == eNever) {
    profile.RateAppNever();
    SendDeceisionAnalytic("RateAppNever");
    Dismiss();
  } else if (code == eLater) {
    profile.RateAppRemindLater();
    SendDeceisionAnalytic("RateAppRemindLater");
    Dismiss();
  } else if (code == eRateNow) {
    profile.RateAppConfirm();
    SendDeceisionAnalytic("RateAppConfirm");
    Dismiss();
  } else if (code == eSubmit) {
    SubmitStars();
  } else {
    return false;
  }
  return true;
}

void MenuLayerRateAppPopup::SubmitStars() {
  constexpr int kGoodRating = 4;
  AnalyticsEvent event("rateAppStars");
  event.SetParameter("rateNumStars", m_NumStars);
  // Recorded before the rating is judged, so low ratings are counted too.
  Analytics::Instance().RecordEvent(event);
  // Four or five stars keep the popup open and bring up the invitation. With three or fewer, the
  // profile gets the same RateAppNever call as when the player picks "never", and the popup closes
  // without an invitation.
  if (m_NumStars >= kGoodRating) {
    ShowInvitation(true);
    playOnce(*GetSubAnimationPlayer(0), "RateTransition");
  } else {
    PlayerProfile::Instance().RateAppNever();
    Dismiss();
  }
}

void MenuLayerRateAppPopup::SendDeceisionAnalytic(const char* choice) {
  AnalyticsEvent event("rateAppChoice");
  // Converted to a std::string explicitly, so that the parameter is passed as text and not as a
  // bare pointer.
  event.SetParameter("action", std::string(choice));
  Analytics::Instance().RecordEvent(event);
}

void MenuLayerRateAppPopup::Dismiss() { removePopup(Popup::RateApp); }
