#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "play/TutorialBot.h"

class FakeServices;

// Uses the game without any plan: random touches, keys, clock jumps, pauses and restarts. Now and then it plays
// sensibly for a moment, as a TutorialBot, so that lessons advance and jobs begin.
//
// A seed gives the same gestures with every compiler. For that, no statement draws more than one random number.
class Monkey : public TutorialBot {
 public:
  Monkey(uint32_t seed, FakeServices* services);  // null when the game runs without services

  void MakeGesture();
  std::string DescribeLastGestures() const;

  bool m_isTracing = false;  // prints each gesture before it is made, which helps when the game crashes

 private:
  // ---- chance ----
  int Below(int limit) { return int(m_random() % uint32_t(limit)); }
  float Between(float from, float to) { return from + (to - from) * float(Below(1001)) / 1000; }
  bool OneIn(int times) { return Below(times) == 0; }
  template <class List>
  auto OneOf(const List& list) {
    return list[size_t(Below(int(std::size(list))))];
  }

  // ---- aiming ----
  struct Aim {
    Vector2 position;
    std::string name;
  };
  Aim ChooseAim();
  std::optional<Aim> AimAtButton();
  std::optional<Aim> AimAtBuilding();
  Aim AimAnywhere();
  Aim ChooseDragTarget();

  // ---- gestures ----
  void Note(const std::string& gesture);
  void TapOnce();
  void TapRepeatedly();
  void TapTwoAtOnce();
  void DragOrHold();
  void PinchAndTwist();
  void TurnWheel();
  void DragWithRightButton();
  void PressEscape();
  void TypeText();
  void VisitBuilding();
  void TapBuilding(const Ref<Building>& building);
  void ExploreButtons();
  void UseBuildMenu();
  void UseBell();
  void CraftSomething();
  void PlaySensibly();
  void ReceiveWindfall();
  void Wait();
  void JumpClock();
  void Pause();
  void Resize();
  void Restart();
  void UpsetServices();
  void Interrupt();  // happens while a finger is down
  double ChooseTimeAway();

  std::mt19937 m_random;
  FakeServices* m_services;
  std::vector<std::string> m_gestures;
  std::map<std::string, int> m_timesAimedAt;  // by page and button
};
