#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "hud/MenuLayerHUDBase.h"
#include "hud/overlay/BuildingLabel.h"
#include "hud/overlay/FloatAway.h"
#include "hud/overlay/FlyingResource.h"
#include "hud/overlay/HarvestItem.h"
#include "hud/overlay/HealthBar.h"
#include "hud/overlay/IndicatorPool.h"
#include "hud/overlay/ProgressBar.h"

class Building;
class CampFireNotification;
class CharacterMessage;
class Store;

// The world overlay: everything in the interface that is anchored to the island, such as bars, bubbles, names, rising
// texts and flying icons. Process decides what shows and handles taps; LateProcess positions it after the camera has
// moved.
//
// All indicators are pooled, and a request that finds its pool empty is dropped. The static operations may be called at
// any time, even when the layer does not exist.
class MenuLayerHUDProgressIndicators : public MenuLayerHUDBase {
 public:
  enum FloatAwayStyle { eErrorMessage = 0, eXP = 1 };

  // ---- names ----
  static BuildingLabel* AllocateBuildingLabel();  // null when the pool is empty
  static void ReleaseBuildingLabel(BuildingLabel* label);

  // ---- rising texts and icons ----
  static void ShowFloatAwayText(Vector3 worldPosition, const std::string& text, FloatAwayStyle style);
  static void ShowFloatAwayText(const Ref<Building>& building, const std::string& text, FloatAwayStyle style);
  static void ShowFloatAwayTextTag(const Ref<Building>& building, const std::string& tag, FloatAwayStyle style);
  static void ShowFloatAwayIcon(const Ref<Building>& building, const std::string& resource, int amount);
  // The amounts of one frame are added up and shown in one text, with a line for each kind of building.
  static void CacheAutoSellFloatAwayText(const Ref<Building>& building, int amount);

  // ---- flights ----
  // Has no effect on the stock.
  static void TriggerResourceFlyToStore(Vector3 from, const std::string& resource);
  // Credits the experience when the icon arrives, or at once when none is free.
  static void TriggerXPFlyToHUD(Vector3 from, int amount);
  static int GetXPInFlight();
  static void CreditXPInFlight();  // at once instead of on arrival
  static void OnWorldUnloaded();   // drops flights, rising texts and auto-sell sums

  // ---- villagers' chatter ----
  static void SuppressCharacterMessageBubbles(float seconds);  // keeps the next bubble at least this far away
  static void ForceCharacterMessageRefresh();                  // ends the shown bubble, or shows one at once

  // Whether nothing of the interface is in front of the island where the finger is.
  static bool IsTouchOnIsland();

  MenuLayerHUDProgressIndicators();
  ~MenuLayerHUDProgressIndicators() override;
  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;
  void LateProcess() override;

 private:
  void UpdateHealthBars(const OverlayView& view);
  void ShowHealthBar(const OverlayView& view, Building& building);
  void UpdateProgressBars(const OverlayView& view);
  void ShowProgressBar(const OverlayView& view, Building& building);
  void UpdateHarvestItems(const OverlayView& view);
  void ShowHarvestItem(const OverlayView& view, Building& building);
  void ShowStoreItems(const OverlayView& view, const Store& store, bool onWayToStore);
  void FadeOutHarvestItems();
  void ShowAutoSellTexts();
  void HandleMenuActions();
  bool IsTouchCovered() override;
  bool HandleTap(Vector2 point);
  bool IsMenuOpen() const;
  void OnQuestsUpdated();

  BubbleSpacing::Mode ChooseSpacingMode(const OverlayView& view);
  void SeparateBubbles(const OverlayView& view);
  void PlaceTexts(const OverlayView& view);
  // False when something covers a part of that area. Otherwise no other text is shown there in this frame.
  bool ClaimTextArea(const SVGEntity::Bounds& area, const Bubble* ownBubble = nullptr);
  void HideCoveredHarvestLabels();
  void PlaceBuildingLabels(const OverlayView& view);
  void UpdateFlights(const OverlayView& view);

  static inline MenuLayerHUDProgressIndicators* s_Instance = nullptr;
  static inline OrderedMap<int> s_AutoSellAmounts;  // by name tag
  static inline Vector3 s_AutoSellPosition{0};      // the sold buildings no longer exist when the text appears

  IndicatorPool<ProgressBar> m_ProgressBars;
  IndicatorPool<HealthBar> m_HealthBars;
  IndicatorPool<HarvestItem> m_HarvestItems;
  IndicatorPool<FloatAway> m_ClaimIcons;
  IndicatorPool<FlyingResource> m_FlyingResources;
  IndicatorPool<BuildingLabel> m_BuildingLabels;
  // Each is null when the scene lacks it.
  std::unique_ptr<CharacterMessage> m_CharacterMessageBubble;
  std::unique_ptr<CampFireNotification> m_CampFireNotification;
  SVGEntity* m_CharacterMessages = nullptr;

  static constexpr float kTapPause = 1.5f;  // seconds between two taps of a player who collects everything
  float m_TimeSinceTap = kTapPause, m_TimeSinceViewMoved = 0;
  Vector3 m_GroundInView{0};  // at a fixed point of the screen
  BubbleSpacing m_BubbleSpacing;
  Areas m_TextBlockers;            // panels and the texts shown so far in this frame, in scene units
  size_t m_NumHealthBarsUsed = 0;  // in this frame
  bool m_ContextMenuOpen = false;
  float m_PulseTime = 0;     // seconds
  int m_LabelLanguage = -1;  // the language to which the labels' backgrounds were fitted
};
