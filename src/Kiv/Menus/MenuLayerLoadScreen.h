#pragma once
#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"

// Covers the game while it starts and while the world loads, with a seasonal image, an animated logo and a progress
// bar. It blocks all touches while it is shown, so it must be in front of all other layers.
class MenuLayerLoadScreen : public MenuLayer {
 public:
  ~MenuLayerLoadScreen() override;
  static MenuLayerLoadScreen* GetInstance() { return s_Instance; }  // null before the boot menus are there

  // Loads the seasonal image for Initialize. That takes as long as all boot menus, so it gets a frame of its own.
  static void LoadSplash();

  // Fades in or out; returns true once the fade is complete.
  bool SetLoadScreen(bool visible);
  bool IsFullyVisible() const;  // the logo is complete as well
  bool IsFullyHidden() const { return m_DesiredAlpha == 0 && m_CurrentState == 0; }
  void EnableLogo() { m_LogoEnabled = true; }  // the logo animation starts when the screen is fully shown

  // The bar shows the fraction of tasks that are complete.
  void ResetLoadingBar() { m_NumLoadingTasks = m_NumLoadingTasksComplete = 0; }
  void AddTasks(int numTasks) { m_NumLoadingTasks += numTasks; }
  static void CompleteTasks(int numTasks) {
    if (s_Instance) s_Instance->m_NumLoadingTasksComplete += numTasks;
  }

  bool Initialize() override;
  void Process() override;
  void EnterPage() override;

 private:
  static constexpr float m_FadeInSpeed = 2;  // per second
  static constexpr int m_MaxLogoFrame = 92;
  static constexpr float m_LogoFrameRate = 1 / 60.f;  // seconds, at least

  void Fade();
  void PlayLogo();
  void FitSplash();
  void ShowProgress();
  void ShowStatus();
  void ShowSpinner();
  void FreeTextures();

  static inline MenuLayerLoadScreen* s_Instance = nullptr;
  static inline std::shared_ptr<const TexturePageLoader::TextureMapping> s_Splash;  // until Initialize shows it
  float m_DesiredAlpha = 1, m_CurrentState = 1;
  SVGEntity* m_LoadingRoot = nullptr;
  SVGEntity* m_LoadingSpinner = nullptr;
  SVGImage *m_TavrinLogo = nullptr, *m_loadingSplash = nullptr;
  SVGText* m_StatusText = nullptr;
  SVGEntity* m_LoadingBar = nullptr;
  SVGPanel* m_LoadFill = nullptr;
  bool m_LogoEnabled = false;
  float m_SpinnerAlpha = 0;
  int m_LogoFrame = 1;
  float m_LogoTimer = 0, m_StatusTextTimer = 0;  // seconds
  int m_NumLoadingTasks = 0, m_NumLoadingTasksComplete = 0;
};
