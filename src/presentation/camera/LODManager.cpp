/*
 * Chooses the scale and MSAA level of the world's render buffer and serves the performance entries
 * of the developer menu. Update passes frame times to a Quality object, made on the first timed
 * frame, and copies its level into the values that the getters return. Menu entries stay null
 * until Init, so the setters check them before they rewrite a title.
 */
#include "presentation/camera/LODManager.h"

#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "engine/app/Device.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/backends/Graphics.h"

static std::string titleOf(const char* name, bool isOn) { return std::string(name) + (isOn ? "True" : "False"); }

// Low memory is only recorded: textures keep their full size on every device.
void LODManager::InitQualityDefaults() {
  constexpr int kLittleMemory = 750;  // megabytes
  const int memory = Device::GetMemoryMegabytes();
  Kiv::Debug::Log("Screen ", Drawing::GetWidth(), " x ", Drawing::GetHeight(), ", memory ", memory);
  if (memory < kLittleMemory) Kiv::Debug::Log("Detected memory < 750mb , Forcing a mipmap drop");
  // Member initialisers have run by now, so the scale is 1 and this logs the window's own size.
  Kiv::Debug::Log("Render buffer ", GetRenderBufferWidth(), " x ", GetRenderBufferHeight());
}

void LODManager::Init() {
  auto& menu = Kiv::DebugMenu::Instance();
  m_DebugMenuEntryTogglePost = menu.AddDebugMenuItem("PERFORMANCE/LOD", "POST", [this] { DBGTogglePost(); });
  m_DebugMenuEntryGameObjectScreenCulling = menu.AddDebugMenuItem(
      "PERFORMANCE/DEBUG", titleOf("GO Culling:", m_DoGameObjectScreenCulling), [this] { DBGToggleGOCulling(); });
  menu.AddDebugMenuItem("PERFORMANCE/DEBUG", "Killl Building Render", [this] { DBGKillBuildingRender(); });
  menu.AddDebugMenuItem("PERFORMANCE/DEBUG", "Reset Buildings", [this] { DBGResetBuildings(); });
  m_AADebugOption = menu.AddDebugMenuItem("PERFORMANCE/LOD", "AA", [this] { DBGCycleAA(); });
  // Called after the entry exists, so that its plain title gains the current state.
  SetPostEnabled(true);
}

// Only frames of the fully loaded island are timed. Splash frames are too fast and loading frames too slow to be
// representative.
void LODManager::Update() {
  constexpr float kBudget = 25, kSoftwareBudget = 50;  // milliseconds
  const float took = Drawing::GetFrameTime();
  const GameWorld* world = GameWorld::GetInstance();
  // A frame time of 0 means that there is no measurement. The frame number keeps a second call
  // within one frame from counting its time twice.
  if (took == 0 || Drawing::GetFrameNumber() == m_lastFrame || !world || !world->IsFullyLoaded()) return;
  m_lastFrame = Drawing::GetFrameNumber();
  // The first timed frame only creates the object and applies its starting level; its own time is
  // not added. Later frames reach the setters only when AddFrameTime returns true, so a level
  // picked in the menu holds until then.
  if (!m_quality) {
    const bool isSoftware = Graphics::Get().IsSoftware();
    m_quality.emplace(isSoftware, isSoftware ? kSoftwareBudget : kBudget);
  } else if (!m_quality->AddFrameTime(took)) {
    return;
  }
  SetRenderBufferScale(m_quality->GetLevel().scale);
  SetRenderTargetAntiAliasing(m_quality->GetLevel().samples);
}

// Without a Quality object, a frame time of 0 counts as settled. Otherwise the load screen would
// wait for measurements that do not come.
bool LODManager::IsSettled() const { return m_quality ? m_quality->IsSettled() : Drawing::GetFrameTime() == 0; }

void LODManager::SetPostEnabled(bool enabled) {
  m_PostEnabled = enabled;
  if (m_DebugMenuEntryTogglePost) m_DebugMenuEntryTogglePost->m_Title = titleOf("PostProcess:", enabled);
}

void LODManager::SetRenderTargetAntiAliasing(int level) {
  m_AntiRenderTargetAALevel = level;
  if (m_AADebugOption) m_AADebugOption->m_Title = "AA Samples: " + std::to_string(level);
}

// The cast drops the fraction: a window 1281 pixels wide at scale 0.5 gives 640.
int LODManager::GetRenderBufferWidth() const { return int(float(Drawing::GetWidth()) * m_renderBufferScale); }
int LODManager::GetRenderBufferHeight() const { return int(float(Drawing::GetHeight()) * m_renderBufferScale); }

// ---- developer menu ----

void LODManager::DBGCycleAA() {
  const int level = m_AntiRenderTargetAALevel;
  // Steps through 1, 2, 4 and back to 1. Other values also return to 1.
  SetRenderTargetAntiAliasing(level == 1 || level == 2 ? level * 2 : 1);
}

void LODManager::DBGToggleGOCulling() {
  m_DoGameObjectScreenCulling = !m_DoGameObjectScreenCulling;
  if (m_DebugMenuEntryGameObjectScreenCulling)
    m_DebugMenuEntryGameObjectScreenCulling->m_Title = titleOf("GO Culling:", m_DoGameObjectScreenCulling);
  if (!m_DoGameObjectScreenCulling) DBGResetBuildings();  // shows the culled buildings again
}

void LODManager::DBGKillBuildingRender() {
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_LOD_DISABLE_ALL_BUILDING_RENDERERS);
}

void LODManager::DBGResetBuildings() {
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_REFRESH_ALL_BUILDINGS);
}
