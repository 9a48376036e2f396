#include "screens/wheel/MenuLayerCasino.h"

#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/NeededResources.h"
#include "engine/base/Random.h"
#include "hud/widgets/Sequences.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/audio/AudioManager.h"

namespace {

struct PrizeLook {
  const char *icon, *nameTag;
};
// By prize type; resources have their own icons and names.
constexpr PrizeLook kPrizeLooks[] = {{nullptr, nullptr},
                                     {"SVG/PNG/ResourceIcon_People.png", "Person"},
                                     {"SVG/PNG/ResourceIcon_Coins.png", "Coins"},
                                     {"SVG/PNG/ResourceIcon_Premium.png", "Premium"},
                                     {"SVG/PNG/ResourceIcon_XP.png", "XPSymbol"},
                                     {"SVG/PNG/CasinoIcon.png", "FreeSpin"}};

int randomInteger(int first, int last) { return Random::Range(first, last + 1); }

void showPrize(const PotentialPrize& prize, SVGImage& icon, SVGText& amount) {
  amount.SetNumber(prize.Amount, SVGTextNumberFormat_Separated);
  if (prize.m_PrizeType == PotentialPrize::eResource)
    Economy::Instance().SetResourceIcon(icon, prize.ID);
  else
    icon.SetTexture(kPrizeLooks[prize.m_PrizeType].icon);
}

OwedReward owe(const PotentialPrize& prize) {
  const auto amountOf = [&](PotentialPrize::PrizeType type) { return prize.m_PrizeType == type ? prize.Amount : 0; };
  ResourceBundle bundle;
  if (prize.m_PrizeType == PotentialPrize::eResource) bundle.SetResource(prize.ID, prize.Amount);
  bundle.m_People = amountOf(PotentialPrize::ePeople);
  bundle.m_Coins = amountOf(PotentialPrize::eCoins);
  bundle.m_Premium = amountOf(PotentialPrize::ePremium);
  return OwedReward(std::move(bundle), amountOf(PotentialPrize::eXP), amountOf(PotentialPrize::eFreeSpin));
}

WheelSituation currentSituation() {
  const Economy& economy = Economy::Instance();
  return {.m_IsLowValueMode = economy.CasinoIsLowValueMode(),
          .m_SpinPrice = economy.CasinoSpinPremiumPrice(),
          .m_HighValuePrizesWon = economy.TotalCasinoHighValuePrizesWon(),
          .m_SpinsUsed = economy.TotalCasinoSpinsUsed(),
          .m_LevelXpSpan = economy.XpForNextLevel() - economy.XpForPreviousLevel(),
          .m_NeededResources = findNeededResources()};
}

// Seconds until an advert may pay for a spin again; negative once it may.
int64_t advertCoolDownLeft() {
  return wheelSetting("CASINO_ADVERT_COOL_DOWN") -
         GameClock::GetSecondsSince(Economy::Instance().GameTimeLastCasinoSpinAdvert());
}

void collectAdvertReward() {
  AdvertisingManager& adverts = AdvertisingManager::Instance();
  if (adverts.GetNumUnclaimedRewards() < 1) return;
  adverts.ResetUnclaimedRewards();
  Economy& economy = Economy::Instance();
  economy.SetCasinoSpins(economy.CasinoSpins() + 1);
  economy.SetGameTimeLastCasinoSpinAdvert(GameClock::GetGameTime());
  GameWorld::GetInstance()->RequestAutoSave();
}

Colour wedgeColour(bool isHighValue, bool isSelected) {
  const auto rgb = [](float r, float g, float b) { return Colour{r / 255, g / 255, b / 255, 1}; };
  if (isHighValue) return isSelected ? rgb(255, 238, 46) : rgb(255, 208, 46);
  return isSelected ? rgb(144, 244, 26) : rgb(255, 255, 255);
}

}  // namespace

bool MenuLayerCasino::Instance() {
  const bool isInstanced = MenuLayerQXMenu::Instance();
  Bind(m_Popup_Null, "Popup_Null");
  Bind(m_Spinner_Null, "Spinner_Null");
  Bind(m_Arrow, "Arrow");
  Bind(m_WonPrizeImage, "WonPrizeIcon");
  Bind(m_WonPrizeLabel, "WonPrizeLabel");
  Bind(m_WonPrizeName, "WonPrizeName");
  Bind(m_SpinButton, "SpinButton");
  Bind(m_AdvertButton, "AdvertButton");
  Bind(m_BuySpinButton, "BuySpinButton");
  Bind(m_Exit_Null, "Exit_Null");
  Bind(m_BuyCostLabel, "BuyCostLabel");
  Bind(m_AdvertLabel, "AdvertLabel");
  Bind(m_NextFreeSpin, "NextFreeSpin");
  // The scene numbers the wedges clockwise, so they pass the pointer in the opposite order.
  for (size_t i = 0; i < kWheelWedges; i++) {
    const int number = kWheelWedges - 1 - int(i);
    Bind(m_PrizeImages[i], numbered("Prize_#", number));
    Bind(m_PrizeLabels[i], numbered("PrizeLabel#", number));
    Bind(m_Wedges[i], numbered("SpinnerWedge#", number));
  }

  m_Popup_Null->SetOpacity(0);
  for (const char* text : {"PlaySpinner", "BuyLabel", "NextFreeSpin", "WonPrizeName"})
    Scene().Get<SVGText>(text).SetTextBoxType(SVGTextBox_Fit);
  m_AdvertLabel->SetAutoFontSize({510, 120}, 10, 61);
  m_ParticleSystem = &Scene().Get("Particles_NULL").Create<SVGParticleSystem>();
  m_ParticleSystem->LoadSystem("2DVFX/LevelUpExplosion");
  return isInstanced;
}

void MenuLayerCasino::EnterPage() {
  MenuLayerQXMenu::EnterPage();
  Economy& economy = Economy::Instance();
  if (const int today = int(GameClock::GetGameDay()); today != economy.GameDayLastCasinoSpin()) {
    economy.SetCasinoSpinPremiumPrice(wheelSetting("CASINO_SPIN_START_PRICE"));
    economy.SetGameDayLastCasinoSpin(today);
  }
  ShowSpinPrice();
  ArrangeButtons();
  if (m_State == eIdle) BringInWheel();
  const int wedge = randomInteger(-7, 0);
  m_Motion.m_CurrentSegment = float(wedge - 2 * randomInteger(10, 14));
}

// A level-up can take the player away in any state. The next visit starts with a wheel at rest.
bool MenuLayerCasino::ExitPage(eMenuAction action) {
  m_OwedPrize.Pay();
  GetPlayer(eFlow).Stop();
  GetPlayer(eGlow).StopLooping();
  m_Popup_Null->SetOpacity(0);
  m_ParticleSystem->ClearAllParticles();
  m_State = m_State == eBringingInWheel || m_State == eIdle ? eIdle : eInitPrizes;
  return MenuLayerQXMenu::ExitPage(action);
}

void MenuLayerCasino::Process() {
  MenuLayerQXMenu::Process();
  if (!HasFocus()) return;
  UpdateButtons();
  collectAdvertReward();
  if (GetAnimState() == eAnim_Idle) ProcessState();
  // A press that was not acted on at once must not take effect seconds later.
  if (const int code = peekMenuEvent(); code >= eExit && code <= eBuy) clearMenuEvent();
}

// ---- the buttons ----

bool MenuLayerCasino::CanSpin() const { return m_State == eIdle && Economy::Instance().CasinoSpins() > 0; }

bool MenuLayerCasino::CanBuySpin() const {
  const Economy& economy = Economy::Instance();
  return m_State == eIdle && economy.CasinoSpins() <= 0 && economy.Premium() >= economy.CasinoSpinPremiumPrice();
}

bool MenuLayerCasino::IsAdvertOffered() const {
  return m_State == eIdle && Economy::Instance().CasinoSpins() <= 0 &&
         AdvertisingManager::Instance().AreRewardedAdvertsAvailable() && advertCoolDownLeft() < 0;
}

// Without an advert network the two other buttons close the gap.
void MenuLayerCasino::ArrangeButtons() {
  const bool hasAdverts = AdvertisingManager::IsNetworkPresent();
  const float middle = m_AdvertButton->GetPosition().y, spread = hasAdverts ? 218 : 136;  // scene units
  m_AdvertButton->SetVisible(hasAdverts);
  m_SpinButton->SetPositionY(middle - spread);
  m_BuySpinButton->SetPositionY(middle + spread);
}

void MenuLayerCasino::UpdateButtons() {
  constexpr float kDimmed = .4f;
  if (const int64_t seconds = advertCoolDownLeft(); seconds >= 0)
    m_AdvertLabel->SetNumber(int(seconds), SVGTextNumberFormat_hHH_mMM_sSS);
  else
    m_AdvertLabel->SetTextTag("WatchAdvertForSpin");
  ShowNextFreeSpin();
  m_Exit_Null->SetVisible(m_State == eIdle);
  m_SpinButton->SetOpacity(CanSpin() ? 1 : kDimmed);
  m_AdvertButton->SetOpacity(IsAdvertOffered() ? 1 : kDimmed);
  m_BuySpinButton->SetOpacity(CanBuySpin() ? 1 : kDimmed);

  SVGSubAnimationPlayer& prompt = GetPlayer(eSpinPrompt);
  if (prompt.Finished() && CanSpin())
    playLooping(prompt, "spin_prompt");
  else if (!prompt.Finished() && !CanSpin())
    prompt.StopLooping();
}

// The building gives one at midnight to a player who has none left.
void MenuLayerCasino::ShowNextFreeSpin() {
  m_NextFreeSpin->SetVisible(Economy::Instance().CasinoSpins() <= 0);
  const std::string time =
      SVGText::FormatNumber(GameClock::GetTimeLeftCurrentGameDay(), SVGTextNumberFormat_dD_hH_mM_sS_Longest2);
  m_NextFreeSpin->SetText(phraseWith("FreeSpinIn", {time}));
}

void MenuLayerCasino::ShowSpinPrice() {
  m_BuyCostLabel->SetText(std::to_string(Economy::Instance().CasinoSpinPremiumPrice()));
}

bool MenuLayerCasino::OnMenuEvent(int code) {
  if (code == eExit) returnToIsland();
  if (code == eSpin && CanSpin()) Spin();
  if (code == eAdvert && IsAdvertOffered()) AdvertisingManager::Instance().AttemptToShowAdvert(true);
  if (code == eBuy && CanBuySpin()) BuySpin();
  return code >= eExit && code <= eBuy;
}

void MenuLayerCasino::BuySpin() {
  Economy& economy = Economy::Instance();
  const int price = economy.CasinoSpinPremiumPrice();
  economy.SetPremium(economy.Premium() - price);
  economy.SetCasinoSpins(economy.CasinoSpins() + 1);
  economy.SetCasinoSpinPremiumPrice(
      std::min(price + wheelSetting("CASINO_SPIN_PRICE_INCREMENT"), wheelSetting("CASINO_MAX_SPIN_COST")));
  ShowSpinPrice();
  GameWorld::GetInstance()->RequestAutoSave();
}

// The spin, its prize and the counters change together, so that every save holds all of them or none.
void MenuLayerCasino::Spin() {
  Economy& economy = Economy::Instance();
  economy.SetCasinoSpins(economy.CasinoSpins() - 1);
  m_OwedPrize = owe(m_WonPrize);
  if (m_WonPrize.m_isHighValue) economy.SetTotalCasinoHighValuePrizesWon(economy.TotalCasinoHighValuePrizesWon() + 1);
  economy.SetTotalCasinoSpinsUsed(economy.TotalCasinoSpinsUsed() + 1);
  economy.SetCasinoIsLowValueMode(false);

  m_State = eSpinning;
  playLooping(GetPlayer(eGlow), "SpinGlow_Idle");
}

// ---- the states ----

void MenuLayerCasino::ProcessState() {
  switch (m_State) {
    case eInitPrizes:
      PopulatePrizes();
      return BringInWheel();
    case eBringingInWheel:
      if (GetPlayer(eFlow).Finished()) m_State = eIdle;
      return;
    case eIdle:
      return HandleMenuEvent();
    case eSpinning:
      return ProcessSpinning();
    case eRevealingPrize:
      return ProcessRevealingPrize();
    case eRemovingPrize:
      return ProcessRemovingPrize();
  }
}

void MenuLayerCasino::PopulatePrizes() {
  const WheelSituation situation = currentSituation();
  m_Prizes = buildWheelPrizes(situation, randomInteger);
  for (size_t i = 0; i < kWheelWedges; i++) showPrize(m_Prizes[i], *m_PrizeImages[i], *m_PrizeLabels[i]);

  const int won = chooseWonPrize(m_Prizes, situation, randomInteger);
  m_Motion = {.m_CurrentSegment = m_Motion.m_CurrentSegment - float(3 * randomInteger(10, 14)),
              .m_WonSegment = float(won)};
  m_WonPrize = m_Prizes[size_t(won)];
  showPrize(m_WonPrize, *m_WonPrizeImage, *m_WonPrizeLabel);
  const char* nameTag = kPrizeLooks[m_WonPrize.m_PrizeType].nameTag;
  m_WonPrizeName->SetTextTag(nameTag ? nameTag : m_WonPrize.ID);
}

void MenuLayerCasino::BringInWheel() {
  playOnce(GetPlayer(eFlow), "Wheel_In");
  m_State = eBringingInWheel;
}

void MenuLayerCasino::ProcessSpinning() {
  if (!m_Motion.Advance(g_PollRate)) return;
  m_State = eRevealingPrize;
  m_Timer = 1;
  AudioManager::Instance().PlaySFX("SFX_ButtonTouchDown");
  GetPlayer(eGlow).StopLooping();
}

void MenuLayerCasino::ProcessRevealingPrize() {
  SVGSubAnimationPlayer& flow = GetPlayer(eFlow);
  if (m_Timer > 0) {
    m_Timer -= g_PollRate;
    if (m_Timer > 0) return;
    playOnce(flow, "Wheel_Out");
    queueOnce(flow, "Prize_In");
    AudioManager::Instance().PlaySFX("SFX_LevelUpFanfare");
    m_ParticleSystem->Trigger();
  }
  if (!flow.Finished()) return;
  m_OwedPrize.Pay();
  m_Timer = 15;
  queueLooping(flow, "Prize_Idle");
  m_State = eRemovingPrize;
}

void MenuLayerCasino::ProcessRemovingPrize() {
  SVGSubAnimationPlayer& flow = GetPlayer(eFlow);
  if (m_Timer > 0) {
    const bool isDismissed = MenuControllers::GetTouchData(0).touchThisFrame || peekMenuEvent() == eExit;
    m_Timer = isDismissed ? 0 : m_Timer - g_PollRate;
    if (m_Timer > 0) return;
    flow.StopLooping();
    queueOnce(flow, "Prize_Out");
  }
  if (flow.Finished()) m_State = eInitPrizes;
}

// ---- the wheel on the screen ----

bool MenuLayerCasino::Animate() {
  const bool result = MenuLayerQXMenu::Animate();
  if (!m_Prizes.empty()) m_Spinner_Null->SetRotation(glm::radians(m_Motion.GetWheelDegrees()));
  ColourWedges();
  TurnPointer();
  return result;
}

void MenuLayerCasino::ColourWedges() {
  // At full speed the highlight would jump ten times a second. Such flashes can cause seizures.
  const bool isHighlighting = m_State >= eSpinning && !m_Motion.IsFast();
  const int selected = isHighlighting ? m_Motion.GetPointerWedge() : -1;
  for (size_t i = 0; i < m_Prizes.size(); i++)
    m_Wedges[i]->SetColour(wedgeColour(m_Prizes[i].m_isHighValue, int(i) == selected));
}

// The pointer ticks each time it slips off a peg.
void MenuLayerCasino::TurnPointer() {
  constexpr float kRestDegrees = 90, kDeflectedDegrees = 60;
  const std::optional<float> deflection = m_Motion.GetPointerDeflection();
  m_Arrow->SetRotation(glm::radians(glm::mix(kRestDegrees, kDeflectedDegrees, deflection.value_or(0))));
  if (!m_ArrowSnapped && !deflection) AudioManager::Instance().PlaySFX("SFX_ButtonTouchDown");
  m_ArrowSnapped = !deflection;
}
