#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/debug/DebugMenu.h"

namespace Kiv {

// One column of the developer menu: further categories first, then commands, ten rows a page.
class DebugMenuCategory {
 public:
  explicit DebugMenuCategory(std::string name = "Root") : m_Name(std::move(name)) {}

  // Puts an entry into the category that its path names, making the missing ones.
  void Add(const DebugMenu::Entry& entry, std::string_view path);

  // Draws this column and the open ones to its right. True when a button was pressed: that ends the drawing of this
  // frame, so one press never reaches two buttons.
  bool Draw(int tier = 0, DebugMenuCategory* parent = nullptr, float childOffset = 0);

  // Pixels, for the whole menu.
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
  int m_OpenChildCategoryIndex = -1;  // none
  int m_ScrollPage = 0;
};

}  // namespace Kiv
