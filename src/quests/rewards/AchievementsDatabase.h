#pragma once

class Json;

class AchievementsDatabase {
 public:
  static void LoadDatabase();
  static void Serialize(Json& object);
  static void DeSerialize(const Json& token);
};
