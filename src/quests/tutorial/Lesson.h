#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/events/CallBackManager.h"
#include "engine/base/Maths.h"
#include "quests/UIElement.h"
#include "screens/shared/MenuLayerMessage.h"

class AICharacter;
class Building;
class MenuLayer;
class SVGEntity;

// The tools with which a tutorial step guides the player. Every step has one Lesson as a member and works through it.
//
// It remembers what the step has switched on and switches that off when the step is destroyed, whether it finished, was
// skipped or went with its world. Several steps are live at once, so each switch belongs to the lesson that set it
// last, and no other lesson can switch it off. Everything but Say may be called every frame. Entering a page ends all
// gestures and pulses, so a step that waits for the player keeps asking for its own.
class Lesson {
 public:
  Lesson() = default;
  Lesson(const Lesson&) = delete;
  Lesson& operator=(const Lesson&) = delete;
  ~Lesson();

  // Registers on the event bus for as long as the step lives. A second call changes nothing.
  static void Listen(const CallBackManager::CallBackDelegate& handler, std::string_view event);
  // Revealed elements are progress: they are saved and stay when the step is dropped.
  static void Reveal(std::initializer_list<UIElement> elements);

  // ---- taking turns ----
  // Whether the lesson may now lead the player somewhere on the island unasked. It has to wait while another lesson has
  // the spotlight, the letterbox or the camera, and while the player is busy: in a menu, with a message or a popup,
  // with a building in hand, or with a selected building other than the `target` of this lesson. A lesson that points
  // at the island asks in every frame and hides its spot while it has to wait, which gives the others their turn.
  bool MayLeadPlayer(const Building* target = nullptr) const;

  // ---- the villagers ----
  static std::vector<Ref<AICharacter>> GetVillagers();  // those that have a figure, in the order of the roster
  static int CountFreeVillagers();

  // ---- the banner; messages outlive the step that queued them ----
  // It waits until no popup is shown. Only if it explains a `popup`, it is shown over that one and closes with it.
  static void Say(std::string_view phraseTag, MenuLayerMessage::Location location,
                  float seconds = MenuLayerMessage::kUntilTapped, std::string_view popup = "");
  static bool IsBannerEmpty();
  static void ClearBanner();

  // ---- the spotlight ----
  // These darken the menus too, but not the banner, and release the camera. A size is in scene units, around the
  // entity's position. The spot follows the entity when that moves.
  void SpotOn(SVGEntity& entity);  // fitted to its bounds
  void SpotOn(SVGEntity& entity, float width, float height);
  void SpotOn(SVGEntity& entity, float diameter) { SpotOn(entity, diameter, diameter); }
  // Darkens only the island, unless SpotBehindMessages is called afterwards. The camera is held on the position,
  // because away from it everything would be dark. Call this in every frame: a story may have the camera for a while. A
  // mere hint appears at once and leaves the camera to the player.
  static constexpr float kSpotRadius = 10;  // fits most buildings
  void SpotOnWorld(Vector3 position, float radius = kSpotRadius, bool isHint = false);
  static void SpotBehindMessages();
  void ShowTapIcon(bool shown = true);
  void HideSpot(bool teleport = false);  // also hides the tap icon and releases the camera
  // Also true once a hidden spot has finished opening up, which takes up to a second.
  static bool IsSpotInPosition();
  // The bars cover the menus and lock all input to the world. True once they have arrived.
  bool SetLetterBox(bool shown);
  // An entity of a layer's scene; "Row0/Icon" is "Icon" below "Row0". A missing one is reported and a dummy returned.
  static SVGEntity& FindEntity(MenuLayer& layer, std::string_view path);

  // ---- the camera ----
  void FocusCamera(Vector3 position);
  void ReleaseCamera();
  void FollowCharacter(AICharacter* character);  // null stops following
  static void BlockWorldTouches();               // for this frame

  // ---- hand gestures: "Swipe" stands for the sequences "Swipe_In", "Swipe_Idle" and "Swipe_Out" ----
  void ShowGesture(std::string_view name);  // after the out sequence of the current one
  void EndGesture();
  bool IsGestureLooping() const;  // its in sequence is over
  static bool AreGesturesOver();

  // ---- what the player may press ----
  void AllowOnly(MenuLayer& layer, int code);
  void AllowAll(MenuLayer& layer);

  // ---- hints in the build menu ----
  void PulseBuildButton(int loops);  // below 0: until it is stopped; nothing happens while the button pulses
  void StopPulsingBuildButton();
  static bool IsBuildButtonPulsing();
  void PulseBuildCard(const std::string& buildingId);  // one card for each lesson
  void StopPulsingBuildCard();

  // ---- any other switch of the game; the function's address identifies it ----
  //   m_Lesson.Set(AICharacter::SetGlobalCelebration, true);
  using Switch = void (*)(bool on);
  void Set(Switch setter, bool on);

 private:
  void Own(Switch setter);
  bool Disown(Switch setter);  // false when this lesson does not own it
  bool Owns(Switch setter) const;

  // Where the spot was last sent, so that asking again does not restart its motion.
  struct Aim {
    const SVGEntity* entity = nullptr;  // which the spot follows, or null for a position on the island
    Vector3 position{0};
    Vector2 size{0};
    bool operator==(const Aim&) const = default;
  };
  bool TakeSpot(const Aim& aim);  // false when the spot is on its way there already

  Aim m_Aim;
  std::vector<Ref<MenuLayer>> m_RestrictedLayers;
  std::string m_Gesture, m_PulsingCard;
};
