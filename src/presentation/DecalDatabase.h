#pragma once
#include <array>
#include <string>
#include <vector>

#include "core/shell/GameTable.h"
#include "engine/base/Maths.h"

// What lies on the island's ground in which season, how much of it, and where it may lie.
class DecalDatabase : public GameTable<DecalDatabase> {
 public:
  static constexpr const char* kName = "Settings.Decals";
  struct DecalData {
    std::string m_Image;
    std::array<int, 4> m_Counts{};  // by WeatherManager::Season
    Vector2 m_Size{0};              // units
    bool m_Vertival = false;        // it stands upright
    std::string m_LocationID;       // a marker below the decal manager; none: anywhere
    float m_SlopeThresh = 0;        // largest difference of heights below it; from kAnySlope on it does not matter
    bool m_AllignWithTerrain = false;
  };
  static constexpr float kAnySlope = 100;

  const std::vector<DecalData>& GetDecalData() const { return m_DecalData; }

 private:
  void ParseRow(const CSVRow& entry) override;
  std::vector<DecalData> m_DecalData;  // kinds of which there is at least one in some season
};
