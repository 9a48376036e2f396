#pragma once

// Tells the platform's achievements what the player has reached.
class AchievementManager {
 public:
  static AchievementManager& Instance();
  void Authenticate();
  void ReportProgressIfRequired();
};
