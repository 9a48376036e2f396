#pragma once
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

// Case-insensitive hashing and comparison of names, eight bytes at a time.
namespace caseless {

constexpr size_t kLetters = sizeof(uint64_t);

// Returns eight lower-cased bytes from that offset; near the end the last eight, and all of a shorter name.
inline uint64_t lettersAt(std::string_view name, size_t at) {
  uint64_t letters = 0;
  if (name.size() >= kLetters)
    std::memcpy(&letters, name.data() + std::min(at, name.size() - kLetters), kLetters);
  else
    for (const char letter : name) letters = letters << 8 | uint8_t(letter);
  // The top bit of each byte is set for 'A' to 'Z'; shifted down by two it becomes the lower-case bit.
  constexpr uint64_t kEach = 0x0101010101010101, kTop = kEach * 0x80;
  const uint64_t low = letters & ~kTop, fromA = low + kEach * (0x80 - 'A'), pastZ = low + kEach * (0x7F - 'Z');
  return letters | (fromA & ~pastZ & ~letters & kTop) >> 2;
}

inline uint32_t hashOf(std::string_view name) {
  constexpr uint64_t kMix = 0x9E3779B97F4A7C15;
  uint64_t hash = name.size();
  for (size_t at = 0; at < name.size(); at += kLetters) hash = (hash ^ hash >> 32 ^ lettersAt(name, at)) * kMix;
  return uint32_t((hash ^ hash >> 32) * kMix >> 32);
}

inline bool isSame(std::string_view a, std::string_view b) {
  if (a.size() != b.size()) return false;
  for (size_t at = 0; at < a.size(); at += kLetters)
    if (lettersAt(a, at) != lettersAt(b, at)) return false;
  return true;
}

}  // namespace caseless

// A hash map with case-insensitive keys, for tables that are filled once and searched for every image of every scene.
template <class Value>
class CaselessMap {
 public:
  bool IsEmpty() const { return m_entries.empty(); }

  // Null when there is none.
  const Value* Find(std::string_view name) const {
    const uint32_t number = m_slots[SlotOf(name)].number;
    return number ? &m_entries[number - 1].value : nullptr;
  }
  // Inserts a default value when the key is missing. The reference is valid until the next insertion.
  Value& operator[](std::string_view name) {
    if (!Find(name)) Add(name);
    return m_entries[m_slots[SlotOf(name)].number - 1].value;
  }

 private:
  struct Entry {
    std::string name;
    Value value;
  };
  struct Slot {
    uint32_t hash = 0, number = 0;  // entries count from 1; 0 is a free slot
  };

  // The slot of a name, or the free one that it would take.
  size_t SlotOf(std::string_view name) const {
    const uint32_t hash = caseless::hashOf(name);
    const size_t mask = m_slots.size() - 1;
    for (size_t at = hash & mask;; at = (at + 1) & mask) {
      const Slot& slot = m_slots[at];
      if (!slot.number || (slot.hash == hash && caseless::isSame(m_entries[slot.number - 1].name, name))) return at;
    }
  }
  void Add(std::string_view name) {
    m_entries.push_back({std::string(name), {}});
    if (m_entries.size() * 2 <= m_slots.size()) return Place(m_entries.size());
    m_slots.assign(m_slots.size() * 2, {});
    for (size_t number = 1; number <= m_entries.size(); number++) Place(number);
  }
  void Place(size_t number) {
    const std::string& name = m_entries[number - 1].name;
    m_slots[SlotOf(name)] = {caseless::hashOf(name), uint32_t(number)};
  }

  std::vector<Entry> m_entries;
  std::vector<Slot> m_slots = std::vector<Slot>(16);  // a power of two, at least half of them free
};
