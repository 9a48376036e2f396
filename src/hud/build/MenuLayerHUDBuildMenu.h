#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/events/EventData.h"
#include "hud/MenuLayerHUDBase.h"
#include "hud/build/ItemDetails.h"
#include "hud/widgets/NotificationCounter.h"

class Building;
class MenuOptionBuildMenuItem;
struct FirstTouch;

// The tray with all buildings that can be built, on the page "HUD". The player drags a card out of it to place a new
// building, or presses a card's button to go to the upgrade panel. Badges count what could be built right now.
//
// Which buildings are offered, and in which order, is decided in BuildMenuItems.cpp.
class MenuLayerHUDBuildMenu : public MenuLayerHUDBase {
 public:
  using BuildingIDs = std::vector<std::string>;
  enum MenuAction {
    eOpen = 201,
    eClose = 202,
    eTabBG1 = 210,
    eTabBG2 = 213,
    eBackground = 214,
    eUpdateItem0 = 220,  // the upgrade buttons of the eight cards
    eUpdateItem7 = 227
  };
  enum AnimPlayer { eOpenClose, eTabs, eExternal };
  enum Tab { eBuildings, eDecorations };
  static constexpr std::string_view REFRESH_CAN_BUILD_EVENT_ID = "REFRESH_CAN_BUILD_EVENT_ID";  // raised by recounts

  static MenuLayerHUDBuildMenu* GetInstance() { return s_Instance; }  // null before its menu list is loaded
  ~MenuLayerHUDBuildMenu() override;

  // ---- the tray ----
  static bool IsOpen() { return s_Instance && s_Instance->m_IsOpen; }
  static float GetRightEdge();  // in scene units, also while it slides; that of a closed tray is the screen's left edge
  static void ShowOnEnter();    // opens it as soon as the page "HUD" has the focus
  // Whether the tray opens as soon as the upgrade panel has closed, or the upgrade panel as soon as the tray has.
  static bool IsPanelComing() { return s_Instance && (s_Instance->m_OpenOnEnter || s_Instance->m_SelectedForUpgrade); }
  void Show();
  void Hide();
  void SelectTab(int tabIndex, bool resetPosition);
  int GetCurrentCategory() const { return m_SelectedTabIndex; }
  bool IsItemSelected() const { return m_SelectedItem; }  // a finger holds a card
  // Whether that point is on the tray, or the first finger on the build button.
  bool HitTest(Vector2 svgWorldPos);
  bool IsTouchOnControl() override { return HitTest(GetSVGPos()); }
  void AddCoveredAreas(Areas& areas) const override;  // the tray counts as a panel

  // ---- the offered buildings ----
  static const BuildingIDs& GetCurrentCategoryData();  // what the cards show
  static BuildingIDs GetFilteredBuildingData(std::string_view categoryID, bool sortedForBuildMenu);
  static void FilterOutIneligibleItems(BuildingIDs& categoryData);
  static int GetBuildMenuOrder(const std::string& buildingID);  // the lowest is first
  static void UpdateRequestedItems();
  static bool IsItemRequested(const std::string& id);  // by an open quest
  bool DoesItemExist(const std::string& buildingID);   // in any category; also recounts the badges
  int FindTab(const std::string& item) const;          // -1 when no category lists it

  // ---- badges ----
  void RefreshCanBeBuiltItems();
  static void RequestRefreshCanBeBuiltNotifications();  // recounts within half a second

  // ---- for the tutorial and for hints ----
  // Offers only these buildings until the list is cleared.
  void SetItemWhitelist(BuildingIDs whitelistedBuildings) { m_BuildingWhiteList = std::move(whitelistedBuildings); }
  void ClearItemWhitelist() { m_BuildingWhiteList.clear(); }
  void WhitelistMeunAction(MenuAction action) { WhitelistMenuAction(action); }
  void AddPulsingMenuItem(const std::string& buildingID);
  void RemovePulsingMenuItem(const std::string& buildingID);
  // Selects the building's tab and makes its card the only one that pulses, until the page is left.
  void SetHintMenuItem(const std::string& buildingID);
  using MenuLayer::GetSubAnimationPlayer;
  SVGSubAnimationPlayer* GetSubAnimationPlayer() { return GetSubAnimationPlayer(eExternal); }
  bool IsPlayingAnimation(std::string_view name);  // on that player

  bool Initialize() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

 private:
  struct Category {
    std::string id;
    BuildingIDs items;
  };

  void ReadCategories();
  void RefreshItems(bool resetPosition);
  void AttachTray(bool isAttached);
  bool IsTrayAtRest() const { return m_TrayPlayer->Finished(); }
  void OnBuildingSelected();
  void OnBuildingComplete(const EventData& data);

  // The steps of a frame.
  void StepRefreshTimer();
  void OpenAtHint();
  void StartUpgradePage();
  void ClaimInput();
  bool OnMenuEvent(int code) override;
  void UpgradeItem(const MenuOptionBuildMenuItem& card);
  void ProcessCardTouch(const FirstTouch& touch);
  void PressCard(const FirstTouch& touch);
  void FollowPressedCard(const FirstTouch& touch);
  void DecideGesture(const FirstTouch& touch);
  void SpawnPressedCard(const FirstTouch& touch);
  void ReleaseCard();
  void OfferDragHint();

  static inline MenuLayerHUDBuildMenu* s_Instance = nullptr;

  SVGEntity *m_Content = nullptr, *m_ContentParent = nullptr;  // the closed tray is detached from the scene
  SVGEntity *m_BuildMenuInputMarker = nullptr, *m_OpenCloseButton = nullptr;
  std::array<SVGEntity*, 2> m_TabBGSs{};
  SVGSubAnimationPlayer* m_TrayPlayer = nullptr;
  MenuScrollPanel* m_ScrollPanel = nullptr;
  std::vector<MenuOptionBuildMenuItem*> m_Items;
  bool m_IsOpen = false, m_OpenOnEnter = false;
  int m_SelectedTabIndex = -1;
  Ref<Building> m_SelectedForUpgrade;  // shown in the upgrade panel once the tray has closed

  std::vector<Category> m_CategoryData;  // in the order of the tabs
  BuildingIDs m_CurrentCategoryData, m_RequestedItems, m_BuildingWhiteList;
  BuildingIDs m_AllItems;  // the eligible ones at the last recount

  NotificationCounter m_HUDNotification;
  std::array<NotificationCounter, 2> m_TabNotifications;
  float m_CanBeBuildRefreshTimer = 10;  // seconds

  MenuOptionBuildMenuItem* m_SelectedItem = nullptr;  // the pressed card
  ItemDetails m_SelectItemDetails;
  Vector2 m_SelectedFromPosition{0};
  float m_SecondsPressed = 0;
  bool m_IsGestureOpen = false;  // the finger has not moved far enough to tell a drag from scrolling
  bool m_LockScroller = false;   // it drags a card out
  int m_TouchedItemCount = 0;    // presses since the last drag, except those that scrolled
};
