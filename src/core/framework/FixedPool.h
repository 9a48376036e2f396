#pragma once
#include <array>
#include <bitset>
#include <cstddef>

// A fixed number of records that are handed out and given back. They never move and are never reset, so each can stay
// bound to its own scene entities.
template <class T, size_t N>
class FixedPool {
 public:
  // The first free record; null when all are in use.
  T* Allocate() {
    for (size_t i = 0; i < N; i++)
      if (!m_InUse[i]) {
        m_InUse[i] = true;
        return &m_Items[i];
      }
    return nullptr;
  }
  void Release(const T& item) { m_InUse[IndexOf(item)] = false; }
  void ReleaseAll() { m_InUse.reset(); }

  bool IsInUse(const T& item) const { return m_InUse[IndexOf(item)]; }
  size_t CountInUse() const { return m_InUse.count(); }
  // `visit` may release the record that it is given.
  template <class Visit>
  void ForEachInUse(const Visit& visit) {
    for (size_t i = 0; i < N; i++)
      if (m_InUse[i]) visit(m_Items[i]);
  }
  // The first record in use for which `matches` holds, or null.
  template <class Predicate>
  T* FindInUse(const Predicate& matches) {
    for (size_t i = 0; i < N; i++)
      if (m_InUse[i] && matches(m_Items[i])) return &m_Items[i];
    return nullptr;
  }

  std::array<T, N>& All() { return m_Items; }  // in use or not

 private:
  size_t IndexOf(const T& item) const { return size_t(&item - m_Items.data()); }

  std::array<T, N> m_Items{};
  std::bitset<N> m_InUse;
};
