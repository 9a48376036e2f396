#pragma once
#include <functional>
#include <gtest/gtest.h>
#include <string>

#include "core/shell/GameWorld.h"
#include "villagers/AICharacter.h"

// The island with a few buildings on it, stepped by the test itself.
class Camp : public ::testing::Test {
 protected:
  Camp();
  ~Camp() override;

  // `buildings`: members of a saved world, such as {"DatabaseID":"Store","XPos":24,"ZPos":12}
  void Settle(const std::string& buildings);
  void Step(int steps = 1);
  // Steps until it is so; false when that takes longer.
  bool StepUntil(const std::function<bool()>& condition, float seconds);

  GameWorld& World() const { return *GameWorld::GetInstance(); }
  const PeopleManager::People& People() const;
};
