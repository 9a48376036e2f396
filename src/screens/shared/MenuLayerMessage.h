#pragma once
#include <array>
#include <deque>
#include <string>
#include <string_view>

#include "Kiv/Menus/MenuLayer.h"

class SVGText;

// The banner that shows the messages of the tutorial and the story, one at a time and letter by letter. The first tap
// completes the text and the next one closes it. The queue is static, so messages can be queued on any page and before
// the layer exists.
class MenuLayerMessage : public MenuLayer {
 public:
  enum Location { eTutorialBottom, eTutorialLeft, eTutorialRight, eNarrator, eObjective, eCount };
  enum MenuAction { eMessageBox = 1701 };
  enum AnimPlayer { eMessages };
  static constexpr float kUntilTapped = -1;

  // Shows the phrase of a tag in the player's language; a text without a phrase is shown as it stands. `value` replaces
  // the phrase's {0}. `timer` is the number of seconds after which an opened message closes by itself, also while
  // another page or a popup hides it. Messages wait until neither a popup nor the level-up screen is shown. Only one
  // that explains a `popup` is shown over it, and closes with it.
  static void QueueMessage(std::string_view phraseTag, Location location, float timer = kUntilTapped,
                           std::string_view popup = "", std::string_view value = "");
  // Queues "Tag:location" or "Tag:location:seconds".
  static void ParseAndQueueMessage(std::string_view toParse);
  static Location StringToLocation(std::string_view tag);  // "btm", "left", "right", "nar" or "obj"
  static std::string GetPhrase(std::string_view tag);      // the tag itself when it has no phrase
  // Drops the messages that wait now, and closes the shown one in the next frame.
  static void ClearAllMessages();
  static int GetMessageQueueCount() { return int(m_Messages.size()); }  // including the shown one
  static bool IsAtBottom() { return !m_Messages.empty() && m_Messages.front().m_Location == eTutorialBottom; }

  ~MenuLayerMessage() override;
  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;
  void LateProcess() override;

  bool IsTouchOnBox();  // the first touch, on the shown message

 private:
  struct QueuedMessage {
    std::string m_PhraseTag;
    Location m_Location = eTutorialBottom;
    float m_Timer = kUntilTapped;
    std::string m_Popup, m_Value;
  };

  static bool IsCovered();  // the first message in the queue
  void ClaimTouchOnBox();
  bool IsOver() const;
  bool IsTappedAway(bool wasButtonPressed);
  void OpenMessage();
  void CloseMessage();
  void UpdateText();
  void PlayTransition();
  bool IsInTransition();

  static inline bool m_IsOpen = false;     // the first message has been opened; a popup may hide it
  static inline bool m_IsDropped = false;  // the open message is to close
  static inline std::deque<QueuedMessage> m_Messages;

  SVGEntity* m_Root = nullptr;
  std::array<SVGText*, eCount> m_MessageText{};
  std::array<SVGEntity*, eCount> m_Boxes{};
  Location m_ActiveLocation = eTutorialBottom;
  int64_t m_OpenedInFrame = 0;
  int m_EventBeforeButton = 0;  // what the mailbox held before the banner's own button ran in this frame
};
