/*
 * Turns the rows of the building table into price and rule records and looks them up by building
 * and level. Each parsed row joins the item of its building, where the first row of a level
 * becomes the level row and rows with a positive tier also hang below it as price steps. A price
 * therefore takes two choices: GetEntry finds the level row, then GetTierData picks the step for
 * the next copy. The surcharge is worked out anew at each call from the current building count in
 * TechTree, so the same row can give different prices over time.
 */
#include "economy/EconomyDatabase.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/TechTree.h"
#include "engine/base/Log.h"
#include "engine/base/Maths.h"
#include "villagers/jobs/HarvestDatabase.h"

// ---- one level ----

void EconomyLevelData::ParseRow(const CSVDatabase::CSVRow& row) {
  m_Id = row.GetString("ID");
  m_Name = row.GetString("Name");
  m_CraftingBuildingType = row.GetString("CraftingBuildingType");
  m_Level = row.GetInteger("Level");
  m_Tier = row.GetInteger("Tier");
  m_StorageSpace = row.GetInteger("StorageSpace");
  m_XP = row.GetNumber("XP");
  m_CraftingSlots = row.GetInteger("CraftingSlots");
  m_BuildTimeSeconds = toInt(row.GetNumber("BuildTimeMins") * 60);  // the cell may hold a fraction of a minute
  m_BuildCostCoins = row.GetInteger("BuildCostCoins");
  m_BuildCostPeople = row.GetInteger("BuildCostPeople");
  m_BuildCostPremium = row.GetInteger("BuildCostPremium");
  m_BuildCostIncreaseMultiplier = row.GetNumber("BuildCostIncreaseMultiplier");
  // The columns run from BuildCapFire0 to BuildCapFire5, one for each element of the array.
  for (size_t fire = 0; fire < m_FireLevelCap.size(); fire++)
    m_FireLevelCap[fire] = row.GetInteger("BuildCapFire" + std::to_string(fire));
  // The fallback is -1 rather than 0, so that a missing cap can be told from a cap of zero.
  m_HardCap = row.GetInteger("BuildCapHard", -1);
  m_ShowAtLevel = row.GetInteger("ShowAtXPLevel");
  m_PreReqLevel = row.GetInteger("UnlocksAtXPLevel");
  m_PreReqTool = row.GetString("PreReqTool");
  m_PreReqBuilding = row.GetString("PreReqBuilding");
  m_PreReqBuildingLevel = row.GetInteger("PreReqBuildingLevel", 1);
  m_CanBePlacedByPlayer = row.GetBool("CanBePlacedByPlayer");
  m_HP = float(row.GetInteger("HP"));
  m_DailyDamageHP = float(row.GetInteger("DailyDamageHP"));
  m_RepairTimeSeconds = float(row.GetInteger("RepairTimeSeconds"));
  m_RemovableAt = row.GetInteger("RemovableAt", -1);
  m_RemovalTool = row.GetString("RemovalTool");
  m_RemovalToolReplacement = row.GetString("RemovalToolDegradesTo");
  // The product is formed as a double, so a large number of minutes cannot overflow an int before
  // the conversion.
  m_RemovalTimeSecs = toInt(double(row.GetInteger("RemovalTimeMins")) * 60);  // whole minutes only
  m_PopCap = row.GetInteger("PopCap");
  m_UpgradeBonusAmount = row.GetInteger("UpgradeBonusAmount");
  m_UpgradeBounsImage = row.GetString("UpgradeBonusIcon");
  // The four slots are independent: an empty one is skipped and the later ones are still read.
  for (const std::string letter : {"A", "B", "C", "D"})
    if (const std::string& resource = row.GetString("BuildResource" + letter); !resource.empty())
      if (!m_ResourceCosts.Add(resource, row.GetInteger("Qty" + letter)))
        logError("Economy.Economy: " + m_Id + " asks for " + resource + " twice; the first amount counts.");
  for (const std::string number : {"1", "2", "3", "4"})
    if (const std::string& id = row.GetString("HarvestAction" + number); !id.empty()) {
      // The row keeps a bare pointer to the action, which stays owned by HarvestDatabase and must
      // outlive this row. Unknown ids are left out, so the list holds no nulls.
      if (const HarvestAction* action = HarvestDatabase::Instance().GetAction(id))
        m_HarvestActions.push_back(action);
      else
        logError("Economy.Economy: " + m_Id + " offers the unknown harvest action " + id);
    }
  m_RemovalRewardPremium = row.GetInteger("RemovalRewardPremium");
  m_RemovalRewardCoins = row.GetInteger("RemovalRewardCoins");
  m_PurchaseDateRestriction.Read(row.GetString("PurchaseDateRestrictionStart"),
                                 row.GetString("PurchaseDateRestrictionEnd"));
  m_ShouldAutoUpgrade = row.GetBool("AutoUpgrade");
}

// Stores only the address of the row. The EconomyItem that owns both rows has to keep it alive.
void EconomyLevelData::AddTierData(const EconomyLevelData& data) {
  if (!m_Tiers.emplace(data.m_Tier, &data).second)
    logError("Economy.Economy: " + m_Id + " has tier " + std::to_string(data.m_Tier) + " twice; the first one counts.");
}

// With tiers 1, 3 and 5 and two copies owned, the next copy is number 3: upper_bound(3) finds tier
// 5 and the step before it is tier 3. If there are no tiers, or the lowest one starts above the
// next copy, this row itself is the answer.
const EconomyLevelData& EconomyLevelData::GetTierData(int numAlreadyOwned) const {
  // The highest tier up to the next copy's number.
  auto next = m_Tiers.upper_bound(numAlreadyOwned + 1);
  return next == m_Tiers.begin() ? *this : *std::prev(next)->second;
}

// Each copy that the player owns makes the next one more expensive.
static int withSurcharge(const EconomyLevelData& row, int base) {
  // The surcharge grows in a straight line and does not compound. A base of 100 with a multiplier
  // of 0.5 and two copies owned gives 0.5 * (2 * 100) = 100 on top, so 200 in all.
  const int owned = TechTree::Instance().GetBuildingCount(row.m_Id);
  const int surcharge = toInt(row.m_BuildCostIncreaseMultiplier * (float(owned) * float(base)));
  return toInt(double(base) + surcharge);
}
int EconomyLevelData::BuildCostCoins() const { return withSurcharge(*this, m_BuildCostCoins); }
int EconomyLevelData::BuildCostPremium() const { return withSurcharge(*this, m_BuildCostPremium); }

std::string EconomyLevelData::GetLocalisedDescription() const {
  const std::string description = phrase(m_Id + "_Description");
  return description.empty() ? phraseWith("PlaceholderBuildingDescription", {phrase(m_Id, m_Id)}) : description;
}

// ---- all levels of one building ----

void EconomyItem::AddLevelData(std::unique_ptr<EconomyLevelData> data) {
  const EconomyLevelData& row = *data;
  // try_emplace leaves an existing level row in place, so levelRow is the first row of this level,
  // which may be the new row itself. In that case a tiered row becomes an entry in its own tier
  // map.
  auto& levelRow = m_Rows.try_emplace(row.m_Level, data.get()).first->second;
  // Moving the pointer does not move the object, so `row` and the addresses in the maps stay
  // valid. Rows that did not become the level row are kept too, because a tier map may point to
  // them.
  m_owned.push_back(std::move(data));
  if (row.m_Tier > 0) levelRow->AddTierData(row);
}

const EconomyLevelData* EconomyItem::GetLevelData(int level) const {
  const auto found = m_Rows.find(level);
  return found == m_Rows.end() ? nullptr : found->second;
}

// ---- the table ----

void EconomyDatabase::ParseRow(const CSVRow& entry) {
  auto data = std::make_unique<EconomyLevelData>();
  data->ParseRow(entry);
  // Creates the item when the first row of a building arrives. The id must be read here, before
  // `data` is moved away.
  EconomyItem& item = m_EconomyData[data->m_Id];
  item.AddLevelData(std::move(data));
}

const EconomyLevelData* EconomyDatabase::GetEntry(std::string_view objectId, int level) const {
  const EconomyItem* item = m_EconomyData.Find(objectId);
  return item ? item->GetLevelData(std::max(level, 1)) : nullptr;
}

// Levels are tried from 1 upwards and the search of a building ends at its first missing level, so
// levels behind a gap are not seen. Only level rows are searched, not the tier rows below them.
std::string EconomyDatabase::FindBuildingWithCraftData(std::string_view craftId) const {
  for (const auto& [id, item] : m_EconomyData)
    for (int level = 1; const EconomyLevelData* row = item.GetLevelData(level); level++)
      for (const HarvestAction* action : row->m_HarvestActions)
        if (action->ActionId() == craftId) return id;
  return "";
}
