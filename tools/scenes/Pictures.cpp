/*
 * Measures SVG files by searching their first 400 characters for the width and height attributes,
 * and keeps the sizes by file stem.
 */
#include "Pictures.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace screens {

void Pictures::AddFolder(const std::string& path) {
  for (auto& file : std::filesystem::recursive_directory_iterator(path)) {
    if (file.path().extension() != ".svg") continue;
    std::ifstream in(file.path());
    std::string head(400, ' ');
    in.read(head.data(), 400);
    auto measure = [&](const std::string& name) {
      // The blank before the name excludes attributes such as "stroke-width". An attribute that is
      // not found measures 0.
      auto at = head.find(" " + name + "=\"");
      return at == head.npos ? 0.f : std::strtof(head.c_str() + head.find('"', at) + 1, nullptr);
    };
    m_sizes[file.path().stem()] = {measure("width"), measure("height")};
  }
}

const std::pair<float, float>* Pictures::Find(const std::string& name) const {
  auto entry = m_sizes.find(name);
  return entry == m_sizes.end() ? nullptr : &entry->second;
}

}  // namespace screens
