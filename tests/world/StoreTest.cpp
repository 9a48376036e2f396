/*
 * Checks the piles that villagers leave beside the store until the player claims them. Each
 * resource has one pile, which remembers who brought what. Claiming moves as much as fits into the
 * economy and keeps the rest in the pile.
 */
#include "economy/Economy.h"
#include "villagers/VillagersFixture.h"
#include "world/Store.h"

namespace {

class StoreTest : public VillagersFixture {
 protected:
  void SetUp() override {
    LoadBuildings(SavedBuilding("Store", 24, 12));
    Step(3);
    ASSERT_GE(People().size(), 5u);
  }
  static Store& House() { return *Store::GetInstance(); }
  // The load has to be set first, because the store takes resource and amount from the person.
  Store::PendingPtr Bring(size_t person, const char* resource, int amount) {
    People()[person]->SetCarryingResource(resource, amount);
    return House().AddToPendingResource(People()[person]);
  }
};

TEST_F(StoreTest, EachPileGetsItsOwnPositionAroundTheStore) {
  const auto offsetOf = [this](const Store::PendingPtr& pile) { return pile->m_Position - House().GetPosition(); };
  const auto wood = Bring(0, "Wood", 1);
  EXPECT_EQ(offsetOf(wood), Vector3(2, 0, 0));
  EXPECT_EQ(offsetOf(Bring(1, "Stone", 1)), Vector3(-2, 0, 0));
  EXPECT_EQ(offsetOf(Bring(2, "Grass", 1)), Vector3(0, 0, 2));
  EXPECT_EQ(Bring(3, "Wood", 4), wood);
  EXPECT_EQ(wood->GetCount(), 5);
  House().ClaimPendingResources("Wood");
  // Two piles are left, so their number alone would point to the third position, where the grass
  // lies. The clay must get a free one.
  EXPECT_EQ(offsetOf(Bring(0, "Clay", 1)), Vector3(0, 0, -2)) << "the third position is taken";
}

TEST_F(StoreTest, LoadsThatDoNotFitStayInThePile) {
  Economy& economy = Economy::Instance();
  // Fills the store with wood until just 3 units are free.
  economy.SetResourceAmount(
      "Wood", economy.GetResourceAmount("Wood") + economy.GetStoreCapacity() - economy.GetStoreUsed() - 3);
  Bring(0, "Stone", 4);
  Bring(1, "Stone", 2);
  House().ClaimPendingResources("Stone");
  EXPECT_TRUE(economy.IsStoreFull());
  EXPECT_EQ(economy.GetResourceAmount("Stone"), 3);
  const auto* left = House().GetPendingResources().Find("Stone");
  ASSERT_TRUE(left);
  EXPECT_EQ((*left)->GetCount(), 3);
  // Of the loads of 4 and 2, the smaller went in whole and the larger gave 1, so one person still
  // has 3.
  EXPECT_EQ((*left)->m_People.size(), 1u);
}

TEST_F(StoreTest, SuccessivePileIconsAreApartAndWithinTheirRangeOfAngles) {
  for (int i = 0; i < 200; i++) {
    // Each new pile picks its angle with regard to the one created before it.
    const Store::PendingResources pile, next;
    EXPECT_LE(std::abs(pile.m_StorePosition), 150);
    EXPECT_GE(std::abs(next.m_StorePosition - pile.m_StorePosition), 5);
  }
}

}  // namespace
