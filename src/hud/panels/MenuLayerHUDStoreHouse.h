#pragma once
#include <string>
#include <vector>

#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/panels/MenuOptionStoreRow.h"
#include "hud/widgets/RowReveal.h"

// Lists what the camp holds, largest stack first. A tap on an item opens a popout that discards part of its stack.
class MenuLayerHUDStoreHouse : public MenuLayerSlideOutMenu {
 public:
  enum MenuAction {
    eItems = -1,  // raised by no button: on a whitelist it allows taps on items
    eExit = 401,
    eTab1 = 402,
    eTab2 = 403,
    eRecycleMinus = 404,
    eRecyclePlus = 405,
    eRecycleConfirm = 406,
    eRecycleClose = 407
  };
  enum StorageDisplay { eInventory = 1, eTools = 2 };

  ~MenuLayerHUDStoreHouse() override;

  static void SetMode(StorageDisplay display) { m_CurrentDisplay = display; }  // for the next rebuild of the list
  static void ForceRefresh() { m_ForceRefresh = true; }
  static void SetSortToTop(std::string resourceId) { m_SortToTop = std::move(resourceId); }  // until the next exit

  // ---- for the rows ----
  static const std::vector<std::string>& GetReourcesStored() { return m_StoredResources; }
  static bool ShowIntroducedAtText() { return m_ShowIntroducedAtText; }
  // 1 while that row is still hidden, 0 once it has appeared.
  static float GetItemHideRatio(int index) { return m_ItemOffsets.GetHideRatio(index); }

  // ---- for the tutorial ----
  bool IsFullyOpen();
  SVGEntity* GetResourceCard(std::string_view resourceId) const;  // null when no row shows it
  const std::string& GetSelectedItem() const { return m_SelectedItem; }
  int GetAmountToRecycle() const { return m_AmountToRecycle; }
  bool IsShowingRecyclePopout() { return m_Recycling && GetSubAnimationPlayer(eRecycle)->Finished(); }

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  enum AnimPlayer { eTabs = 0, eRecycle = 1 };
  using Item = MenuOptionStoreRow::StoreHouseItem;

  void RefreshItems();
  void OnNewLevel() override { RefreshItems(); }
  static void ListInventory();

  bool OnMenuEvent(int code) override;
  void ProcessHeldButtons();
  void ProcessItemTouches();
  const Item* FindTouchedItem() const;
  void SelectItem(const Item& item);
  void SetPopoutOpen(bool isOpen);
  void AdjustRecycleAmount(int step);
  void SetRecycleAmount(int amount);
  void Discard();

  static inline StorageDisplay m_CurrentDisplay = eInventory;
  static inline std::vector<std::string> m_StoredResources;
  static inline RowReveal m_ItemOffsets;
  static inline std::string m_SortToTop;
  static inline bool m_ForceRefresh = false, m_ShowIntroducedAtText = false;

  SVGText *m_InventorySpace = nullptr, *m_Title = nullptr;
  SVGEntity* m_Tabs = nullptr;
  MenuScrollPanel* m_ScrollPanel = nullptr;
  std::vector<MenuOptionStoreRow*> m_Rows;

  Vector2 m_TouchDownPosition{0};  // pixels
  std::string m_SelectedItem;

  bool m_Recycling = false;  // the popout is open
  int m_AmountToRecycle = 1;
  SVGEntity* m_Popout = nullptr;
  float m_PopoutRestX = 0;  // beyond the edge of the screen
  SVGText *m_RecycleCount = nullptr, *m_RecycleTitle = nullptr;
  SVGImage* m_RecycleItemIcon = nullptr;
  SVGEntity *m_PlusButton = nullptr, *m_MinusButton = nullptr, *m_ButtonHeld = nullptr;
  float m_ButtonTimer = 0;  // seconds until the held button repeats
};
