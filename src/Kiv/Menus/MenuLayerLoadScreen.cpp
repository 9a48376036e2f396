/*
 * Runs the loading screen: a current state moves towards a wanted one, and Process shows it as the
 * opacity of the whole scene. LoadSplash can fetch the seasonal image beforehand; Initialize then
 * looks up the entities, sets the images and lets go of the early copy. In Process the fade comes
 * first, then the logo plays frame by frame, and the spinner waits for both. The bar, the status
 * text and the blocking of touches depend on the same two values. Entities that the scene lacks
 * stay null and are skipped.
 */
#include "Kiv/Menus/MenuLayerLoadScreen.h"

#include <algorithm>
#include <string>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/input/InputManager.h"

namespace {

// The boot season is the index, so the order has to match its numbers, 0 to 3.
constexpr const char* kSplashes[] = {"SVG/PNG/loadingSplashs", "SVG/PNG/loadingSplash_Summer",
                                     "SVG/PNG/loadingSplash_Autumn", "SVG/PNG/loadingSplash_Winter"};
constexpr float kStatusInterval = .5f;  // seconds

// Pads to two digits: frame 7 ends in 07, frame 42 in 42.
std::string logoFrame(int frame) {
  return "SVG/PNG/AnimatedLogo/TavrinLogo_" + std::string(frame < 10 ? "0" : "") + std::to_string(frame);
}

// Returns null for an unknown season.
const char* splashOfBootSeason() {
  const int season = MenuHost::Get().getBootSeason();
  return season >= 0 && season < int(std::size(kSplashes)) ? kSplashes[season] : nullptr;
}

template <class Entity>
Entity* as(SVGEntity* entity) {
  return dynamic_cast<Entity*>(entity);
}

}  // namespace

MenuLayerLoadScreen::~MenuLayerLoadScreen() {
  // Another screen may have registered itself since, and its pointer has to stay.
  if (s_Instance == this) s_Instance = nullptr;
}

void MenuLayerLoadScreen::LoadSplash() {
  if (const char* splash = splashOfBootSeason()) s_Splash = TexturePageLoader::LoadLooseTexture(splash);
}

bool MenuLayerLoadScreen::Initialize() {
  s_Instance = this;
  m_LoadingRoot = Find("Loading_NULL");
  m_LoadingBar = Find("LoadingBar");
  m_LoadFill = as<SVGPanel>(Find("LoadFill"));
  m_StatusText = as<SVGText>(Find("StatusText"));
  m_LoadingSpinner = Find("LoadingSpinner");
  m_TavrinLogo = as<SVGImage>(Find("TavrinLogo"));
  m_loadingSplash = as<SVGImage>(Find("loadingSplash"));
  if (m_LoadingSpinner) m_LoadingSpinner->SetVisible(false);
  if (m_TavrinLogo) {
    m_TavrinLogo->SetTextureFromPath(logoFrame(m_LogoFrame));
    m_TavrinLogo->SetVisible(false);
  }
  if (const char* splash = splashOfBootSeason(); splash && m_loadingSplash) m_loadingSplash->SetTextureFromPath(splash);
  // Released after the image has been set from the same path, so the early texture is still held
  // at that moment.
  s_Splash.reset();
  if (m_LoadingRoot) m_LoadingRoot->SetOpacity(m_CurrentState);
  return MenuLayer::Initialize();
}

void MenuLayerLoadScreen::EnterPage() {
  if (m_StatusText) m_StatusText->SetText("");
  m_StatusTextTimer = 0;
  MenuLayer::EnterPage();
}

bool MenuLayerLoadScreen::SetLoadScreen(bool visible) {
  m_DesiredAlpha = visible ? 1 : 0;
  // Only some pages process and draw this layer. On all others the fade would never end, and touches stay blocked.
  if (!visible && !IsActive()) m_CurrentState = 0;
  // The exact comparison works because Fade lands on the target itself.
  return m_DesiredAlpha == m_CurrentState;
}

bool MenuLayerLoadScreen::IsFullyVisible() const {
  return m_DesiredAlpha == 1 && m_CurrentState == 1 && m_LogoFrame == m_MaxLogoFrame;
}

void MenuLayerLoadScreen::Process() {
  MenuLayer::Process();
  if (m_CurrentState != m_DesiredAlpha)
    Fade();
  else if (m_DesiredAlpha > 0 && m_LogoEnabled && m_LogoFrame < m_MaxLogoFrame)
    PlayLogo();
  FitSplash();
  ShowProgress();
  ShowStatus();
  ShowSpinner();
  if (m_LoadingRoot) m_LoadingRoot->SetOpacity(m_CurrentState);

  if (m_DesiredAlpha > 0) {  // no touch reaches the world, nor the buttons that the screen covers
    MenuControllers::ResetTouchData();
    MenuHost::Get().holdTouch();
    InputManager::Instance().ConsumeInput();
  }
  // A visible logo marks textures that are still to be freed, as FreeTextures hides it. Without
  // this test they would be replaced again in each hidden frame.
  if (IsFullyHidden() && m_TavrinLogo && m_TavrinLogo->IsVisible()) FreeTextures();
}

void MenuLayerLoadScreen::Fade() {
  // The clamp prevents overshooting. With a poll rate of .1 the step is .2, so a state of .1 on
  // its way to 0 moves by -.1 and ends at 0.
  const float step = m_FadeInSpeed * g_PollRate;
  m_CurrentState += std::clamp(m_DesiredAlpha - m_CurrentState, -step, step);
}

void MenuLayerLoadScreen::PlayLogo() {
  if (m_TavrinLogo) m_TavrinLogo->SetVisible(true);
  // Advances one image at most and drops the time left over, so slow polling slows the logo down
  // instead of skipping images. The 91 steps take at least 91/60, about 1.5 seconds.
  m_LogoTimer += g_PollRate;
  if (m_LogoTimer < m_LogoFrameRate) return;
  m_LogoTimer = 0;
  m_LogoFrame++;
  if (m_TavrinLogo) m_TavrinLogo->SetTextureFromPath(logoFrame(m_LogoFrame));
}

// Enlarges the image on windows that are wider than it.
void MenuLayerLoadScreen::FitSplash() {
  if (!m_loadingSplash || m_loadingSplash->GetSize().x <= 0) return;
  // A window 1500 wide gives an image of 1000 the scale 1.5; for a window of 800 the scale stays
  // 1.
  m_loadingSplash->SetScale(std::max(1.f, (GetRightX() - GetLeftX()) / m_loadingSplash->GetSize().x));
}

void MenuLayerLoadScreen::ShowProgress() {
  const bool isShown = MenuHost::Get().areTablesReady() && m_NumLoadingTasks > 0 && m_CurrentState == m_DesiredAlpha;
  if (m_LoadingBar) m_LoadingBar->SetVisible(isShown);
  // 3 of 4 tasks give .75. No tasks give 0 instead of a division by zero, and the clamp below
  // limits 5 of 4 to a full bar.
  const float progress = m_NumLoadingTasks > 0 ? float(m_NumLoadingTasksComplete) / float(m_NumLoadingTasks) : 0;
  if (m_LoadFill) m_LoadFill->SetHorizontalFillCrop(clamp01(progress));
}

// Says whether newer tables are being looked for or downloaded.
void MenuLayerLoadScreen::ShowStatus() {
  if (m_DesiredAlpha == 1 && m_StatusTextTimer <= 0 && m_StatusText) {
    const MenuHost& host = MenuHost::Get();
    const int download = host.areTablesReady() ? MenuHost::eIdle : host.getDownload();
    if (download == MenuHost::eIdle) {
      m_StatusText->SetText("");
    } else {
      m_StatusText->SetTextTag(download == MenuHost::eDownloadingUpdates ? "DownloadingUpdates" : "CheckingForUpdates");
      // Keeps a message for about half a second, even if the download ends sooner. An empty text
      // starts no timer, so a new download shows in the next frame.
      m_StatusTextTimer = kStatusInterval;
    }
  }
  if (m_StatusTextTimer > 0) m_StatusTextTimer -= g_PollRate;
}

void MenuLayerLoadScreen::ShowSpinner() {
  if (m_SpinnerAlpha >= 1 || !IsFullyVisible() || !m_LoadingSpinner) return;
  // Appears over two frames, at .5 and then 1, after which the test above ends the work for good.
  m_SpinnerAlpha += .5f;
  m_LoadingSpinner->SetOpacity(m_SpinnerAlpha);
  m_LoadingSpinner->SetVisible(true);
}

// The logo and the splash image are large, and neither is shown again.
void MenuLayerLoadScreen::FreeTextures() {
  // The logo has to exist here; Process tests that before the call.
  m_TavrinLogo->SetTexture("Fill32.png");
  m_TavrinLogo->SetVisible(false);
  if (!m_loadingSplash) return;
  m_loadingSplash->SetTexture("Fill32.png");
  m_loadingSplash->SetColour({0, 0, 0, 1});
}
