/*
 * Keeps each unpaid reward in a record shared between the static list s_Owed and the handles of
 * the screens. Taking a reward clears its flag and removes it from the list, so the other copies
 * of the handle see that it is gone. Saving writes only the list, and loading replaces it.
 */
#include "economy/OwedReward.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "engine/files/Json.h"

OwedReward::OwedReward(ResourceBundle bundle, int xp, int wheelSpins)
    : m_Record(std::make_shared<Record>(Record{std::move(bundle), xp, wheelSpins})) {
  s_Owed.push_back(m_Record);
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
}

const ResourceBundle& OwedReward::GetBundle() const {
  static const ResourceBundle s_Nothing;
  return m_Record ? m_Record->m_Bundle : s_Nothing;
}

bool OwedReward::Take() {
  if (!IsOwed()) return false;
  m_Record->m_IsOwed = false;
  std::erase(s_Owed, m_Record);
  return true;
}

void OwedReward::Pay() {
  if (!Take()) return;
  const Record& record = *m_Record;
  Economy& economy = Economy::Instance();
  economy.AwardResources(record.m_Bundle, false);
  economy.SetCasinoSpins(toInt(double(economy.CasinoSpins()) + record.m_WheelSpins));
  economy.AwardXP(record.m_Xp);
}

void OwedReward::PayAll() {
  while (!s_Owed.empty()) OwedReward(s_Owed.front()).Pay();
}

void OwedReward::PayAbandoned() {
  // A use count of 1 means that only s_Owed still holds the record.
  const auto isAbandoned = [](const std::shared_ptr<Record>& record) { return record.use_count() == 1; };
  // Pay erases the record from s_Owed and so invalidates the iterator, which is why each round
  // searches from the start.
  for (auto next = s_Owed.end(); (next = std::ranges::find_if(s_Owed, isAbandoned)) != s_Owed.end();)
    OwedReward(*next).Pay();
}

void OwedReward::ForgetAll() {
  // Handles can outlive the list, and the cleared flag keeps them from paying later.
  for (const auto& record : s_Owed) record->m_IsOwed = false;
  s_Owed.clear();
}

Json OwedReward::SerializeAll() {
  Json records = Json::Array();
  for (const auto& record : s_Owed) {
    Json object = Json::Object();
    record->m_Bundle.Serialize(object);
    object.Set("XP", record->m_Xp);
    object.Set("Spins", record->m_WheelSpins);
    records.Add(std::move(object));
  }
  return records;
}

void OwedReward::DeSerializeAll(const Json& records) {
  ForgetAll();
  if (!records.IsArray()) return;
  for (const auto& [name, object] : records.Members()) {
    Record& record = *s_Owed.emplace_back(std::make_shared<Record>());
    record.m_Bundle.DeSerialize(object);
    record.m_Xp = object["XP"].AsInt();
    record.m_WheelSpins = object["Spins"].AsInt();
  }
}
