#pragma once
#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"

// Darkens the screen except for one moving hole, the spot, with which the tutorial points at a button or at a point of
// the island. It can show a tapping hand in the spot, and it draws the letterbox bars of non-interactive sequences.
class MenuLayer2DSpotlight : public MenuLayer {
 public:
  static MenuLayer2DSpotlight* GetInstance() { return s_Instance; }  // null until the layer is initialised
  ~MenuLayer2DSpotlight() override;

  bool Instance() override;
  bool Initialize() override;
  void Process() override;
  void LateProcess() override;
  void Render(float delta) override;

  // ---- the spot, in scene units ----
  // With `teleport` the spot jumps instead of moving. A spot that was fully faded out always appears in place.
  void ShowSpot2D(SVGEntity* target, bool teleport);
  void ShowSpot2D(Vector2 svgPos, float diameter, bool teleport) { ShowSpot2D(svgPos, diameter, diameter, teleport); }
  void ShowSpot2D(Vector2 svgPos, float width, float height, bool teleport);
  void ShowSpot3D(Vector3 worldPos, float worldRadius, bool teleport);  // follows the point as the camera moves
  void HideSpot(bool teleport, bool hideTapIcon);
  void SetDesiredPosition(Vector3 pos) { m_DesiredSpotPosition = Vector2(pos); }  // without restarting the move
  // Keeps the spot on an entity that moves, with a sliding panel or when the window is resized, until it is aimed
  // again.
  enum Anchor { eOrigin, eCentre };
  void FollowEntity(SVGEntity& entity, Anchor anchor);
  void ShowTapIcon(bool enable) { m_ShowTapIcon = enable; }
  bool IsInPosition() const;
  bool IsSpotVisible() const { return m_DesiredSpotEnabled; }

  // ---- the letterbox ----
  // Also switches the quests' non-interactive mode. While the bars show, the layer is drawn in front of the menus and
  // behind the messages. The bars wait until the player has closed the level-up screen, which they would hide. Returns
  // true when they have already arrived.
  bool SetLetterBox(bool enabled);
  bool IsLetterboxVisible() const { return ShouldShowLetterBox() || m_LetterBoxInterp > 0; }
  float GetLetterboxInterpRatio() const { return m_LetterBoxInterp; }

  // ---- drawing order ----
  static void SetLayerBehindMenus() { SetRenderGroup("vignette"); }
  static void SetLayerBehindMessages() { SetRenderGroup(kBehindMessages); }
  static void SetLayerInfrontOfMenus() { SetRenderGroup("top4"); }

 private:
  static constexpr const char* kBehindMessages = "top3";
  static void SetRenderGroup(const char* name);
  void ApplyRenderGroup();
  bool ShouldShowLetterBox() const;
  bool IsFadedOut() const;
  void StartMove(bool teleport);
  void SnapToDesired();
  void Translate3DTo2D();
  bool AnimateSpotPositon();  // true when the move is complete
  void FadeDarkness();
  void UpdateTapIcon();
  void HandleDeveloperKeys();
  void DrawFill(TRWSpriteRenderer& renderer, Vector2 topLeft, Vector2 bottomRight, float opacity);

  static inline MenuLayer2DSpotlight* s_Instance = nullptr;

  bool m_DesiredSpotEnabled = false;
  Vector2 m_CurrentSpotSize{1}, m_CurrentSpotPosition{0};
  Vector2 m_DesiredSpotSize{1}, m_DesiredSpotPosition{0};
  Vector2 m_StartSpotSize{1}, m_StartSpotPosition{0};
  float m_SpotLerp = 0, m_SpotLerpSpeed = 1;  // progress of the move, and progress per second
  Vector2 m_SpotSourceSize{1};                // of the hole at scale 1
  Vector2 SPOT_SIZE_HIDDEN{100000};
  float m_DefaultOpacity = 1;  // of the full darkness

  SVGEntity* m_FollowedEntity = nullptr;
  Anchor m_FollowedAnchor = eOrigin;

  bool m_In3DMode = false;
  Vector3 m_3DTargetPos{0};
  bool m_3DTargetReached = false;  // from then on the spot sticks to the point
  float m_3DRadius = 1;

  SVGEntity *m_SpotLightNull = nullptr, *m_InnerNull = nullptr, *m_TapIconNull = nullptr;
  float m_TapDelay = 1;  // seconds until the hand appears
  bool m_ShowTapIcon = false;

  bool m_IsLetterBoxOn = false;
  float m_LetterBoxInterp = 0;    // 1 when the bars are fully in
  float m_LetterBoxSpeed = 1.5f;  // per second
  std::string m_RenderGroupWithoutLetterBox;
  TRWSpriteRenderer::Sprite m_Fill;  // draws the four quads around the hole and the two bars
};
