#pragma once
#include <algorithm>
#include <deque>
#include <string_view>
#include <vector>

#include "Kiv/Menus/SceneBinder.h"

// The indicators of one kind, as many as the overlay's scene provides. `Record` derives from FloatingUI and has
// Bind(const SceneBinder&). Records never move, and only those in use are attached to the scene.
template <class Record>
class IndicatorPool {
 public:
  // Makes a record for each of the entities "Name0", "Name1" ... up to the first gap; the pattern is "Name#".
  void Gather(const SceneBinder& scene, std::string_view pattern) {
    while (SVGEntity* root = scene.Find(numbered(pattern, int(m_All.size())))) {
      Record& record = m_All.emplace_back();
      record.m_Root = root;
      record.Bind(SceneBinder(root));
      record.Hide();
      m_Free.push_back(&record);
    }
    m_Used.reserve(m_All.size());
  }

  // Null when all are in use.
  Record* Take() {
    if (m_Free.empty()) return nullptr;
    Record* record = m_Used.emplace_back(m_Free.front());
    m_Free.erase(m_Free.begin());
    record->Show();
    return record;
  }
  // The record in use whose field equals `key`, or else a free one.
  template <class Field, class Key>
  Record* FindOrTake(Field Record::* field, const Key& key) {
    const auto found = std::ranges::find_if(m_Used, [&](const Record* record) { return record->*field == key; });
    return found != m_Used.end() ? *found : Take();
  }

  // Calls `isFinished` for every record in use, from the last to the first, and releases those for which it is true.
  template <class Step>
  void ReleaseIf(const Step& isFinished) {
    for (size_t i = m_Used.size(); i-- > 0;)
      if (isFinished(*m_Used[i])) ReleaseAt(i);
  }
  void ReleaseFrom(size_t firstIndex) {
    while (m_Used.size() > firstIndex) ReleaseAt(m_Used.size() - 1);
  }

  const std::vector<Record*>& InUse() const { return m_Used; }  // in the order in which they were taken

 private:
  void ReleaseAt(size_t index) {
    m_Used[index]->Hide();
    m_Free.push_back(m_Used[index]);
    m_Used.erase(m_Used.begin() + std::ptrdiff_t(index));
  }

  std::deque<Record> m_All;
  std::vector<Record*> m_Free, m_Used;
};
