#pragma once
#include <map>
#include <string>
#include <utility>

namespace screens {

// The images that screens may show, with the size at which each one was drawn.
class ImageSizes {
 public:
  // Adds every SVG and PNG file below a folder.
  void AddFolder(const std::string& path);
  // Adds an image without a size of its own, such as the render of a building.
  void AddUnsized(const std::string& name) { m_sizes[name] = {0, 0}; }
  // Returns the width and height of an image, or null when there is no such image.
  const std::pair<float, float>* Find(const std::string& name) const;

 private:
  std::map<std::string, std::pair<float, float>> m_sizes;
};

}  // namespace screens
