#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Ref.h"

class Building;
class CraftingData;
class EconomyLevelData;
class HarvestAction;
class QuestType;
class ResourceBundle;

// One thing that a player sets out to do.
struct Order {
  enum Kind { eClaim, eRepair, eBuild, eUpgrade, eHire, eHarvest, eCraft, eSearch, eClear, eSail, eDiscard };
  static constexpr const char* kNames[] = {"claim", "repair", "build", "upgrade", "hire",   "harvest",
                                           "craft", "search", "clear", "sail",    "discard"};
  std::string Describe() const;

  Kind kind;
  Ref<Building> building;  // null for one that is still to be built
  std::string id = "";     // of the wish, building, resource or recipe
  int amount = 0;          // villagers to send, or goods to discard
};

// Decides what a player does next. It goes through the goals by importance, sets aside the goods that each needs, and
// orders the work that yields what is missing. It reads the game's state and tables and changes nothing.
class BotPlanner {
 public:
  static std::vector<Order> Plan();  // all of which can be paid and staffed together
  static int GetSecondsUntilWorkIsDone();

 private:
  struct Source {
    Building* building;
    const HarvestAction* action;
  };

  BotPlanner();

  // ---- goals ----
  void PlanRepairs();
  void PlanTools();
  void PlanBuildings();
  void PlanBuilding(const EconomyLevelData& row);
  void PlanHiring();
  void PlanWishes();
  void PlanVoyage();
  void PlanSpareTime();
  void PlanDiscarding();

  // ---- goods ----
  bool Pursue(const ResourceBundle& cost);   // like Reserve, unless it is out of reach or the store is booked up
  bool Reserve(const ResourceBundle& cost);  // true when all is in stock; otherwise the rest is ordered
  bool Reserve(const std::string& resource, int amount);
  bool CanObtain(const std::string& resource) const;
  void Harvest(const Source& source, int amount);
  void Craft(const CraftingData& recipe, int amount);
  void Search(const std::string& resource, int amount);
  const CraftingData* ChooseRecipe(const std::string& product, int amount) const;

  bool IsIdle(const Building& building) const;
  bool Assign(Order order, int villagers);  // false when too few are free
  void Expect(const std::string& resource, int amount);

  std::vector<Order> m_orders;
  std::multimap<std::string, Source> m_sources;  // by resource
  std::map<std::string, int> m_stock, m_coming;  // as far as no goal has reserved them
  int m_villagers, m_coins, m_capacity;
  int m_space;         // in the store, once everything on its way has arrived
  int m_reserved = 0;  // goods that the goals have asked for
};
