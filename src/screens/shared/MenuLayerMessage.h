#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;
class VillageSign;

// The banner that tells the player something, one message after the other.
class MenuLayerMessage {
 public:
  enum Location { eTutorialBottom = 0, eTutorialLeft = 1, eTutorialRight = 2, eNarrator = 3, eObjective = 4 };
  static int GetMessageQueueCount();
  static void QueueMessage(const std::string& message, Location location, float timer = -1);  // -1: until it is tapped
};
