/*
 * Turns each row of the decal table into a record and drops rows without a count above 0: 0, 0, 3,
 * 0 is kept, four zeros are not.
 */
#include "presentation/DecalDatabase.h"

#include <algorithm>

void DecalDatabase::ParseRow(const CSVRow& entry) {
  DecalData data;
  data.m_Image = entry.GetString("Image");
  // These columns must keep their order, since the counts are read by season number.
  data.m_Counts = {entry.GetInteger("Spring"), entry.GetInteger("Summer"), entry.GetInteger("Autumn"),
                   entry.GetInteger("Winter")};
  data.m_Size = {entry.GetNumber("Width"), entry.GetNumber("Height")};
  data.m_Vertival = entry.GetBool("Vertical");
  data.m_LocationID = entry.GetString("Location");
  data.m_SlopeThresh = entry.GetNumber("SlopeThresh");
  data.m_AllignWithTerrain = entry.GetBool("AllignWithTerrain");
  if (std::any_of(data.m_Counts.begin(), data.m_Counts.end(), [](int count) { return count > 0; }))
    m_DecalData.push_back(std::move(data));
}
