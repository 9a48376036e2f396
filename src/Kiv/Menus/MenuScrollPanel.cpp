#include "Kiv/Menus/MenuScrollPanel.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/XmlValues.h"
#include "engine/base/Numbers.h"
#include "engine/input/Input.h"

namespace {
constexpr float kDragStarts = 60;      // scene units from where the touch began; from then on no row fires
constexpr float kGlide = 10;           // share of the way to a locked place, a second
constexpr float kDrag = 4;             // share of the speed that is lost, a second
constexpr float kOvershootKept = .8f;  // a step
}  // namespace

// ---- set-up ----

void MenuScrollPanel::SetMenuData(MenuLayer& layer, const pugi::xml_node& element) {
  m_MenuLayer = &layer;
  SetName(element.attribute("name").value());
  int number = 0;
  readNumber(element.attribute("vertical").value(), number);
  m_axis = number != 0 || beginsWithOneOf("tT", element, "vertical") ? 1 : 0;
  m_Recycling = beginsWithOneOf("tT", element, "recycling");
  const SVGResource* scene = layer.GetSVGResource();
  if (!scene) return;
  m_SVGGroup = scene->FindGroup(GetName());
  if (m_SVGGroup) m_SVGGroup->CreatePivot();
  if (const char* clipBox = element.attribute("clipbox").value(); *clipBox) m_ClipBox = scene->Find(clipBox);
}

void MenuScrollPanel::AddMenuOption(MenuOption& option) {
  m_MenuOptions.push_back(&option);
  m_VirtualSize = GetNumMenuOptions();
  MeasureRows();
}

// The first two rows tell where all others stand.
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
  const int place = itemIndex - m_StartIndex % rows;
  return m_StartIndex + (place < 0 ? place + rows : place);
}

void MenuScrollPanel::RefreshItems() {
  const int rows = GetNumMenuOptions();
  for (int i = 0; i < rows; i++) m_MenuOptions[size_t((m_StartIndex + i) % rows)]->Refresh(m_StartIndex + i);
  HideRowsBeyondEnd();
}

void MenuScrollPanel::MoveRow(int slot, int virtualIndex) {
  if (SVGEntity* row = m_MenuOptions[size_t(slot)]->GetEntity())
    row->SetPosition(Vector4(m_StartPosition + m_Spacing * float(virtualIndex), 0));
}

// Brings a row that cannot be seen to the end where one is missing. The answer is by how many entries the front moved:
// 1, -1, or 0 when all rows are where they belong.
int MenuScrollPanel::RecycleRow() {
  const int rows = GetNumMenuOptions();
  SVGEntity* frontRow = rows > 0 ? m_MenuOptions[size_t(m_StartIndex % rows)]->GetEntity() : nullptr;
  if (!frontRow) return 0;
  const SVGEntity::Bounds front = frontRow->GetBounds();
  const float windowStart = GetClipBounds().tl[m_axis];

  const int start = m_StartIndex;
  int moved = 0;
  if (front.br[m_axis] < windowStart && m_StartIndex < m_VirtualSize - rows)
    moved = m_StartIndex++ + rows;
  else if (front.tl[m_axis] - m_SpaceBetweenItems[m_axis] > windowStart && m_StartIndex > 0)
    moved = --m_StartIndex;
  else
    return 0;
  MoveRow(moved % rows, moved);
  m_MenuOptions[size_t(moved % rows)]->Refresh(moved);
  HideRowsBeyondEnd();
  return m_StartIndex - start;
}

// In one direction only: a row that gives way under the finger is smaller than its place and would go to and fro.
void MenuScrollPanel::RecycleRows() {
  const int way = RecycleRow();
  while (way != 0 && RecycleRow() == way) {
  }
}

// ---- places ----

SVGEntity::Bounds MenuScrollPanel::GetClipBounds() const {
  if (m_ClipBox) return m_ClipBox->GetBoundsExlcudeChildren();
  return {m_MenuLayer->ScreenSpaceToSVGSpace({0, 0}), m_MenuLayer->ScreenSpaceToSVGSpace({1, 1})};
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
  Vector4 position(0);
  position[m_axis] = m_StartPosition[m_axis] + m_Spacing[m_axis] * itemIndex;
  return position;
}

// The offset at which the last entry has come into the window.
float MenuScrollPanel::GetEndLimit() const {
  const SVGEntity::Bounds window = GetClipBounds();
  if (m_axis == 0 && !m_Recycling && m_SVGGroup)
    return std::min(window.br.x - m_SVGGroup->GetBounds().br.x + GetScrollOffset().x, 0.f);
  const float list = m_Spacing[m_axis] * (float(m_VirtualSize) + .5f) + m_SpaceBetweenItems[m_axis];
  return std::min(window.br[m_axis] - window.tl[m_axis] - list, 0.f);
}

// ---- scrolling ----

void MenuScrollPanel::Reset() {
  m_Touched = false;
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
  m_LockedPos[m_axis] = std::clamp(position[m_axis], GetEndLimit(), 0.f);
  if (!animateTransition) SetScrollOffset(m_LockedPos);
  m_Velocity = Vector4(0);
  m_Locked = true;
}

void MenuScrollPanel::Process() {
  KIVNode::Process();
  if (!m_MenuLayer->HasFocus() || !m_SVGGroup || !m_SVGGroup->IsVisible() || !m_IsProcessEnabled) return;
  const MenuRoot* root = MenuRoot::Instance();
  const bool isDeveloping = root && root->DevelopmentMenusEnabled() && !Input::GetTextEntry().isOpen;
  if (isDeveloping && Input::WasKeyPressed("r")) Reset();

  FollowTouch();
  SetScrollOffset(Move());
  if (m_Recycling) RecycleRows();
  m_Velocity *= std::max(1 - kDrag * g_PollRate, 0.f);
}

void MenuScrollPanel::FollowTouch() {
  const TouchData& touch = MenuControllers::GetTouchData(0);
  const Vector2 place = m_MenuLayer->GetSVGPos();
  if (touch.touchThisFrame) {
    const auto bounds = GetBounds();
    if (bounds && MenuLayer::PointInBounds(place, *bounds)) {
      m_Touched = true;
      m_TouchPos = m_LastPos = place;
    }
  }
  m_Touched = m_Touched && touch.touchDown;
  if (!m_Touched) return;
  if (m_Locked) {  // what the finger does meanwhile moves nothing, also not later
    m_LastPos = place;
    return;
  }
  if (g_PollRate > 0) {
    m_Velocity = Vector4(0);
    m_Velocity[m_axis] = (place[m_axis] - m_LastPos[m_axis]) / g_PollRate;
  }
  if (glm::length(place - m_TouchPos) > kDragStarts)
    for (MenuOption* option : m_MenuOptions) option->LoseFocus(true);
  m_LastPos = place;
}

// Where the list stands after this step.
Vector4 MenuScrollPanel::Move() {
  Vector4 offset = GetScrollOffset();
  if (m_Locked && m_AnimateToLockedPos) {
    m_Velocity = Vector4(0);
    const Vector4 way = m_LockedPos - offset;
    if (glm::dot(way, way) >= 1 && kGlide * g_PollRate <= 1) return offset + way * (kGlide * g_PollRate);
    m_Locked = !m_ReleaseLockWhenAnimatedToLockPos;
    return m_LockedPos;
  }
  offset += m_Velocity * g_PollRate;
  if (!m_Locked) KeepWithinEnds(offset);
  return offset;
}

// Beyond an end the finger moves the list only half as far, and without a finger it comes back.
void MenuScrollPanel::KeepWithinEnds(Vector4& offset) {
  float &place = offset[m_axis], &speed = m_Velocity[m_axis];
  float end = 0;
  if (!(place > 0 && speed >= 0)) {
    end = GetEndLimit();
    if (!(place < end && speed <= 0)) return;
  }
  place = m_Touched ? place - speed * g_PollRate / 2 : end + (place - end) * kOvershootKept;
  speed = 0;
}
