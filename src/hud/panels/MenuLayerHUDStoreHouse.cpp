/*
 * Lists either the stock or the tools in rows and lets the player discard part of a stack.
 * RefreshItems rebuilds the shared list of ids, then tells the scroll panel to refill its rows,
 * which read that list through the static getters. Process handles a pending button first, or else
 * the raw touches, and rebuilds at the end if asked to. Landing on an item selects it, lifting
 * opens the popout, and confirming there discards the chosen amount. Display mode, sort wish and
 * refresh request are static, so they can be set before the panel exists.
 */
#include "hud/panels/MenuLayerHUDStoreHouse.h"

#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "economy/TechTree.h"
#include "hud/MenuLayerHUD.h"
#include "hud/widgets/Amounts.h"
#include "hud/widgets/Sequences.h"
#include "screens/Pages.h"
#include "services/analytics/AnalyticsEvent.h"

// These are static and outlive the panel, so they are reset lest the next panel start in this
// one's mode or order.
MenuLayerHUDStoreHouse::~MenuLayerHUDStoreHouse() {
  m_CurrentDisplay = eInventory;
  m_SortToTop.clear();
  m_ForceRefresh = false;
}

bool MenuLayerHUDStoreHouse::Instance() {
  const bool isInstanced = MenuLayerSlideOutMenu::Instance();
  Bind(m_InventorySpace, "InventorySpace");
  Bind(m_Title, "StoreHouse");
  Bind(m_Tabs, "Tabs");
  Bind(m_Popout, "DiscardFan");
  Bind(m_RecycleCount, "ItemCount");
  Bind(m_RecycleTitle, "RecycleItem");
  Bind(m_RecycleItemIcon, "Discard_Icon");
  Bind(m_PlusButton, "ButtonPlus_NULL");
  Bind(m_MinusButton, "ButtonMinus_NULL");
  for (SVGText* text : {m_Title, m_RecycleTitle, m_InventorySpace}) text->SetTextBoxType(SVGTextBox_Fit);
  for (const char* cover : {"DialogTitle_BG1", "HUD_BuildMenu_BG"}) Scene().Get(cover).SetShouldFlushText(true);
  // Taken here, before any animation has moved the popout; EnterPage puts it back there.
  m_PopoutRestX = m_Popout->GetPosition().x;
  m_ScrollPanel = FindScrollPanel("Items");
  if (m_ScrollPanel) m_Rows = m_ScrollPanel->GetMenuOptions<MenuOptionStoreRow>();
  return isInstanced;
}

void MenuLayerHUDStoreHouse::EnterPage() {
  MenuLayerSlideOutMenu::EnterPage();
  m_ItemOffsets.Restart();
  SetRecycleAmount(1);
  // Closes the popout without SetPopoutOpen, which would play the closing animation; the position
  // is therefore reset by hand.
  m_Recycling = false;
  m_Popout->SetPositionX(m_PopoutRestX);
  m_ButtonHeld = nullptr;
  RefreshItems();

  if (const MenuRoot& menus = *MenuRoot::Instance(); menus.IsPixelCAspect())
    for (const char* group : {"Right:BottomAlign", "Right:TopAlign"})
      Scene().Get(group).SetScale(menus.IsIPadAspect() ? GameConfig::IPAD_ASPECT_SCALE
                                                       : GameConfig::PIXEL_C_ASPECT_SCALE);
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_OPEN_STORE);
}

bool MenuLayerHUDStoreHouse::ExitPage(eMenuAction action) {
  // Runs even when the base class refuses the exit, whereas the item sorted to the top is
  // forgotten only once the panel is really left.
  SetPopoutOpen(false);
  if (!MenuLayerSlideOutMenu::ExitPage(action)) return false;
  m_SortToTop.clear();
  return true;
}

// ---- the list ----

void MenuLayerHUDStoreHouse::RefreshItems() {
  const bool listsTools = m_CurrentDisplay == eTools;
  const char* building = listsTools ? "ToolShed" : "Store";
  const int level = TechTree::Instance().GetBuildingPeakLevel(building);
  m_Title->SetText(phraseWith("BuildingLevel", {phrase(building), std::to_string(level)}));
  const Economy& economy = Economy::Instance();
  m_InventorySpace->SetText(writeAmountOf(economy.GetStoreUsed(), economy.GetStoreCapacity()));
  m_InventorySpace->SetVisible(!listsTools);

  m_ShowIntroducedAtText = listsTools;
  if (listsTools)
    m_StoredResources = SettingsDatabase::Instance().GetToolsList();
  else
    ListInventory();

  constexpr size_t kColumns = MenuOptionStoreRow::ITEMS_PER_ROW;
  // Rounds up so that a part-filled last row counts: if a row held 3, 7 items would need (7 + 2) /
  // 3 = 3 rows, and no items 0.
  const size_t rows = (m_StoredResources.size() + kColumns - 1) / kColumns;
  m_ItemOffsets.SetCount(rows);
  if (!m_ScrollPanel) return;
  m_ScrollPanel->SetVirtualSize(int(rows));
  m_ScrollPanel->Reset();
  m_ScrollPanel->RefreshItems();
}

// Of two equal stacks, the one that comes later in the stock is listed first.
void MenuLayerHUDStoreHouse::ListInventory() {
  const Economy& economy = Economy::Instance();
  std::vector<std::string>& list = m_StoredResources;
  list.clear();
  for (const auto& [id, amount] : economy.GetAllResources())
    if (amount > 0 && !SettingsDatabase::Instance().IsItemATool(id)) list.push_back(id);
  std::ranges::stable_sort(list, {}, [&](const std::string& id) { return economy.GetResourceAmount(id); });
  std::ranges::reverse(list);
  // Moves one id to the front and keeps the order of the rest: picking c from a, b, c, d gives c,
  // a, b, d. An id that isn't listed changes nothing.
  if (const auto top = std::ranges::find(list, m_SortToTop); top != list.end()) std::rotate(list.begin(), top, top + 1);
}

bool MenuLayerHUDStoreHouse::IsFullyOpen() { return GetAnimationPlayer().IsComplete() && m_ItemOffsets.IsFinished(); }

SVGEntity* MenuLayerHUDStoreHouse::GetResourceCard(std::string_view resourceId) const {
  for (const MenuOptionStoreRow* row : m_Rows)
    for (const Item& item : row->GetItems())
      if (item.m_ResourceId == resourceId) return item.m_BG;
  return nullptr;
}

// ---- what the player does ----

void MenuLayerHUDStoreHouse::Process() {
  MenuLayerSlideOutMenu::Process();
  if (!HasFocus()) return;
  // These buttons of the main HUD do nothing while the panel is open.
  if (peekMenuEvent() == MenuLayerHUD::eNotificationButton || peekMenuEvent() == MenuLayerHUD::eIAP) clearMenuEvent();
  // Touches are left alone in a frame with a pending press, so that press can't also select an
  // item.
  if (peekMenuEvent() != 0) {
    HandleMenuEvent();
  } else {
    ProcessHeldButtons();
    ProcessItemTouches();
  }
  if (GetAnimationPlayer().IsComplete()) m_ItemOffsets.Step(g_PollRate);
  // Last, so that a discard made above is listed in the same frame. The flag is cleared before the
  // rebuild.
  if (std::exchange(m_ForceRefresh, false)) RefreshItems();
}

bool MenuLayerHUDStoreHouse::OnMenuEvent(int code) {
  switch (code) {
    case eExit:
      SetPopoutOpen(false);
      CloseMenu(Page::HUD);
      return true;
    case eRecycleMinus:
    case eRecyclePlus:
      return true;  // ProcessHeldButtons changes the amount
    case eRecycleConfirm:
      if (m_Recycling) Discard();
      [[fallthrough]];
    case eRecycleClose:
      SetPopoutOpen(false);
      return true;
    default:
      return false;
  }
}

// A new touch on a button changes the amount at once, then again after .5 s and every .125 s while
// held: .8 s gives four steps, at 0, .5, .625 and .75. Sliding off ends the hold, and sliding back
// doesn't resume it.
void MenuLayerHUDStoreHouse::ProcessHeldButtons() {
  constexpr float kFirstRepeat = .5f, kRepeat = .125f;  // seconds
  const TouchData& touch = MenuControllers::GetTouchData(0);
  const Vector2 point = GetSVGPos();
  const auto adjust = [this] { AdjustRecycleAmount(m_ButtonHeld == m_PlusButton ? 1 : -1); };
  const auto isTouched = [&](SVGEntity* button) { return PointInBounds(point, button->GetBounds()); };

  if (!m_ButtonHeld) {
    if (!touch.touchThisFrame) return;
    for (SVGEntity* button : {m_PlusButton, m_MinusButton})
      if (isTouched(button)) m_ButtonHeld = button;
    m_ButtonTimer = kFirstRepeat;
    if (m_ButtonHeld) adjust();
  } else if (!touch.touchDown || !isTouched(m_ButtonHeld)) {
    m_ButtonHeld = nullptr;
  } else {
    m_ButtonTimer -= g_PollRate;
    if (m_ButtonTimer > 0) return;
    // Adding keeps the overshoot, so the rhythm doesn't drift with the frame length: a timer at
    // -.01 restarts at .115.
    m_ButtonTimer += kRepeat;
    adjust();
  }
}

// An item is selected when the finger lands on it. The popout opens when the finger lifts without having scrolled.
void MenuLayerHUDStoreHouse::ProcessItemTouches() {
  constexpr float kTapDistanceSquared = 5000;  // pixels
  const TouchData& touch = MenuControllers::GetTouchData(0);
  if (touch.touchThisFrame) {
    if (m_Tabs->HitTest(GetSVGPos())) return;
    m_TouchDownPosition = Vector2(touch.position);
    if (const Item* item = FindTouchedItem(); item && IsMenuActionAllowed(eItems)) SelectItem(*item);
  } else if (touch.releaseThisFrame && !MenuControllers::GetTouchData(1).touchDown) {
    const Vector2 moved = Vector2(touch.position) - m_TouchDownPosition;
    // The limit is about 70 pixels: a move of (40, 50) gives 4100 and is a tap, (50, 50) gives
    // 5000 and is not. The item must also be the one selected on landing.
    const Item* item = glm::dot(moved, moved) < kTapDistanceSquared ? FindTouchedItem() : nullptr;
    if (item && item->m_ResourceId == m_SelectedItem && item->m_CanBeRecycled && IsMenuActionAllowed(eItems))
      SetPopoutOpen(true);
  }
}

const MenuLayerHUDStoreHouse::Item* MenuLayerHUDStoreHouse::FindTouchedItem() const {
  for (const MenuOptionStoreRow* row : m_Rows)
    if (const Item* item = row->HitTestItems(GetSVGPos())) return item;
  return nullptr;
}

// ---- the discard popout ----

void MenuLayerHUDStoreHouse::SelectItem(const Item& item) {
  m_SelectedItem = item.m_ResourceId;
  if (item.m_CanBeRecycled) {
    m_RecycleTitle->SetText(phraseWith("RecycleItem", {phrase(m_SelectedItem)}));
    Economy::Instance().SetResourceIcon(*m_RecycleItemIcon, m_SelectedItem);
    SetRecycleAmount(1);
  } else {
    SetPopoutOpen(false);
  }
  if (m_CurrentDisplay == eInventory) PlayTouchAudio();
}

void MenuLayerHUDStoreHouse::SetPopoutOpen(bool isOpen) {
  // Asking for the state it already has does nothing, so callers can close it freely without
  // replaying the animation.
  if (std::exchange(m_Recycling, isOpen) == isOpen) return;
  playOnce(*GetSubAnimationPlayer(eRecycle), isOpen ? "RemoveItem_In" : "RemoveItem_Out");
}

void MenuLayerHUDStoreHouse::AdjustRecycleAmount(int step) {
  if (!IsMenuActionAllowed(step > 0 ? eRecyclePlus : eRecycleMinus)) return;
  // The stock is the upper limit and SetRecycleAmount keeps at least 1: with 3 in stock, 3 + 1
  // stays 3 and 1 - 1 becomes 1.
  SetRecycleAmount(std::min(m_AmountToRecycle + step, Economy::Instance().GetResourceAmount(m_SelectedItem)));
}

void MenuLayerHUDStoreHouse::SetRecycleAmount(int amount) {
  m_AmountToRecycle = std::max(amount, 1);
  m_RecycleCount->SetNumber(m_AmountToRecycle, SVGTextNumberFormat_Separated);
}

void MenuLayerHUDStoreHouse::Discard() {
  Economy::Instance().ModifyResourceAmount(m_SelectedItem, -m_AmountToRecycle, false);
  AnalyticsEvent event("itemDiscarded");
  event.SetParameter("itemName", m_SelectedItem);
  event.SetParameter("itemAmount", m_AmountToRecycle);
  Analytics::Instance().RecordEvent(event);
  PlayerProfile::Instance().Save();
  // Process rebuilds the list at the end of this frame, since the stack may have shrunk or gone.
  ForceRefresh();
}
