#include "services/adverts/AdvertisingManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Kiv/Menus/Navigation.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/Deployment.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/input/InputManager.h"
#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Clock.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/files/Json.h"
#include "engine/services/OutsideServices.h"
#include "presentation/camera/CameraController.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "services/platform/Utils.h"

namespace {

constexpr int kRetries = 2;
constexpr int kMaxAdverts = 1'000'000'000;  // a count from a damaged save must not overflow
constexpr float kFakeAdvertSeconds = 3;
constexpr int kOfferWallPollSeconds = 5;
constexpr int kLevelForPlayersWhoCanPay = 3;  // below it, a player who has pearls to spare is offered no advert

AdvertService& advertService() { return *OutsideServices::Get().adverts; }

void callOnce(std::function<void()>& callback) {
  if (const auto call = std::exchange(callback, nullptr)) call();
}

}  // namespace

AdvertisingManager::AdvertisingManager() {
  Kiv::DebugMenu::Instance().AddDebugMenuItem("ONLINE/ADVERTISING", "Show Default Advert",
                                              [this] { AttemptToShowAdvert(true); });
}

void AdvertisingManager::InitAdNetwork() {
  m_NumUnclaimedRewards = 0;
  m_IsAwaitingVideo = m_ShowingFakeAdvert = false;
  advertService().Start(
      Deployment::Get().adNetworkKey,
      {.rewarded = [this](int amount) { OnRewarded(amount); },
       .showFailed = [this](int code, const std::string& description) { OnShowFailed(code, description); },
       .stateChanged = [](const std::string& state) { Kiv::Debug::Log("Rewarded video ", state); }});
}

void AdvertisingManager::OnPause(bool paused) { advertService().SetPaused(paused); }

// ---- availability ----

bool AdvertisingManager::IsNetworkPresent() { return advertService().IsPresent(); }

bool AdvertisingManager::AreRewardedAdvertsAvailable() const { return advertService().IsRewardedReady(); }

bool AdvertisingManager::CanAdvertBeUsedToSpeedUp(int premiumCost) const {
  if (!AreRewardedAdvertsAvailable()) return false;
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  const Economy& economy = Economy::Instance();
  const int level = economy.XpLevelTruncated();
  return m_NumAdvertsSeenToday <= settings.GetIntSetting("MAX_INCENTIVISED_ADVERT_PER_DAY") &&
         level >= settings.GetIntSetting("INCENTIVISED_ADVERT_MIN_XP_LEVEL") &&
         premiumCost >= settings.GetIntSetting("INCENTIVISED_ADVERT_MIN_PREMIUM_COST") &&
         premiumCost <= settings.GetIntSetting("INCENTIVISED_ADVERT_MAX_PREMIUM_COST") &&
         (economy.Premium() <= premiumCost || level >= kLevelForPlayersWhoCanPay);
}

// ---- showing ----

bool AdvertisingManager::AttemptToShowAdvert(bool showPopup, int recurses) {
  Kiv::Debug::Log("AttemptToShowAdvert");
  if (!ShowRewardedVideo()) {
    if (!m_AllowFakeAdverts) {
      if (recurses < kRetries) return AttemptToShowAdvert(showPopup, recurses + 1);
      if (showPopup) {
        PopupData notice("NoVideosTitle", phrase("NoVideosBody"));
        notice.AddOption("OK");
        MenuLayerGenericPopup::ForceShowPopup(std::move(notice));
      }
      return false;
    }
    m_FakeAdvertTimeLeft = kFakeAdvertSeconds;
    m_ShowingFakeAdvert = true;
  }
  m_NumAdvertsSeenAllTime++;
  m_NumAdvertsSeenToday++;
  return true;
}

bool AdvertisingManager::ShowRewardedVideo(std::function<void()> onCompleted, std::function<void()> onShowFailed) {
  if (!advertService().IsRewardedReady()) return false;
  Portun::Services::Utils::AllowAutoRotationToAllOrientations();
  m_OnRewardedVideoAdCompleted = std::move(onCompleted);
  m_OnRewardedVideoAdShowFailed = std::move(onShowFailed);
  m_IsAwaitingVideo = true;
  advertService().ShowRewarded();
  return true;
}

void AdvertisingManager::OnRewarded(int amount) {
  if (!std::exchange(m_IsAwaitingVideo, false)) return;
  Portun::Services::Utils::AllowAutoRotationToLandscapeOnly();
  Kiv::Debug::Log("Rewarded video paid ", amount);
  m_NumUnclaimedRewards++;
  callOnce(m_OnRewardedVideoAdCompleted);
}

void AdvertisingManager::OnShowFailed(int code, const std::string& description) {
  if (!std::exchange(m_IsAwaitingVideo, false)) return;
  Portun::Services::Utils::AllowAutoRotationToLandscapeOnly();
  Kiv::Debug::LogError("Rewarded video failed to show: ", code, " ", description);
  callOnce(m_OnRewardedVideoAdShowFailed);
}

// ---- the frame ----

void AdvertisingManager::Process() {
  if (m_ShowingFakeAdvert) ProcessFakeAdvert();
  const int today = int(GameClock::GetGameDay());
  if (std::exchange(m_AdvertGameDay, today) != today) m_NumAdvertsSeenToday = 0;
}

void AdvertisingManager::ProcessFakeAdvert() {
  InputManager::Instance().ConsumeInput();
  if (CameraController* camera = CameraController::GetInstance()) camera->SetMenusHasTouch();
  clearMenuEvent();

  m_FakeAdvertTimeLeft -= Clock::GetDelta();
  if (m_FakeAdvertTimeLeft > 0) return;
  m_ShowingFakeAdvert = false;
  m_NumUnclaimedRewards++;
}

void AdvertisingManager::OnGui() {
  if (!m_ShowingFakeAdvert) return;
  const Rect screen{0, 0, float(ImmediateGui::GetWidth()), float(ImmediateGui::GetHeight())};
  ImmediateGui::DrawFill(screen, {0, 0, 0, 1});
  ImmediateGui::DrawLabel(screen, "ADVERT\n" + std::to_string(int(std::ceil(m_FakeAdvertTimeLeft))),
                          std::trunc(screen.height * .1f), ImmediateGui::eMiddleCentre);
}

// ---- the offer wall ----

bool AdvertisingManager::IsOfferWallAvailable() const { return advertService().IsOfferWallReady(); }

void AdvertisingManager::ShowOfferWall() {
  if (IsOfferWallAvailable()) advertService().ShowOfferWall();
}

void AdvertisingManager::PollOfferWallRewards(bool force) {
  const int64_t now = GameClock::GetGameTime();
  if (force || now - m_lastOFferWallPollTime > kOfferWallPollSeconds) m_lastOFferWallPollTime = now;
}

// ---- saving ----

void AdvertisingManager::Serialize(Json& object) const {
  object.Set("AT", m_NumAdvertsSeenAllTime);
  object.Set("TD", m_NumAdvertsSeenToday);
  object.Set("GD", m_AdvertGameDay);
}

void AdvertisingManager::DeSerialize(const Json& token) {
  if (!token.IsObject()) return;
  m_NumAdvertsSeenAllTime = std::clamp(token["AT"].AsInt(), 0, kMaxAdverts);
  m_NumAdvertsSeenToday = std::clamp(token["TD"].AsInt(), 0, kMaxAdverts);
  m_AdvertGameDay = token["GD"].AsInt(-1);
}
