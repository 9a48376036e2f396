#include "hud/overlay/CharacterMessage.h"

#include <algorithm>
#include <string>

#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Random.h"
#include "hud/overlay/OverlayView.h"
#include "hud/widgets/Sequences.h"
#include "quests/alerts/GameAlertManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/CharacterMessageDatabase.h"

namespace {

struct PauseSettings {
  const char *min, *max;

  float Draw() const {
    const SettingsDatabase& settings = SettingsDatabase::Instance();
    return Random::Range(settings.GetFloatSetting(min), settings.GetFloatSetting(max));
  }
};

constexpr PauseSettings kPauseWhenIgnored{"CHARACTER_MESSAGE_IGNORED_MIN_INTERVAL_SECONDS",
                                          "CHARACTER_MESSAGE_IGNORED_MAX_INTERVAL_SECONDS"};

PauseSettings pauseAfterTap(int level) {
  if (level <= 3)
    return {"CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS_TOLVL3", "CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS_TOLVL3"};
  if (level <= 6)
    return {"CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS_TOLVL6", "CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS_TOLVL6"};
  if (level <= 8)  // not 10, despite the names
    return {"CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS_TOLVL10", "CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS_TOLVL10"};
  return {"CHARACTER_MESSAGE_MIN_INTERVAL_SECONDS", "CHARACTER_MESSAGE_MAX_INTERVAL_SECONDS"};
}

}  // namespace

void CharacterMessage::Suppress(float seconds) {
  m_TimeBeforeAnotherCharacterMessageBubble = std::max(m_TimeBeforeAnotherCharacterMessageBubble, seconds);
}

CharacterMessage::CharacterMessage(MenuLayer& layer, SVGEntity& root)
    : m_Layer(layer), m_Root(root), m_MessageBubble(SceneBinder(&root).Get("MessageBubble")) {
  m_Bubble.Measure(m_Root, m_MessageBubble);
  m_Root.SetVisible(false);
}

CharacterMessage::~CharacterMessage() {
  m_TimeBeforeAnotherCharacterMessageBubble = kFirstPauseSeconds;
  m_TimeUntilCharacterMessageBubbleExpires = 0;
}

// Entering a page stops the layer's players, which may leave the bubble half grown.
void CharacterMessage::OnEnterPage() {
  if (m_Active) Play("CharMessage_In");
}

void CharacterMessage::Update(float delta) {
  if (m_Active) {
    m_TimeUntilCharacterMessageBubbleExpires -= delta;
    if (m_TimeUntilCharacterMessageBubbleExpires < 0) Close(kPauseWhenIgnored.Draw());
  } else {
    m_TimeBeforeAnotherCharacterMessageBubble -= delta;
    if (m_TimeBeforeAnotherCharacterMessageBubble <= 0) FindSpeaker();
  }
}

void CharacterMessage::FindSpeaker() {
  const auto speaker = GameWorld::GetInstance()->GetPeopleManager().GetMessageBubblePerson(m_Person);
  if (!speaker) {
    m_TimeBeforeAnotherCharacterMessageBubble = 1;
    return;
  }
  m_TimeUntilCharacterMessageBubbleExpires =
      SettingsDatabase::Instance().GetFloatSetting("CHARACTER_MESSAGE_TIMEOUT_SECONDS");
  m_Person = speaker;
  m_Active = true;
  m_Bubble.Reset();
  m_Root.SetVisible(true);
  Play("CharMessage_In");
}

void CharacterMessage::Place(const OverlayView& view, BubbleSpacing& spacing) {
  constexpr Vector3 kAboveHead{0, 1.15f, 0};
  if (m_Active) {
    const AICharacter* character = m_Person->GetAICharacter().Get();
    m_Active = character && !character->IsInsideBuilding();
    m_Root.SetScale(glm::mix(1.f, .3f, view.GetZoomRatio()));
    if (m_Active) {
      view.Place(m_Root, character->GetPosition() + kAboveHead);
      spacing.Add(m_Bubble, false);
    }
  }
  if (IsAtRest()) m_Root.SetVisible(m_Active);
}

bool CharacterMessage::IsAtRest() const {
  const SVGSubAnimationPlayer* player = m_Layer.GetSubAnimationPlayer(0);
  return !player || player->Finished();
}

// A tap on a bubble that is still growing was meant for what the bubble has just covered.
bool CharacterMessage::HandleTap(Vector2 point) {
  if (!m_Active || !IsAtRest() || !m_MessageBubble.IsShown() || !m_MessageBubble.HitTest(point)) return false;
  if (AICharacter* character = m_Person->GetAICharacter().Get()) Speak(*character);
  Close(pauseAfterTap(Economy::Instance().XpLevelTruncated()).Draw());
  return true;
}

void CharacterMessage::Speak(AICharacter& character) {
  PeopleManager::Person& person = *m_Person;
  const std::string name = person.Name();
  GameAlertManager::Instance().AddPriorityAlert(name.empty() ? phrase("CharacterMessageTitle") : name,
                                                CharacterMessageDatabase::Instance().GetMessage(person),
                                                &character.GetObject());
  if (!person.m_RevealedInGame) {
    person.m_RevealedInGame = true;
    if (!person.GetAllocatedBuilding() && !person.IsCarryingResource()) character.Celebrate();
  }

  const int xp = SettingsDatabase::Instance().GetIntSetting("CHARACTER_MESSAGE_XP");
  Economy::Instance().AwardXP(xp, character.GetPosition());
  AnalyticsEvent event("chatterRead");
  event.SetParameter("xpReward", xp);
  Analytics::Instance().RecordEvent(event);
}

void CharacterMessage::Close(float pauseSeconds) {
  m_Active = false;
  m_TimeBeforeAnotherCharacterMessageBubble = pauseSeconds;
  Play("CharMessage_Out");
}

void CharacterMessage::Play(const char* sequence) {
  if (SVGSubAnimationPlayer* player = m_Layer.GetSubAnimationPlayer(0)) playOnce(*player, sequence);
}
