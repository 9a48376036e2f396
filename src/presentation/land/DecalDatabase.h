#pragma once
#include <string>
#include <vector>

#include "core/shell/GameTable.h"
#include "engine/base/Maths.h"
#include "world/Season.h"

// The table of ground decals: their counts per season and their placement rules.
class DecalDatabase : public GameTable<DecalDatabase> {
 public:
  static constexpr const char* kName = "Settings.Decals";
  struct DecalData {
    std::string m_Image;
    int m_SpringCount = 0, m_SummerCount = 0, m_AutumnCount = 0, m_WinterCount = 0;
    Vector2 m_Size{0};         // units
    bool m_Vertival = false;   // it stands upright
    std::string m_LocationID;  // a marker below the decal manager; "" allows the whole island
    float m_SlopeThresh = 0;   // maximum height difference under it; ignored from kAnySlope up
    bool m_AllignWithTerrain = false;

    int GetCount(Season season) const;
  };
  static constexpr float kAnySlope = 100;

  const std::vector<DecalData>& GetDecalData() const { return m_DecalData; }

 private:
  void ParseRow(const CSVRow& entry) override;
  std::vector<DecalData> m_DecalData;  // only the kinds that occur in some season
};
