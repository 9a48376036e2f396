#include "hud/overlay/MenuLayerHUDProgressIndicators.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "engine/drawing/Drawing.h"
#include "hud/MenuLayerHUD.h"
#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "hud/overlay/CampFireNotification.h"
#include "hud/overlay/CharacterMessage.h"
#include "hud/overlay/OverlayView.h"
#include "hud/widgets/Amounts.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerMessage.h"
#include "services/audio/AudioManager.h"
#include "world/Store.h"

using Overlay = MenuLayerHUDProgressIndicators;

namespace {

constexpr Colour kXpColour{0, 1, 0, 1}, kErrorColour{1, 0, 0, 1};  // colours of the rising texts

bool isWorldLoaded() { return GameWorld::GetInstance() && GameWorld::GetInstance()->IsFullyLoaded(); }

Vector3 barAnchor(const Building& building) { return building.GetPosition() + kUp * building.GetProgressBarHeight(); }

// The anchor of the bubble for a load that waits at the store.
Vector3 pileAnchor(const Store& store, const Store::PendingResources& pile) {
  const float angle = glm::radians(pile.m_StorePosition), cos = std::cos(angle), sin = std::sin(angle);
  return store.GetPosition() + kUp + 2.7f * pile.m_StorePositionScale * Vector3(cos + sin, 0, cos - sin);
}

// The layers whose buttons lie over the island. Each is null before its menu list is loaded.
std::array<MenuLayerHUDBase*, 3> layersWithButtons() {
  return {findLayer<MenuLayerHUD>(), findLayer<MenuLayerHUDContext>(), MenuLayerHUDBuildMenu::GetInstance()};
}

}  // namespace

// ---- requests from the game ----

BuildingLabel* Overlay::AllocateBuildingLabel() { return s_Instance ? s_Instance->m_BuildingLabels.Take() : nullptr; }

void Overlay::ReleaseBuildingLabel(BuildingLabel* label) {
  if (s_Instance) s_Instance->m_BuildingLabels.ReleaseIf([&](const BuildingLabel& used) { return &used == label; });
}

void Overlay::ShowFloatAwayText(Vector3 worldPosition, const std::string& text, FloatAwayStyle style) {
  if (FloatAway* item = s_Instance ? s_Instance->m_ClaimIcons.Take() : nullptr)
    item->StartText(worldPosition, text, style == eXP ? kXpColour : kErrorColour,
                    style == eXP ? kDarkOutline : kLightOutline);
}

void Overlay::ShowFloatAwayText(const Ref<Building>& building, const std::string& text, FloatAwayStyle style) {
  if (building) ShowFloatAwayText(building->GetPosition(), text, style);
}

void Overlay::ShowFloatAwayTextTag(const Ref<Building>& building, const std::string& tag, FloatAwayStyle style) {
  if (s_Instance && building) ShowFloatAwayText(building, phrase(tag), style);
}

void Overlay::ShowFloatAwayIcon(const Ref<Building>& building, const std::string& resource, int amount) {
  if (FloatAway* item = s_Instance && building ? s_Instance->m_ClaimIcons.Take() : nullptr)
    item->StartIcon(building->GetPosition(), resource, amount);
}

void Overlay::CacheAutoSellFloatAwayText(const Ref<Building>& building, int amount) {
  if (!building) return;
  if (s_AutoSellAmounts.IsEmpty()) s_AutoSellPosition = building->GetPosition();
  s_AutoSellAmounts[building->GetNameTag()] += amount;
}

void Overlay::TriggerResourceFlyToStore(Vector3 from, const std::string& resource) {
  FlyingResource* icon = s_Instance ? s_Instance->m_FlyingResources.Take() : nullptr;
  if (!icon) return;
  icon->Reset(FlyingResource::eWorldVisual, from);
  Economy::Instance().SetHUDResourceIcon(*icon->m_Image, resource);
}

void Overlay::TriggerXPFlyToHUD(Vector3 from, int amount) {
  if (amount <= 0) return;
  FlyingResource* icon = s_Instance ? s_Instance->m_FlyingResources.Take() : nullptr;
  if (!icon) return Economy::Instance().AwardXP(amount);
  icon->Reset(FlyingResource::eXPToHUD, from);
  icon->m_Image->SetTexture("SVG/PNG/HUDResourceIcons/HUDResourceIcon_XP");
  icon->m_AwardXPOnFinish = amount;
}

int Overlay::GetXPInFlight() {
  if (!s_Instance) return 0;
  int xp = 0;
  for (const FlyingResource* icon : s_Instance->m_FlyingResources.InUse()) xp += icon->m_AwardXPOnFinish;
  return xp;
}

void Overlay::CreditXPInFlight() {
  const int xp = GetXPInFlight();
  if (xp == 0) return;
  for (FlyingResource* icon : s_Instance->m_FlyingResources.InUse()) icon->m_AwardXPOnFinish = 0;
  Economy::Instance().AwardXP(xp);
}

void Overlay::OnWorldUnloaded() {
  s_AutoSellAmounts.Clear();
  if (!s_Instance) return;
  s_Instance->m_FlyingResources.ReleaseFrom(0);
  s_Instance->m_ClaimIcons.ReleaseFrom(0);
  s_Instance->OnQuestsUpdated();
}

void Overlay::SuppressCharacterMessageBubbles(float seconds) { CharacterMessage::Suppress(seconds); }
void Overlay::ForceCharacterMessageRefresh() { CharacterMessage::ForceRefresh(); }

// ---- the life of the layer ----

Overlay::MenuLayerHUDProgressIndicators() = default;

Overlay::~MenuLayerHUDProgressIndicators() {
  if (s_Instance == this) s_Instance = nullptr;
  s_AutoSellAmounts.Clear();
}

bool Overlay::Instance() {
  const bool isInstanced = MenuLayerHUDBase::Instance();
  const SceneBinder scene = Scene();
  m_ProgressBars.Gather(scene, "ProgressBar#");
  m_HealthBars.Gather(scene, "HealthBar#");
  m_HarvestItems.Gather(scene, "HarvestItem#");
  m_ClaimIcons.Gather(scene, "ClaimItem#");
  m_FlyingResources.Gather(scene, "FlyingResource#");
  m_BuildingLabels.Gather(scene, "BuildingLabel#");

  if (SVGEntity* root = scene.Find("CharacterMessage0"))
    m_CharacterMessageBubble = std::make_unique<CharacterMessage>(*this, *root);
  Bind(m_CharacterMessages, "CharacterMessages");
  if (SVGEntity* root = scene.Find("CampFire_Notification_NULL"))
    m_CampFireNotification = std::make_unique<CampFireNotification>(scene, *root);
  for (const auto event : {GameEvents::GAME_EVENT_QUESTS_CLAIMED, GameEvents::GAME_EVENT_QUEST_COMPLETE})
    EventManager::Instance().RegisterForEvent({this, &Overlay::OnQuestsUpdated}, event);

  // Each of these covers the texts of the groups below it.
  for (const char* name : {"ProgressBars", "CampFire_Notification_NULL", "HarvestItems", "CharacterMessages"})
    if (SVGEntity* group = scene.Find(name)) group->SetShouldFlushText(true);
  s_Instance = this;
  return isInstanced;
}

void Overlay::OnQuestsUpdated() {
  if (m_CampFireNotification) m_CampFireNotification->RequestRecount();
}

void Overlay::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  if (m_CharacterMessageBubble) m_CharacterMessageBubble->OnEnterPage();
}

bool Overlay::ExitPage(eMenuAction action) {
  FadeOutHarvestItems();
  return m_HarvestItems.InUse().empty() && MenuLayerHUDBase::ExitPage(action);
}

// ---- choosing the indicators of a frame ----

void Overlay::Process() {
  MenuLayerHUDBase::Process();
  if (!HasFocus()) return FadeOutHarvestItems();
  const CameraController* camera = CameraController::GetInstance();
  if (!isWorldLoaded() || !camera || !camera->GetCamera()) return;

  const Ref<Building>& selected = GameWorld::GetInstance()->GetSelectedBuilding();
  m_ContextMenuOpen = selected && selected->IsShowingContextMenu();
  const OverlayView view(*this, *camera);
  UpdateHealthBars(view);
  UpdateProgressBars(view);
  UpdateHarvestItems(view);
  m_ClaimIcons.ReleaseIf([](FloatAway& item) { return item.Rise(g_PollRate); });
  if (m_CharacterMessageBubble) m_CharacterMessageBubble->Update(g_PollRate);
  HandleMenuActions();
  m_CharacterMessages->SetVisible(
      QuestManager::Instance().GetElementVisibility(UIElement::eIndicators_CharacterMessages));
  if (m_CampFireNotification) m_CampFireNotification->Update(g_PollRate);
  ShowAutoSellTexts();
}

bool Overlay::IsMenuOpen() const { return m_ContextMenuOpen || MenuLayerHUDBuildMenu::IsOpen(); }

void Overlay::UpdateHealthBars(const OverlayView& view) {
  GameWorld& world = *GameWorld::GetInstance();
  m_NumHealthBarsUsed = 0;
  if (!IsMenuOpen()) {
    for (const Ref<Building>& building : world.GetDamageableBuildings())
      if (building) ShowHealthBar(view, *building);
  } else if (const Ref<Building>& selected = world.GetSelectedBuilding(); selected && !selected->IsInvicible()) {
    ShowHealthBar(view, *selected);
  }
  m_HealthBars.ReleaseFrom(m_NumHealthBarsUsed);
}

void Overlay::ShowHealthBar(const OverlayView& view, Building& building) {
  if (building.GetHealthBarPercent() >= 1 && !building.IsBeingRepaired()) return;
  const Vector3 anchor = barAnchor(building);
  if (!view.Sees(anchor)) return;
  if (m_NumHealthBarsUsed == m_HealthBars.InUse().size() && !m_HealthBars.Take()) return;
  HealthBar& bar = *m_HealthBars.InUse()[m_NumHealthBarsUsed++];
  bar.m_WorldPos = anchor;
  bar.Fill(building, m_ContextMenuOpen);
}

void Overlay::UpdateProgressBars(const OverlayView& view) {
  GameWorld& world = *GameWorld::GetInstance();
  for (ProgressBar* bar : m_ProgressBars.InUse()) bar->m_Active = false;
  if (!IsMenuOpen()) {
    for (const Ref<Building>& building : world.GetInProgressBuildings())
      if (building) ShowProgressBar(view, *building);
  } else if (const Ref<Building>& selected = world.GetSelectedBuilding(); selected && selected->HasInProgressAction()) {
    ShowProgressBar(view, *selected);
  }
}

void Overlay::ShowProgressBar(const OverlayView& view, Building& building) {
  const Vector3 anchor = barAnchor(building);
  ProgressBar* bar = view.Sees(anchor) ? m_ProgressBars.FindOrTake(&ProgressBar::m_Building, &building) : nullptr;
  if (!bar) return;
  bar->m_Building = &building;
  bar->m_WorldPos = anchor;
  bar->m_Active = true;
  building.SetProgressBar(*bar);
}

void Overlay::UpdateHarvestItems(const OverlayView& view) {
  for (HarvestItem* item : m_HarvestItems.InUse()) item->m_Active = false;
  if (!IsMenuOpen())
    for (const Ref<Building>& building : GameWorld::GetInstance()->GetHarvestableBuildings())
      if (building) ShowHarvestItem(view, *building);

  const Store* store = Store::GetInstance();
  if (!store || store->IsShowingContextMenu() || MenuLayerHUDBuildMenu::IsOpen()) return;
  ShowStoreItems(view, *store, false);
  ShowStoreItems(view, *store, true);
}

void Overlay::ShowHarvestItem(const OverlayView& view, Building& building) {
  const Vector3 anchor = building.GetPosition() + kUp * building.GetHeight();
  if (building.IsShowingContextMenu() || isRuin(building) || !view.Sees(anchor)) return;
  HarvestItem* item = m_HarvestItems.FindOrTake(&HarvestItem::m_Building, &building);
  if (!item) return;
  item->m_Building = &building;
  item->m_Owner = HarvestItem::eBuilding;
  item->m_WorldPos = anchor;
  item->m_OwnerPos = building.GetPosition();
  item->m_Active = true;
  building.SetHarvestItem(*item);
}

void Overlay::ShowStoreItems(const OverlayView& view, const Store& store, bool onWayToStore) {
  for (const auto& [id, pile] : onWayToStore ? store.GetCarryingResources() : store.GetPendingResources()) {
    const Vector3 anchor = onWayToStore ? pile->m_Position + 2.f * kUp : pileAnchor(store, *pile);
    if (!view.Sees(anchor)) continue;
    HarvestItem* item = m_HarvestItems.FindOrTake(&HarvestItem::m_StorePendingResources, pile);
    if (!item) continue;
    if (!item->m_StorePendingResources) {
      item->m_StorePendingResources = pile;
      Economy::Instance().SetHUDResourceIcon(*item->m_Icon, pile->m_Resource);
      item->m_Icon->SetPositionY(HarvestItem::m_HarvestIconPosYWithNumber);
      item->m_Label->SetText("");
      item->RefreshBG();
    }
    item->m_PendingID = pile->m_ID;
    item->m_Owner = onWayToStore ? HarvestItem::eCarrier : HarvestItem::eStore;
    item->m_WorldPos = anchor;
    item->m_OwnerPos = onWayToStore ? pile->m_Position : store.GetPosition();
    item->m_Active = true;
    item->m_Number->SetNumber(pile->GetCount(), SVGTextNumberFormat_Separated);
    if (!onWayToStore) item->m_Button->SetShouldFlushText(true);  // the piles at the store overlap
  }
}

void Overlay::FadeOutHarvestItems() {
  m_HarvestItems.ReleaseIf([](HarvestItem& item) { return item.FadeOutQuickly(g_PollRate); });
}

void Overlay::ShowAutoSellTexts() {
  if (s_AutoSellAmounts.IsEmpty()) return;
  std::string text;
  for (const auto& [nameTag, amount] : s_AutoSellAmounts)
    text += (text.empty() ? "" : "\n") +
            phraseWith("BuildingAutoSellFloatAway", {writeAmount(amount), phrase(nameTag, nameTag)});
  s_AutoSellAmounts.Clear();
  if (FloatAway* item = m_ClaimIcons.Take()) {
    item->StartText(s_AutoSellPosition, text, kErrorColour, kLightOutline);
    item->MoveTextAboveNumber();
  }
}

// ---- taps ----

void Overlay::HandleMenuActions() {
  CameraController& camera = *CameraController::GetInstance();
  m_TimeSinceTap = camera.IsDraggingOrZooming() ? kTapPause : m_TimeSinceTap + g_PollRate;
  if (camera.GetNumTouches() != 1 || !camera.GetTouchData()[0].touchThisFrame) return;
  m_TimeSinceTap = 0;
  if (IsTouchCovered() || !HandleTap(GetSVGPos())) return;
  AudioManager::Instance().PlaySFX(GameConfig::SFX_TOUCHDOWN);
  AudioManager::Instance().QueueNarration(GameConfig::SFX_TOUCHUP, .1f);
  camera.SetMenusHasTouch();
  MenuControllers::RecordPress();
}

// The overlay is the lowest layer and runs first, so it has to ask the layers above it.
bool Overlay::IsTouchCovered() {
  const auto shields = [](MenuLayerHUDBase* layer) { return layer && layer->IsTouchOnControl(); };
  MenuLayerMessage* message = findLayer<MenuLayerMessage>();
  return MenuLayerHUDBase::IsTouchCovered() || MenuLayerSlideOutMenu::IsTouchOnOpenPanel() ||
         (message && message->IsTouchOnBox()) || std::ranges::any_of(layersWithButtons(), shields);
}

// The overlay has no focus under a popup, while the page changes, and on full screens, which do without it.
bool Overlay::IsTouchOnIsland() { return s_Instance && s_Instance->HasFocus() && !s_Instance->IsTouchCovered(); }

bool Overlay::HandleTap(Vector2 point) {
  const auto takesTap = [&](const auto& indicator) { return indicator && indicator->HandleTap(point); };
  // A finger that was on its way when a bubble began to glide still hits it, and not another one that comes by.
  const auto takesAimedTap = [&](HarvestItem* item) {
    return item->HandleTap(point + item->m_Bubble.GetMoveSinceAiming());
  };
  const auto& harvests = m_HarvestItems.InUse();
  // From front to back, so that whatever covers a repair sign takes the tap.
  return std::any_of(harvests.rbegin(), harvests.rend(), takesAimedTap) ||
         std::any_of(harvests.rbegin(), harvests.rend(), takesTap) || takesTap(m_CampFireNotification) ||
         std::ranges::any_of(m_HealthBars.InUse(), takesTap) || takesTap(m_CharacterMessageBubble);
}

// ---- positioning ----

void Overlay::LateProcess() {
  MenuLayerHUDBase::LateProcess();
  const CameraController* camera = CameraController::GetInstance();
  if (!camera || !isWorldLoaded()) return;
  if (!camera->GetCamera()) return Kiv::Debug::LogError("Null camera?");
  const OverlayView view(*this, *camera);

  m_PulseTime = std::fmod(m_PulseTime + g_PollRate, glm::radians(180.f));
  for (HarvestItem* item : m_HarvestItems.InUse()) view.Place(*item->m_Root, item->m_WorldPos);
  if (HasFocus()) m_HarvestItems.ReleaseIf([&](HarvestItem& item) { return item.Animate(g_PollRate, m_PulseTime); });
  m_ProgressBars.ReleaseIf([&](ProgressBar& bar) { return bar.Update(view, g_PollRate); });
  for (HealthBar* bar : m_HealthBars.InUse()) view.PlaceZoomed(*bar->m_Root, bar->m_WorldPos);
  for (FloatAway* item : m_ClaimIcons.InUse()) item->Place(view, MenuLayerHUDBuildMenu::GetRightEdge());
  SeparateBubbles(view);
  PlaceTexts(view);
  UpdateFlights(view);
}

BubbleSpacing::Mode Overlay::ChooseSpacingMode(const OverlayView& view) {
  constexpr float kSlow = 2;          // scene units in a frame; a drag runs out slowly
  constexpr float kWheelPause = .2f;  // seconds between two notches
  const Ray ray = CameraController::GetInstance()->ScreenPointToRay(Drawing::GetSize() / 4.f);
  const Vector3 ground = ray.At(-ray.origin.y / ray.direction.y), lastGround = std::exchange(m_GroundInView, ground);
  const bool isViewMoving = glm::distance(view.ToScene(ground), view.ToScene(lastGround)) > kSlow;
  m_TimeSinceViewMoved = isViewMoving ? 0 : m_TimeSinceViewMoved + g_PollRate;
  if (m_TimeSinceViewMoved < kWheelPause) return BubbleSpacing::eFollowView;
  return m_TimeSinceTap < kTapPause ? BubbleSpacing::eHold : BubbleSpacing::eArrange;
}

void Overlay::SeparateBubbles(const OverlayView& view) {
  m_BubbleSpacing.Clear();
  Areas& avoided = m_BubbleSpacing.GetAvoidedAreas();
  for (const MenuLayerHUDBase* layer : layersWithButtons())
    if (layer) layer->AddCoveredAreas(avoided);
  for (const ProgressBar* bar : m_ProgressBars.InUse()) avoided.push_back(bar->GetArea());
  for (const HealthBar* bar : m_HealthBars.InUse())
    for (SVGEntity* part : {bar->m_BarBG, bar->m_DamagedIcon})
      if (part->IsVisible()) avoided.push_back(part->GetBounds());

  if (m_CampFireNotification) m_CampFireNotification->Place(view, m_BubbleSpacing);
  // A building's bubble should be close to it, while loads may wait anywhere around the store.
  for (const auto owner : {HarvestItem::eBuilding, HarvestItem::eStore, HarvestItem::eCarrier})
    for (HarvestItem* item : m_HarvestItems.InUse())
      if (item->m_Owner == owner) m_BubbleSpacing.Add(item->m_Bubble, view.IsOnScreen(item->m_OwnerPos));
  if (m_CharacterMessageBubble) m_CharacterMessageBubble->Place(view, m_BubbleSpacing);
  m_BubbleSpacing.Arrange(view.GetScreen(), g_PollRate, ChooseSpacingMode(view));
}

// Half a word would be left of a text with something else in front.
void Overlay::PlaceTexts(const OverlayView& view) {
  m_TextBlockers.clear();
  AddPanelAreas(m_TextBlockers);
  HideCoveredHarvestLabels();
  PlaceBuildingLabels(view);
}

bool Overlay::ClaimTextArea(const SVGEntity::Bounds& area, const Bubble* ownBubble) {
  const auto overlaps = [&](const SVGEntity::Bounds& other) { return other.Overlaps(area); };
  if (m_BubbleSpacing.IsAvoided(area) || m_BubbleSpacing.IsUnderBubble(area, ownBubble) ||
      std::ranges::any_of(m_TextBlockers, overlaps))
    return false;
  m_TextBlockers.push_back(area);
  return true;
}

void Overlay::HideCoveredHarvestLabels() {
  const auto& items = m_HarvestItems.InUse();
  for (auto item = items.rbegin(); item != items.rend(); ++item) {  // from front to back
    if ((*item)->m_Label->GetText().empty()) continue;
    const bool isShown = ClaimTextArea((*item)->m_HarvestBG->GetBounds(), &(*item)->m_Bubble);
    (*item)->m_HarvestBG->SetVisible(isShown);
    (*item)->m_Label->SetVisible(isShown);
  }
}

void Overlay::PlaceBuildingLabels(const OverlayView& view) {
  const PlayerProfile& profile = PlayerProfile::Instance();
  const bool hasLanguageChanged = std::exchange(m_LabelLanguage, profile.GetLanguage()) != profile.GetLanguage();
  // The names would make those of the context menu's buttons unreadable, and shine in the darkness around a spotlight.
  const MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance();
  const bool areWanted = !profile.MinimalUI() && !m_ContextMenuOpen && !(spotlight && spotlight->IsSpotVisible());
  const MenuLayerHUDContext* contextMenu = findLayer<MenuLayerHUDContext>();
  const Building* named = contextMenu ? contextMenu->GetNamedBuilding() : nullptr;
  for (BuildingLabel* label : m_BuildingLabels.InUse()) {
    if (hasLanguageChanged) label->Refit();
    label->Place(view, areWanted && label->m_Building != named);
    if (label->m_Root->IsVisible()) label->m_Root->SetVisible(ClaimTextArea(label->GetArea()));
  }
}

void Overlay::UpdateFlights(const OverlayView& view) {
  const auto& icons = m_FlyingResources.InUse();
  for (size_t i = icons.size(); i-- > 0;) icons[i]->CountDown(i > 0 ? icons[i - 1] : nullptr, g_PollRate);

  Store* store = Store::GetInstance();
  const Vector3 storeTarget = store ? store->GetPosition() + kUp : Vector3(0);
  int arrivedXP = 0;
  m_FlyingResources.ReleaseIf([&](FlyingResource& icon) {
    const bool isXP = icon.m_FlyingResourceType == FlyingResource::eXPToHUD;
    if (!icon.Fly(view, isXP ? MenuLayerHUD::s_XPCollectWorldPos : storeTarget, g_PollRate)) return false;
    arrivedXP += icon.m_AwardXPOnFinish;
    if (!isXP && store) {
      store->TriggerScalePop();
      AudioManager::Instance().PlaySFX("SFX_StorePop");
    }
    return true;
  });
  // Credited after the loop, since a level-up may start flights or save the game.
  if (arrivedXP > 0) Economy::Instance().AwardXP(arrivedXP);
}
