#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/framework/Singleton.h"
#include "core/framework/debug/FrameRateCounter.h"
#include "engine/base/Maths.h"

namespace Kiv {

class DebugMenuCategory;

// The hidden menu for developers, drawn on top of everything. Any system can add commands to it:
//
//   m_entry = Kiv::DebugMenu::Instance().AddDebugMenuItem("WORLD/Grid", "Show", [this] { Show(); });
//   m_entry->m_Title = "Hide";
//
// In a game that was started with --developer, F1 opens and closes it; so does a finger that holds the bottom left
// corner while another taps the top left one five times. An object must remove its commands before it is destroyed.
class DebugMenu : public Singleton<DebugMenu> {
 public:
  // A command. Its owner may change it at any time, even from its own callback.
  class DebugMenuEntry {
   public:
    std::string m_Title = "DebugMenuItem";
    std::function<void()> m_Callback;
    bool m_IsHidden = false;

    // Nested categories, separated by "/".
    const std::string& GetPath() const { return m_Path; }
    void SetPath(std::string path) { m_Path = std::move(path), m_PathDirty = true; }

   private:
    friend class DebugMenu;
    std::string m_Path;
    bool m_PathDirty = true;
  };
  using Entry = std::shared_ptr<DebugMenuEntry>;

  Entry AddDebugMenuItem(std::string path, std::string title, std::function<void()> callback);
  void RemoveDebugMenuItem(const Entry& entry);
  const std::vector<Entry>& GetDebugMenuItems() const { return m_DebugMenuItems; }  // in the order of adding

  void Open();
  void Close();
  bool IsOpen() const { return m_Open; }
  // True while the menu is open and for a few steps after, when nothing else gets touches.
  bool ShouldBlockInput() const { return m_Open || m_InputBlockFrames > 0; }
  void AllowSecretTaps(bool allow) { m_AllowSecretTaps = allow; }

  void EnablePerformanceHUD(bool enable);
  void TogglePerformanceHUD() { EnablePerformanceHUD(!m_PerformanceHUDEnabled); }
  float GetPerformanceHUDYOffset() const { return m_PerformanceHUDEnabled ? m_PerfHUDLabelRect.height : 0; }
  int GetOverlayFontSize() const { return m_PerfHUDFontSize; }

  // Recomputes the layout. RenderOnGUI does this when the screen size changes.
  void RefreshSizes();

  // Called by the DeveloperMenu component, once per step and once in the immediate GUI pass.
  void Update();
  void RenderOnGUI();

  // Hides the game's interface while the menu is open. The interface sets this hook when it starts.
  static inline std::function<void(bool visible)> s_SetMenuRootVisible;

 private:
  friend Singleton;
  DebugMenu();
  ~DebugMenu();

  void SetOpen(bool open);
  void CountSecretTaps();
  void DrawPerformanceHUD();
  void BuildCategories();

  std::vector<Entry> m_DebugMenuItems;
  std::unique_ptr<DebugMenuCategory> m_Root;  // rebuilt from the entries when one was added, removed or moved
  bool m_Dirty = true;

  bool m_Open = false;
  int64_t m_OpenedFrame = -1;
  int m_InputBlockFrames = 0;

  bool m_AllowSecretTaps = true;
  int m_DebugMenuTaps = 0;
  float m_DebugTapTimer = 1;  // seconds until the tap count is reset
  bool m_DebugTapDown = false;

  Entry m_DebugMenuEntryPerformanceHUD;
  bool m_PerformanceHUDEnabled = false;
  FrameRateCounter m_FrameRate;
  int64_t m_LastFrame = 0;
  double m_LastFrameTime = 0;  // real time in seconds
  Rect m_PerfHUDLabelRect;
  int m_PerfHUDFontSize = 10;
  int m_ScreenWidth = 0, m_ScreenHeight = 0;
};

}  // namespace Kiv
