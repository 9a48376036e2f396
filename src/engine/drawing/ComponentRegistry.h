#pragma once
#include <algorithm>
#include <vector>

// A registry of all live components of one type, in creation order, for the renderer to iterate every frame.
template <class T>
class ComponentRegistry {
 public:
  static void Add(T& component) { s_all.push_back(&component); }
  static void Remove(T& component) { s_all.erase(std::remove(s_all.begin(), s_all.end(), &component), s_all.end()); }
  static const std::vector<T*>& All() { return s_all; }

 private:
  inline static std::vector<T*> s_all;
};
