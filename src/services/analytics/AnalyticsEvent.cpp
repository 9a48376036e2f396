#include "services/analytics/AnalyticsEvent.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/ResourceBundle.h"

AnalyticsEvent::AnalyticsEvent(std::string_view eventId) : m_EventID(eventId) {
  constexpr size_t kUsualCount = 16;  // one event is built in every frame of a placement, so the list must not regrow
  m_Params.reserve(kUsualCount);
  AddPlayerState();
}

void AnalyticsEvent::AddPlayerState() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  if (world->IsFullyLoaded()) {
    const Economy& economy = Economy::Instance();
    m_Params.emplace_back("userXP", economy.Xp());
    m_Params.emplace_back("userLevel", economy.XpLevelTruncated());
    m_Params.emplace_back("storageCapacity", economy.GetStoreCapacity());
    m_Params.emplace_back("storageUsed", economy.GetStoreUsed());
    m_Params.emplace_back("grindCurrency", economy.Coins());
    m_Params.emplace_back("premiumCurrency", economy.Premium());
  }
  const PeopleManager& people = world->GetPeopleManager();
  m_Params.emplace_back("populationCapacity", people.GetPopulationCount());
  m_Params.emplace_back("populationAvailable", people.GetAvailablePeopleCount());
}

void AnalyticsEvent::SetParameter(std::string_view key, Value value) {
  const auto existing = std::ranges::find(m_Params, key, &Parameters::value_type::first);
  if (existing == m_Params.end())
    m_Params.emplace_back(key, std::move(value));
  else
    existing->second = std::move(value);
}

void AnalyticsEvent::AddResources(const ResourceBundle& bundle) {
  int number = 1;
  for (const auto& [id, amount] : bundle.m_Resources) {
    const std::string prefix = "resource" + std::to_string(number++);
    SetParameter(prefix + "Name", id);
    SetParameter(prefix + "Amount", amount);
  }
}

const AnalyticsEvent::Value* AnalyticsEvent::FindParameter(std::string_view key) const {
  const auto found = std::ranges::find(m_Params, key, &Parameters::value_type::first);
  return found == m_Params.end() ? nullptr : &found->second;
}
