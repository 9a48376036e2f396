#include <algorithm>
#include <random>
#include <utility>
#include <vector>

#include "Kiv/SVG/scene/SVGImage.h"
#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "play/FakeServices.h"
#include "play/MenuPlayer.h"
#include "screens/wheel/MenuLayerCasino.h"

namespace {

using Wheel = MenuLayerCasino;

Economy& economy() { return Economy::Instance(); }
Wheel& wheel() { return *findLayer<Wheel>(); }

int amountOwned(const PotentialPrize& prize) {
  const int byType[] = {economy().GetResourceAmount(prize.ID),
                        economy().UnclaimedPeopleRewards(),
                        economy().Coins(),
                        economy().Premium(),
                        economy().Xp(),
                        economy().CasinoSpins()};
  return byType[prize.m_PrizeType];
}

class PrizeWheel : public MenuPlayer {
 protected:
  void SetUp() override {
    MenuPlayer::SetUp();
    LoadVillage("MidGame");
    economy().SetPremium(500);
    Open();
  }
  void Open() {
    TapBuilding("PrizeWheel");
    Pass(1);
    if (!isOnPage(Page::Casino)) PressContextButton("PlaySpinner");
    ASSERT_TRUE(WaitForPage(Page::Casino) && WaitFor(Wheel::eIdle));
  }
  bool WaitFor(Wheel::State state) {
    return WaitUntil([&] { return wheel().GetState() == state; }, 45);
  }
  // Returns how much of the prize the player will own once it is paid.
  int Spin() {
    if (economy().CasinoSpins() == 0) Press(Wheel::eBuy);
    Press(Wheel::eSpin);
    EXPECT_EQ(wheel().GetState(), Wheel::eSpinning);
    m_prize = wheel().GetWonPrize();
    return amountOwned(m_prize) + m_prize.Amount;
  }
  static std::string DescribePrize(const std::string& icon, const std::string& label) {
    return Screen::Read(label) + " " + static_cast<SVGImage*>(Screen::Find(icon))->GetTextureName();
  }
  static std::string DescribeWedgeUnderPointer() {
    const auto distance = [](int wedge) {
      return glm::length(Screen::Find(numbered("Prize_#", wedge))->GetWorldPosition() -
                         Screen::Find("Arrow")->GetWorldPosition());
    };
    const int nearest = std::ranges::min({0, 1, 2, 3, 4, 5, 6, 7}, {}, distance);
    return DescribePrize(numbered("Prize_#", nearest), numbered("PrizeLabel#", nearest));
  }

  PotentialPrize m_prize;
};

TEST_F(PrizeWheel, PaysAndAnnouncesTheWedgeUnderThePointer) {
  EXPECT_FALSE(Screen::FindButton(Wheel::eAdvert)) << "there is no advert network";
  Screenshot("wheel");
  for (int spin = 0; spin < 4; spin++) {
    const int owned = Spin();
    ASSERT_TRUE(WaitFor(Wheel::eRevealingPrize));
    Screenshot("wheel-stopped");
    const std::string underPointer = DescribeWedgeUnderPointer();
    ASSERT_TRUE(WaitFor(Wheel::eRemovingPrize));
    Screenshot("wheel-prize");
    EXPECT_EQ(DescribePrize("WonPrizeIcon", "WonPrizeLabel"), underPointer);
    EXPECT_EQ(amountOwned(m_prize), owned);
    Press("WonPrizeIcon");
    ASSERT_TRUE(WaitUntil([] { return wheel().GetState() == Wheel::eIdle; }, 3));
  }
  Press(Wheel::eExit);
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

// Faster flashes of this size can cause seizures.
TEST_F(PrizeWheel, TheHighlightMovesAtMostThreeTimesASecondAndEndsOnThePrize) {
  const auto isHighlighted = [](int wedge) {
    const Colour colour = Screen::Find(numbered("SpinnerWedge#", wedge))->GetColour();
    return colour.g > .9f && colour.b < .5f;
  };
  for (int spin = 0; spin < 2; spin++) {
    Spin();
    std::vector<double> moves;  // seconds
    int highlighted = -1;
    for (double time = 0; wheel().GetState() == Wheel::eSpinning; time += double(Clock::kStep)) {
      Step();
      for (int wedge = 0; wedge < kWheelWedges; wedge++)
        if (isHighlighted(wedge) && std::exchange(highlighted, wedge) != wedge) moves.push_back(time);
    }
    ASSERT_GT(moves.size(), 3u);
    for (size_t i = 3; i < moves.size(); i++) EXPECT_GT(moves[i] - moves[i - 3], 1);
    EXPECT_EQ(DescribePrize(numbered("Prize_#", highlighted), numbered("PrizeLabel#", highlighted)),
              DescribeWedgeUnderPointer());
    ASSERT_TRUE(WaitFor(Wheel::eRemovingPrize));
    Press("WonPrizeIcon");
    ASSERT_TRUE(WaitFor(Wheel::eIdle));
  }
}

TEST_F(PrizeWheel, ThePriceRisesToItsLimitAndFallsBackOnANewDay) {
  for (int price : {10, 15, 20, 25, 30, 30}) {
    economy().SetCasinoSpins(0);
    const int pearls = economy().Premium();
    EXPECT_EQ(Screen::Read("BuyCostLabel"), std::to_string(price));
    Press(Wheel::eBuy);
    Press(Wheel::eBuy);  // dimmed while the player has a spin
    EXPECT_EQ(pearls - economy().Premium(), price);
  }
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  Skip(24 * 3600);
  Settle();
  Open();
  EXPECT_EQ(Screen::Read("BuyCostLabel"), "10");
}

TEST_F(PrizeWheel, TellsWhenTheNextFreeSpinComes) {
  economy().SetCasinoSpins(0);
  constexpr int kTimeLeft = 3 * 3600 + 5 * 60 + 30;
  Skip(GameClock::GetTimeLeftCurrentGameDay() - kTimeLeft);
  EXPECT_EQ(Screen::Read("NextFreeSpin"), "Free spin in 3h 5m");
  Skip(kTimeLeft);
  EXPECT_FALSE(Screen::Shows("NextFreeSpin"));
  Press(Wheel::eSpin);
  EXPECT_EQ(wheel().GetState(), Wheel::eSpinning);
}

TEST_F(PrizeWheel, PressesDuringASpinDoNothingThenOrLater) {
  Spin();
  PressBack();
  Press(Wheel::eBuy);
  ASSERT_TRUE(WaitFor(Wheel::eRemovingPrize));
  const int pearls = economy().Premium();
  ASSERT_TRUE(WaitFor(Wheel::eIdle));
  Pass(1);
  EXPECT_TRUE(isOnPage(Page::Casino));
  EXPECT_EQ(economy().Premium(), pearls);
}

TEST_F(PrizeWheel, AnInterruptedSpinPaysExactlyOnce) {
  const std::pair<const char*, std::function<void()>> interruptions[] = {{"minimised",
                                                                          [&] {
                                                                            Scenes::Pause(true);
                                                                            Scenes::Pause(false);
                                                                            ASSERT_TRUE(WaitFor(Wheel::eIdle));
                                                                            PressBack();
                                                                          }},
                                                                         {"another page", [] { startPage(Page::HUD); }},
                                                                         {"closed", [&] { ASSERT_TRUE(Restart()); }},
                                                                         {"killed after an autosave", [&] {
                                                                            World().ForceSaveNow();
                                                                            Scenes::Clear();
                                                                            ASSERT_TRUE(StartWithLessons());
                                                                          }}};
  for (const auto& [name, interrupt] : interruptions) {
    SCOPED_TRACE(name);
    const int owned = Spin();
    interrupt();
    Settle();
    Open();
    EXPECT_EQ(amountOwned(m_prize), owned);
    EXPECT_TRUE(Screen::FindButton(Wheel::eSpin));
  }
}

class PrizeWheelWithAdverts : public PrizeWheel {
 protected:
  FakeServices m_services;
};

TEST_F(PrizeWheelWithAdverts, AnAdvertPaysOneSpinAndThenCoolsDown) {
  economy().SetCasinoSpins(0);
  m_services.adverts.answer = FakeAnswer::eSucceedTwice;
  Pass(.1);
  Screenshot("wheel-advert");
  Press(Wheel::eAdvert);
  Pass(1);
  EXPECT_EQ(economy().CasinoSpins(), 1);

  economy().SetCasinoSpins(0);
  Press(Wheel::eAdvert);
  Screenshot("wheel-cool-down");
  EXPECT_EQ(m_services.adverts.videosShown, 1);
  Skip(SettingsDatabase::Instance().GetIntSetting("CASINO_ADVERT_COOL_DOWN"));
  Press(Wheel::eAdvert);
  EXPECT_EQ(m_services.adverts.videosShown, 2);
}

using WheelRules = Player;

TEST_F(WheelRules, EveryWheelIsFullAndWithinTheLimits) {
  constexpr struct {
    bool isLowValue;
    int price, increment, won, spins;
    int highValueWedges;
    bool mustWinHighValue;
  } kCases[] = {{true, 30, 5, 0, 0, 0, false}, {false, 10, 5, 0, 1, 1, true},   {false, 20, 5, 1, 10, 3, true},
                {false, 30, 5, 0, 4, 3, true}, {false, 30, 5, 3, 10, 5, false}, {false, 30, 0, 1, 0, 1, false}};
  std::mt19937 engine(1);
  const RandomInteger random = [&](int first, int last) { return std::uniform_int_distribution(first, last)(engine); };
  for (const auto& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    SettingsDatabase::Instance().SetSetting("CASINO_SPIN_PRICE_INCREMENT", std::to_string(c.increment));
    WheelSituation situation{c.isLowValue, c.price, c.won, c.spins, 3000, {}};
    for (const char* id : {"Plank", "Rope", "Brick", "Nails", "Stone"}) situation.m_NeededResources[id] = 500;

    bool alwaysWonHighValue = true;
    for (int i = 0; i < 50; i++) {
      const auto prizes = buildWheelPrizes(situation, random);
      ASSERT_EQ(prizes.size(), 8u);
      EXPECT_EQ(std::ranges::count_if(prizes, &PotentialPrize::m_isHighValue), c.highValueWedges);
      for (const PotentialPrize& prize : prizes) {
        EXPECT_GT(prize.Amount, 0);
        EXPECT_TRUE(prize.m_PrizeType != PotentialPrize::eXP || prize.Amount == 800);
        if (prize.m_PrizeType != PotentialPrize::eResource) continue;
        EXPECT_LE(economy().GetPremiumCostForResource(prize.ID, prize.Amount), prize.m_isHighValue ? 40 : 12);
      }
      alwaysWonHighValue &= prizes[size_t(chooseWonPrize(prizes, situation, random))].m_isHighValue;
    }
    EXPECT_EQ(alwaysWonHighValue, c.mustWinHighValue);
  }
}

// Pearls are all that a player wins whose village needs nothing else.
TEST_F(WheelRules, TheWheelPaysBackLessThanItsPrice) {
  constexpr int kSpins = 4000;
  const auto setting = [](const char* key) { return SettingsDatabase::Instance().GetIntSetting(key); };
  std::mt19937 engine(1);
  const RandomInteger random = [&](int first, int last) { return std::uniform_int_distribution(first, last)(engine); };
  for (int price = setting("CASINO_SPIN_START_PRICE"); price <= setting("CASINO_MAX_SPIN_COST");
       price += setting("CASINO_SPIN_PRICE_INCREMENT")) {
    WheelSituation situation{false, price, 0, 0, 3000, {}};
    int pearls = 0;
    for (; situation.m_SpinsUsed < kSpins; situation.m_SpinsUsed++) {
      const auto prizes = buildWheelPrizes(situation, random);
      const PotentialPrize& won = prizes[size_t(chooseWonPrize(prizes, situation, random))];
      situation.m_HighValuePrizesWon += won.m_isHighValue;
      if (won.m_PrizeType == PotentialPrize::ePremium) pearls += won.Amount;
      if (won.m_PrizeType == PotentialPrize::eFreeSpin) pearls += price * won.Amount;
    }
    EXPECT_LT(pearls, kSpins * price) << "at " << price << " pearls a spin";
  }
}

TEST_F(WheelRules, AtTheLastLevelNoWedgeIsEmpty) {
  const int lastLevel = ExperienceDatabase::Instance().GetLevelCount();
  const int span = economy().GetXpForLevel(lastLevel + 1) - economy().GetXpForLevel(lastLevel);
  const RandomInteger alwaysFirst = [](int first, int) { return first; };
  for (const PotentialPrize& prize : buildWheelPrizes({false, 10, 0, 1, span, {}}, alwaysFirst))
    EXPECT_GT(prize.Amount, 0);
}

}  // namespace
