// Checks that every name in a table, and every setting and phrase that the source names, is defined somewhere.
#include <algorithm>
#include <cctype>
#include <filesystem>
#include <initializer_list>

#include "BuildPaths.h"
#include "content/ContentFiles.h"
#include "content/tables/GameTables.h"
#include "economy/ObjectDatabase.h"
#include "engine/base/Wildcard.h"
#include "engine/files/Files.h"

namespace {

using Names = std::set<std::string>;

Names joined(std::initializer_list<Names> parts) {
  Names all;
  for (const Names& part : parts) all.insert(part.begin(), part.end());
  return all;
}

// The C++ sources of the game, one after the other.
std::string readSources() {
  std::string sources;
  for (const auto& file : std::filesystem::recursive_directory_iterator(sourceFolder() + "/src"))
    if (const auto extension = file.path().extension(); extension == ".cpp" || extension == ".h")
      sources += files::read(file.path()).value_or("");
  return sources;
}

// The text literals among the arguments of a function's calls, without those of further calls within them. A literal
// that is joined with other text becomes a pattern: "StatName_" + id is returned as "StatName_*".
Names findArguments(std::string_view sources, const std::string& function) {
  Names found;
  const std::string call = function + '(';
  for (size_t start = sources.find(call); start != sources.npos; start = sources.find(call, start + 1)) {
    int depth = 1, innerCall = 0;  // counted in parentheses
    for (size_t at = start + call.size(); depth > 0 && at < sources.size(); at++) {
      if (sources[at] == '(') {
        depth++;
        if (!innerCall && std::isalnum(sources[at - 1])) innerCall = depth;
      } else if (sources[at] == ')') {
        if (depth-- == innerCall) innerCall = 0;
      } else if (sources[at] == '"') {
        const size_t end = sources.find('"', at + 1);
        const bool isAppended = sources[sources.find_last_not_of(" \n", at - 1)] == '+';
        const bool isContinued = sources[sources.find_first_not_of(" \n", end + 1)] == '+';
        const std::string text(sources.substr(at + 1, end - at - 1));
        if (!innerCall) found.insert((isAppended ? "*" : "") + text + (isContinued ? "*" : ""));
        at = end;
      }
    }
  }
  return found;
}

TEST_F(GameTables, EveryNameInATableIsDefined) {
  const Names buildings = GetBuildings(), resources = GetResources(), phrases = GetPhraseTags();
  const Names actions = GetColumn("Economy.HarvestActions", "Action"), recipes = GetColumn("Economy.Crafting", "ID");
  const Names wishes = GetColumn("Quests.Campfire", "QUEST_ID"), lessons = GetColumn("Quests.Tutorial", "QUEST_ID");
  const Names rewards = joined({resources, {"coins", "premium", "people"}}), quests = joined({wishes, lessons});
  constexpr const char* kAnyMood = "9";
  const struct {
    const char* table;
    std::initializer_list<const char*> columns;
    Names names;
  } references[] = {
      {"Economy.Economy", {"Name"}, phrases},
      {"Economy.Economy", {"ID", "PreReqBuilding"}, buildings},
      {"Economy.Economy", {"HarvestAction1", "HarvestAction2", "HarvestAction3", "HarvestAction4"}, actions},
      {"Economy.Economy", {"BuildResourceA", "BuildResourceB", "BuildResourceC", "BuildResourceD"}, resources},
      {"Economy.Economy", {"PreReqTool", "RemovalTool"}, resources},
      {"Economy.HarvestActions", {"SpringResource", "SummerResource", "AutumnResource", "WinterResource"}, phrases},
      {"Economy.HarvestActions", {"SpringTool", "SummerTool", "AutumnTool", "WinterTool", "Consumable"}, resources},
      {"Economy.Crafting", {"ProductID", "ResourceA", "ResourceB", "ResourceC", "ResourceD", "Tool"}, resources},
      {"Economy.Crafting", {"ReqBuilding", "PreReqBuilding"}, buildings},
      {"Economy.Scavengables", {"BuildingID"}, buildings},
      {"Economy.Scavengables", {"Resource"}, resources},
      {"Economy.ResourceIcons", {"ResourceID"}, resources},
      {"Economy.DailyRewards", {"Item1"}, resources},
      {"Settings.StartingItems", {"ResourceID"}, resources},
      {"Settings.StoreTools", {"ResourceID"}, resources},
      {"Settings.XPTable", {"Reward1", "Reward2", "Reward3"}, rewards},
      {"Settings.BoatHouse", {"Resource1", "Resource2", "Product1", "Product2", "Product3"}, rewards},
      {"Settings.SeasonalMessages", {"Title", "Body"}, phrases},
      {"Weather.Weather", {"HudAlert"}, phrases},
      {"IAP.Products", {"ID", "BadgePhrase"}, phrases},
      {"IAP.CoinPacks", {"BonusTag"}, phrases},
      {"Quests.Campfire", {"QUEST_TITLE"}, phrases},
      {"Quests.Campfire", {"PRE_REQUISITE"}, wishes},
      {"Quests.Campfire", {"TextGroup"}, GetColumn("Quests.QuestTextGroups", "Group")},
      {"Quests.QuestTextGroups", {"Description"}, phrases},
      {"Quests.Tutorial", {"PRE_REQUISITE"}, lessons},
      {"Quests.Tutorial", {"BUILDING_FOCUS"}, buildings},
      {"Quests.Tutorial", {"CHATTER"}, phrases},
      {"Quests.Story", {"BuildingFocus"}, buildings},
      {"Quests.Story", {"SkipIfComplete"}, lessons},
      {"Quests.CharacterMessages", {"TEXTTAG"}, phrases},
      {"Quests.CharacterMessages",
       {"CHARACTER_MOOD"},
       joined({GetColumn("Settings.CampFire", "CharacterMood"), {kAnyMood}})},
      {"Quests.CharacterMessages", {"BUILDING_ID", "EXCLUDE_BUILDING"}, buildings},
      {"Quests.CharacterMessages", {"HARVEST_ACTION_ID"}, joined({actions, recipes, {"TradeCrate"}})},
      {"Quests.CharacterMessages", {"WEATHER_ID"}, GetColumn("Weather.Weather", "ID")},
      {"Quests.CharacterMessages", {"SKIP_QUEST_ID", "PRE_REQUISITE_QUEST"}, quests},
  };
  for (const auto& [table, columns, names] : references)
    for (const char* column : columns)
      for (const std::string& cell : GetColumn(table, column))
        EXPECT_TRUE(names.contains(cell)) << cell << " in the column " << column << " of " << table;

  for (const Names& described : {buildings, resources, actions})
    for (const std::string& name : described) EXPECT_TRUE(phrases.contains(name)) << "there is no phrase " << name;
  for (const std::string& building : buildings) {
    EXPECT_TRUE(phrases.contains(building + "_Description")) << "there is no phrase " << building << "_Description";
    EXPECT_FALSE(GetLevels(building).empty()) << building << " has no row for level 1 in Economy.Economy";
  }
}

// Some of them are so rare that the tests that play would not notice a missing one.
TEST_F(GameTables, EveryEffectAndSoundInATableExists) {
  for (const std::string& effect :
       joined({GetColumn("Weather.Weather", "VFX"), GetColumn("Settings.CampFire", "ParticlesPrefab")}))
    EXPECT_TRUE(isInData(effect + ".objects")) << effect;
  for (const std::string& effect : GetColumn("Weather.Weather", "2DVFX")) EXPECT_TRUE(isInData(effect)) << effect;

  Names sounds = GetColumn("Weather.Weather", "Audio");
  for (const Json::Member& building : ObjectDatabase::Instance().GetBuildings().Members())
    sounds.insert(building.value["IdleAudio"].AsText());
  sounds.erase("");
  for (const std::string& sound : sounds) EXPECT_TRUE(isInData("Audio/" + sound + ".ogg")) << sound;
}

// A setting that is misspelt in the source or in its table has no counterpart.
TEST_F(GameTables, TheSourceReadsEverySetting) {
  const std::string sources = readSources();
  const auto isNamed = [&](const std::string& key) { return sources.find('"' + key + '"') != sources.npos; };
  const auto isRead = [&](const std::string& key) {
    const size_t digit = key.find_last_of("0123456789");  // numbered settings are named without their number
    if (digit == key.npos) return isNamed(key);
    return isNamed(key) || isNamed(key.substr(0, digit)) || isNamed(std::string(key).replace(digit, 1, "#"));
  };
  for (const char* table : {"Settings.GameplaySettings", "Settings.WellBeing"})
    for (const std::string& key : GetColumn(table, "Key")) EXPECT_TRUE(isRead(key)) << key << " in " << table;
}

// The running game reports the tags that reach a text in other ways.
TEST_F(GameTables, EveryPhraseThatTheSourceNamesExists) {
  const std::string sources = readSources();
  const Names phrases = GetPhraseTags();
  // Developers' texts have no phrase. They are told from tags by their blanks and punctuation.
  const auto isTag = [](const std::string& literal) {
    return !literal.empty() &&
           std::ranges::all_of(literal, [](char c) { return std::isalnum(c) || c == '_' || c == '*'; });
  };
  int found = 0;
  for (const char* function :
       {"phrase", "phraseWith", "SetTextTag", "queueNotice", "queueQuestion", "askAtOnce", "sourcePopup", "AddOption",
        "Say", "AddAlert", "AddPriorityAlert", "SetLoadFailure", "SpeedUpTask"})
    for (const std::string& tag : findArguments(sources, function)) {
      if (!isTag(tag)) continue;
      EXPECT_TRUE(std::ranges::any_of(phrases, [&](const std::string& phrase) { return matchesWildcard(phrase, tag); }))
          << tag << " in a call of " << function;
      found++;
    }
  EXPECT_GT(found, 150);
}

}  // namespace
