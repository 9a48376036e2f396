#include "core/framework/debug/DebugMenuCategory.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/drawing/ImmediateGui.h"

namespace Kiv {

static constexpr Colour kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kGrey{0.5f, 0.5f, 0.5f, 1};

void DebugMenuCategory::RefreshSizes(float screenWidth, float screenHeight) {
  s_Layout.rootX = 0.01f * screenWidth;
  s_Layout.rootY = 0.01f * screenHeight;
  s_Layout.xSpacing = 0.005f * screenWidth;
  s_Layout.ySpacing = 0.005f * screenHeight;
  s_Layout.itemSize = {0.15f * screenWidth, 0.06f * screenHeight};
  s_Layout.backArrowSize = {0.06f * screenWidth, 0.06f * screenHeight};
  s_Layout.fontSize = std::trunc(std::clamp(0.02f * screenHeight, 8.f, 30.f));
}

void DebugMenuCategory::Add(const DebugMenu::Entry& entry, std::string_view path) {
  if (path.empty()) {
    m_Items.push_back(entry);
    return;
  }
  DebugMenuCategory* category = this;
  for (const std::string_view name : split(path, '/')) {
    auto& children = category->m_ChildCategories;
    auto found = std::find_if(children.begin(), children.end(), [&](auto& child) { return child->m_Name == name; });
    if (found == children.end())
      found = children.insert(children.end(), std::make_unique<DebugMenuCategory>(std::string(name)));
    category = found->get();
  }
  category->m_Items.push_back(entry);
}

bool DebugMenuCategory::Draw(int tier, DebugMenuCategory* parent, float childOffset) {
  const Layout& layout = s_Layout;
  const float rowHeight = layout.itemSize.y + layout.ySpacing;
  const float backWidth = layout.backArrowSize.x + layout.xSpacing;
  float x =
      layout.rootX + float(tier) * (layout.itemSize.x + layout.xSpacing) + float(std::max(tier - 1, 0)) * backWidth;
  float y = childOffset > 0 ? childOffset : layout.rootY;

  auto button = [&](Vector2 size, std::string_view text, Colour tint) {
    return ImmediateGui::DrawButton({x, y, size.x, size.y}, text, layout.fontSize, true, tint);
  };
  auto row = [&](std::string_view text, Colour tint) {
    const bool pressed = button(layout.itemSize, text, tint);
    y += rowHeight;
    return pressed;
  };

  if (parent) {
    if (button(layout.backArrowSize, "<<<", kRed)) {
      parent->m_OpenChildCategoryIndex = -1;
      return true;
    }
    x += backWidth;
    y = layout.rootY;
  } else if (row("CLOSE", kRed)) {
    DebugMenu::Instance().Close();
    return true;
  }

  const int categories = int(m_ChildCategories.size()), count = categories + int(m_Items.size());
  const int pages = (count + kItemsPerPage - 1) / kItemsPerPage;
  if (pages < 2) m_ScrollPage = 0;
  const int first = m_ScrollPage * kItemsPerPage;
  int rowsLeft = kItemsPerPage;

  float openChildOffset = childOffset;
  for (int i = first; i < categories && rowsLeft > 0; ++i, --rowsLeft) {
    if (i == m_OpenChildCategoryIndex) openChildOffset = y;
    if (row(m_ChildCategories[size_t(i)]->m_Name, kGreen)) {
      m_OpenChildCategoryIndex = i;
      return true;
    }
  }
  for (size_t i = size_t(std::max(first - categories, 0)); i < m_Items.size() && rowsLeft > 0; ++i) {
    const DebugMenu::Entry entry = m_Items[i];  // a copy, because the command may remove its own entry
    if (entry->m_IsHidden) continue;
    --rowsLeft;
    if (!row(entry->m_Title, kBlue)) continue;
    if (const auto callback = entry->m_Callback) callback();
    return true;
  }

  if (pages > 1) {
    y += float(rowsLeft) * rowHeight;
    const std::string label = "PAGE:" + std::to_string(m_ScrollPage + 1) + "/" + std::to_string(pages);
    if (row(label, kGrey)) {
      m_ScrollPage = (m_ScrollPage + 1) % pages;
      return true;
    }
  }
  if (m_OpenChildCategoryIndex < 0 || m_OpenChildCategoryIndex >= categories) return false;
  return m_ChildCategories[size_t(m_OpenChildCategoryIndex)]->Draw(tier + 1, this, openChildOffset);
}

}  // namespace Kiv
