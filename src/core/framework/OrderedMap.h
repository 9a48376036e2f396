#pragma once
#include <algorithm>
#include <concepts>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

// A map that keeps insertion order. Use it wherever players or save files can see the order: resources, table rows,
// statistics.
//
//   OrderedMap<int> stock;
//   stock["Wood"] += 5;
//   if (const int* amount = stock.Find("Wood")) ...
//   for (auto& [id, amount] : stock) ...
//
// Lookup takes constant time, and pointers to values stay valid until the value is removed. Do not add or remove
// entries inside a loop over the map; use RemoveIf.
template <class Value, class Key = std::string>
class OrderedMap {
  static constexpr bool kTextKey = std::same_as<Key, std::string>;
  struct Item : std::pair<const Key, Value> {
    template <class K, class... V>
    Item(size_t place, K&& key, V&&... value)
        : std::pair<const Key, Value>(std::piecewise_construct, std::forward_as_tuple(std::forward<K>(key)),
                                      std::forward_as_tuple(std::forward<V>(value)...)),
          position(place) {}
    size_t position;
  };
  using Items = std::vector<std::unique_ptr<Item>>;

 public:
  using Entry = std::pair<const Key, Value>;
  // The type of key parameters. Strings are looked up without a copy.
  using KeyView = std::conditional_t<kTextKey, std::string_view, const Key&>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) (*this)[entry.first] = entry.second;
  }
  OrderedMap(const OrderedMap& other) {
    for (const Entry& entry : other) Append(entry.first, entry.second);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    m_items.swap(other.m_items);
    m_index.swap(other.m_index);
  }

  size_t Size() const { return m_items.size(); }
  bool IsEmpty() const { return m_items.empty(); }

  // Null when there is no such key.
  Value* Find(KeyView key) {
    auto found = m_index.find(key);
    return found == m_index.end() ? nullptr : &found->second->second;
  }
  const Value* Find(KeyView key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Has(KeyView key) const { return Find(key) != nullptr; }
  // A copy of the value, or `otherwise`.
  Value Get(KeyView key, const Value& otherwise = {}) const {
    const Value* found = Find(key);
    return found ? *found : otherwise;
  }
  // The value. A new key is added at the end.
  Value& operator[](KeyView key) {
    Value* found = Find(key);
    return found ? *found : Append(key);
  }

  // Adds a new key at the end. Returns false and changes nothing when the key exists.
  template <class... Arguments>
  bool Add(KeyView key, Arguments&&... value) {
    if (Has(key)) return false;
    Append(key, std::forward<Arguments>(value)...);
    return true;
  }
  // The same at a position from 0 to Size().
  bool Insert(size_t position, KeyView key, Value value) {
    if (position > Size() || !Add(key, std::move(value))) return false;
    std::rotate(m_items.begin() + ptrdiff_t(position), m_items.end() - 1, m_items.end());
    Renumber(position);
    return true;
  }

  bool Remove(KeyView key) {
    auto found = m_index.find(key);
    if (found == m_index.end()) return false;
    RemoveAt(found->second->position);
    return true;
  }
  void RemoveAt(size_t position) {
    m_index.erase(m_items[position]->first);
    m_items.erase(m_items.begin() + ptrdiff_t(position));
    Renumber(position);
  }
  // `condition` is asked about each entry in order.
  template <class Condition>
  size_t RemoveIf(Condition condition) {
    size_t removed = std::erase_if(m_items, [&](const std::unique_ptr<Item>& item) {
      if (!condition(static_cast<Entry&>(*item))) return false;
      m_index.erase(item->first);
      return true;
    });
    if (removed) Renumber(0);
    return removed;
  }
  void Clear() {
    m_index.clear();
    m_items.clear();
  }

  // Access by position, 0 to Size() - 1. IndexOf returns -1 for an unknown key.
  Entry& At(size_t position) { return *m_items[position]; }
  const Entry& At(size_t position) const { return *m_items[position]; }
  ptrdiff_t IndexOf(KeyView key) const {
    auto found = m_index.find(key);
    return found == m_index.end() ? -1 : ptrdiff_t(found->second->position);
  }

  // Equal keys with equal values in the same order.
  bool operator==(const OrderedMap& other) const {
    if (Size() != other.Size()) return false;
    for (size_t i = 0; i < Size(); ++i)
      if (At(i) != other.At(i)) return false;
    return true;
  }

  template <class Base, class Result>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Entry;
    using difference_type = ptrdiff_t;
    using pointer = Result*;
    using reference = Result&;
    Iterator() = default;
    explicit Iterator(Base at) : m_at(at) {}
    Result& operator*() const { return **m_at; }
    Result* operator->() const { return m_at->get(); }
    Iterator& operator++() {
      ++m_at;
      return *this;
    }
    Iterator operator++(int) { return Iterator(m_at++); }
    bool operator==(const Iterator&) const = default;

   private:
    Base m_at{};
  };
  using iterator = Iterator<typename Items::const_iterator, Entry>;
  using const_iterator = Iterator<typename Items::const_iterator, const Entry>;
  iterator begin() { return iterator(m_items.begin()); }
  iterator end() { return iterator(m_items.end()); }
  const_iterator begin() const { return const_iterator(m_items.begin()); }
  const_iterator end() const { return const_iterator(m_items.end()); }

 private:
  template <class... Arguments>
  Value& Append(KeyView key, Arguments&&... value) {
    m_items.push_back(std::make_unique<Item>(m_items.size(), key, std::forward<Arguments>(value)...));
    Item& item = *m_items.back();
    m_index.emplace(item.first, &item);
    return item.second;
  }
  void Renumber(size_t from) {
    for (size_t i = from; i < m_items.size(); ++i) m_items[i]->position = i;
  }

  Items m_items;
  // String keys are views of the strings in m_items.
  std::unordered_map<std::conditional_t<kTextKey, std::string_view, Key>, Item*> m_index;
};
