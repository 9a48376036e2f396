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

// Plays by calling the same operations as the panels, without touches. In each turn it collects what is ready, builds
// and upgrades what it can afford, and assigns idle villagers to the resources that the store has least of. It counts
// all yields itself, so that tests can compare them with the game's numbers.
class RulesBot {
 public:
  struct Site {
    const char* id;
    float x, z;
  };
  explicit RulesBot(std::vector<Site> plans) : m_plans(std::move(plans)) {}

  void PlayTurn();
  void ClaimDeliveries();  // the first part of a turn

  struct Counts {
    int built = 0, upgraded = 0, harvested = 0, crafted = 0, foraged = 0, fished = 0, voyages = 0;
  };
  const Counts& GetCounts() const { return m_counts; }
  // Amounts by resource: what villagers have found while scavenging, and what they have delivered to the store.
  const std::map<std::string, int>& GetFound() const { return m_found; }
  const std::map<std::string, int>& GetDelivered() const { return m_delivered; }
  // The sum of differences between claimed deliveries and the growth of the stock. Anything but 0 is a fault.
  int GetLost() const { return m_lost; }
  std::string Describe() const;  // the complete result, for comparing two runs

 private:
  void Build();
  void Upgrade(Building& building);
  void Employ(Building& building);
  bool SendHarvesters(HarvestableBuilding& building);
  static bool Pay(const ResourceBundle& cost);
  static int GetFreePeople();

  std::vector<Site> m_plans;
  Counts m_counts;
  std::map<std::string, int> m_found, m_delivered;
  int m_lost = 0;
  size_t m_turn = 0;
};
