#pragma once
#include <optional>
#include <vector>

#include "Kiv/Menus/MenuOption.h"
#include "Kiv/SVG/scene/SVGGroup.h"
#include "Kiv/SVG/scene/SVGNode.h"

namespace pugi {
class xml_node;
}

// A touch-scrolled list with inertia that springs back at its ends. Rows are recycled: one that scrolls out at one end
// is reused at the other with new data, so a few rows show a list of any length.
class MenuScrollPanel : public SVGNode {
 public:
  // From the menu list; `svg` is the layer's scene and may be null. The list has no scene of its own.
  virtual void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element);
  virtual void EnterPage() { Reset(); }

  // ---- rows ----
  void AddMenuOption(MenuOption& option);
  int GetNumMenuOptions() const { return int(m_MenuOptions.size()); }
  MenuOption* GetMenuOption(int index) const;  // null when the index is out of range
  template <class T>
  std::vector<T*> GetMenuOptions() const {  // every row must be a T
    std::vector<T*> options;
    options.reserve(m_MenuOptions.size());
    for (MenuOption* option : m_MenuOptions) options.push_back(static_cast<T*>(option));
    return options;
  }
  // How long the list is. Rows beyond its end are hidden.
  void SetVirtualSize(int size);
  virtual void RefreshItems();               // refreshes all rows
  int GetVirtualIndex(int itemIndex) const;  // which entry of the list that row shows

  // ---- scrolling ----
  void Reset();  // back to the start
  // Glides from the start of the list until row `index + offsetItems` is the first visible one.
  void ScrollToIndex(int index, float offsetItems = 0);
  // Locks the list at a scroll position. The lock can release itself when the list arrives there.
  void LockScrollOffset(const Vector4& position, bool animateTransition, bool releaseLockWhenAnimated);
  Vector4 GetItemPositionAtIndex(float itemIndex) const;
  Vector4 GetScrollOffset() const;
  void SetScrollOffset(const Vector4& offset);
  void SetVelocity(Vector3 velocity) { m_Velocity = Vector4(velocity, 0); }  // scene units a second
  // When disabled, the list neither moves nor follows touches. A drag that it was following is undone, since that
  // touch turned out to mean something else.
  void SetProcessEnabled(bool enabled);
  Vector3 GetSpacing() const { return m_Spacing; }  // from row to row

  SVGEntity::Bounds GetClipBounds() const;             // the visible area: the clip box, or else the scroll area
  std::optional<SVGEntity::Bounds> GetBounds() const;  // the area in which a drag can start

  void Process() override;
  bool Animate() override { return true; }
  void Render(float) override {}  // the layer draws the scene

 protected:
  MenuLayer* m_MenuLayer = nullptr;
  SVGGroup* m_SVGGroup = nullptr;  // the group that scrolls
  SVGEntity* m_ClipBox = nullptr;
  std::vector<MenuOption*> m_MenuOptions;
  bool m_Vertical = false, m_Recycling = false;

  // The scroll area: the bounds of everything under the clip box, or the screen. Reset measures it again.
  Vector2 m_ScrollAreaTL{0}, m_ScrollAreaBR{0};
  bool m_FullScreen = false;               // use the screen as the scroll area even with a clip box
  float m_FullScreenScrollAreaBorder = 0;  // fraction of the screen that stays free on every side
  float m_ScreenBottomClamp = 100000;      // the lowest allowed bottom edge of the scroll area

 private:
  int GetAxis() const { return m_Vertical ? 1 : 0; }  // the vector component along which it scrolls
  void MeasureScrollArea();
  void MeasureRows();
  void FollowTouch();
  void Fling(float velocity);
  void FollowWheel();
  void ReleaseButtons();
  Vector4 Move();
  void SpringBackAtEnds(Vector4& offset);
  float GetEndLimit() const;
  float GetOvershoot(float offset) const;
  void RecycleRow();
  void MoveRow(int slot, int virtualIndex);
  void RefreshRow(int virtualIndex);
  void HideRowsBeyondEnd();

  bool m_IsProcessEnabled = true;
  bool m_Touched = false;
  Vector2 m_TouchPos{0}, m_LastPos{0};
  Vector4 m_OffsetWhenTouched{0};
  Vector4 m_Velocity{0};

  bool m_Locked = false, m_AnimateToLockedPos = false, m_ReleaseLockWhenAnimatedToLockPos = false;
  Vector4 m_LockedPos{0};

  bool m_GotStartPositionAndSpacing = false;
  Vector3 m_StartPosition{0}, m_Spacing{0}, m_SpaceBetweenItems{0};
  int m_StartIndex = 0;  // the first entry that a row shows
  int m_VirtualSize = 0;
};
