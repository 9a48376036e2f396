#include "presentation/land/DecalDatabase.h"

#include <algorithm>

int DecalDatabase::DecalData::GetCount(Season season) const {
  const int counts[] = {m_SpringCount, m_SummerCount, m_AutumnCount, m_WinterCount};
  return size_t(season) < std::size(counts) ? counts[size_t(season)] : 0;
}

void DecalDatabase::ParseRow(const CSVRow& entry) {
  DecalData data;
  data.m_Image = entry.GetString("Image");
  data.m_SpringCount = entry.GetInteger("Spring");
  data.m_SummerCount = entry.GetInteger("Summer");
  data.m_AutumnCount = entry.GetInteger("Autumn");
  data.m_WinterCount = entry.GetInteger("Winter");
  data.m_Size = {entry.GetNumber("Width"), entry.GetNumber("Height")};
  data.m_Vertival = entry.GetBool("Vertical");
  data.m_LocationID = entry.GetString("Location");
  data.m_SlopeThresh = entry.GetNumber("SlopeThresh");
  data.m_AllignWithTerrain = entry.GetBool("AllignWithTerrain");
  if (std::max({data.m_SpringCount, data.m_SummerCount, data.m_AutumnCount, data.m_WinterCount}) > 0)
    m_DecalData.push_back(std::move(data));
}
