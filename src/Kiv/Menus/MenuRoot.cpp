#include "Kiv/Menus/MenuRoot.h"

#include <algorithm>

#include "Kiv/Menus/MenuOption.h"
#include "Kiv/Menus/Menus.h"
#include "Kiv/SVG/DictionaryManager.h"
#include "Kiv/SVG/FontResource.h"
#include "Kiv/SVG/Kiv2dParticleSystem.h"
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/SpriteMeshBatcher.h"
#include "core/framework/DebugMenu.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawing.h"
#include "engine/objects/Scenes.h"

namespace {

constexpr int kParticlesPerFrame = 1500;

// Calls `visit` for a node, then for everything below it, also for what the call has added there.
template <class Visit>
void forTree(KIVNode& node, const Visit& visit) {
  visit(node);
  for (size_t i = 0; i < node.GetChildren().size(); i++) forTree(*node.GetChildren()[i], visit);
}

// The same, without those that are inactive and what is below them.
template <class Visit>
void forActiveTree(KIVNode& node, const Visit& visit) {
  if (!node.IsActive()) return;
  visit(node);
  const size_t children = node.GetChildren().size();
  for (size_t i = 0; i < children; i++) forActiveTree(*node.GetChildren()[i], visit);
}

std::string nameOf(const MenuPage* page) { return page ? page->GetName() : std::string(); }

}  // namespace

// ---- the component ----

MenuRoot* MenuRoot::Instance() { return s_Instance.Get(); }
MenuRoot::MenuRoot() = default;
MenuRoot::~MenuRoot() = default;

void MenuRoot::OnCreate() {
  if (s_Instance) {
    logError("There is a second MenuRoot; it stays without effect");
    return;
  }
  s_Instance = this;
  Kiv::DebugMenu::s_SetMenuRootVisible = [](bool visible) {
    if (MenuRoot* menus = Instance()) menus->SetVisible(visible);
  };
}

void MenuRoot::OnStep() {
  if (!m_FirstStageInitialised) return;
  SVGMetrics::Reset();
  KIVNode::ResetStats();
  SVGMetrics::BeginMenuTimer();
  m_SpriteBatcher->ClearSprites();
  if (m_Visible) {
    KIVNode::g_PollRate = Clock::GetDelta();
    MenuOption::s_ActionsConsumed = false;
    forActiveTree(*m_MenuHierarchy, [](KIVNode& node) {
      node.Process();
      node.Animate();
    });
    FinishTransition();
    ServeQueuedPopup();
  }
  SVGMetrics::EndMenuTimer();
}

void MenuRoot::OnLateStep() {
  if (!m_FirstStageInitialised) return;
  forActiveTree(*m_MenuHierarchy, [](KIVNode& node) { node.LateProcess(); });
  if (!m_Visible) return;
  Kiv2dParticleSystem::SetParticleRenderLimit(true, kParticlesPerFrame);
  RenderTraversalByRenderGroup();
}

// ---- start-up ----

void MenuRoot::BootStrapInit(const std::string& initialMenuList) {
  const float aspect = float(Drawing::GetWidth()) / float(Drawing::GetHeight());
  m_IsIPadAspect = aspect < 1.34f;
  m_IsIPhone4Aspect = aspect >= 1.34f && aspect < 1.51f;
  m_IsPixelCAspect = aspect < 1.42f;

  CreateCamera();
  m_SpriteBatcher = GetObject().GetComponent<SpriteMeshBatcher>();
  m_TexturePages = GetObject().GetComponent<TexturePageLoader>();
  if (!m_SpriteBatcher) m_SpriteBatcher = &GetObject().AddComponent<SpriteMeshBatcher>();
  if (!m_TexturePages) m_TexturePages = &GetObject().AddComponent<TexturePageLoader>();
  SVGHost& host = SVGHost::Get();
  host.renderer = m_SpriteBatcher.Get();
  host.texturePages = m_TexturePages;
  host.camera = m_Camera;

  m_DictionaryManager = std::make_unique<DictionaryManager>();
  m_DictionaryManager->LoadDictionary("Localization.xml");
  m_FontManager = std::make_unique<FontManager>();
  m_FontManager->LoadFont("Debug");

  m_MenuHierarchy = std::make_unique<Menus>();
  m_MenuHierarchy->GetMenuList().Load(initialMenuList, false);
  m_LoadedMenuLists.push_back(initialMenuList);
  AlignToCamera();
  SetUpNewNodes();
  m_FirstStageInitialised = true;
}

void MenuRoot::SecondStageInit() {
  if (!m_FirstStageInitialised) {
    logError("The menus must have begun before their texture pages load");
    return;
  }
  m_TexturePages->LoadTexturePages();
  m_Initialised = true;
}

void MenuRoot::FullInit(const std::string& initialMenuList) {
  if (m_Initialised) return;
  BootStrapInit(initialMenuList);
  SecondStageInit();
}

void MenuRoot::SetUpNewNodes() {
  forTree(*m_MenuHierarchy, [](KIVNode& node) { node.RunInstance(); });
  forTree(*m_MenuHierarchy, [](KIVNode& node) { node.RunInitialize(); });
}

void MenuRoot::LoadAdditiveMenuList(const std::string& menuList, bool spreadOverFrames) {
  if (!spreadOverFrames) {
    m_MenuHierarchy->GetMenuList().Load(menuList, false);
    TakeInMenuList(menuList);
  } else if (m_AdditiveMenuLoadState != eIdle) {
    logError("Two menu lists at a time: " + menuList + " is not loaded");
  } else {
    m_AdditiveMenuListToLoad = menuList;
    m_AdditiveMenuLoadState = eKickOffMenuLoad;
  }
}

bool MenuRoot::PollAdditiveMenuListLoad() {
  switch (m_AdditiveMenuLoadState) {
    case eIdle:
      return true;
    case eKickOffMenuLoad:
      m_MenuHierarchy->GetMenuList().Load(m_AdditiveMenuListToLoad, true);
      m_AdditiveMenuLoadState = ePollMenuLoad;
      return false;
    case ePollMenuLoad:
      if (m_MenuHierarchy->GetMenuList().PollLoading()) m_AdditiveMenuLoadState = eFinalise;
      return false;
    case eFinalise:
      TakeInMenuList(m_AdditiveMenuListToLoad);
      m_AdditiveMenuLoadState = eIdle;
      return false;
  }
  return true;
}

void MenuRoot::TakeInMenuList(const std::string& menuList) {
  m_LoadedMenuLists.push_back(menuList);
  m_MenuHierarchy->AttatchChildern();
  m_MenuHierarchy->InitializeNewContent();
  SetUpNewNodes();
}

bool MenuRoot::IsMenuListLoaded(std::string_view menuList) const {
  return std::find(m_LoadedMenuLists.begin(), m_LoadedMenuLists.end(), menuList) != m_LoadedMenuLists.end();
}

// ---- pages ----

bool MenuRoot::StartMenu(std::string_view name, bool forceReEnter) {
  return m_MenuHierarchy && m_MenuHierarchy->StartMenu(name, eAction_Select, forceReEnter);
}

MenuPage* MenuRoot::GetMenu(std::string_view name) const {
  return m_MenuHierarchy ? m_MenuHierarchy->FindMenu(name) : nullptr;
}
MenuLayer* MenuRoot::GetMenuLayer(std::string_view name) const {
  return m_MenuHierarchy ? m_MenuHierarchy->FindMenuLayer(name) : nullptr;
}
MenuPage* MenuRoot::GetCurrentMenu() const { return m_MenuHierarchy ? m_MenuHierarchy->GetCurrentMenu() : nullptr; }
MenuPage* MenuRoot::GetNextMenu() const { return m_MenuHierarchy ? m_MenuHierarchy->GetNextMenu() : nullptr; }
std::string MenuRoot::GetCurrentMenuName() const { return nameOf(GetCurrentMenu()); }
std::string MenuRoot::GetNextMenuName() const { return nameOf(GetNextMenu()); }
std::string MenuRoot::GetLastMenuName() const { return m_MenuHierarchy ? m_MenuHierarchy->GetPreviousMenu() : ""; }
bool MenuRoot::IsChangingMenu() const { return m_MenuHierarchy && m_MenuHierarchy->IsChangingMenu(); }

void MenuRoot::TextureLoadTransition(std::vector<std::string> texturePageTags, const std::string& newMenu,
                                     const std::string& requiredMenusXML) {
  MenuLoadTransition(newMenu, requiredMenusXML);
  m_NextTextures = std::move(texturePageTags);
}

void MenuRoot::MenuLoadTransition(const std::string& newMenu, const std::string& requiredMenusXML) {
  StartMenu("null");
  m_NextMenu = newMenu;
  m_NextMenuRequiredXML = requiredMenusXML;
  m_NextTextures.reset();
  m_transitionPending = true;
}

// Waits until the menus are without a page.
void MenuRoot::FinishTransition() {
  if (!m_transitionPending || GetCurrentMenu()) return;
  m_transitionPending = false;
  if (m_NextTextures) m_TexturePages->ReloadTextures(*m_NextTextures);
  if (!m_NextMenuRequiredXML.empty() && !IsMenuListLoaded(m_NextMenuRequiredXML))
    LoadAdditiveMenuList(m_NextMenuRequiredXML, false);
  StartMenu(m_NextMenu);
}

// ---- popups ----

MenuLayer* MenuRoot::ShowPopup(std::string_view name) {
  MenuPage* page = GetCurrentMenu();
  if (!page || page->IsMessageBoxRemoving()) return nullptr;
  MenuLayer* layer = GetMenuLayer(name);
  if (layer)
    page->AddLayerMessageBox(layer);
  else
    logError("There is no popup " + std::string(name));
  return layer;
}

// It waits while another one is shown and while pages change.
void MenuRoot::ServeQueuedPopup() {
  if (m_QueuedPopup.empty() || !m_MenuHierarchy->IsIdle() || !GetCurrentMenu() || IsPopupShown()) return;
  const std::string name = std::move(m_QueuedPopup);
  m_QueuedPopup.clear();
  ShowPopup(name);
}

bool MenuRoot::IsPopupShown() const { return GetCurrentMenu() && GetCurrentMenu()->HasLayerMessageBox(); }
bool MenuRoot::IsPopupShown(std::string_view name) const {
  return GetCurrentMenu() && GetCurrentMenu()->HasLayerMessageBoxWithName(name);
}

bool MenuRoot::RemovePopup(std::string_view name) {
  if (!IsPopupShown()) return false;
  MenuPage* page = GetCurrentMenu();
  MenuLayer* layer = GetMenuLayer(name.empty() ? page->GetLastMessageBoxName() : std::string(name));
  if (!layer) return false;
  page->RemoveLayerMessageBox(layer, false);
  return true;
}

// ---- the canvas ----

void MenuRoot::ForceCavasSize(Vector2 size) {
  m_DefaultCanvasSize = size;
  m_ForceDefaultCanvasSize = true;
}

// It draws nothing itself: it tells where in the world the canvas would lie.
void MenuRoot::CreateCamera() {
  Camera& camera = Scenes::CreateObject("MenuCamera", &GetObject()).AddComponent<Camera>();
  camera.m_Orthographic = true;
  camera.m_LayerMask = 0;
  camera.m_Clear = Camera::eNothing;
  m_Camera = &camera;
}

void MenuRoot::AlignToCamera() {
  const auto& layers = m_MenuHierarchy->GetMenuLayers();
  const SVGResource* scene = layers.empty() ? nullptr : layers.front()->GetSVGResource();
  m_CanvasSize = m_DefaultCanvasSize;
  if (!m_ForceDefaultCanvasSize) {
    if (scene && scene->GetWidth() > 0)
      m_CanvasSize = {scene->GetWidth(), scene->GetHeight()};
    else
      logError("The first menu layer has no scene that gives the canvas its size");
  }

  const float aspect = float(Drawing::GetWidth()) / float(Drawing::GetHeight());
  const float halfHeight = m_CanvasSize.y / 2;
  const bool isPortrait = m_CanvasSize.y > m_CanvasSize.x;
  m_Camera->m_OrthographicSize = isPortrait ? m_CanvasSize.x / aspect / 2 : halfHeight;
  if (isPortrait) m_CameraCanvasSizeRatio = m_Camera->m_OrthographicSize / halfHeight;
  SVGHost::Get().canvasSize = {m_CanvasSize.x, 2 * m_Camera->m_OrthographicSize};
  m_SVGRenderOffset = {-m_CanvasSize.x / m_CanvasSize.y * m_Camera->m_OrthographicSize, m_Camera->m_OrthographicSize};
}

TRWSpriteRenderer* MenuRoot::GetSpriteRenderer() const { return m_SpriteBatcher.Get(); }

void MenuRoot::SetSVGCameraOffset(bool svg) {
  if (svg == m_UsingSVGRenderOffset) return;
  m_UsingSVGRenderOffset = svg;
  m_SpriteBatcher->SetOffset(m_SVGRenderOffset, svg);
}

void MenuRoot::RefreshAssets() {
  if (!m_MenuHierarchy) return;
  for (auto& layer : m_MenuHierarchy->GetMenuLayers()) layer->RefreshAssets();
}

void MenuRoot::TouchAllSVG() {
  if (m_MenuHierarchy) TouchSVG(*m_MenuHierarchy);
}

void MenuRoot::TouchSVG(KIVNode& from) {
  forTree(from, [](KIVNode& node) {
    const auto* scene = dynamic_cast<SVGNode*>(&node);
    if (!scene || !scene->GetHierarchy()) return;
    scene->GetHierarchy()->Serialize();
    for (SVGEntity* entity : scene->GetHierarchy()->GetNodes())
      if (entity->GetSVGEntityType() == SVGEntityType_Text) static_cast<SVGText*>(entity)->Touch();
  });
}

// ---- drawing ----

std::optional<MenuRoot::RenderGroup> MenuRoot::FindRenderGroup(std::string_view name) {
  static constexpr std::string_view kNames[] = {"vignette", "", "top1", "top2", "top3", "top4", "loading"};
  for (int group = 0; group < eRenderGroups; group++)
    if (kNames[group] == name) return RenderGroup(group);
  return std::nullopt;
}

// Groups over each other; within a group, layers in the order in which they were loaded.
void MenuRoot::RenderTraversalByRenderGroup() {
  for (auto& group : m_renderGroups) group.clear();
  for (KIVNode* node : m_MenuHierarchy->GetChildren()) {
    if (!node->IsActive() || !node->IsVisible() || !dynamic_cast<SVGNode*>(node)) continue;
    if (const auto group = FindRenderGroup(node->GetRenderGroupName())) m_renderGroups[*group].push_back(node);
  }
  for (auto& group : m_renderGroups)
    for (KIVNode* node : group) node->Render(KIVNode::g_PollRate);
}
