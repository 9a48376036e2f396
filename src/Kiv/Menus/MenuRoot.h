#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/Menus/MenuVars.h"
#include "core/framework/input/Keyboard.h"
#include "engine/base/Maths.h"
#include "engine/objects/SceneObject.h"

class Camera;
class DictionaryManager;
class FontManager;
class KIVNode;
class MenuLayer;
class MenuListResource;
class MenuPage;
class Menus;
class SpriteMeshBatcher;
class TRWSpriteRenderer;
class TexturePageLoader;

// The root component of the interface: it starts, updates and draws the menus, changes pages and shows popups. It is in
// the main scene together with a SpriteMeshBatcher and a TexturePageLoader. It does not exist when the game runs
// without an interface, so callers must handle null.
class MenuRoot : public Component {
 public:
  static MenuRoot* Instance();
  MenuRoot();
  ~MenuRoot() override;
  static void Describe(ComponentFields<MenuRoot>& fields);
  std::string m_CameraPrefab;  // template of the menus' camera; without one they take a plain orthographic camera

  // ---- start-up ----
  // The game's menu lists after the first one, "UI/BootMenus.xml". Later ones name layers of earlier ones.
  static constexpr const char* c_MenuLists[] = {
      "UI/HUD.xml",     "UI/BuildMenu.xml",    "UI/CampStatus.xml", "UI/Crafting.xml",
      "UI/Harvest.xml", "UI/Achievements.xml", "UI/QuestMenus.xml", "UI/Settings.xml",
      "UI/Social.xml",  "UI/StoreHouse.xml",   "UI/ToolShed.xml",   "UI/Upgrade.xml",
      "UI/Casino.xml",  "UI/TaskMenu.xml",     "UI/Popups.xml",     "UI/MainMenus.xml"};
  // Brings up the first menus before any data is loaded.
  void BootStrapInit(const std::string& initialMenuList);
  void LoadDictionary();   // a slow step of BootStrapInit, which can be run in an earlier frame
  void SecondStageInit();  // loads the texture pages
  void FullInit(const std::string& initialMenuList);
  // Adds a menu list, at once or while PollAdditiveMenuListLoad is called every frame. One at a time.
  void LoadAdditiveMenuList(const std::string& menuList, bool spreadOverFrames);
  bool PollAdditiveMenuListLoad();  // true when nothing is being loaded
  bool IsMenuListLoaded(std::string_view menuList) const;

  // ---- pages ----
  // "" and "null" leave no page. False for any other name that no page has.
  bool StartMenu(std::string_view name, bool forceReEnter = false);
  MenuPage* GetMenu(std::string_view name) const;
  MenuPage* GetCurrentMenu() const;
  MenuPage* GetNextMenu() const;
  std::string GetCurrentMenuName() const;  // "" when there is none
  std::string GetNextMenuName() const;
  std::string GetLastMenuName() const;
  bool IsChangingMenu() const;
  MenuLayer* GetMenuLayer(std::string_view name) const;
  // Leaves all pages, then loads what the new one needs, texture pages by their tags and a menu list, and starts it.
  void TextureLoadTransition(std::vector<std::string> texturePageTags, const std::string& newMenu,
                             const std::string& requiredMenusXML);
  void MenuLoadTransition(const std::string& newMenu, const std::string& requiredMenusXML);

  // ---- popups on the current page ----
  // Null when it cannot be shown now: no page, or another popup is just leaving.
  MenuLayer* ShowPopup(std::string_view name);
  void QueuePopup(std::string_view name) { m_QueuedPopup = name; }  // only one popup can be queued
  bool IsPopupQueued() const { return !m_QueuedPopup.empty(); }
  bool IsPopupShown() const;  // true for any popup on the current page
  bool IsPopupShown(std::string_view name) const;
  bool RemovePopup(std::string_view name = {});  // an empty name removes the newest popup

  // ---- the canvas ----
  void AlignToCamera();  // takes the size from the first layer's scene and fits the camera to it
  Vector2 GetCanvasSize() const { return m_CanvasSize; }  // scene units
  static void ForceCavasSize(Vector2 size);
  Camera* GetCamera() const { return m_Camera.Get(); }
  float GetCameraInputScaling() const { return m_CameraCanvasSizeRatio; }
  void SetSVGCameraOffset(bool svg);  // for scenes whose origin is the upper left corner
  bool IsIPadAspect() const { return m_IsIPadAspect; }
  bool IsIPhone4Aspect() const { return m_IsIPhone4Aspect; }
  bool IsPixelCAspect() const { return m_IsPixelCAspect; }
  void SetVisible(bool visible) { m_Visible = visible; }  // neither processed nor drawn when hidden
  bool IsVisible() const { return m_Visible; }
  void RefreshAssets();  // makes all scenes look up their textures again
  // Lays out all texts again, after the language has changed.
  void TouchAllSVG();
  static void TouchSVG(KIVNode& from);  // covers this node, its later siblings and their descendants

  MenuVars& GetMenuVars() { return m_MenuVars; }
  Menus* GetMenuHierarchy() const { return m_MenuHierarchy.get(); }  // null before the start
  Kiv::Keyboard* GetKeyboard() { return m_FirstStageInitialised ? &m_Keyboard : nullptr; }
  TRWSpriteRenderer* GetSpriteRenderer() const;
  TexturePageLoader* GetTexturePages() const { return m_TexturePages.Get(); }
  // Whether the developers' keys work; see MenuLayer2DSpotlight.
  bool DevelopmentMenusEnabled() const { return m_DevelopmentMenusEnabled; }
  void SetDevelopmentMenusEnabled(bool enabled) { m_DevelopmentMenusEnabled = enabled; }

  // ---- tree traversals, each parent before its children ----
  // Runs a set-up step on a node, its later siblings and their descendants, skipping nodes that have completed it.
  // Returns true when all have completed it.
  static bool InstanceTraversal(KIVNode& from);
  static bool InitializeTraversal(KIVNode& from);
  // These skip inactive subtrees; the last one also skips hidden ones.
  static void ProcessTraversal(KIVNode& node);
  static void LateProcessTraversal(KIVNode& node);
  static void RenderTraversal(KIVNode& node);

  void OnCreate() override;
  void OnStep() override;
  void OnLateStep() override;
  int GetStepOrder() const override { return eOrderMenus; }
  int GetLateStepOrder() const override { return eLateOrderMenus; }

 private:
  enum AdditiveMenuLoadState { eIdle, eKickOffMenuLoad, ePollMenuLoad, eFinalise };
  // In drawing order.
  enum RenderGroup { eVignette, eBottom, eTop1, eTop2, eTop3, eTop4, eLoading, eRenderGroups };

  void LoadFallbackFont();
  void CreateCamera();
  void FollowScreenSize();
  void SetUpNewNodes();
  void AttachMenuList(const std::string& menuList);
  void FinishTransition();
  void ServeQueuedPopup();
  static std::optional<RenderGroup> FindRenderGroup(std::string_view name);
  void RenderTraversalByRenderGroup(KIVNode& node);

  static inline Ref<MenuRoot> s_Instance;
  bool m_FirstStageInitialised = false, m_Initialised = false, m_DevelopmentMenusEnabled = false, m_Visible = true;
  bool m_IsIPadAspect = false, m_IsIPhone4Aspect = false, m_IsPixelCAspect = false;

  Ref<Camera> m_Camera;
  Ref<SpriteMeshBatcher> m_SpriteBatcher;
  Ref<TexturePageLoader> m_TexturePages;
  std::unique_ptr<DictionaryManager> m_DictionaryManager;
  std::unique_ptr<FontManager> m_FontManager;
  MenuVars m_MenuVars;
  Kiv::Keyboard m_Keyboard;
  std::unique_ptr<Menus> m_MenuHierarchy;

  std::vector<std::string> m_LoadedMenuLists;
  AdditiveMenuLoadState m_AdditiveMenuLoadState = eIdle;
  std::string m_AdditiveMenuListToLoad;
  MenuListResource* m_MenuResourceToPoll = nullptr;

  bool m_transitionPending = false, m_TextureLoadPending = false;
  std::vector<std::string> m_NextTextures;  // tags of the texture pages to keep
  std::string m_NextMenu, m_NextMenuRequiredXML;
  std::string m_QueuedPopup;

  std::array<std::vector<KIVNode*>, eRenderGroups> m_renderGroups;
  Vector2 m_CanvasSize{256, 256};
  Vector2 m_screenSize{0};       // in pixels, when the canvas was fitted to it
  Vector2 m_SVGRenderOffset{0};  // the upper left corner of the canvas
  bool m_UsingSVGRenderOffset = false;
  float m_CameraCanvasSizeRatio = 1;
  static inline Vector2 m_DefaultCanvasSize{2726, 1536};
  static inline bool m_ForceDefaultCanvasSize = false;
};
