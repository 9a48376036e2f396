#pragma once
#include <array>
#include <string>

#include "Kiv/Menus/MenuOption.h"

class SVGImage;
class SVGText;

// One row of the store house panel's list: three cells, each with an item and its amount.
class MenuOptionStoreRow : public MenuOption {
 public:
  static constexpr int ITEMS_PER_ROW = 3;

  struct StoreHouseItem {
    void SetItem(const std::string& id, int amount);
    void HideItem();

    SVGEntity *m_Root = nullptr, *m_BG = nullptr;  // the background is the cell's touch area
    SVGText *m_Title = nullptr, *m_Quantity = nullptr, *m_UnlocksAt = nullptr;
    SVGImage *m_Recycle = nullptr, *m_Icon = nullptr;
    std::string m_ResourceId;  // "" while the cell is hidden
    bool m_CanBeRecycled = true;
  };

  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;
  void Process() override;

  const std::array<StoreHouseItem, ITEMS_PER_ROW>& GetItems() const { return m_Items; }
  // The cell that the player sees at this point of the scene, or null.
  const StoreHouseItem* HitTestItems(Vector2 point) const;

 private:
  std::array<StoreHouseItem, ITEMS_PER_ROW> m_Items;
  int m_Index = -1;  // in the whole list
};
