#pragma once
#include <optional>

#include "core/framework/Singleton.h"
#include "core/framework/debug/DebugMenu.h"
#include "engine/drawing/Quality.h"

// The world's render resolution and MSAA level. It starts at window size without MSAA and, when frames are being timed,
// adapts to the hardware through Quality. The developer menu can change it too.
class LODManager : public Singleton<LODManager> {
  friend Singleton;

 public:
  void Init();    // once, as the game starts
  void Update();  // every frame
  // True once the initial quality level is found, or if frames are not timed. The load screen waits for this.
  bool IsSettled() const;

  // Whether the post-processing pass (upscaling and cloud shadows) runs.
  bool GetPostEnabled() const { return m_PostEnabled; }
  void SetPostEnabled(bool enabled);
  int GetRenderTargetAntiAliasing() const { return m_AntiRenderTargetAALevel; }
  void SetRenderTargetAntiAliasing(int level);                             // MSAA samples: 1, 2 or 4
  void SetRenderBufferScale(float scale) { m_renderBufferScale = scale; }  // of the window's width and height
  int GetRenderBufferWidth() const;
  int GetRenderBufferHeight() const;
  float GetCloudShadowRenderTargetScale() const { return 0.25f; }
  // Whether buildings outside of the view are switched off.
  bool DoGameObjectScreenCulling() const { return m_DoGameObjectScreenCulling; }

  void DBGTogglePost() { SetPostEnabled(!m_PostEnabled); }
  void DBGCycleAA();
  void DBGToggleGOCulling();
  void DBGKillBuildingRender();
  void DBGResetBuildings();

 private:
  LODManager() { InitQualityDefaults(); }
  void InitQualityDefaults();

  bool m_DoGameObjectScreenCulling = false, m_PostEnabled = true;
  float m_renderBufferScale = 1;
  int m_AntiRenderTargetAALevel = 1;
  std::optional<Quality> m_quality;  // created when frame timing starts
  int64_t m_lastFrame = 0;
  Kiv::DebugMenu::Entry m_DebugMenuEntryTogglePost, m_DebugMenuEntryGameObjectScreenCulling, m_AADebugOption;
};
