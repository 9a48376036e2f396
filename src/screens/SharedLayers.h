#pragma once
#include <string>

#include "engine/base/Maths.h"

// One-of-a-kind layers that many screens share.

// The light on the thing that a lesson speaks of, and the bars above and below.
class MenuLayer2DSpotlight {
 public:
  static MenuLayer2DSpotlight* GetInstance();
  bool IsSpotVisible() const;
  bool IsLetterboxVisible() const;
  float GetLetterboxInterpRatio() const;
};

class MenuLayerLanguageSelect {
 public:
  static void SetPreviousMenu(const std::string& name);  // where the picker returns to
};

// The banner that tells the player something, one message after the other.
class MenuLayerMessage {
 public:
  enum Location { eTutorialBottom = 0, eTutorialLeft = 1, eTutorialRight = 2, eNarrator = 3, eObjective = 4 };
  static int GetMessageQueueCount();
  static void QueueMessage(const std::string& message, Location location, float timer = -1);  // -1: until it is tapped
};

// Coins and pearls that fly to their counters and are credited on arrival.
class MenuLayerParticles {
 public:
  static MenuLayerParticles* GetInstance();
  void AwardPremium(int amount, Vector2 from, float spawnRadius);
  void AwardCoins(int amount, Vector2 from, float spawnRadius);
  int GetPendingCoins() const;
  int GetPendingPremium() const;
};
