#pragma once

class Json;

class StoryDatabase {
 public:
  static void LoadDatabase();
};
