#pragma once
#include <string>
#include <vector>

// Sample data with the size and content of a saved village of 800 buildings.
struct SavedTask {
  int duration, elapsed, updated, claimed;
  std::string recipe;
  std::vector<int> workers;
};

struct SavedBuilding {
  std::string id, state = "IDLE";
  float x, z, yaw, health, repairedHealth;
  int level, target;
  bool isRepairing = false;
  std::vector<int> builders, repairers;
  int times[7];
  int slots = -1;  // -1 for buildings that are no workshop
  std::vector<SavedTask> tasks;
};

inline constexpr const char* kTimeKeys[7] = {"v", "w", "D", "z", "A", "B", "C"};

inline std::vector<SavedBuilding> makeVillage() {
  const char* ids[] = {"Wall_Wood",  "Shelter_Large", "Workshop_Stone", "Tree_Pine_02",
                       "Field_Corn", "Torch",         "Path_Gravel",    "Well"};
  std::vector<SavedBuilding> village(800);
  for (int i = 0; i < 800; i++) {
    SavedBuilding& one = village[size_t(i)];
    one.id = ids[i % 8];
    one.x = float(i % 40) * 2.5f - 60, one.z = float(i / 40) * 3 - 44.5f, one.yaw = float(i % 4) * 90;
    one.health = 100 - float(i % 7) * 3.7f, one.repairedHealth = float(i % 3) * 11.3f;
    one.level = 1 + i % 5, one.target = one.level + 1;
    for (int k = 0; k < 7; k++) one.times[k] = k % 2 ? i * k : 1700000000 + i * 17 + k;
    if (i % 25 == 0) one.state = "UPG", one.builders = {i % 35, i % 31, i % 29};
    if (i % 40 == 1) one.isRepairing = true, one.repairers = {i % 35};
    if (i % 8 != 2) continue;
    one.slots = 1 + i % 4;
    for (int k = 0; k < one.slots; k++) one.tasks.push_back({600, 30 * k, 1700000000 + i, 0, "Recipe_Plank", {i % 35}});
  }
  return village;
}
