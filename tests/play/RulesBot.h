#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "economy/ResourceBundle.h"
#include "world/Building.h"

class CraftingData;
class HarvestableBuilding;

// Plays the game as somebody would who looks in every few seconds, through the operations that the panels call: takes
// in what is ready, builds and upgrades what can be paid, and sends idle villagers to whatever the store has least of.
// Keeps its own books of what came in.
class RulesBot {
 public:
  struct Site {
    const char* id;
    float x, z;
  };
  explicit RulesBot(std::vector<Site> plans) : m_plans(std::move(plans)) {}

  void LookIn();
  void TakeIn();  // the first part of it

  struct Deeds {
    int built = 0, upgraded = 0, harvested = 0, crafted = 0, foraged = 0, fished = 0, voyages = 0;
  };
  const Deeds& GetDeeds() const { return m_deeds; }
  // What villagers have found, and what they have brought to the store, by resource.
  const std::map<std::string, int>& GetFound() const { return m_found; }
  const std::map<std::string, int>& GetBroughtHome() const { return m_broughtHome; }
  // What was too much or too little in the stock after it was taken in.
  int GetLost() const { return m_lost; }
  std::string Describe() const;  // all that happened, to compare two days

 private:
  void Build();
  void Upgrade(Building& building);
  void Employ(Building& building);
  bool SendHarvesters(HarvestableBuilding& building);
  static bool Pay(const ResourceBundle& cost);
  static int GetFreePeople();

  std::vector<Site> m_plans;
  Deeds m_deeds;
  std::map<std::string, int> m_found, m_broughtHome;
  int m_lost = 0;
  size_t m_turn = 0;
};
