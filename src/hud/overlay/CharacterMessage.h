#pragma once
#include "economy/Person.h"
#include "hud/overlay/BubbleSpacing.h"

class MenuLayer;
class OverlayView;

// The speech bubble that appears over one villager now and then. A tap on it shows what the villager has to say and
// gives a little experience.
class CharacterMessage {
 public:
  static void Suppress(float seconds);  // keeps the next bubble at least this far away
  static void ForceRefresh() {
    m_TimeBeforeAnotherCharacterMessageBubble = m_TimeUntilCharacterMessageBubbleExpires = 0;
  }

  // The bubble's sequences play on the layer's first sub-animation player.
  CharacterMessage(MenuLayer& layer, SVGEntity& root);
  ~CharacterMessage();

  void OnEnterPage();
  void Update(float delta);
  void Place(const OverlayView& view, BubbleSpacing& spacing);
  bool HandleTap(Vector2 point);

 private:
  void FindSpeaker();
  void Speak(AICharacter& character);
  void Close(float pauseSeconds);
  void Play(const char* sequence);
  bool IsAtRest() const;  // plays no sequence

  static constexpr float kFirstPauseSeconds = 30;
  static inline float m_TimeBeforeAnotherCharacterMessageBubble = kFirstPauseSeconds;
  static inline float m_TimeUntilCharacterMessageBubbleExpires = 0;

  MenuLayer& m_Layer;
  SVGEntity &m_Root, &m_MessageBubble;
  Bubble m_Bubble;
  bool m_Active = false;
  PersonPtr m_Person;  // kept after the bubble ends, so that another villager speaks next
};
