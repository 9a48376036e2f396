#pragma once
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "play/InputDriver.h"

class Building;
class CraftingData;

// Somebody who plays the game for the first time and does what the screen says: reads messages, answers popups, taps
// where the hand taps and copies gestures. When nothing guides them, they collect what is ready, build what the build
// menu suggests and work on the camp's wishes.
//
// Every order is a touch. Apart from the screen they only read what a player could find out by looking around: where
// buildings stand, what things cost and where they come from. Nothing here depends on the test framework.
//
// TutorialBot.cpp implements following the screen, and TutorialBotChores.cpp playing without guidance.
class TutorialBot : public InputDriver {
 public:
  // Plays until the goal is reached. False when that takes longer than so many seconds of game time.
  bool PlayUntil(const std::function<bool()>& goal, double seconds);
  void Act();  // looks at the screen and does one thing

  bool HasRead(std::string_view phraseTag) const;  // as a banner message
  std::string DescribeLastActions() const;         // for the message of a failed test

  bool m_isHasty = false;  // taps the narrator away instead of listening
  std::function<void()> m_afterFrame;
  std::function<void(const std::string& action)> m_beforeAction;  // the screen is as the bot saw it

 protected:
  using Target = std::function<std::optional<Vector2>()>;

  void NextFrame() override;
  void Announce(std::string action);
  bool TapWhenStill(const std::string& action, const Target& target);  // false when it is not on the screen
  bool Press(int code);

  // ---- following the screen; each returns false when it has nothing to do ----
  bool FollowScreen();
  bool ReadMessage();
  virtual bool UsePage();

  // ---- gestures ----
  void Twist();
  void LookAt(Vector3 position);              // drags the island until that point is near the middle of the screen
  void DragCard(Vector2 card, Vector3 site);  // out of the build menu

 private:
  bool AnswerPopup();
  bool CopyGesture();
  bool UncoverSpot();
  bool CopyDrag(const char* hand);
  void UseHarvestPanel();
  void UseCraftingPanel();

  // ---- playing unguided ----
  bool DoChores();
  bool Collect();
  bool FollowSuggestions();
  bool WorkOnWishes();
  bool Build(const std::string& buildingId);
  bool Obtain(const std::string& resource, int amount);  // false when there is enough, or nothing can be done now
  bool Craft(const CraftingData& recipe);
  bool Visit(const Ref<Building>& building);

  double m_seconds = 0;
  std::vector<std::string> m_actions;
  std::set<std::string> m_messages;  // all that the banner has shown
  std::string m_lastRead;
  std::string m_wanted;  // the resource for which they went to a building
};
