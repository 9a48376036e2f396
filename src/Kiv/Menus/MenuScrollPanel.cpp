#include "Kiv/Menus/MenuScrollPanel.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "engine/files/Xml.h"
#include "engine/input/Input.h"

namespace {
constexpr float kDragStarts = 60;      // scene units from where the touch began; from then on no row fires
constexpr float kGlide = 10;           // fraction of the distance to a locked position, per second
constexpr float kDrag = 4;             // fraction of the speed lost per second
constexpr float kOvershootKept = .8f;  // per step
}  // namespace

// ---- set-up ----

void MenuScrollPanel::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  m_MenuLayer = &layer;
  SetName(element.attribute("name").value());
  m_Vertical = xmlInt(element, "vertical") != 0 || beginsWithOneOf("tT", element, "vertical");
  m_FullScreen = beginsWithOneOf("tT", element, "fullScreen");
  m_Recycling = beginsWithOneOf("tT", element, "recycling");
  m_SVGGroup = svg ? svg->FindGroup(GetName()) : nullptr;
  if (m_SVGGroup) m_SVGGroup->CreatePivot();
  if (const char* clipBox = element.attribute("clipbox").value(); svg && *clipBox) m_ClipBox = svg->Find(clipBox);
  MeasureScrollArea();
}

void MenuScrollPanel::MeasureScrollArea() {
  if (m_ClipBox && !m_FullScreen) {
    const SVGEntity::Bounds bounds = m_ClipBox->GetBounds();
    m_ScrollAreaTL = bounds.tl, m_ScrollAreaBR = bounds.br;
  } else {
    m_ScrollAreaTL = m_MenuLayer->ScreenSpaceToSVGSpace(Vector2(m_FullScreenScrollAreaBorder));
    m_ScrollAreaBR = m_MenuLayer->ScreenSpaceToSVGSpace(Vector2(1 - m_FullScreenScrollAreaBorder));
  }
  m_ScrollAreaBR.y = std::min(m_ScrollAreaBR.y, m_ScreenBottomClamp);
}

void MenuScrollPanel::AddMenuOption(MenuOption& option) {
  m_MenuOptions.push_back(&option);
  m_VirtualSize = GetNumMenuOptions();
  MeasureRows();
}

// The positions of all rows are derived from the first two.
void MenuScrollPanel::MeasureRows() {
  if (m_GotStartPositionAndSpacing || m_MenuOptions.size() < 2) return;
  SVGEntity *first = m_MenuOptions[0]->GetEntity(), *second = m_MenuOptions[1]->GetEntity();
  if (!first || !second) return;
  m_GotStartPositionAndSpacing = true;
  m_StartPosition = Vector3(first->GetPosition());
  m_Spacing = Vector3(second->GetPosition()) - m_StartPosition;
  const SVGEntity::Bounds bounds = first->GetBounds();  // the whole row, not only where it can be pressed
  m_SpaceBetweenItems = m_Spacing - Vector3(bounds.br - bounds.tl, 0);
}

MenuOption* MenuScrollPanel::GetMenuOption(int index) const {
  return index >= 0 && index < GetNumMenuOptions() ? m_MenuOptions[size_t(index)] : nullptr;
}

// ---- rows ----

void MenuScrollPanel::SetVirtualSize(int size) {
  m_VirtualSize = size;
  HideRowsBeyondEnd();
}

void MenuScrollPanel::HideRowsBeyondEnd() {
  for (int slot = 0; slot < GetNumMenuOptions(); slot++)
    if (SVGEntity* row = m_MenuOptions[size_t(slot)]->GetEntity())
      row->SetVisible(GetVirtualIndex(slot) < m_VirtualSize ? SVGVisibility_Inherit : SVGVisibility_Hidden);
}

int MenuScrollPanel::GetVirtualIndex(int itemIndex) const {
  const int rows = GetNumMenuOptions();
  if (rows == 0) return itemIndex;
  const int offset = itemIndex - m_StartIndex % rows;
  return m_StartIndex + (offset < 0 ? offset + rows : offset);
}

void MenuScrollPanel::RefreshItems() {
  for (int i = 0; i < GetNumMenuOptions(); i++) RefreshRow(m_StartIndex + i);
}

// A row may hide itself, but cannot show itself beyond the end.
void MenuScrollPanel::RefreshRow(int virtualIndex) {
  MenuOption& row = *m_MenuOptions[size_t(virtualIndex % GetNumMenuOptions())];
  if (row.GetEntity()) row.GetEntity()->SetVisible(SVGVisibility_Inherit);
  row.Refresh(virtualIndex);
  if (row.GetEntity() && virtualIndex >= m_VirtualSize) row.GetEntity()->SetVisible(false);
}

void MenuScrollPanel::MoveRow(int slot, int virtualIndex) {
  if (SVGEntity* row = m_MenuOptions[size_t(slot)]->GetEntity())
    row->SetPosition(Vector4(m_StartPosition + m_Spacing * float(virtualIndex), 0));
}

// Moves an off-screen row to the end that needs one. Only one is moved per step, since filling a row may be costly.
void MenuScrollPanel::RecycleRow() {
  if (!m_GotStartPositionAndSpacing) return;
  const int rows = GetNumMenuOptions(), axis = GetAxis();
  // The end of the row before that entry, relative to the visible area. Both directions measure the same row; otherwise
  // a row that shrinks when pressed would make its neighbour oscillate.
  const auto endBefore = [&](int entry) {
    SVGEntity* row = m_MenuOptions[size_t(entry % rows)]->GetEntity();
    return row ? row->GetBounds().tl[axis] - m_SpaceBetweenItems[axis] - GetClipBounds().tl[axis] : 0;
  };

  int moved = 0;
  if (m_StartIndex < m_VirtualSize - rows && endBefore(m_StartIndex + 1) < 0)
    moved = m_StartIndex++ + rows;
  else if (m_StartIndex > 0 && endBefore(m_StartIndex) > 0)
    moved = --m_StartIndex;
  else
    return;
  MoveRow(moved % rows, moved);
  RefreshRow(moved);
}

// ---- positions ----

SVGEntity::Bounds MenuScrollPanel::GetClipBounds() const {
  if (m_ClipBox) return m_ClipBox->GetBoundsExlcudeChildren();
  return {m_ScrollAreaTL, m_ScrollAreaBR};
}

std::optional<SVGEntity::Bounds> MenuScrollPanel::GetBounds() const {
  if (m_ClipBox) return m_ClipBox->GetBoundsExlcudeChildren();
  if (m_SVGGroup) return m_SVGGroup->GetBounds();
  return std::nullopt;
}

Vector4 MenuScrollPanel::GetScrollOffset() const { return m_SVGGroup ? m_SVGGroup->GetOffset() : Vector4(0); }
void MenuScrollPanel::SetScrollOffset(const Vector4& offset) {
  if (m_SVGGroup) m_SVGGroup->SetOffset(offset);
}

Vector4 MenuScrollPanel::GetItemPositionAtIndex(float itemIndex) const {
  const int axis = GetAxis();
  Vector4 position(0);
  position[axis] = m_StartPosition[axis] + m_Spacing[axis] * itemIndex;
  return position;
}

// The offset at which the last entry is in view.
float MenuScrollPanel::GetEndLimit() const {
  const SVGEntity::Bounds window = GetClipBounds();
  if (!m_Vertical && !m_Recycling && m_SVGGroup)
    return std::min(window.br.x - m_SVGGroup->GetBounds().br.x + GetScrollOffset().x, 0.f);
  const int axis = GetAxis();
  const float list = m_Spacing[axis] * (float(m_VirtualSize) + .5f) + m_SpaceBetweenItems[axis];
  return std::min(window.br[axis] - window.tl[axis] - list, 0.f);
}

// How far an offset lies beyond an end of the list.
float MenuScrollPanel::GetOvershoot(float offset) const { return offset - std::clamp(offset, GetEndLimit(), 0.f); }

// ---- scrolling ----

void MenuScrollPanel::Reset() {
  m_Touched = false;
  MeasureScrollArea();
  m_StartIndex = 0;
  for (int slot = 0; m_Recycling && slot < GetNumMenuOptions(); slot++) MoveRow(slot, slot);
  HideRowsBeyondEnd();
  m_Velocity = Vector4(0);
  SetScrollOffset(Vector4(0));
}

void MenuScrollPanel::ScrollToIndex(int index, float offsetItems) {
  SetScrollOffset(Vector4(0));
  const float row = float(std::clamp(index, 0, std::max(m_VirtualSize, 0))) + offsetItems;
  LockScrollOffset(-GetItemPositionAtIndex(row), true, true);
}

void MenuScrollPanel::LockScrollOffset(const Vector4& position, bool animateTransition, bool releaseLockWhenAnimated) {
  m_AnimateToLockedPos = animateTransition;
  m_ReleaseLockWhenAnimatedToLockPos = releaseLockWhenAnimated;
  MeasureRows();
  m_LockedPos = position;
  m_LockedPos[GetAxis()] = std::clamp(position[GetAxis()], GetEndLimit(), 0.f);
  if (!animateTransition) SetScrollOffset(m_LockedPos);
  m_Velocity = Vector4(0);
  m_Locked = true;
}

void MenuScrollPanel::SetProcessEnabled(bool enabled) {
  m_IsProcessEnabled = enabled;
  if (enabled || !m_Touched) return;
  m_Touched = false;
  m_Velocity = Vector4(0);
  SetScrollOffset(m_OffsetWhenTouched);
}

void MenuScrollPanel::Process() {
  KIVNode::Process();
  if (!m_MenuLayer->HasFocus() || !m_SVGGroup || !m_SVGGroup->IsVisible() || !m_IsProcessEnabled) {
    m_Touched = false;  // or the way that the finger goes meanwhile would later count as one movement
    return;
  }
  const MenuRoot* root = MenuRoot::Instance();
  const bool isDeveloping = root && root->DevelopmentMenusEnabled() && !Input::GetTextEntry().isOpen;
  if (isDeveloping && Input::WasKeyPressed("r")) Reset();

  FollowTouch();
  FollowWheel();
  SetScrollOffset(Move());
  if (m_Recycling) RecycleRow();
  m_Velocity *= std::max(1 - kDrag * g_PollRate, 0.f);
}

void MenuScrollPanel::FollowTouch() {
  const TouchData& touch = MenuControllers::GetTouchData(0);
  const Vector2 position = m_MenuLayer->GetSVGPos();
  if (touch.touchThisFrame) {
    const auto bounds = GetBounds();
    if (bounds && MenuLayer::PointInBounds(position, *bounds)) {
      m_Touched = true;
      m_TouchPos = m_LastPos = position;
      m_OffsetWhenTouched = GetScrollOffset();
    }
  }
  if (m_Touched && !touch.touchDown && !m_Locked) Fling(m_MenuLayer->GetSVGFlick()[GetAxis()]);
  m_Touched = m_Touched && touch.touchDown;
  if (!m_Touched) return;
  if (m_Locked) {  // drags during the lock are discarded
    m_LastPos = position;
    return;
  }
  if (g_PollRate > 0) {
    m_Velocity = Vector4(0);
    m_Velocity[GetAxis()] = (position - m_LastPos)[GetAxis()] / g_PollRate;
  }
  if (glm::length(position - m_TouchPos) > kDragStarts) ReleaseButtons();
  m_LastPos = position;
}

// A list that was pulled beyond an end only springs back.
void MenuScrollPanel::Fling(float velocity) {
  const bool isLeaving = GetOvershoot(GetScrollOffset()[GetAxis()]) * velocity > 0;
  m_Velocity[GetAxis()] = isLeaving ? 0 : velocity;
}

// The mouse wheel scrolls the list under the pointer.
void MenuScrollPanel::FollowWheel() {
  constexpr float kGlidePerNotch = 180;  // scene units
  if (Input::GetWheel() == 0 || m_Touched || !m_SVGGroup->IsShown()) return;
  const auto bounds = GetBounds();
  if (!bounds || !MenuLayer::PointInBounds(m_MenuLayer->GetPointerSVGPos(), *bounds)) return;
  MenuHost::Get().holdTouch();
  if (!m_Locked) m_Velocity[GetAxis()] += Input::GetWheel() * kGlidePerNotch * kDrag;
}

// A drag must press neither a row nor a button on a row.
void MenuScrollPanel::ReleaseButtons() {
  for (MenuOption* row : m_MenuOptions) row->LoseFocus(true);
  for (int i = 0; i < m_MenuLayer->GetNumOptions(); i++) {
    MenuOption& option = *m_MenuLayer->GetOption(i);
    if (m_SVGGroup && option.GetEntity() && option.GetEntity()->IsWithin(*m_SVGGroup)) option.LoseFocus(true);
  }
}

// Returns the scroll offset for this frame.
Vector4 MenuScrollPanel::Move() {
  Vector4 offset = GetScrollOffset();
  if (m_Locked && m_AnimateToLockedPos) {
    m_Velocity = Vector4(0);
    const Vector4 distance = m_LockedPos - offset;
    if (glm::dot(distance, distance) >= 1 && kGlide * g_PollRate <= 1) return offset + distance * (kGlide * g_PollRate);
    m_Locked = !m_ReleaseLockWhenAnimatedToLockPos;
    return m_LockedPos;
  }
  offset += m_Velocity * g_PollRate;
  if (!m_Locked) SpringBackAtEnds(offset);
  return offset;
}

// Beyond an end, a drag moves the list only half as far, and the list springs back on release.
void MenuScrollPanel::SpringBackAtEnds(Vector4& offset) {
  float &position = offset[GetAxis()], &velocity = m_Velocity[GetAxis()];
  const float overshoot = GetOvershoot(position);
  if (overshoot == 0) return;
  if (!m_Touched) position -= overshoot * (1 - kOvershootKept);
  const bool isReturning = overshoot * velocity < 0;
  if (isReturning) return;
  if (m_Touched) position -= velocity * g_PollRate / 2;
  velocity = 0;
}
