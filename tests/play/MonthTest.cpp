#include <algorithm>

#include "economy/Economy.h"
#include "economy/ProgressionTables.h"
#include "play/RulesBot.h"
#include "play/Village.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerDailyRewardsPopup.h"

namespace {

constexpr double kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

struct Habit {
  const char* name;
  int visits;                       // a day, spread over 15 hours
  double visitLength, orderLength;  // seconds
  friend void PrintTo(const Habit& habit, std::ostream* out) { *out << habit.name; }
};

// Whether the tables keep a player busy for a month. The game's own rules run, and only the clock moves between two
// orders.
class LongMonth : public Village, public testing::WithParamInterface<Habit> {
 protected:
  static constexpr int kDays = 30;

  void PayVisit(double begin) {
    const Habit& habit = GetParam();
    Clock::Advance(std::max(begin - GetTime(), 0.));
    while (GetTime() < begin + habit.visitLength) {
      // After half a minute without a frame, the villagers have arrived where they were going.
      constexpr double kShortestPause = 31;
      Pass(.1);
      TakeGift();
      const int orders = m_bot.PlayTurn();
      Clock::Advance(std::max(orders * habit.orderLength, kShortestPause));
      NoteLevel();
    }
  }
  void TakeGift() {
    if (!isPopupShown(Popup::DailyRewards)) return;
    postMenuEvent(MenuLayerDailyRewardsPopup::eClaim);
    Pass(.1);
  }
  void NoteLevel() {
    for (int level = int(m_reached.size()) + 1; level <= Economy::Instance().XpLevelTruncated(); level++)
      m_reached.push_back(GetTime());
  }
  double GetTime() const { return Clock::GetDate() - m_start; }

  RulesBot m_bot;
  std::vector<double> m_reached;  // when each level was reached
  double m_start = 0;
};

TEST_P(LongMonth, BringsANewLevelEveryFewDays) {
  constexpr int kQuickDays = 3, kMostLevelsADay = 4;
  constexpr double kLongestWait = 3 * kDay;
  ASSERT_TRUE(Start());
  const Economy& economy = Economy::Instance();
  m_start = Clock::GetDate();
  for (int day = 0; day < kDays; day++) {
    const int before = economy.XpLevelTruncated();
    for (int visit = 0; visit < GetParam().visits; visit++)
      PayVisit(day * kDay + visit * 15 * kHour / (GetParam().visits - 1));
    EXPECT_GE(economy.Premium(), 0);
    if (day >= kQuickDays) {
      EXPECT_LE(economy.XpLevelTruncated() - before, kMostLevelsADay) << "on day " << day + 1;
    }
  }
  EXPECT_LT(economy.XpLevelTruncated(), ExperienceDatabase::Instance().GetLevelCount()) << "nothing is left to reach";
  ASSERT_GE(m_reached.size(), 2u);
  EXPECT_LE(m_reached[1], 6 * kMinute);
  m_reached.push_back(kDays * kDay);
  for (size_t level = 2; level < m_reached.size(); level++)
    EXPECT_LE(m_reached[level] - m_reached[level - 1], kLongestWait) << "at level " << level;
}

INSTANTIATE_TEST_SUITE_P(, LongMonth,
                         testing::Values(Habit{"Casual", 5, 5 * kMinute, 5}, Habit{"Keen", 12, 10 * kMinute, 4}),
                         [](const auto& habit) { return std::string(habit.param.name); });

}  // namespace
