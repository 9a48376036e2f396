#pragma once
#include <array>

#include "play/BotPlanner.h"
#include "play/TutorialBot.h"

class MenuLayer;

// A newcomer who plays on after the lessons, in short visits: collects what is ready, then carries out the BotPlanner's
// orders. Every order is given by touch, in as few frames as the interface allows, and none costs pearls.
//
// VillageBot.cpp implements visits, touches and the camera, and VillageBotOrders.cpp the orders.
class VillageBot : public TutorialBot {
 public:
  // False when popups, pages or lessons never give the island back.
  bool PayVisit();

  int CountOrders(Order::Kind kind) const { return m_done[kind]; }
  int CountOrders() const;
  int CountFailedOrders() const { return m_failed; }
  int CountSpins() const { return m_spins; }

 private:
  using Condition = std::function<bool()>;

  // ---- a visit ----
  bool ReturnToIsland();
  bool UsePage() override;
  void ZoomOut();
  void Deselect();
  void CollectAll();

  // ---- orders; each returns false when it did not come about ----
  bool CarryOut(const Order& order);
  bool Claim(const std::string& wishId);
  bool Repair(const Ref<Building>& building);
  bool Build(const std::string& buildingId);
  bool Upgrade(const Ref<Building>& building);
  bool Hire(const Ref<Building>& shelter);
  bool SendCrew(const Ref<Building>& building, const std::string& option, int choice);
  bool Craft(const Ref<Building>& workshop, const std::string& recipeId);
  bool StartJob(const Ref<Building>& building, const std::string& option);
  bool Spin();
  bool Discard(const Ref<Building>& store, const std::string& resource, int amount);

  // ---- steps of an order ----
  bool Select(const Ref<Building>& building);
  // Selects the building and, unless that does it already, taps this option of its context menu.
  bool Choose(const Ref<Building>& building, const std::string& option, const Condition& isDone);
  bool OpenPage(const Ref<Building>& building, const char* page, const std::string& option = "");
  std::string ShowCard(const std::string& buildingId);  // its name on the screen, or ""
  bool ScrollTo(MenuLayer& layer, const char* listName, int index, const Condition& isInSight);
  void BringIntoView(Vector3 position, float margin);  // to within that share of the screen from its middle

  // ---- touches ----
  bool WaitFor(const Condition& condition, int frames);
  std::optional<Vector2> WaitUntilStill(const Target& target);
  bool TapUntil(const Target& target, const Condition& isDone);
  bool PressUntil(int code, const Condition& isDone);
  void QuickTap(Vector2 position);
  void Swipe(Vector2 from, Vector2 to);

  std::array<int, std::size(Order::kNames)> m_done{};
  int m_failed = 0, m_spins = 0;
};
