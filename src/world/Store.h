#pragma once
#include "core/framework/OrderedMap.h"
#include "world/Building.h"

// The store house. The villagers' loads wait in piles beside it until the player collects them.
class Store : public Building {
 public:
  // The loads of several villagers that are collected together: a pile beside the store, or one that is still on its
  // way.
  class PendingResources {
   public:
    PendingResources();
    int GetCount() const;

    People m_People;
    std::string m_Resource;
    Vector3 m_Position{0};                                // of the pile, or the centre of its carriers
    std::string m_ID;                                     // its key in the map that holds it
    float m_StorePosition = 0, m_StorePositionScale = 1;  // the angle and distance of its icon around the store

   private:
    static float s_LastStorePosition, s_Step;
  };
  using PendingPtr = std::shared_ptr<PendingResources>;

  static Store* GetInstance();  // the newest one, or null

  void OnStart() override;
  void OnRemove() override;
  void SetLevel(int level) override;
  bool Harvest() override;
  void DeSerialize(const Json& data) override;
  void ShowWhenSelected() override;

  PendingPtr AddToCarryingResource(const PersonPtr& person);
  void RemoveFromCarryingResource(const PersonPtr& person);
  void RemoveFromCarryingResource(const PendingPtr& pile, const PersonPtr& person);
  void ClaimCarryingResources(const std::string& id);
  PendingPtr AddToPendingResource(const PersonPtr& person);
  bool IsPending(const PersonPtr& person) const;  // the villager's load is in a pile beside the store
  Vector3 GetPendingResourceLocation(int offset, bool allowOverlap) const;
  void RemoveFromPendingResources(const PersonPtr& person);
  void ClaimPendingResources(const std::string& id);
  const OrderedMap<PendingPtr>& GetPendingResources() const { return m_PendingResources; }
  const OrderedMap<PendingPtr>& GetCarryingResources() const { return m_CarryingResources; }
  void SetStoreCapacity();

 private:
  void RemoveOutdatedNotice(const std::string& resource);

  static Ref<Store> s_Instance;
  OrderedMap<PendingPtr> m_PendingResources, m_CarryingResources;
};
