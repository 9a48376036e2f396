#pragma once

class Json;

// Tables that the boot loads, one a frame.
class QuestDatabase {
 public:
  static void LoadDatabase();
};
class StoryDatabase {
 public:
  static void LoadDatabase();
};
class DailyRewardDatabase {
 public:
  static void LoadDatabase();
};
class AchievementsDatabase {
 public:
  static void LoadDatabase();
  static void Serialize(Json& object);
  static void DeSerialize(const Json& token);
};
