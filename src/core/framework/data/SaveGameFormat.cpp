/*
 * Maps the long names of properties to the short ones of the save format. The map is filled from
 * kNames when a name is first looked up, and names without an entry pass through unchanged.
 * GetProperty accepts both forms, so documents with long names can be read too.
 */
#include "core/framework/data/SaveGameFormat.h"

#include <string>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/files/Json.h"

namespace {

// Together with std::equal_to<>, is_transparent lets find take a string_view without building a
// std::string for each lookup.
struct NameHash {
  using is_transparent = void;
  size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
};
using NameMap = std::unordered_map<std::string, std::string, NameHash, std::equal_to<>>;

// Created in the first call, so it is ready even when the constructor of another static object
// asks for a name.
NameMap& formatMap() {
  static NameMap m_FormatMap;
  return m_FormatMap;
}

// Part of the save format: pairs may be added, never changed.
constexpr std::string_view kNames[][2] = {
    {"Economy", "a"},
    {"PeopleManager", "b"},
    {"People", "c"},
    {"PeopleIndex", "d"},
    {"GameDayOfLastPopulationIncrease", "e"},
    {"GameDayOfLastPopulationDecrease", "f"},
    {"CurrentPoplationSeason", "g"},
    {"NumPopulationIncreasesThisSeason", "h"},
    {"NumPopulationDecreasesThisSeason", "i"},
    {"Obstacles", "j"},
    {"Buildings", "k"},
    {"XPos", "l"},
    {"ZPos", "m"},
    {"DatabaseID", "n"},
    {"PlacementConfirmed", "o"},
    {"level", "p"},
    {"hp", "q"},
    {"BuildState", "r"},
    {"BuildTargetLevel", "s"},
    {"AssetRotationY", "t"},
    {"Builders", "u"},
    {"LastRemoveUpdateTime", "v"},
    {"RemoveTimeElaped", "w"},
    {"RepairPeople", "x"},
    {"IsBeingRepaired", "y"},
    {"LastRepairUpdateTime", "z"},
    {"RepairTimeElapsed", "A"},
    {"LastBuildUpdateTime", "B"},
    {"BuildStateTimeElapsed", "C"},
    {"RepairTime", "D"},
    {"RepairStartHP", "E"},
    {"Weather", "F"},
    {"Stats", "G"},
    {"Scavenge", "H"},
    {"Spawns", "I"},
    {"Achievements", "J"},
    {"aData", "K"},
    {"CampQuests", "L"},
    {"Active", "M"},
    {"ID", "N"},
    {"State", "O"},
    {"Expire", "P"},
    {"cLvl", "Q"},
    {"Completed", "R"},
    {"GameDayLastQuestCompleted", "S"},
    {"NextSpawn", "T"},
    {"ResourceIDs", "U"},
    {"ResourceCounts", "V"},
    {"ResourceID", "W"},
    {"ResourceCount", "X"},
    {"fbMsgs", "Y"},
    {"fbData", "Z"},
    {"msgId", "aa"},
    {"from", "ab"},
    {"fromID", "ac"},
    {"msg", "ad"},
    {"to", "ae"},
    {"msgDetails", "af"},
    {"msgData", "ag"},
    {"Tutorial", "ah"},
    {"Advertising", "ai"},
};

}  // namespace

bool SaveGameFormat::m_Init = false;

void SaveGameFormat::InitCheck() {
  if (m_Init) return;
  m_Init = true;
  for (const auto& [fullID, shortID] : kNames) AddID(fullID, shortID);
}

void SaveGameFormat::AddID(std::string_view fullID, std::string_view shortID) {
  // A repeated long name keeps its first short name. Only long names are compared, so a new pair
  // needs a short name that no other pair uses.
  if (!formatMap().try_emplace(std::string(fullID), shortID).second) logError("Duplicate ID " + std::string(fullID));
}

std::string_view SaveGameFormat::GetOptimisedID(std::string_view id) {
  InitCheck();
  const auto found = formatMap().find(id);
  // The result refers either to the caller's text or to the map, so it must not outlive the id
  // that was passed in.
  return found == formatMap().end() ? id : found->second;
}

const Json& SaveGameFormat::GetProperty(const Json& source, std::string_view fullID) {
  const Json& found = source[GetOptimisedID(fullID)];
  // For "hp" this tries "q" first, and "hp" itself only if "q" is missing.
  return found.IsMissing() ? source[fullID] : found;
}
