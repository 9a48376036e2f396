// The character table and the villagers' lines.
#include "DataFolder.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/shell/CloudDatabaseManager.h"
#include "economy/PeopleManager.h"
#include "economy/TechTree.h"
#include "villagers/characters/CharacterDatabase.h"
#include "villagers/characters/CharacterMessageDatabase.h"
#include "world/CampFireDatabase.h"
#include "world/WeatherManager.h"

namespace {

class CharacterTablesTest : public DataFolderTest {
 protected:
  void Write(const std::string& table, const std::string& text) {
    DataFolderTest::Write("Database/" + table, text);
    Resources::ReleaseUnused();  // a test may write a table again
  }
};

TEST_F(CharacterTablesTest, AssignAppearancesInTurn) {
  CharacterDatabase& table = CharacterDatabase::Instance();
  Write("CharacterDatabase.json", R"({"Characters":{"Hen":{"WalkSpeed":0.6}}})");
  table.LoadDatabase();
  for (int i = 0; i < 2; i++) {
    EXPECT_EQ(table.GetNextCharacterID(), "MaleA");
    EXPECT_EQ(table.GetNextIdleAnimalID(), "Goat");
  }
  EXPECT_FLOAT_EQ(table.GetCharacterObject("Hen")["WalkSpeed"].AsFloat(), 0.6f);
  EXPECT_TRUE(table.GetCharacterObject("Cow").IsMissing());

  Write("CharacterDatabase.json", R"({"CharacterAssignmentOrder":["A","B","C"],"IdleAnimalSpawnOrder":[]})");
  table.LoadDatabase();
  table.SetCharacterAssignmentIndex(7);  // from a save with a longer list
  std::string order;
  for (int i = 0; i < 5; i++) order += table.GetNextCharacterID();
  EXPECT_EQ(order, "ABCAB");
  EXPECT_EQ(table.GetNextIdleAnimalID(), "");
}

constexpr const char* kColumns =
    "TEXTTAG,CHARACTER_MOOD,BUILDING_ID,HARVEST_ACTION_ID,WEATHER_ID,XP_LEVEL_MIN,XP_LEVEL_MAX,STORY_CHATTER,"
    "EXCLUDE_BUILDING\n";

TEST_F(CharacterTablesTest, ChooseTheLineThatMatchesTheSpeaker) {
  Write("Settings.CampFire.csv", "ID,WellBeing,CharacterMood\n0,0,2\n1,999,3\n");
  Write("Quests.CharacterMessages.csv", std::string(kColumns) +
                                            "Wrecked,9,,,,1,99,true,\n"
                                            "NoKilnYet,9,,,,1,99,true,Kiln\n"
                                            "AtSea,9,Boat,,,1,99,true,\n"
                                            "TooEarly,9,,,,50,99,true,\n"
                                            "Fine,2,,,,1,99,,\n"
                                            "Gloomy,3,,,,1,99,,\n"
                                            "Never,2,,,,1,,,\n"
                                            "Busy,2,Kiln,,,1,99,,\n"
                                            "Wet,2,,,Rain,1,99,,\n");
  DictionaryManager dictionaries;
  std::string words = "<dictionary><Phrase tag=\"NewPersonIntro\"><english>I am {0}</english></Phrase>";
  for (const char* tag : {"Wrecked", "NoKilnYet", "AtSea", "TooEarly", "Fine", "Gloomy", "Never", "Busy", "Wet"})
    words += "<Phrase tag=\"" + std::string(tag) + "\"><english>" + tag + "</english></Phrase>";
  dictionaries.ReLoadDictionaryFromData(words + "</dictionary>", "Localization.xml");
  CampFireDatabase::Instance().LoadDatabase();
  CharacterMessageDatabase& table = CharacterMessageDatabase::Instance();
  table.LoadDatabase();

  PeopleManager::Person person(1);
  person.SetName("Jo");
  person.m_RevealedInGame = false;
  EXPECT_EQ(table.GetMessage(person), "I am Jo");
  person.m_RevealedInGame = true;
  EXPECT_EQ(table.GetMessage(person), "Wrecked");  // story lines come in table order, each once
  TechTree::Instance().OnCreateBuilding("Kiln");
  for (int i = 0; i < 10; i++) EXPECT_EQ(table.GetMessage(person), "Fine");
  auto rain = std::make_shared<WeatherEvent>();
  rain->m_ID = "Rain";
  WeatherManager::Instance().SetWeather(std::move(rain));
  EXPECT_EQ(table.GetMessage(person), "Wet");
  TechTree::Instance().OnRemoveBuilding("Kiln");
  EXPECT_EQ(table.GetMessage(person), "NoKilnYet");
  EXPECT_EQ(table.GetStoryMessage(person), "");
}

}  // namespace
