#include "core/framework/debug/DebugMenu.h"

#include <algorithm>
#include <utility>

#include "core/framework/debug/DebugMenuCategory.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/input/Input.h"

namespace Kiv {

DebugMenu::DebugMenu() {
  RefreshSizes();
  m_DebugMenuEntryPerformanceHUD = AddDebugMenuItem("PERFORMANCE", " ", [this] { TogglePerformanceHUD(); });
  EnablePerformanceHUD(false);
}

DebugMenu::~DebugMenu() = default;

// ---- entries ----

DebugMenu::Entry DebugMenu::AddDebugMenuItem(std::string path, std::string title, std::function<void()> callback) {
  auto entry = std::make_shared<DebugMenuEntry>();
  entry->SetPath(std::move(path));
  entry->m_Title = std::move(title);
  entry->m_Callback = std::move(callback);
  m_DebugMenuItems.push_back(entry);
  m_Dirty = true;
  return entry;
}

void DebugMenu::RemoveDebugMenuItem(const Entry& entry) {
  std::erase(m_DebugMenuItems, entry);
  m_Dirty = true;
}

void DebugMenu::BuildCategories() {
  const bool moved = std::any_of(m_DebugMenuItems.begin(), m_DebugMenuItems.end(),
                                 [](const Entry& entry) { return entry->m_PathDirty; });
  if (m_Root && !m_Dirty && !moved) return;
  m_Root = std::make_unique<DebugMenuCategory>();
  for (const Entry& entry : m_DebugMenuItems) {
    entry->m_PathDirty = false;
    m_Root->Add(entry, entry->GetPath());
  }
  m_Dirty = false;
}

// ---- opening ----

void DebugMenu::Open() { SetOpen(true); }
void DebugMenu::Close() { SetOpen(false); }

void DebugMenu::SetOpen(bool open) {
  m_Open = open;
  m_OpenedFrame = Clock::GetFrame();
  if (s_SetMenuRootVisible) s_SetMenuRootVisible(!open);
}

void DebugMenu::Update() {
  if (Input::WasKeyReleased("F1")) SetOpen(!m_Open);
  if (m_Open) {
    m_InputBlockFrames = 5;
    m_DebugMenuTaps = 0;
    m_DebugTapTimer = 0;
    return;
  }
  if (m_InputBlockFrames > 0) --m_InputBlockFrames;

  m_DebugTapTimer -= Clock::GetDelta();
  if (m_DebugTapTimer < 0) m_DebugMenuTaps = 0;
  if (m_AllowSecretTaps) CountSecretTaps();
}

void DebugMenu::CountSecretTaps() {
  const float width = float(ImmediateGui::GetWidth()), height = float(ImmediateGui::GetHeight());
  bool bottomLeft = false, topLeft = false;
  for (const FingerTouch& touch : Input::GetTouches()) {
    if (touch.phase == FingerTouch::eEnded || touch.phase == FingerTouch::eCancelled) continue;
    if (touch.position.x >= 0.15f * width) continue;
    if (touch.position.y < 0.15f * height) bottomLeft = true;
    if (touch.position.y > 0.85f * height) topLeft = true;
  }

  if (bottomLeft && topLeft && !m_DebugTapDown) {
    ++m_DebugMenuTaps;
    m_DebugTapTimer = 1;
    m_DebugTapDown = true;
  }
  if (!topLeft) m_DebugTapDown = false;
  if (!bottomLeft) {
    m_DebugTapDown = false;
    m_DebugMenuTaps = 0;
    return;
  }
  if (m_DebugMenuTaps >= 5) {
    Open();
    m_DebugMenuTaps = 0;
  }
}

// ---- drawing ----

void DebugMenu::RefreshSizes() {
  m_ScreenWidth = ImmediateGui::GetWidth();
  m_ScreenHeight = ImmediateGui::GetHeight();
  const float width = float(m_ScreenWidth), height = float(m_ScreenHeight);
  DebugMenuCategory::RefreshSizes(width, height);
  m_PerfHUDLabelRect = {0.88f * width, 0, 0.12f * width, 0.07f * height};
  m_PerfHUDFontSize = int(std::clamp(0.03f * height, 10.f, 40.f));
}

void DebugMenu::EnablePerformanceHUD(bool enable) {
  m_LastFrameTime = Clock::GetRealTime();
  m_PerformanceHUDEnabled = enable;
  m_DebugMenuEntryPerformanceHUD->m_Title = std::string("Performance HUD:") + (enable ? "True" : "False");
}

void DebugMenu::RenderOnGUI() {
  if (ImmediateGui::GetWidth() != m_ScreenWidth || ImmediateGui::GetHeight() != m_ScreenHeight) RefreshSizes();
  DrawPerformanceHUD();
  // The tap that opens the menu must not press the button that appears below it.
  if (!m_Open || m_OpenedFrame == Clock::GetFrame()) return;
  BuildCategories();
  m_Root->Draw();
}

// Counts rendered frames rather than steps, which always run 40 times a second.
void DebugMenu::DrawPerformanceHUD() {
  if (!m_PerformanceHUDEnabled) return;
  if (m_LastFrame != Drawing::GetFrameNumber()) {
    const double now = Clock::GetRealTime();
    m_FrameRate.AddFrame(now - std::exchange(m_LastFrameTime, now));
    m_LastFrame = Drawing::GetFrameNumber();
  }
  ImmediateGui::DrawFill(m_PerfHUDLabelRect, {0.3f, 0.3f, 0.3f, 0.5f});
  ImmediateGui::DrawLabel(m_PerfHUDLabelRect, m_FrameRate.GetText(), float(m_PerfHUDFontSize),
                          ImmediateGui::eUpperRight);
}

}  // namespace Kiv
