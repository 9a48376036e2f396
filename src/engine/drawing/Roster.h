#pragma once
#include <algorithm>
#include <vector>

// All living components of a kind in the order of their creation, for the renderer that visits them every frame.
template <class T>
class Roster {
 public:
  static void Add(T& component) { s_all.push_back(&component); }
  static void Remove(T& component) { s_all.erase(std::remove(s_all.begin(), s_all.end(), &component), s_all.end()); }
  static const std::vector<T*>& All() { return s_all; }

 private:
  inline static std::vector<T*> s_all;
};
