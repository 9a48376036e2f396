/*
 * Runs the tray from which buildings are dragged onto the island. EnterPage reads the categories,
 * fills the cards and leaves the tray shut; Show and Hide start its slide, and its buttons and
 * cards mostly wait until the slide has ended. In a frame with focus, Process steps the recount of
 * the badges, handles the buttons and then follows the finger: PressCard picks a card,
 * DecideGesture tells dragging from scrolling, and SpawnPressedCard turns the card into a
 * building. Several static methods reach the menu through s_Instance, which lasts from Initialize
 * to the destructor.
 */
#include "hud/build/MenuLayerHUDBuildMenu.h"

#include <algorithm>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "core/framework/MathUtils.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Text.h"
#include "engine/drawing/Drawing.h"
#include "hud/build/MenuOptionBuildMenuItem.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "hud/widgets/FirstTouch.h"
#include "hud/widgets/Sequences.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "screens/shared/MenuLayerMessage.h"
#include "services/audio/AudioManager.h"
#include "world/Building.h"

namespace {

using Card = MenuOptionBuildMenuItem;

// Seconds until the badges are recounted.
constexpr float kRecountAfterSliding = 10, kRecountRegularly = 5, kRecountAfterGesture = 1, kRecountOnRequest = .5f;

constexpr const char *kShow = "ShowBuildMenu", *kHide = "HideBuildMenu", *kTraySound = "SFX_MenuSwipe";

// The materials appear after this time, since a quick swipe only scrolls the list.
constexpr float kSwipeSeconds = .1f;

const char* sequenceToTab(int tab) { return tab == 0 ? "Tab3-1" : "Tab1-3"; }

// No camera gesture begins on the leftmost `width` pixels of the screen.
void coverScreen(float width) {
  if (CameraController* camera = CameraController::GetInstance()) camera->SetOpenMenuArea(0, width, width > 0);
}

}  // namespace

// ---- set-up ----

MenuLayerHUDBuildMenu::~MenuLayerHUDBuildMenu() {
  // If another menu has been initialized meanwhile, s_Instance and the cards' static hints belong
  // to that one and must survive.
  if (s_Instance != this) return;
  s_Instance = nullptr;
  Card::s_PulseItemIDs.clear();
  Card::s_HintMenuItemID.clear();
}

bool MenuLayerHUDBuildMenu::Initialize() {
  Bind(m_Content, "BuildMenuContent");
  // The parent is remembered while the content is still attached. Once AttachTray has removed the
  // content, it has no parent to ask for.
  m_ContentParent = m_Content->Parent();
  Bind(m_BuildMenuInputMarker, "BuildMenuInputMarker");
  Bind(m_OpenCloseButton, "OpenCloseButton");
  Bind(m_TabBGSs[eBuildings], "CategoryBG01");
  Bind(m_TabBGSs[eDecorations], "CategoryBG04");
  m_HUDNotification.Bind(Scene(), "HUDNotifications", "HUDNotificationsText");
  m_TabNotifications[eBuildings].Bind(Scene(), "Tab0Circle", "Tab0Number");
  m_TabNotifications[eDecorations].Bind(Scene(), "Tab2Circle", "Tab2Number");
  m_SelectItemDetails.Bind(Scene());
  Scene().Get("Tabs").SetShouldFlushText(true);
  Scene().Get("BuildMenuBackground").SetShouldFlushText(true);

  m_TrayPlayer = GetSubAnimationPlayer(eOpenClose);
  m_ScrollPanel = FindScrollPanel("Objects_Scroll_NULL");
  // The order of this list matters: OnMenuEvent uses the number of a card's upgrade button as an
  // index into it.
  m_Items = m_ScrollPanel->GetMenuOptions<Card>();
  s_Instance = this;
  return MenuLayer::Initialize();
}

void MenuLayerHUDBuildMenu::EnterPage() {
  MenuLayerHUDBase::EnterPage();
  ScaleOnTablet({"Left:Align", "Left:AlignBottom"});
  m_IsOpen = false;
  m_SelectedForUpgrade = nullptr;
  m_SelectItemDetails.Hide();
  SetShouldFlushText(false);
  Scene().Get("CloseButton_NULL").SetOpacity(0);

  // The categories have to be there before SelectTab, which checks the index against them and
  // fills the cards from them.
  ReadCategories();
  SelectTab(m_SelectedTabIndex, true);
  // Jumping to the end of the closing sequence puts the tray in its shut pose without a visible
  // slide, which matches m_IsOpen = false.
  jumpToEnd(*m_TrayPlayer, kHide);
  jumpToEnd(*GetSubAnimationPlayer(eTabs), sequenceToTab(m_SelectedTabIndex));
  jumpToEnd(*GetSubAnimationPlayer(eExternal), "BuildButton_TutPulse");

  EventManager& events = EventManager::Instance();
  events.RegisterForEvent({this, &MenuLayerHUDBuildMenu::OnBuildingSelected},
                          GameEvents::GAME_EVENT_ID_SELECT_BUILDING);
  events.RegisterForEvent({this, &MenuLayerHUDBuildMenu::OnBuildingComplete}, GameEvents::GAME_EVENT_BUILDING_COMPLETE);
  RefreshCanBeBuiltItems();
}

bool MenuLayerHUDBuildMenu::ExitPage(eMenuAction action) {
  // ExitPage may run several times while the layer fades, which does no harm, as Hide returns at
  // once when the tray is shut. The clean-up below waits for the call that really leaves the page.
  Hide();
  if (!MenuLayerHUDBase::ExitPage(action)) return false;
  coverScreen(0);
  EventManager::Instance().DeRegisterForEvent({this, &MenuLayerHUDBuildMenu::OnBuildingSelected},
                                              GameEvents::GAME_EVENT_ID_SELECT_BUILDING);
  Card::s_HintMenuItemID.clear();
  AttachTray(true);  // so that a change of language or of texture pages reaches it
  return true;
}

// ---- the tray ----

void MenuLayerHUDBuildMenu::ShowOnEnter() {
  // This only leaves a request. The next Process that has focus carries it out through OpenAtHint,
  // when the page has been entered and its cards are filled.
  if (s_Instance) s_Instance->m_OpenOnEnter = true;
}

void MenuLayerHUDBuildMenu::Show() {
  if (m_IsOpen) return;
  RefreshCanBeBuiltItems();
  // The badges have just been recounted, so the long wait keeps the next regular recount out of
  // the slide.
  m_CanBeBuildRefreshTimer = kRecountAfterSliding;
  AudioManager::Instance().PlaySFX(kTraySound);
  m_IsOpen = true;
  AttachTray(true);
  playOnce(*m_TrayPlayer, kShow);
  // Players lay a street by dragging the same card out again and again, so decorations keep their order.
  if (m_SelectedTabIndex != eDecorations) m_CurrentCategoryData.clear();
  // Where the list was cleared, RefreshItems finds no earlier positions and the order of
  // GetBuildMenuOrder applies afresh.
  RefreshItems(false);
}

void MenuLayerHUDBuildMenu::Hide() {
  if (!m_IsOpen) return;
  RefreshCanBeBuiltItems();
  m_CanBeBuildRefreshTimer = kRecountAfterSliding;
  AudioManager::Instance().PlaySFX(kTraySound);
  m_IsOpen = false;
  playOnce(*m_TrayPlayer, kHide);
  // Closing in the middle of a press must also drop the card and unlock the list, or both would
  // still be held when the tray opens again.
  ReleaseCard();
}

void MenuLayerHUDBuildMenu::AttachTray(bool isAttached) {
  // Does nothing when the tray is already in the wanted state, so Process can call it every frame.
  // Before Initialize there is no parent to attach to.
  if (!m_ContentParent || isAttached == (m_Content->Parent() != nullptr)) return;
  if (isAttached)
    m_ContentParent->AddChild(*m_Content);
  else
    m_ContentParent->RemoveChild(*m_Content);
}

float MenuLayerHUDBuildMenu::GetRightEdge() {
  const bool isInSight = s_Instance && s_Instance->m_Content->Parent();
  // While the tray slides, its marker can lie beyond the left edge of the screen, so the result is
  // held at that edge.
  return isInSight ? std::max(GetLeftX(), s_Instance->m_BuildMenuInputMarker->GetWorldPosition().x) : GetLeftX();
}

bool MenuLayerHUDBuildMenu::HitTest(Vector2 svgWorldPos) {
  if (!IsActive()) return false;
  return (m_Content->Parent() && m_Content->HitTest(svgWorldPos)) ||
         (m_OpenCloseButton->IsVisible() && m_OpenCloseButton->HitTest(GetSVGPos()));
}

void MenuLayerHUDBuildMenu::AddCoveredAreas(Areas& areas) const {
  // Only the button is reported here. How far the tray itself reaches is answered by GetRightEdge.
  if (IsActive() && m_OpenCloseButton->IsShown()) areas.push_back(m_OpenCloseButton->GetBounds());
}

void MenuLayerHUDBuildMenu::SelectTab(int tabIndex, bool resetPosition) {
  if (tabIndex < 0 || tabIndex > int(m_CategoryData.size())) tabIndex = 0;
  if (tabIndex != m_SelectedTabIndex) playOnce(*GetSubAnimationPlayer(eTabs), sequenceToTab(tabIndex));
  m_SelectedTabIndex = tabIndex;
  // A newly selected tab starts without remembered positions, so its items come in menu order.
  m_CurrentCategoryData.clear();
  RefreshItems(resetPosition);
}

// Fills the cards from the selected tab's category. Buildings that are already listed keep their order, and new ones
// follow.
void MenuLayerHUDBuildMenu::RefreshItems(bool resetPosition) {
  const bool hasCategory = m_SelectedTabIndex >= 0 && m_SelectedTabIndex < int(m_CategoryData.size());
  UpdateRequestedItems();
  BuildingIDs offered =
      hasCategory ? GetFilteredBuildingData(m_CategoryData[size_t(m_SelectedTabIndex)].id, true) : BuildingIDs();
  // The sort key is the position in the previous list, and a new item gets that list's length.
  // With A, B listed before and C, B, A offered now, the keys are 2, 1, 0 and the result is A, B,
  // C. Several new items share the same key, and the stable sort keeps them in menu order.
  std::ranges::stable_sort(offered, {}, [&](const std::string& id) {
    return std::ranges::find(m_CurrentCategoryData, id) - m_CurrentCategoryData.begin();
  });
  // The old list may be replaced only now, since the sort above reads it. The panel then learns
  // the new length before it is reset and its cards are refilled.
  m_CurrentCategoryData = std::move(offered);
  m_ScrollPanel->SetVirtualSize(int(m_CurrentCategoryData.size()));
  if (resetPosition) m_ScrollPanel->Reset();
  m_ScrollPanel->RefreshItems();
}

void MenuLayerHUDBuildMenu::OnBuildingSelected() { Hide(); }

// Paths are finished while the tray is open again, and their cards show how many there are.
void MenuLayerHUDBuildMenu::OnBuildingComplete(const EventData& data) {
  // Only the cards are redrawn. The list and its order stay as they are, so nothing moves under
  // the finger.
  if (toLower(eventText(data)).find("path") != std::string::npos) m_ScrollPanel->RefreshItems();
}

// ---- for the tutorial and for hints ----

void MenuLayerHUDBuildMenu::AddPulsingMenuItem(const std::string& buildingID) {
  if (std::ranges::count(Card::s_PulseItemIDs, buildingID) == 0) Card::s_PulseItemIDs.push_back(buildingID);
}

void MenuLayerHUDBuildMenu::RemovePulsingMenuItem(const std::string& buildingID) {
  std::erase(Card::s_PulseItemIDs, buildingID);
}

void MenuLayerHUDBuildMenu::SetHintMenuItem(const std::string& buildingID) {
  Card::s_HintMenuItemID = buildingID;
  // An item in no category gives -1, which selects the first tab. The scroll to the hinted card
  // happens later, in OpenAtHint.
  SelectTab(FindTab(buildingID), true);
}

bool MenuLayerHUDBuildMenu::IsPlayingAnimation(std::string_view name) {
  return isPlaying(*GetSubAnimationPlayer(eExternal), name);
}

// ---- the frame ----

void MenuLayerHUDBuildMenu::Process() {
  // The base class reads this flag in its Process, so it has to be set before that call. While the
  // tray is shut, ClaimInput holds touches for the open button alone.
  m_AutoConsumeTouch = m_IsOpen;
  MenuLayerHUDBase::Process();
  // The tray counts as in sight until its closing slide has ended; detaching it as soon as
  // m_IsOpen is false would make it vanish at once.
  const bool isTrayInSight = m_IsOpen || !IsTrayAtRest();
  m_Content->SetVisible(isTrayInSight);
  AttachTray(isTrayInSight);
  SetShouldFlushText(m_IsOpen);
  // When something else takes the focus, the pressed card is dropped, but its details still need
  // their Process to fade out.
  if (!HasFocus()) {
    ReleaseCard();
    m_SelectItemDetails.Process(false);
    return;
  }

  StepRefreshTimer();
  if (m_OpenOnEnter) OpenAtHint();
  // An upgrade was chosen and the tray is sliding shut. No other input is handled until the page
  // has changed, so nothing can open the tray again in between.
  if (m_SelectedForUpgrade) {
    if (IsTrayAtRest()) StartUpgradePage();
    return;
  }
  ClaimInput();
  HandleMenuEvent();
  ProcessCardTouch(FirstTouch(*this));
  m_SelectItemDetails.Process(IsItemSelected() && m_SecondsPressed > kSwipeSeconds);
  // This comes after ProcessCardTouch, so a drag that was recognized in this frame stops the list
  // in the same frame.
  m_ScrollPanel->SetProcessEnabled(!m_LockScroller);
  m_OpenCloseButton->SetVisible(QuestManager::Instance().GetElementVisibility(UIElement::eBuild_OpenClose));
  OfferDragHint();
}

void MenuLayerHUDBuildMenu::RequestRefreshCanBeBuiltNotifications() {
  // A request can only bring the recount forward: with 10 seconds left it sets .5, with .2 left it
  // changes nothing. Several requests in quick succession therefore share one recount.
  if (s_Instance)
    s_Instance->m_CanBeBuildRefreshTimer = std::min(s_Instance->m_CanBeBuildRefreshTimer, kRecountOnRequest);
}

void MenuLayerHUDBuildMenu::StepRefreshTimer() {
  m_CanBeBuildRefreshTimer -= g_PollRate;
  if (m_CanBeBuildRefreshTimer > 0) return;
  const CameraController* camera = CameraController::GetInstance();
  const bool isCameraMoving = camera && camera->IsDraggingOrZooming();
  // A recount goes through the items of all categories, so it is put off in short steps while the
  // camera moves and takes place soon after the gesture.
  m_CanBeBuildRefreshTimer = isCameraMoving ? kRecountAfterGesture : kRecountRegularly;
  if (!isCameraMoving) RefreshCanBeBuiltItems();
}

void MenuLayerHUDBuildMenu::OpenAtHint() {
  constexpr float kRowsAbove = .5f;
  m_OpenOnEnter = false;
  Show();
  // Show keeps the order of decorations and does nothing if the tray is already open. Selecting
  // the tab again sorts the items afresh and scrolls to the top, where the list stays if the
  // hinted item is not in it.
  SelectTab(m_SelectedTabIndex, true);
  const auto hinted = std::ranges::find(m_CurrentCategoryData, Card::s_HintMenuItemID);
  // The negative offset leaves half a row in view above the hinted card.
  if (hinted != m_CurrentCategoryData.end())
    m_ScrollPanel->ScrollToIndex(int(hinted - m_CurrentCategoryData.begin()), -kRowsAbove);
}

void MenuLayerHUDBuildMenu::ClaimInput() {
  constexpr float kQuietSeconds = 20;
  // While the tray slides shut, the buttons and the covered area stay as they were until it has
  // come to rest.
  if (!m_IsOpen && !IsTrayAtRest()) return;
  for (const auto& option : m_MenuOptions) {
    const bool isBuildButton = option->GetEntity() == m_OpenCloseButton;
    // With the tray shut, its tabs and cards must not react, so only the button that opens it
    // stays active.
    option->SetActive(m_IsOpen || isBuildButton);
    if (isBuildButton && option->HasFocus()) MenuHost::Get().holdTouch();
  }
  // The marker's x is a share of the screen's width and becomes pixels below: .25 on a width of
  // 2000 covers 500 pixels.
  const float edge = SVGSpaceToScreenSpace(Vector2(m_BuildMenuInputMarker->GetWorldPosition())).x;
  coverScreen(m_IsOpen ? edge * float(Drawing::GetWidth()) : 0);
  if (m_IsOpen && IsMouseGestureStarting() && m_Content->HitTest(GetPointerSVGPos())) MenuHost::Get().holdTouch();
  // The request is renewed in every frame with an open tray, so it does not run out however long
  // the tray stays open.
  if (m_IsOpen) MenuLayerHUDProgressIndicators::SuppressCharacterMessageBubbles(kQuietSeconds);
}

// ---- buttons ----

bool MenuLayerHUDBuildMenu::OnMenuEvent(int code) {
  // True means that the code belongs to this menu, even if nothing happens. A press on the open
  // button during a slide is swallowed in this way.
  switch (code) {
    case eOpen:
      if (m_IsOpen || !IsTrayAtRest()) return true;
      Show();
      m_ScrollPanel->SetVelocity(Vector3(0));
      if (GameWorld* world = GameWorld::GetInstance()) world->CancelCurrentSelection();
      return true;
    case eClose:
      if (IsTrayAtRest()) Hide();
      return true;
    case eTabBG1:
      if (m_SelectedTabIndex != eBuildings) SelectTab(eBuildings, true);
      return true;
    case eTabBG2:
      if (m_SelectedTabIndex <= eDecorations) SelectTab(eDecorations, true);
      return true;
    case eBackground:
      MenuHost::Get().holdTouch();
      return true;
    default:
      // The upgrade codes are consecutive, so the distance from eUpdateItem0 is the card's index.
      // It is checked against the list, as the scene may have fewer cards than there are codes.
      if (code < eUpdateItem0 || code > eUpdateItem7) return false;
      if (const size_t slot = size_t(code - eUpdateItem0); slot < m_Items.size()) UpgradeItem(*m_Items[slot]);
      return true;
  }
}

void MenuLayerHUDBuildMenu::UpgradeItem(const Card& card) {
  const GameWorld* world = GameWorld::GetInstance();
  auto* panel = findLayer<MenuLayerHUDUpgrade>();
  // Without a world, an upgrade panel or a building with this id, the press has no effect and the
  // tray stays open.
  Building* building = world && panel ? world->FindBuildingByID(card.GetObjectID()) : nullptr;
  if (!building) return;
  panel->SetBuilding(building);
  Hide();
  // Storing the building is what makes Process wait for the tray and then call StartUpgradePage,
  // so the page does not change during the slide.
  m_SelectedForUpgrade = building;
}

void MenuLayerHUDBuildMenu::StartUpgradePage() {
  startPage(Page::Upgrade, true);
  GameWorld::GetInstance()->SelectBuilding(m_SelectedForUpgrade, false);
  m_SelectedForUpgrade = nullptr;
}

// ---- dragging a card out ----

void MenuLayerHUDBuildMenu::ProcessCardTouch(const FirstTouch& touch) {
  // A card becomes a building only after three steps: it was pressed, DecideGesture locked the
  // list, and the finger has left the tray. Spawning also releases the card through Hide, so the
  // lines below do not follow it any further in that frame.
  if (m_IsOpen && IsTrayAtRest()) {
    if (!touch.IsAlone())
      ReleaseCard();
    else if (!m_SelectedItem && touch.began)
      PressCard(touch);
    else if (m_SelectedItem && m_LockScroller && !touch.IsOn(*m_Content))
      SpawnPressedCard(touch);
  }
  if (m_SelectedItem) FollowPressedCard(touch);
  if (m_IsGestureOpen) DecideGesture(touch);
}

void MenuLayerHUDBuildMenu::PressCard(const FirstTouch& touch) {
  if (IsTouchCovered() || std::ranges::any_of(m_TabBGSs, [&](SVGEntity* tab) { return touch.IsOn(*tab); })) return;
  // The gesture opens anywhere on the tray, with or without a card under the finger, so
  // DecideGesture can run while m_SelectedItem is null.
  m_IsGestureOpen = touch.IsOn(*m_Content);
  m_SelectedFromPosition = touch.position;
  for (Card* card : m_Items)
    if (card->CanBePickedAt(touch.position)) m_SelectedItem = card;
  if (!m_SelectedItem) return;
  m_TouchedItemCount++;
  m_SelectItemDetails.SetItem(m_SelectedItem->GetObjectID());
  m_SecondsPressed = 0;
  PlayTouchAudio();
}

void MenuLayerHUDBuildMenu::FollowPressedCard(const FirstTouch& touch) {
  m_SecondsPressed += g_PollRate;
  m_SelectItemDetails.SetPosition(touch.position);
  // The list is held still in every frame while a card is pressed; it scrolls only once
  // DecideGesture has let the card go.
  m_ScrollPanel->SetVelocity(Vector3(0));
}

// Once the finger has moved far enough, its direction decides between dragging a card out and scrolling the list. This
// also holds on a card that has just reached its limit, or the next drag would take out whatever had moved there.
void MenuLayerHUDBuildMenu::DecideGesture(const FirstTouch& touch) {
  // Squared distances spare the root: 5000 stands for about 71 units. A move of (60, 40) gives
  // 3600 + 1600 = 5200 and is decided, one of (50, 40) gives 4100 and waits.
  constexpr float kDecidingDistanceSquared = 5000;      // scene units
  constexpr float kMinBearing = 40, kMaxBearing = 150;  // degrees from straight up
  const Vector2 moved = touch.position - m_SelectedFromPosition;
  if (glm::dot(moved, moved) < kDecidingDistanceSquared) return;

  const float bearing = glm::degrees(MathUtils::GetBearing(Vector3(moved, 0)));
  if (bearing > kMinBearing && bearing < kMaxBearing) {
    // The decision holds until the next press. The card stays selected, so that ProcessCardTouch
    // can spawn it when the finger leaves the tray.
    m_IsGestureOpen = false;
    m_LockScroller = true;
    // A drag shows that the player knows how it works, so the count towards the hint starts again.
    if (m_SelectedItem) m_TouchedItemCount = 0;
  } else {  // the finger scrolls the list, which is no failed attempt to drag the card
    if (m_SelectedItem && m_TouchedItemCount > 0) m_TouchedItemCount--;  // the hint may have reset it
    ReleaseCard();
  }
}

// From here on the new building follows the finger by itself.
void MenuLayerHUDBuildMenu::SpawnPressedCard(const FirstTouch& touch) {
  GameWorld* world = GameWorld::GetInstance();
  // Without a world nothing is spawned, and the tray closes all the same.
  const Vector3 ground = world ? world->GetTerrainPosUnderTouch(touch.pixel) : Vector3(0);
  if (Building* building = world ? world->SpawnBuilding(m_SelectedItem->GetObjectID(), ground) : nullptr)
    building->TakeInHand();
  Hide();
}

void MenuLayerHUDBuildMenu::ReleaseCard() {
  m_SelectedItem = nullptr;
  m_IsGestureOpen = m_LockScroller = false;
}

// A player who keeps pressing cards has not understood that they are dragged.
void MenuLayerHUDBuildMenu::OfferDragHint() {
  constexpr int kItemTouchedBeforeHint = 3;
  constexpr float kHintSeconds = 3;
  // The fourth press without a drag or a scroll brings the hint. The count is reset even when
  // another message is queued and the hint is left out, so it takes four more presses to try
  // again.
  if (m_TouchedItemCount <= kItemTouchedBeforeHint) return;
  m_TouchedItemCount = 0;
  if (MenuLayerMessage::GetMessageQueueCount() == 0)
    MenuLayerMessage::QueueMessage("BuildMenuHint", MenuLayerMessage::eTutorialBottom, kHintSeconds);
}
