/*
 * Guides the player for one tutorial step through shared objects such as the spotlight, the camera
 * and the build menu, and undoes that when the step goes. One list, s_Switches, is shared by all
 * lessons and tells which switches are on and who holds them. Operations enter themselves there
 * through Own or Set, and switching off goes through Disown, so it has no effect for a lesson that
 * has lost the switch. Gestures, the pulsing card and restricted layers are remembered in the
 * lesson itself. The destructor clears both kinds of record.
 */
#include "quests/tutorial/Lesson.h"

#include <algorithm>

#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "core/framework/events/EventManager.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/PeopleManager.h"
#include "hud/MenuLayerTutorial.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/widgets/Sequences.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "quests/StoryDatabase.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "villagers/characters/AICharacter.h"

namespace {

constexpr const char* kBuildButtonPulse = "BuildButton_TutPulse";

struct OwnedSwitch {
  Lesson::Switch setter;
  // Only compared, not dereferenced. The destructor removes the entries of its lesson, so no
  // pointer here outlives what it points to.
  const Lesson* owner;
};
// The switches that are on, oldest first.
std::vector<OwnedSwitch> s_Switches;

// Steps are processed only while the interface and the camera exist, but they may be destroyed later than those.
MenuLayer2DSpotlight* spotlight() { return MenuLayer2DSpotlight::GetInstance(); }
CameraController* camera() { return CameraController::GetInstance(); }
MenuLayerHUDBuildMenu* buildMenu() { return MenuLayerHUDBuildMenu::GetInstance(); }

// Asking the layer itself would hide it for this frame.
SVGSubAnimationPlayer* gesturePlayer() {
  MenuLayer* layer = findLayer<MenuLayerTutorial>();
  return layer ? layer->GetSubAnimationPlayer(0) : nullptr;
}

// ---- the built-in switches; those that need arguments are switched on by the Lesson's operations ----

void spotSwitch(bool on) {
  // Switching on does nothing here, because a spot needs a target: SpotOn and SpotOnWorld call Own
  // and then the spotlight directly. Switching off needs none, so the destructor can do it through
  // Set.
  if (!on && spotlight()) spotlight()->HideSpot(false, true);
}
void tapIconSwitch(bool on) {
  if (spotlight()) spotlight()->ShowTapIcon(on);
}
void letterBoxSwitch(bool on) {
  if (spotlight()) spotlight()->SetLetterBox(on);
}
void focusSwitch(bool on) {
  if (!on && camera()) camera()->SetFocusOnLocation(false);
}
void followSwitch(bool on) {
  if (!on && camera()) camera()->SetFocusOnCharacter(nullptr);
}
void buildButtonSwitch(bool on) {
  if (!on && buildMenu()) buildMenu()->GetSubAnimationPlayer()->StopLooping();
}

}  // namespace

Lesson::~Lesson() {
  EndGesture();
  StopPulsingBuildCard();
  for (const Ref<MenuLayer>& layer : m_RestrictedLayers)
    if (layer) layer->ClearMenuActionWhitelist();
  // Walks backwards because Set erases the entry at i. A setter has at most one entry, so those
  // below i keep their place. If this lesson owns entries 0 to 2, they go off in the order 2, 1,
  // 0.
  for (size_t i = s_Switches.size(); i-- > 0;)
    if (s_Switches[i].owner == this) Set(s_Switches[i].setter, false);
}

void Lesson::Listen(const CallBackManager::CallBackDelegate& handler, std::string_view event) {
  EventManager::Instance().RegisterForEvent(handler, event);
}

void Lesson::Reveal(std::initializer_list<UIElement> elements) {
  for (const UIElement element : elements) QuestManager::Instance().SetElementVisibility(element, true);
}

// ---- taking turns ----

bool Lesson::MayLeadPlayer(const Building* target) const {
  const auto isHeldByAnother = [this](const OwnedSwitch& on) {
    // The tap icon and the pulsing build button are not in this list, so another lesson may have
    // them on without making this one wait.
    constexpr Switch kExclusive[] = {spotSwitch, letterBoxSwitch, focusSwitch, followSwitch};
    return on.owner != this && std::ranges::count(kExclusive, on.setter) > 0;
  };
  const GameWorld& world = *GameWorld::GetInstance();
  const Ref<Building>& selected = world.GetSelectedBuilding();
  return std::ranges::none_of(s_Switches, isHeldByAnother) && (!selected || selected == target) &&
         !world.GetDraggingBuilding() && PlayerProfile::Instance().IsSafeToShowPopup();
}

// ---- the villagers ----

std::vector<Ref<AICharacter>> Lesson::GetVillagers() {
  std::vector<Ref<AICharacter>> villagers;
  for (const PeopleManager::PersonPtr& person : GameWorld::GetInstance()->GetPeopleManager().GetAllPeople())
    if (person->GetAICharacter()) villagers.push_back(person->GetAICharacter());
  return villagers;
}

int Lesson::CountFreeVillagers() { return GameWorld::GetInstance()->GetPeopleManager().GetAvailablePeopleCount(); }

// ---- the banner ----

void Lesson::Say(std::string_view phraseTag, MenuLayerMessage::Location location, float seconds,
                 std::string_view popup) {
  MenuLayerMessage::QueueMessage(phraseTag, location, seconds, popup);
}

bool Lesson::IsBannerEmpty() { return MenuLayerMessage::GetMessageQueueCount() <= 0; }
void Lesson::ClearBanner() { MenuLayerMessage::ClearAllMessages(); }

// ---- the spotlight ----

bool Lesson::TakeSpot(const Aim& aim) {
  // All three must hold to leave the spot alone. If another lesson has taken it or it was hidden,
  // it has to be sent again, although m_Aim still matches.
  if (Owns(spotSwitch) && spotlight()->IsSpotVisible() && aim == m_Aim) return false;
  Own(spotSwitch);
  m_Aim = aim;
  return true;
}

void Lesson::SpotOn(SVGEntity& entity) {
  SpotBehindMessages();
  ReleaseCamera();
  const SVGEntity::Bounds bounds = entity.GetBounds();
  if (!TakeSpot({.entity = &entity, .size = bounds.br - bounds.tl})) return;
  spotlight()->ShowSpot2D(&entity, false);
  spotlight()->FollowEntity(entity, MenuLayer2DSpotlight::eCentre);
}

void Lesson::SpotOn(SVGEntity& entity, float width, float height) {
  SpotBehindMessages();
  ReleaseCamera();
  if (!TakeSpot({.entity = &entity, .size = {width, height}})) return;
  spotlight()->ShowSpot2D(Vector2(entity.GetWorldPosition()), width, height, false);
  spotlight()->FollowEntity(entity, MenuLayer2DSpotlight::eOrigin);
}

void Lesson::SpotOnWorld(Vector3 position, float radius, bool isHint) {
  MenuLayer2DSpotlight::SetLayerBehindMenus();
  if (TakeSpot({.position = position, .size = {radius, 0}})) spotlight()->ShowSpot3D(position, radius, isHint);
  // Runs even if the spot is there already, so that the first call after a story has ended takes
  // the camera back.
  if (!isHint && !StoryDatabase::Instance().IsTelling()) FocusCamera(position);
}

void Lesson::SpotBehindMessages() { MenuLayer2DSpotlight::SetLayerBehindMessages(); }
void Lesson::ShowTapIcon(bool shown) { Set(tapIconSwitch, shown); }

void Lesson::HideSpot(bool teleport) {
  ShowTapIcon(false);
  ReleaseCamera();
  // Set would go through spotSwitch, which cannot pass on `teleport`. Disown keeps the same rule:
  // another lesson's spot stays.
  if (Disown(spotSwitch)) spotlight()->HideSpot(teleport, true);
}

bool Lesson::IsSpotInPosition() { return spotlight()->IsInPosition(); }

bool Lesson::SetLetterBox(bool shown) {
  Set(letterBoxSwitch, shown);
  // True only at the very end of the motion: with a ratio of 0.98 the bars have not arrived. While
  // another lesson holds them up, asking for false changes nothing and returns false.
  return spotlight()->GetLetterboxInterpRatio() == (shown ? 1.f : 0.f);
}

SVGEntity& Lesson::FindEntity(MenuLayer& layer, std::string_view path) {
  SceneBinder scope(layer.GetHierarchy());
  // Narrows the scope by one name at a time. "Quest0/VAR:QuestBlurb" has its slash at 6: the scope
  // moves into "Quest0", 7 characters are dropped, and "VAR:QuestBlurb" is left for Get. A path
  // without a slash skips the loop.
  for (size_t slash; (slash = path.find('/')) != path.npos; path.remove_prefix(slash + 1))
    scope = scope.Within(path.substr(0, slash));
  return scope.Get(path);
}

// ---- the camera ----

void Lesson::FocusCamera(Vector3 position) {
  Own(focusSwitch);
  camera()->SetFocusOnLocation(true, position, false);
}

void Lesson::ReleaseCamera() { Set(focusSwitch, false); }

void Lesson::FollowCharacter(AICharacter* character) {
  // For a character this only records the owner, since followSwitch does nothing when switched on.
  // Null stops the following only if this lesson holds it.
  Set(followSwitch, character != nullptr);
  if (character) camera()->SetFocusOnCharacter(character);
}

void Lesson::BlockWorldTouches() { camera()->SetMenusHasTouch(); }

// ---- hand gestures ----

void Lesson::ShowGesture(std::string_view name) {
  if (m_Gesture == name && !AreGesturesOver()) return;
  EndGesture();
  m_Gesture = name;
  SVGSubAnimationPlayer& player = *findLayer<MenuLayerTutorial>()->GetSubAnimationPlayer();
  queueOnce(player, m_Gesture + "_In");
  queueLooping(player, m_Gesture + "_Idle");
}

void Lesson::EndGesture() {
  if (m_Gesture.empty()) return;
  if (SVGSubAnimationPlayer* player = gesturePlayer(); player && !player->Finished())
    playOnce(*player, m_Gesture + "_Out");
  m_Gesture.clear();
}

// ShowGesture queues the in sequence and the idle loop together. A length of one means that only
// the loop is left.
bool Lesson::IsGestureLooping() const { return !m_Gesture.empty() && gesturePlayer()->GetQueueLength() == 1; }
bool Lesson::AreGesturesOver() { return gesturePlayer()->Finished(); }

// ---- what the player may press ----

void Lesson::AllowOnly(MenuLayer& layer, int code) {
  // Clearing first makes the new code replace the earlier one instead of joining it. The layer is
  // remembered once, however often this is called.
  layer.ClearMenuActionWhitelist();
  layer.WhitelistMenuAction(code);
  if (std::ranges::count(m_RestrictedLayers, Ref(&layer)) == 0) m_RestrictedLayers.emplace_back(&layer);
}

void Lesson::AllowAll(MenuLayer& layer) {
  if (std::erase(m_RestrictedLayers, &layer) > 0) layer.ClearMenuActionWhitelist();
}

// ---- hints in the build menu ----

void Lesson::PulseBuildButton(int loops) {
  if (IsBuildButtonPulsing()) return;
  Own(buildButtonSwitch);
  buildMenu()->GetSubAnimationPlayer()->PlaySequence(kBuildButtonPulse, loops, 1, false, 0);
}

void Lesson::StopPulsingBuildButton() { Set(buildButtonSwitch, false); }
bool Lesson::IsBuildButtonPulsing() { return buildMenu()->IsPlayingAnimation(kBuildButtonPulse); }

void Lesson::PulseBuildCard(const std::string& buildingId) {
  if (buildingId == m_PulsingCard) return;
  StopPulsingBuildCard();
  m_PulsingCard = buildingId;
  buildMenu()->AddPulsingMenuItem(buildingId);
}

void Lesson::StopPulsingBuildCard() {
  if (!m_PulsingCard.empty() && buildMenu()) buildMenu()->RemovePulsingMenuItem(m_PulsingCard);
  m_PulsingCard.clear();
}

// ---- switches ----

void Lesson::Set(Switch setter, bool on) {
  if (on) Own(setter);
  // Switching on calls the setter each time, switching off only if this lesson was the owner. A
  // second call to switch off therefore does nothing.
  if (on || Disown(setter)) setter(on);
}

// Keeps a single entry for each setter. A takeover replaces the owner in place, so the entry keeps
// its age and the former owner can no longer switch it off.
void Lesson::Own(Switch setter) {
  const auto found = std::ranges::find(s_Switches, setter, &OwnedSwitch::setter);
  if (found == s_Switches.end())
    s_Switches.push_back({setter, this});
  else
    found->owner = this;
}

bool Lesson::Disown(Switch setter) {
  return std::erase_if(s_Switches, [&](const OwnedSwitch& on) { return on.setter == setter && on.owner == this; }) > 0;
}

bool Lesson::Owns(Switch setter) const {
  return std::ranges::any_of(s_Switches,
                             [&](const OwnedSwitch& on) { return on.setter == setter && on.owner == this; });
}
