#pragma once
#include <optional>

#include "core/framework/Singleton.h"
#include "core/framework/debug/DebugMenu.h"
#include "engine/drawing/Quality.h"

// How finely the world is drawn. It begins in the size of the window, with plain edges; where somebody watches, it goes
// on to what the machine can bear. The developer menu changes it, too.
class LODManager : public Singleton<LODManager> {
  friend Singleton;

 public:
  void Init();    // once, as the game starts
  void Update();  // every frame
  // The first search for what the machine can bear is over, or nobody watches: the load screen may go.
  bool IsSettled() const;

  // Whether the world's picture is finished before it is shown: brought to full size, with shadows of clouds.
  bool GetPostEnabled() const { return m_PostEnabled; }
  void SetPostEnabled(bool enabled);
  int GetRenderTargetAntiAliasing() const { return m_AntiRenderTargetAALevel; }
  void SetRenderTargetAntiAliasing(int level);  // samples a pixel: 1, 2 or 4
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
  std::optional<Quality> m_quality;  // once pictures of the island are timed
  int64_t m_lastFrame = 0;
  Kiv::DebugMenu::Entry m_DebugMenuEntryTogglePost, m_DebugMenuEntryGameObjectScreenCulling, m_AADebugOption;
};
