/*
 * Takes alerts from the shared queue one at a time and runs each through a slide in, a timed stay
 * and a slide out. UpdateAlerts drives this, and the presence of m_CurrentAlert decides whether it
 * looks for a new alert or ages the current one. A tap or a timer below zero ends the stay.
 */
#include "hud/widgets/AlertBanner.h"

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/KIVNode.h"
#include "core/shell/GameWorld.h"
#include "hud/widgets/FirstTouch.h"
#include "hud/widgets/NotificationWidget.h"
#include "hud/widgets/Sequences.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "world/Building.h"

namespace {

constexpr float kShownFor = 4, kPreviewedFor = 5;  // seconds
constexpr float kHasteOnOtherPages = 4;

bool isPhraseTag(const std::string& tagOrText) { return DictionaryManager::GetPhraseFromDefultDictionary(tagOrText); }

void setAlertText(SVGText& text, const std::string& tagOrText) {
  if (isPhraseTag(tagOrText))
    text.SetTextTag(tagOrText);
  else
    text.SetText(tagOrText);
}

}  // namespace

void AlertBanner::Bind(const SceneBinder& scene, SVGSubAnimationPlayer& player) {
  m_Player = &player;
  scene.Bind(m_AlertTitle, "Alert_Title");
  scene.Bind(m_AlertBody, "Alert_Message");
  scene.Bind(m_HUD_notificationBG, "HUD_notificationBG");
}

// Jumps to the end of the slide that fits the state, so the banner rests fully in or fully out.
void AlertBanner::Reset() { jumpToEnd(*m_Player, m_CurrentAlert ? m_Slide.in : m_Slide.out); }

void AlertBanner::UpdateAlerts(bool onCorrectMenu, const FirstTouch& touch, const NotificationWidget& bell) {
  // An unfinished slide also blocks the next alert, so one banner leaves before another enters.
  const bool isFree = m_Player->Finished() && !bell.IsOpen();
  if (!m_CurrentAlert) {
    auto& queue = GameAlertManager::Instance().GetHUDAlertQueue();
    if (!onCorrectMenu || !isFree || queue.empty()) return;
    ShowAlert(std::move(queue.front()));
    queue.pop_front();
    return;
  }
  // The time starts to run once the slide in has finished. An alert with its full 4 seconds lasts
  // about 1 second on other pages.
  if (isFree) m_AlertTimer -= KIVNode::g_PollRate * (onCorrectMenu ? 1 : kHasteOnOtherPages);
  if (m_AlertTimer < 0) {
    CloseAlert();
  } else if (touch.IsNew() && !bell.IsOpen() && IsTouched(touch) && !bell.IsOnMainButton(touch)) {
    MenuControllers::RecordPress();
    // GoToAlert reads the current alert, so it must run before CloseAlert discards it.
    GoToAlert();
    CloseAlert();
    MenuHost::Get().holdTouch();
  }
}

void AlertBanner::OnLanguageChanged() {
  // Zero does not close the alert by itself: the next update in which the banner is free takes the
  // timer below zero. Waiting alerts whose message is a phrase tag stay, since they can still be
  // looked up in the new language.
  m_AlertTimer = 0;
  std::erase_if(GameAlertManager::Instance().GetHUDAlertQueue(),
                [](const GameAlertManager::Alert& alert) { return !isPhraseTag(alert.m_Message); });
}

bool AlertBanner::IsTouched(const FirstTouch& touch) const {
  return m_CurrentAlert && m_HUD_notificationBG->IsShown() && touch.IsOn(*m_HUD_notificationBG);
}

std::optional<SVGEntity::Bounds> AlertBanner::GetCoveredArea() const {
  if (!m_CurrentAlert || !m_HUD_notificationBG->IsShown()) return std::nullopt;
  return m_HUD_notificationBG->GetBounds();
}

void AlertBanner::ShowAlert(GameAlertManager::Alert alert) {
  // The choice is stored because the slide out must match the slide in, even if the visibility of
  // that element changes meanwhile.
  m_Slide = QuestManager::Instance().GetElementVisibility(UIElement::eHUD_Alert) ? kBesideBell : kIntoCorner;
  playOnce(*m_Player, m_Slide.in);
  setAlertText(*m_AlertTitle, alert.m_Title);
  setAlertText(*m_AlertBody, alert.m_Message);
  // The move comes last, as the texts above are still read from the parameter.
  m_CurrentAlert = std::move(alert);
  m_AlertTimer = kShownFor;
}

void AlertBanner::GoToAlert() {
  GameWorld* world = GameWorld::GetInstance();
  CameraController* camera = CameraController::GetInstance();
  if (!world || !camera) return;
  if (m_CurrentAlert->m_Building) {
    world->SelectBuilding(m_CurrentAlert->m_Building, true);
  } else {
    world->CancelCurrentSelection();
    camera->CameraTrackTransform(m_CurrentAlert->m_TargetPos.Get());
  }
}

void AlertBanner::CloseAlert() {
  m_CurrentAlert.reset();
  playOnce(*m_Player, m_Slide.out);
}

// No current alert is set, so a previewed banner does not react to taps unless a real alert is
// showing.
void AlertBanner::Preview(bool inCorner) {
  const Slide slide = inCorner ? kIntoCorner : kBesideBell;
  playOnce(*m_Player, slide.in);
  queueOnce(*m_Player, slide.out, kPreviewedFor);
}
