#pragma once
#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/framework/OrderedMap.h"

namespace Kiv {

// A dictionary whose values are also reached by position.
template <class TKey, class TValue>
class IOrderedDictionary {
 public:
  virtual ~IOrderedDictionary() = default;
  virtual TValue& GetAt(size_t index) = 0;
  virtual void SetAt(size_t index, TValue value) = 0;
  virtual ptrdiff_t IndexOf(const TKey& key) const = 0;  // -1: absent
  virtual void Insert(size_t index, const TKey& key, TValue value) = 0;
  virtual void RemoveAt(size_t index) = 0;
};

// A checked OrderedMap: every invalid operation throws and changes nothing.
template <class TKey, class TValue>
class OrderedDictionary : public IOrderedDictionary<TKey, TValue> {
  static_assert(
      !std::is_same_v<TKey, int32_t>,
      "Integer-like type is not appropriate for keys in an ordered dictionary - accessing values by key or index "
      "would be confusing.");

 public:
  using Pair = std::pair<const TKey, TValue>;

  size_t Count() const { return m_entries.Size(); }
  std::vector<TKey> Keys() const {
    std::vector<TKey> keys;
    for (const Pair& entry : m_entries) keys.push_back(entry.first);
    return keys;
  }
  std::vector<TValue> Values() const {
    std::vector<TValue> values;
    for (const Pair& entry : m_entries) values.push_back(entry.second);
    return values;
  }

  TValue& GetAt(size_t index) override { return m_entries.At(Checked(index, Count())).second; }
  void SetAt(size_t index, TValue value) override { GetAt(index) = std::move(value); }
  ptrdiff_t IndexOf(const TKey& key) const override { return m_entries.IndexOf(key); }
  void Insert(size_t index, const TKey& key, TValue value) override {
    Checked(index, Count() + 1);
    if (!m_entries.Insert(index, key, std::move(value))) throw std::invalid_argument("duplicate key");
  }
  void RemoveAt(size_t index) override { m_entries.RemoveAt(Checked(index, Count())); }

  TValue& Get(const TKey& key) {
    TValue* value = TryGetValue(key);
    if (!value) throw std::out_of_range("key not found");
    return *value;
  }
  void Set(const TKey& key, TValue value) { m_entries[key] = std::move(value); }  // a new key comes last
  void Add(const TKey& key, TValue value) {
    if (!m_entries.Add(key, std::move(value))) throw std::invalid_argument("duplicate key");
  }
  TValue* TryGetValue(const TKey& key) { return m_entries.Find(key); }
  bool ContainsKey(const TKey& key) const { return m_entries.Has(key); }
  bool Contains(const Pair& pair) const {
    const TValue* value = m_entries.Find(pair.first);
    return value && *value == pair.second;
  }
  bool Remove(const TKey& key) { return m_entries.Remove(key); }
  bool Remove(const Pair& pair) { return Contains(pair) && Remove(pair.first); }
  void Clear() { m_entries.Clear(); }

  auto begin() { return m_entries.begin(); }
  auto end() { return m_entries.end(); }
  auto begin() const { return m_entries.begin(); }
  auto end() const { return m_entries.end(); }

 private:
  static size_t Checked(size_t index, size_t below) {
    if (index >= below) throw std::out_of_range("index");
    return index;
  }
  OrderedMap<TValue, TKey> m_entries;
};

}  // namespace Kiv
