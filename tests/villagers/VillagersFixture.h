#pragma once
#include <functional>
#include <gtest/gtest.h>
#include <string>

#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "villagers/characters/AICharacter.h"

// The island with a few buildings on it, stepped by the test itself.
class VillagersFixture : public ::testing::Test {
 protected:
  VillagersFixture();
  ~VillagersFixture() override;

  // The JSON of a saved building. `more` holds further members and begins with a comma.
  static std::string SavedBuilding(const char* id, float x, float z, const char* more = "");
  void LoadBuildings(const std::string& buildings);
  bool WaitForWorld();  // until it is loaded
  // Saves the world, lets time pass and loads it again. `beforeLoading` may change values that the save must restore.
  void SaveAndReload(int secondsLater, const std::function<void()>& beforeLoading = [] {});
  void Step(int steps = 1);
  // Steps until the condition holds; false when that takes longer than `seconds`.
  bool StepUntil(const std::function<bool()>& condition, float seconds);

  GameWorld& World() const { return *GameWorld::GetInstance(); }
  const PeopleManager::People& People() const;
};
