#pragma once
#include <array>
#include <map>
#include <string>

#include "play/BotPlanner.h"

class Building;

// Plays by calling the same operations as the panels, without touches. In each turn it collects what is ready and
// carries out the BotPlanner's orders. It counts all yields itself, so that tests can compare them with the game's
// numbers.
class RulesBot {
 public:
  int PlayTurn();                     // returns the number of taps and orders that a player would have needed
  int ClaimDeliveries();              // the first part of a turn
  bool CarryOut(const Order& order);  // false when the game refuses it

  int CountOrders(Order::Kind kind) const { return m_done[kind]; }
  // Amounts by resource: what villagers have found while scavenging, and what they have delivered to the store.
  const std::map<std::string, int>& GetFound() const { return m_found; }
  const std::map<std::string, int>& GetDelivered() const { return m_delivered; }
  // The sum of differences between claimed deliveries and the growth of the stock. Anything but 0 is a fault.
  int GetLost() const { return m_lost; }
  std::string Describe() const;  // the complete result, for comparing two runs

 private:
  int CollectFromBuildings();
  bool Build(const std::string& buildingId);
  bool Harvest(Building& building, const std::string& resource, int villagers);
  bool Craft(Building& building, const std::string& recipeId);
  bool Search(Building& building);

  std::array<int, std::size(Order::kNames)> m_done{};
  std::map<std::string, int> m_found, m_delivered;
  int m_lost = 0;
};
