#pragma once
#include <map>
#include <string>
#include <utility>

namespace screens {

// The pictures that screens may show: how large each one was drawn.
class Pictures {
 public:
  // Takes every SVG and PNG below a folder.
  void AddFolder(const std::string& path);
  // A picture without a size of its own, such as a rendered building.
  void Add(const std::string& name) { m_sizes[name] = {0, 0}; }
  // Width and height, or null for a name that no picture has.
  const std::pair<float, float>* Find(const std::string& name) const;

 private:
  std::map<std::string, std::pair<float, float>> m_sizes;
};

}  // namespace screens
