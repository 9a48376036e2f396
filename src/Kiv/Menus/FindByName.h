#pragma once
#include <memory>
#include <string_view>
#include <vector>

// Returns the first item with that name, or null.
template <class Named>
Named* findByName(const std::vector<std::unique_ptr<Named>>& all, std::string_view name) {
  for (auto& one : all)
    if (one->GetName() == name) return one.get();
  return nullptr;
}
