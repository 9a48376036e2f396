#pragma once

class Json;

class DailyRewardDatabase {
 public:
  static void LoadDatabase();
};
