/*
 * Drives the menu tree frame by frame and loads what it shows. BootStrapInit sets up the camera,
 * the drawing host, the dictionary, the fallback font and the tree, and until it has finished the
 * two frame callbacks do nothing; SecondStageInit then loads the texture pages. OnStep processes
 * the active nodes and only afterwards finishes a pending transition and opens the queued popup,
 * outside the walk over the tree. OnLateStep draws the layers group by group. Further menu lists
 * join the running tree at once, or over several calls of PollAdditiveMenuListLoad.
 */
#include "Kiv/Menus/MenuRoot.h"

#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuOption.h"
#include "Kiv/Menus/Menus.h"
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/particles/Kiv2dParticleSystem.h"
#include "Kiv/SVG/sprites/SpriteMeshBatcher.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/debug/DebugMenu.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/Scenes.h"

namespace {

constexpr int kParticlesPerFrame = 1500;

// Calls `visit` for a node, its descendants (including those that the call adds) and then its later siblings.
template <class Visit>
void forNodes(KIVNode* first, const Visit& visit) {
  // The child and sibling links are read after the visit, so nodes that it attaches there are
  // reached in the same pass. Since the loop follows siblings, a caller that passes a node in
  // mid-tree also covers the siblings after it.
  for (KIVNode* node = first; node; node = node->GetNextSibling()) {
    visit(*node);
    forNodes(node->GetFirstChild(), visit);
  }
}

// Runs one set-up step for the same nodes. True when all of them have completed it, now or earlier.
bool setUp(KIVNode& from, void (KIVNode::*run)(), bool (KIVNode::*hasSucceeded)() const) {
  bool isDone = true;
  forNodes(&from, [&](KIVNode& node) {
    (node.*run)();
    // Only the check is cut short by an earlier failure; the step itself has already run, so one
    // unready node does not hold up the others.
    isDone = isDone && (node.*hasSucceeded)();
  });
  return isDone;
}

// Calls `visit` for a node and its descendants, skipping inactive subtrees.
template <class Visit>
void forActiveTree(KIVNode& node, const Visit& visit) {
  if (!node.IsActive()) return;
  visit(node);
  // Counted after the visit, so children that the node has just added take part. Those that a
  // child appends to this list later in the loop wait for the next traversal.
  const size_t children = node.GetChildren().size();
  for (size_t i = 0; i < children; i++) forActiveTree(*node.GetChildren()[i], visit);
}

std::string nameOf(const MenuPage* page) { return page ? page->GetName() : std::string(); }

}  // namespace

// ---- the component ----

MenuRoot* MenuRoot::Instance() {
  if (!s_Instance) Kiv::Debug::Log("MenuRoot not created - have you added it to the scene?");
  return s_Instance.Get();
}

void MenuRoot::Describe(ComponentFields<MenuRoot>& fields) { fields.Add("m_CameraPrefab", &MenuRoot::m_CameraPrefab); }

MenuRoot::MenuRoot() = default;
MenuRoot::~MenuRoot() = default;

void MenuRoot::OnCreate() {
  // A second component leaves the first one registered and does not replace the debug menu's
  // callback.
  if (s_Instance) {
    logError("MenuRoot: There has been an attempt to create two MenuRoots, this class should be a singleton!");
    return;
  }
  s_Instance = this;
  // Looks the instance up at each call instead of capturing this one, so the callback does nothing
  // when there is no instance.
  Kiv::DebugMenu::s_SetMenuRootVisible = [](bool visible) {
    if (MenuRoot* menus = Instance()) menus->SetVisible(visible);
  };
}

void MenuRoot::OnStep() {
  if (!m_FirstStageInitialised) return;
  SVGMetrics::Reset();
  KIVNode::ResetStats();
  SVGMetrics::BeginMenuTimer();
  // Stands before the visibility check, as does the check of the screen size, so hidden menus
  // leave no old sprites behind and still follow a resize.
  m_SpriteBatcher->ClearSprites();
  FollowScreenSize();
  if (m_Visible) {
    KIVNode::g_PollRate = Clock::GetDelta();
    // Reset once per frame and before the walk, so that an action consumed by one option blocks
    // the others for this frame only.
    MenuOption::s_ActionsConsumed = false;
    ProcessTraversal(*m_MenuHierarchy);
    FinishTransition();
    ServeQueuedPopup();
  }
  SVGMetrics::EndMenuTimer();
}

void MenuRoot::OnLateStep() {
  if (!m_FirstStageInitialised) return;
  // Hidden menus still get their late processing; only the drawing below is left out.
  LateProcessTraversal(*m_MenuHierarchy);
  if (!m_Visible) return;
  Kiv2dParticleSystem::SetParticleRenderLimit(true, kParticlesPerFrame);
  RenderTraversalByRenderGroup(*m_MenuHierarchy);
}

// ---- traversals ----

bool MenuRoot::InstanceTraversal(KIVNode& from) { return setUp(from, &KIVNode::RunInstance, &KIVNode::IsInstanced); }

bool MenuRoot::InitializeTraversal(KIVNode& from) {
  return setUp(from, &KIVNode::RunInitialize, &KIVNode::IsInitialized);
}

void MenuRoot::ProcessTraversal(KIVNode& node) {
  forActiveTree(node, [](KIVNode& active) {
    active.Process();
    active.Animate();
  });
}

void MenuRoot::LateProcessTraversal(KIVNode& node) {
  forActiveTree(node, [](KIVNode& active) { active.LateProcess(); });
}

void MenuRoot::RenderTraversal(KIVNode& node) {
  if (!node.IsActive() || !node.IsVisible()) return;
  // A node that is not an SVGNode draws nothing itself, but its children are still visited. An
  // inactive or hidden node takes its whole subtree with it.
  if (dynamic_cast<SVGNode*>(&node)) node.Render(KIVNode::g_PollRate);
  for (size_t i = 0; i < node.GetChildren().size(); i++) RenderTraversal(*node.GetChildren()[i]);
}

// ---- start-up ----

void MenuRoot::LoadDictionary() {
  if (m_DictionaryManager) return;
  m_DictionaryManager = std::make_unique<DictionaryManager>();
  m_DictionaryManager->LoadDictionary("Localization.xml");
}

void MenuRoot::LoadFallbackFont() {
  if (m_FontManager) return;
  m_FontManager = std::make_unique<FontManager>();
  m_FontManager->LoadFont("Debug");
}

void MenuRoot::BootStrapInit(const std::string& initialMenuList) {
  if (m_FirstStageInitialised) return;
  Kiv::Debug::Log("MenuRoot:MinimalInit");
  const float aspect = float(Drawing::GetWidth()) / float(Drawing::GetHeight());
  constexpr float kIPadBelow = 1.34f, kPixelCBelow = 1.42f, kIPhone4Below = 1.51f;
  // The flags overlap. A screen of 1024x768 has an aspect of 1.333 and sets the first and the
  // third; an aspect of 1.4 sets the second and the third; 960x640 gives 1.5 and sets the second
  // alone. The loop below goes through the limits in rising order, so at 1.5 it passes 1.34 and
  // then 1.42, and the last value passed is the greatest limit that the screen reaches.
  m_IsIPadAspect = aspect < kIPadBelow;
  m_IsIPhone4Aspect = aspect >= kIPadBelow && aspect < kIPhone4Below;
  m_IsPixelCAspect = aspect < kPixelCBelow;
  // The layout is chosen once, so the view must not become narrower than that layout was made for.
  for (const float limit : {kIPadBelow, kPixelCBelow, kIPhone4Below})
    if (aspect >= limit) Device::SetNarrowestAspect(limit);
  Kiv::Debug::Log("MenuRoot: Screen ", Drawing::GetWidth(), "x", Drawing::GetHeight(), " (aspect ", aspect, ") (",
                  m_IsIPadAspect, "/", m_IsIPhone4Aspect, ")");

  CreateCamera();
  // Components that the scene object already carries are used as they are; missing ones are added.
  // The host gets them and the camera before the menu tree is built.
  m_SpriteBatcher = GetObject().GetComponent<SpriteMeshBatcher>();
  m_TexturePages = GetObject().GetComponent<TexturePageLoader>();
  if (!m_SpriteBatcher) m_SpriteBatcher = &GetObject().AddComponent<SpriteMeshBatcher>();
  if (!m_TexturePages) m_TexturePages = &GetObject().AddComponent<TexturePageLoader>();
  SVGHost& host = SVGHost::Get();
  host.renderer = m_SpriteBatcher.Get();
  host.texturePages = m_TexturePages;
  host.camera = m_Camera;

  LoadDictionary();
  LoadFallbackFont();

  Menus::SetMenusList(initialMenuList);
  m_LoadedMenuLists.push_back(initialMenuList);
  m_MenuHierarchy = std::make_unique<Menus>();
  AlignToCamera();  // before the layers look for the screen's edges
  SetUpNewNodes();
  // Set last, because OnStep and OnLateStep use the tree, the batcher and the camera without
  // checking them.
  m_FirstStageInitialised = true;
}

void MenuRoot::SecondStageInit() {
  if (!m_FirstStageInitialised) {
    logError("Must call BootStrapInit before using SecondStageInit or use FullInit to init everything together");
    return;
  }
  m_TexturePages->LoadTexturePages();
  m_Initialised = true;
}

void MenuRoot::FullInit(const std::string& initialMenuList) {
  Kiv::Debug::LogError("Its not recommended to use this, use the two stage init");
  if (m_Initialised) return;
  // Returns at once if the first stage has run already, so that only the second stage is made up
  // for.
  BootStrapInit(initialMenuList);
  SecondStageInit();
}

void MenuRoot::SetUpNewNodes() {
  // Two full passes: each node in the tree has had its instance step before the first one is
  // initialized, so initialization may look for other nodes.
  InstanceTraversal(*m_MenuHierarchy);
  InitializeTraversal(*m_MenuHierarchy);
}

void MenuRoot::LoadAdditiveMenuList(const std::string& menuList, bool spreadOverFrames) {
  if (!m_MenuHierarchy) {
    logError("The menus must have begun before " + menuList + " can be added");
  } else if (!spreadOverFrames) {
    Menus::AddToMenuList(menuList, false);
    AttachMenuList(menuList);
  } else if (m_AdditiveMenuLoadState != eIdle) {
    logError("CANT LOAD TWO SETS OF MENUS AT THE SAME TIME " + menuList + " WONT GET LOADED");
  } else {
    // Only notes the request. The loading advances when PollAdditiveMenuListLoad is called, and
    // until it is idle again a further spread request is refused, while an immediate one still
    // goes through.
    m_AdditiveMenuListToLoad = menuList;
    m_AdditiveMenuLoadState = eKickOffMenuLoad;
  }
}

bool MenuRoot::PollAdditiveMenuListLoad() {
  // Each call does one step, and true means that nothing is left to do. If the resource is ready
  // at the first poll, the calls return false for the kick-off, the poll and the attaching, and
  // the fourth returns true. An empty list name goes straight back to idle.
  switch (m_AdditiveMenuLoadState) {
    case eIdle:
      break;
    case eKickOffMenuLoad:
      if (m_AdditiveMenuListToLoad.empty()) break;
      m_MenuResourceToPoll = &Menus::AddToMenuList(m_AdditiveMenuListToLoad, true);
      m_AdditiveMenuLoadState = ePollMenuLoad;
      return false;
    case ePollMenuLoad:
      if (m_MenuResourceToPoll->PollLoading()) m_AdditiveMenuLoadState = eFinalise;
      return false;
    case eFinalise:
      // The state turns idle only after the attaching, so a spread request made during it is
      // refused instead of being overwritten by the next line.
      AttachMenuList(std::exchange(m_AdditiveMenuListToLoad, {}));
      m_AdditiveMenuLoadState = eIdle;
      return false;
  }
  m_AdditiveMenuLoadState = eIdle;
  return true;
}

void MenuRoot::AttachMenuList(const std::string& menuList) {
  // A list counts as loaded from here on, not from the request, so IsMenuListLoaded is false for
  // one that is still being polled.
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
  Kiv::Debug::Log("StartMenu ", name);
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
  // Must come first, because it clears m_TextureLoadPending, which is set again below.
  MenuLoadTransition(newMenu, requiredMenusXML);
  m_NextTextures = std::move(texturePageTags);
  m_TextureLoadPending = true;
}

void MenuRoot::MenuLoadTransition(const std::string& newMenu, const std::string& requiredMenusXML) {
  // Sends the menus to no page; FinishTransition starts the real target once the current page is
  // gone. A second request before then replaces the first one's target.
  StartMenu("null");
  m_NextMenu = newMenu;
  m_NextMenuRequiredXML = requiredMenusXML;
  m_TextureLoadPending = false;
  m_transitionPending = true;
}

// Waits until the menus are without a page.
void MenuRoot::FinishTransition() {
  if (!m_transitionPending || GetCurrentMenu()) return;
  m_transitionPending = false;
  // Textures come first, then the menu list, then the page, so that the page starts with its art
  // and its layers in place. The list is loaded at once, not spread, for the same reason.
  if (std::exchange(m_TextureLoadPending, false)) m_TexturePages->ReloadTextures(m_NextTextures);
  const std::string required = std::exchange(m_NextMenuRequiredXML, {});
  if (!required.empty() && !IsMenuListLoaded(required)) LoadAdditiveMenuList(required, false);
  StartMenu(m_NextMenu);
}

// ---- popups ----

MenuLayer* MenuRoot::ShowPopup(std::string_view name) {
  MenuPage* page = GetCurrentMenu();
  // Null means that there is no page, that a popup is just leaving, or that the name is unknown. A
  // layer that is shown already is returned too, though nothing changes for it.
  if (!page || page->IsMessageBoxRemoving()) return nullptr;
  MenuLayer* layer = GetMenuLayer(name);
  if (layer)
    page->AddLayerMessageBox(layer);
  else
    logError("MenuRoot:ShowPopup - Cannot find layer '" + std::string(name) + "'");
  return layer;
}

// The queued popup waits while another one is shown and while the page changes.
void MenuRoot::ServeQueuedPopup() {
  if (m_QueuedPopup.empty() || !m_MenuHierarchy->IsIdle() || !GetCurrentMenu() || IsPopupShown()) return;
  // Emptied before the call, so an unknown name logs one error and is dropped instead of being
  // tried again in each frame.
  ShowPopup(std::exchange(m_QueuedPopup, {}));
}

bool MenuRoot::IsPopupShown() const { return GetCurrentMenu() && GetCurrentMenu()->HasLayerMessageBox(); }
bool MenuRoot::IsPopupShown(std::string_view name) const {
  return GetCurrentMenu() && GetCurrentMenu()->HasLayerMessageBoxWithName(name);
}

bool MenuRoot::RemovePopup(std::string_view name) {
  if (!IsPopupShown()) return false;
  MenuPage* page = GetCurrentMenu();
  // An empty name stands for the newest popup. The result tells only that the layer exists: the
  // page ignores one that is not a popup, and true is returned all the same.
  MenuLayer* layer = GetMenuLayer(name.empty() ? page->GetLastMessageBoxName() : std::string(name));
  if (!layer) return false;
  page->RemoveLayerMessageBox(layer, false);
  return true;
}

// ---- the canvas ----

void MenuRoot::ForceCavasSize(Vector2 size) {
  // Takes effect at the next AlignToCamera, that is during BootStrapInit or when the screen size
  // changes.
  m_DefaultCanvasSize = size;
  m_ForceDefaultCanvasSize = true;
}

void MenuRoot::CreateCamera() {
  if (SceneObject* copy = m_CameraPrefab.empty() ? nullptr : Scenes::Instantiate(m_CameraPrefab, &GetObject()))
    m_Camera = copy->GetComponent<Camera>();
  // Falls through to a camera made by code when no prefab is named, when the copy fails or when
  // the copy has no Camera.
  if (m_Camera) return;
  Camera& camera = Scenes::CreateObject("MenuCamera", &GetObject()).AddComponent<Camera>();
  camera.m_Orthographic = true;
  camera.m_LayerMask = 0;
  camera.m_Clear = Camera::eNothing;
  m_Camera = &camera;
}

void MenuRoot::AlignToCamera() {
  if (!m_Camera) {
    logError("MenuRoot:AlignToCamra - m_Camera must be set before attempting alignment");
    return;
  }
  const auto& layers = Menus::GetMenuLayers();
  const SVGResource* scene = layers.empty() ? nullptr : layers.front()->GetSVGResource();
  // The default size also serves when no scene with a positive width is found, after an error is
  // logged.
  m_CanvasSize = m_DefaultCanvasSize;
  if (!m_ForceDefaultCanvasSize) {
    if (scene && scene->GetWidth() > 0)
      m_CanvasSize = {scene->GetWidth(), scene->GetHeight()};
    else
      logError("MenuRoot:AlignToCamra - Cannot find first menu layer!");
  }

  const float aspect = float(Drawing::GetWidth()) / float(Drawing::GetHeight());
  m_screenSize = Drawing::GetSize();
  const float halfHeight = m_CanvasSize.y / 2;
  const bool isPortrait = m_CanvasSize.y > m_CanvasSize.x;
  // A landscape canvas keeps its height: 1920x1080 gives a half height of 540 and an offset of
  // (-960, 540). A portrait canvas keeps its width: 1080x1920 on a screen of aspect 0.5 gives 1080
  // / 0.5 / 2 = 1080, so the host's canvas becomes 1080x2160 and the ratio 1080 / 960 = 1.125.
  m_Camera->m_OrthographicSize = isPortrait ? m_CanvasSize.x / aspect / 2 : halfHeight;
  if (isPortrait) m_CameraCanvasSizeRatio = m_Camera->m_OrthographicSize / halfHeight;
  SVGHost::Get().canvasSize = {m_CanvasSize.x, 2 * m_Camera->m_OrthographicSize};
  m_SVGRenderOffset = {-m_CanvasSize.x / m_CanvasSize.y * m_Camera->m_OrthographicSize, m_Camera->m_OrthographicSize};
}

void MenuRoot::FollowScreenSize() {
  if (m_screenSize == Drawing::GetSize()) return;
  // Comes first, since it computes the offset that the batcher gets next and the canvas size in
  // the host. It also stores the new screen size, which ends the work until the next change.
  AlignToCamera();
  m_SpriteBatcher->SetOffset(m_SVGRenderOffset, m_UsingSVGRenderOffset);
  for (auto& layer : Menus::GetMenuLayers()) layer->AlignToScreen();
}

TRWSpriteRenderer* MenuRoot::GetSpriteRenderer() const { return m_SpriteBatcher.Get(); }

void MenuRoot::SetSVGCameraOffset(bool svg) {
  if (svg == m_UsingSVGRenderOffset) return;
  m_UsingSVGRenderOffset = svg;
  m_SpriteBatcher->SetOffset(m_SVGRenderOffset, svg);
}

void MenuRoot::RefreshAssets() {
  for (auto& layer : Menus::GetMenuLayers()) layer->RefreshAssets();
}

void MenuRoot::TouchAllSVG() {
  if (m_MenuHierarchy) TouchSVG(*m_MenuHierarchy);
}

void MenuRoot::TouchSVG(KIVNode& from) {
  // Text is touched only after its scene has been serialized. The later siblings of `from` are
  // covered as well, because forNodes follows them.
  forNodes(&from, [](KIVNode& node) {
    const auto* scene = dynamic_cast<SVGNode*>(&node);
    if (!scene || !scene->GetHierarchy()) return;
    scene->GetHierarchy()->Serialize();
    for (SVGEntity* entity : scene->GetHierarchy()->GetNodes())
      if (entity->GetSVGEntityType() == SVGEntityType_Text) static_cast<SVGText*>(entity)->Touch();
  });
}

// ---- drawing ----

std::optional<MenuRoot::RenderGroup> MenuRoot::FindRenderGroup(std::string_view name) {
  // The order must match RenderGroup, as the index becomes the group: "top2" is at index 3. A
  // layer without a group name falls into index 1, just above the vignette.
  static constexpr std::string_view kNames[] = {"vignette", "", "top1", "top2", "top3", "top4", "loading"};
  for (int group = 0; group < eRenderGroups; group++)
    if (kNames[group] == name) return RenderGroup(group);
  return std::nullopt;
}

// Later groups cover earlier ones. Within a group, layers are drawn in the order in which they were loaded.
void MenuRoot::RenderTraversalByRenderGroup(KIVNode& node) {
  for (auto& group : m_renderGroups) group.clear();
  for (KIVNode* child : node.GetChildren()) {
    if (!child->IsActive() || !child->IsVisible() || !dynamic_cast<SVGNode*>(child)) continue;
    // Only direct children are sorted; deeper nodes are drawn with their layer, whatever group
    // they name. A layer whose group name is unknown is not drawn at all.
    if (const auto group = FindRenderGroup(child->GetRenderGroupName())) m_renderGroups[*group].push_back(child);
  }
  for (auto& group : m_renderGroups)
    for (KIVNode* layer : group) RenderTraversal(*layer);
}
