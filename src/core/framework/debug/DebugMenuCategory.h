#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/debug/DebugMenu.h"

namespace Kiv {

// One column of the developer menu: subcategories first, then commands, ten rows a page.
class DebugMenuCategory {
 public:
  explicit DebugMenuCategory(std::string name = "Root") : m_Name(std::move(name)) {}

  // Adds an entry to the category that its path names. Missing categories are created.
  void Add(const DebugMenu::Entry& entry, std::string_view path);

  // Draws this column and the open ones to its right. Returns true when a button was pressed; nothing more is drawn in
  // that frame, so that one press cannot reach two buttons.
  bool Draw(int tier = 0, DebugMenuCategory* parent = nullptr, float childOffset = 0);

  // The layout of the whole menu, in pixels.
  struct Layout {
    float rootX, rootY, xSpacing, ySpacing;
    Vector2 itemSize, backArrowSize;
    float fontSize;
  };
  static inline Layout s_Layout{};
  static void RefreshSizes(float screenWidth, float screenHeight);

 private:
  static constexpr int kItemsPerPage = 10;

  std::string m_Name;
  std::vector<std::unique_ptr<DebugMenuCategory>> m_ChildCategories;
  std::vector<DebugMenu::Entry> m_Items;
  int m_OpenChildCategoryIndex = -1;  // -1 while all are closed
  int m_ScrollPage = 0;
};

}  // namespace Kiv
