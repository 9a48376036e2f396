#pragma once

class Json;

// Tables that the boot loads, one a frame.
class QuestDatabase {
 public:
  static void LoadDatabase();
};
