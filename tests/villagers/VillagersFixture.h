#pragma once
#include <functional>
#include <gtest/gtest.h>
#include <string>

#include "core/shell/GameWorld.h"
#include "villagers/characters/AICharacter.h"

// The island with a few buildings on it, stepped by the test itself.
class VillagersFixture : public ::testing::Test {
 protected:
  VillagersFixture();
  ~VillagersFixture() override;

  // A building of a saved world. `more` members begin with a comma.
  static std::string Standing(const char* id, float x, float z, const char* more = "");
  void Settle(const std::string& buildings);
  // The player leaves, and comes back to what was saved.
  void Return(int secondsLater);
  void Step(int steps = 1);
  // Steps until it is so; false when that takes longer.
  bool StepUntil(const std::function<bool()>& condition, float seconds);

  GameWorld& World() const { return *GameWorld::GetInstance(); }
  const PeopleManager::People& People() const;
};
