#include "economy/Economy.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "services/analytics/AnalyticsEvent.h"

namespace {

class AnalyticsEvents : public Player {
 protected:
  AnalyticsLog m_log;
};

TEST_F(AnalyticsEvents, CarryThePlayersStateOnceTheWorldIsLoaded) {
  EXPECT_EQ(m_log.Count("gameWorldLoaded"), 1);
  EXPECT_EQ(m_log.Read("gameWorldLoaded", "userLevel"), "");
  EXPECT_NE(m_log.Read("gameWorldLoaded", "populationCapacity"), "");

  ResourceBundle cost("Plank", 3);
  cost.SetResource("Rope", 2);
  cost.m_Coins = 9;
  Economy::Instance().SetPremium(42);
  AnalyticsEvent event("buildStarted");
  event.SetParameter("buildingName", "Tent");
  event.SetParameter("buildingName", "Hut");
  event.AddResources(cost);
  Analytics::Instance().RecordEvent(event);
  EXPECT_EQ(m_log.Read("buildStarted", "premiumCurrency"), "42");
  EXPECT_EQ(m_log.Read("buildStarted", "buildingName"), "Hut");
  EXPECT_EQ(m_log.Read("buildStarted", "resource2Name"), "Rope");
  EXPECT_EQ(event.GetParams().size(), 8u + 1 + 4);
}

}  // namespace
