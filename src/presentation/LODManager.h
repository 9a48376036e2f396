#pragma once
#include "core/framework/DebugMenu.h"
#include "core/framework/Singleton.h"

// How finely the world is drawn. Set once from the screen; the developer menu changes it.
class LODManager : public Singleton<LODManager> {
  friend Singleton;

 public:
  void Init();      // once, as the game starts
  void Update() {}  // every frame

  bool GetPostEnabled() const { return m_PostEnabled; }
  void SetPostEnabled(bool enabled);
  int GetRenderTargetAntiAliasing() const { return m_AntiRenderTargetAALevel; }
  void SetRenderTargetAntiAliasing(int level);  // samples a pixel: 1, 2 or 4
  int GetRenderBufferWidth() const { return m_renderBufferWidth; }
  int GetRenderBufferHeight() const { return m_renderBufferHeight; }
  float GetCloudShadowRenderTargetScale() const { return 0.25f; }
  bool DoGameObjectScreenCulling() const { return m_DoGameObjectScreenCulling; }

 private:
  LODManager();

  bool m_DoGameObjectScreenCulling = false, m_PostEnabled = true;
  int m_renderBufferWidth, m_renderBufferHeight;
  int m_AntiRenderTargetAALevel = 1;
};
