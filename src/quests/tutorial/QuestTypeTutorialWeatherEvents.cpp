/*
 * Runs a scripted storm as a chain of phases, one handler per phase and at most one phase change
 * per frame. It waits for a quiet moment, starts the rain, turns the camera to the camp fire,
 * closes the letterbox, damages the tool shed and then reports that. The delays share the single
 * counter m_Delay, which each phase sets for the one that needs it next. The storm stays on until
 * the last phase switches it off through the same setStorm function that began it.
 */
#include "quests/tutorial/QuestTypeTutorialWeatherEvents.h"

#include "Kiv/Menus/MenuRoot.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "presentation/camera/CameraController.h"
#include "screens/Pages.h"
#include "world/CampFire.h"
#include "world/WeatherManager.h"

namespace {

constexpr const char* kStormId = "TutorialStorm";
constexpr float kSparedHealth = .4f, kHealthAfterStorm = .5f;

WeatherPtr makeStorm() {
  // Equals 60 hours (216000 / 3600). With the minimum and the maximum alike, the length is fixed
  // and far outlasts the lesson, so the weather does not run out halfway.
  constexpr float kUntilReplaced = 216000;  // seconds
  return std::make_shared<const WeatherEvent>(WeatherEvent{.m_ID = kStormId,
                                                           .m_IsSpecialEvent = true,
                                                           .m_AllowsGathering = false,
                                                           .m_VFX = "Prefabs/Effects/Weather/HeavyRain",
                                                           .m_HUDAlert = "Alert_WeatherStorm",
                                                           .m_2DVFX = "2DVFX/WaterOnScreen",
                                                           .m_VFXCameraOffset = 7,
                                                           .m_CloudShadow = "WorldEffects/CloudMapStorm",
                                                           .m_RainImpactRate = 5,
                                                           .m_CloudShadowSpeed = .002f,
                                                           .m_WellBeing = -40,
                                                           .m_Audio = "AMB_Storm1",
                                                           .m_Lightning = true,
                                                           .m_FogSpeed = 0,
                                                           .m_SkyLightIntensity = .7f,
                                                           .m_WindPower = 3,
                                                           .m_SeaPower = 3,
                                                           .m_MinTimeSeconds = kUntilReplaced,
                                                           .m_MaxTimeSeconds = kUntilReplaced});
}

// Switching off replaces the weather only if it is still this storm, recognised by its ID. Weather
// that something else has set in the meantime stays.
void setStorm(bool on) {
  WeatherManager& weather = WeatherManager::Instance();
  if (on)
    weather.SetWeather(makeStorm());
  else if (weather.GetCurrentWeather() && weather.GetCurrentWeather()->m_ID == kStormId)
    weather.SetWeather("Calm");
}

Building* findToolShed() { return GameWorld::GetInstance()->FindBuildingByID("ToolShed"); }

// A building takes no damage during an upgrade, and the shed upgrades itself in the first minutes of a game.
bool canBeDamaged(const Building& shed) {
  return shed.GetBuildState() == Building::eBuildState_Idle && !shed.IsBeingRepaired();
}

}  // namespace

void QuestTypeTutorialWeatherEvents::Process() {
  QuestType::Process();
  // In these two phases the camera is being led, so touches on the world are blocked until the
  // shed's turn is over.
  if (m_Phase == eFocusOnFire || m_Phase == eDamageBuildings) Lesson::BlockWorldTouches();
  switch (m_Phase) {
    case eWait:
      return WaitForQuietMoment();
    case eStartWeather:
      return AnnounceStorm();
    case eFocusOnFire:
      return CloseLetterBox();
    case eDamageBuildings:
      return DamageToolShed();
    case eReportDamage:
      return ReportDamage();
    case eDone:
      // This phase still has work to do: the storm goes on until the last sentence has left the
      // banner.
      if (!Lesson::IsBannerEmpty()) return;
      // Opens the shed only if it still offers a repair, as it may be gone or repaired by now.
      if (Building* shed = findToolShed(); shed && shed->ShouldShowRepairOption())
        CameraController::GetInstance()->OpenTouchedBuilding(shed);
      m_Lesson.Set(setStorm, false);
      m_State = Claimed;
      return;
  }
}

// Each call takes one frame's time off, so the delay runs only in frames that reach the call, and
// it must be called at most once per frame. After zero it stays true until m_Delay is set again.
bool QuestTypeTutorialWeatherEvents::HasDelayPassed() {
  m_Delay -= Clock::GetDelta();
  return m_Delay <= 0;
}

void QuestTypeTutorialWeatherEvents::WaitForQuietMoment() {
  // Returning before HasDelayPassed pauses the countdown. With the starting delay of 10 seconds, a
  // popup shown for 4 of them puts the storm off to 14.
  if (isOnPage(Page::LevelUp) || MenuRoot::Instance()->IsPopupQueued() || isPopupShown()) return;
  // A selected building, by contrast, holds up the storm but not the countdown, because the delay
  // is counted first.
  if (!HasDelayPassed() || GameWorld::GetInstance()->GetSelectedBuilding()) return;
  // A missing shed does not hold up the storm; the later phases then skip the damage and the
  // report.
  if (const Building* shed = findToolShed(); shed && !canBeDamaged(*shed)) return;
  m_Lesson.Set(setStorm, true);
  m_Delay = m_WeatherDelay;
  m_Phase = eStartWeather;
}

void QuestTypeTutorialWeatherEvents::AnnounceStorm() {
  if (!HasDelayPassed() || !m_Lesson.MayLeadPlayer()) return;
  // Without a camp fire the camera stays where it is, but the sentence still comes and the phase
  // moves on.
  if (const CampFire* fire = CampFire::GetInstance()) m_Lesson.FocusCamera(fire->GetPosition());
  Lesson::Say("TutorialWeatherEvents1", MenuLayerMessage::eTutorialRight);
  m_Phase = eFocusOnFire;
}

void QuestTypeTutorialWeatherEvents::CloseLetterBox() {
  // Asked again in each frame until it returns true; only then come the second sentence and the
  // delay before the damage.
  if (!m_Lesson.SetLetterBox(true)) return;
  Lesson::Say("TutorialWeatherEvents2", MenuLayerMessage::eTutorialRight);
  m_Delay = m_LetterboxDelay;
  m_Phase = eDamageBuildings;
}

void QuestTypeTutorialWeatherEvents::DamageToolShed() {
  // Both conditions must hold: at least 3 seconds since the letterbox closed, and the sentences
  // gone from the banner.
  if (!HasDelayPassed() || !Lesson::IsBannerEmpty()) return;
  Building* shed = findToolShed();
  if (shed && shed->GetHealthPercent() > kSparedHealth)
    shed->ApplyDamage(shed->GetHP() - kHealthAfterStorm * shed->GetMaxHP());
  // The camera and the letterbox are given back before the report, which may have to wait for the
  // player to close a panel.
  m_Lesson.ReleaseCamera();
  m_Lesson.SetLetterBox(false);
  m_Phase = eReportDamage;
}

// The sentence asks for a tap on the shed, which a panel or the build menu would cover. The player may have opened one
// in the moment before the letterbox came.
void QuestTypeTutorialWeatherEvents::ReportDamage() {
  const Building* shed = findToolShed();
  if (!m_Lesson.MayLeadPlayer(shed)) return;
  if (shed && shed->ShouldShowRepairOption()) {
    m_Lesson.FocusCamera(shed->GetPosition());
    Lesson::Say("TutorialWeatherEvents3", MenuLayerMessage::eTutorialBottom);
  }
  // Reached without a sentence too when there is nothing to repair, so that the storm still ends.
  m_Phase = eDone;
}
